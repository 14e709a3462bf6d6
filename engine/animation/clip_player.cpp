#include "animation/clip_player.h"

#include <cmath>

#include "animation/animation_steps.h"
#include "animation/puppet.h"
#include "object/log.h"
#include "object/type.h"

TYPE(ClipPlayer, "Vantor.Engine.ClipPlayer") {
  type.Base<Component>();
  type.Field("Clips", &ClipPlayer::Clips);
  type.Field("Default", &ClipPlayer::Default);
  type.Field("PlaysAutomatically", &ClipPlayer::PlaysAutomatically);
  type.Field("Speed", &ClipPlayer::Speed);
  type.Method("Play", &ClipPlayer::PlayNamed);  // "" is the default clip
  type.Method("Stop", &ClipPlayer::Stop);
}

Handle<AnimationClip> ClipPlayer::Known(std::string_view name) const {
  if (Default && (name.empty() || Default->Name() == name)) return Default;
  for (const Handle<AnimationClip>& clip : Clips)
    if (clip && clip->Name() == name) return clip;
  return {};
}

std::optional<PlayableClip> ClipPlayer::Find(std::string_view name) const {
  const Handle<AnimationClip> clip = Known(name);
  if (!clip) return std::nullopt;
  return PlayableClip{clip->Length(), Speed};
}

bool ClipPlayer::Play(std::string_view name) {
  const Handle<AnimationClip> clip = Known(name);
  if (!clip && !name.empty() && _warned.emplace(name).second)
    Log::Warning(OwnObject().Name() + " has no clip \"" + std::string(name) + '"', this);
  if (!clip) return false;
  if (!_puppet || _puppet->Set().Clips[0] != clip) _puppet = nullptr;
  _playing = clip;
  _time = Speed < 0 ? clip->Length() : 0;
  _hasBegun = false;
  return true;
}

void ClipPlayer::Stop() { _playing = nullptr; }

void ClipPlayer::OnEnabled() {
  AnimationSteps::ClipPlayers.Add(*this);
  if (!_playing && PlaysAutomatically) Play();
}

void ClipPlayer::OnDisabled() {
  AnimationSteps::ClipPlayers.Remove(*this);
  if (!OwnObject().IsActive()) Stop();
}

void ClipPlayer::Step(float seconds) {
  if (!_playing) return;
  const Handle<AnimationClip> clip = _playing;
  const double from = _time;
  if (std::isfinite(Speed)) _time += double(seconds) * Speed;
  clip->PassedEvents(from, _time, !std::exchange(_hasBegun, true), _passed);
  const bool isOver = Speed < 0 ? _time <= 0 : _time >= clip->Length();
  if (isOver && !clip->Loops() && clip->Wrap() != WrapMode::ClampForever) _playing = nullptr;

  if (!_puppet)
    _puppet =
        std::make_shared<Puppet>(OwnObject(), std::make_shared<ClipSet>(std::vector<Handle<AnimationClip>>{clip}));
  const std::shared_ptr<Puppet> puppet = _puppet;  // what it switches may play something else
  puppet->WriteClip(clip->PlaceOf(_time));
}

void ClipPlayer::TellEvents() {
  for (const ClipEvent& event : std::exchange(_passed, {})) OwnObject().Call(event.Operation, event.Argument);
}
