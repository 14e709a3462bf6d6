#include "game/audio_video/manager/audio_route_listener.h"

#include "device/device.h"
#include "device/host.h"
#include "object/type.h"

TYPE(AudioRouteListener, "Vantor.Audio.AudioRouteListener") {
  type.Base<SubjectObserver>();
  type.Event("OnAudioRouteChanged", &AudioRouteListener::OnAudioRouteChanged);
  type.Method("AudioRouteChangedCallback", &AudioRouteListener::AudioRouteChangedCallback);
}

void AudioRouteListener::OnUpdate() { AudioRouteChangedCallback(Host::Current().Device->SpeakerRoute()); }

void AudioRouteListener::AudioRouteChangedCallback(const std::string& newAudioRoute) {
  if (newAudioRoute == _currentAudioRoute) return;
  _currentAudioRoute = newAudioRoute;
  OnAudioRouteChanged(newAudioRoute);
}
