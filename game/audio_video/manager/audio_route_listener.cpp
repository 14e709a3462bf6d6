#include "game/core/services/singleton.h"

// Where the device lets its sounds out: "Speaker", "Headphones" or "Airplay". The device's own code reports it, by the
// name of this object and of its method.
class AudioRouteListener : public SingletonComponent<AudioRouteListener> {
 public:
  Event<const std::string&> OnAudioRouteChanged;
  const std::string& CurrentAudioRoute() const { return _currentAudioRoute; }

  void AudioRouteChangedCallback(const std::string& newAudioRoute) {
    if (newAudioRoute == _currentAudioRoute) return;
    _currentAudioRoute = newAudioRoute;
    OnAudioRouteChanged(newAudioRoute);
  }

 private:
  DESCRIBED;
  std::string _currentAudioRoute = "Unknown";
};
TYPE(AudioRouteListener, "Vantor.Audio.AudioRouteListener") {
  type.Base<SubjectObserver>();
  type.Event("OnAudioRouteChanged", &AudioRouteListener::OnAudioRouteChanged);
  type.Method("AudioRouteChangedCallback", &AudioRouteListener::AudioRouteChangedCallback);
}
