#pragma once
// AudioRouteListener: where the device lets its sounds out, and when that changes.
//
//   AudioRouteListener::Instance().OnAudioRouteChanged.Add(this, &Volume::OnRouteChanged);
#include <string>

#include "game/core/services/singleton.h"

class AudioRouteListener : public SingletonComponent<AudioRouteListener> {
  DESCRIBED;

 public:
  static constexpr const char *SpeakerRoute = "Speaker", *HeadphonesRoute = "Headphones", *AirplayRoute = "Airplay";

  Event<const std::string&> OnAudioRouteChanged;
  const std::string& CurrentAudioRoute() const { return _currentAudioRoute; }  // "Unknown" in the first frame
  void AudioRouteChangedCallback(const std::string& newAudioRoute);

 protected:
  void OnUpdate() override;

 private:
  std::string _currentAudioRoute = "Unknown";
};
