#include "animation/timeline.h"

#include <algorithm>

#include "animation/animation_steps.h"
#include "animation/puppet.h"
#include "object/type.h"

TYPE(PlacedClip, "Vantor.Engine.PlacedClip") {
  type.Field("clip", &PlacedClip::Clip);
  type.Field("at", &PlacedClip::At);
}
TYPE(TimelineTrack, "Vantor.Engine.TimelineTrack") {
  type.Field("name", &TimelineTrack::Name);
  type.Field("muted", &TimelineTrack::Muted);
  type.Field("target", &TimelineTrack::Target);
  type.Field("clips", &TimelineTrack::Clips);
}
TYPE(TimelinePlayer, "Vantor.Engine.TimelinePlayer") {
  type.Base<Component>();
  type.Field("Tracks", &TimelinePlayer::Tracks);
  type.Event("Stopped", &TimelinePlayer::Stopped);
  type.Method("Play", &TimelinePlayer::Play);
  type.Method("Stop", &TimelinePlayer::Stop);
}

void TimelinePlayer::OnEnabled() { AnimationSteps::Timelines.Add(*this); }
void TimelinePlayer::OnDisabled() { AnimationSteps::Timelines.Remove(*this); }

float TimelinePlayer::Length() const {
  float length = 0;
  for (const TimelineTrack& track : Tracks)
    for (const PlacedClip& placed : track.Clips)
      if (placed.Clip) length = std::max(length, placed.At + placed.Clip->Length());
  return length;
}

void TimelinePlayer::Play() {
  if (_isPlaying) return;
  if (std::exchange(_hasEnded, false)) _time = 0, _hasBegun = false;
  _isPlaying = true;
}

void TimelinePlayer::Stop() {
  if (!std::exchange(_isPlaying, false)) return;
  _hasEnded = true;
  Stopped(*this);
}

void TimelinePlayer::Step(float seconds) {
  if (!_isPlaying) return;
  const double from = _time, length = Length();
  _time = std::min(_time + double(seconds), length);
  const bool isFirst = !std::exchange(_hasBegun, true);
  _shown.resize(Tracks.size());
  for (size_t i = 0; i < std::min(Tracks.size(), _shown.size()); ++i)
    if (!Tracks[i].Muted && Tracks[i].Target) Show(i, from, isFirst);
}

void TimelinePlayer::Show(size_t track, double from, bool isFirst) {
  const Ref<SceneObject> target = Tracks[track].Target;
  const PlacedClip* shown = nullptr;
  std::vector<ClipEvent> passed;
  for (const PlacedClip& placed : Tracks[track].Clips) {
    if (!placed.Clip || placed.At > _time) continue;
    if (!shown || placed.At >= shown->At) shown = &placed;
    const bool begins = isFirst || placed.At > from;
    placed.Clip->PassedEvents(std::max(from - placed.At, 0.0), _time - placed.At, begins, passed);
  }
  for (ClipEvent& event : passed) _passed.push_back({target, std::move(event)});
  if (!shown) return;
  const float place = shown->Clip->PlaceOf(_time - shown->At);
  Shown& known = _shown[track];
  if (!known.Moves || known.Target != target || known.Clip != shown->Clip) {
    auto set = std::make_shared<ClipSet>(std::vector<Handle<AnimationClip>>{shown->Clip});
    known = {target, shown->Clip, std::make_shared<Puppet>(*target, std::move(set))};
  }
  const std::shared_ptr<Puppet> puppet = known.Moves;  // what it switches may change the tracks
  puppet->WriteClip(place);
}

void TimelinePlayer::TellEvents() {
  for (const Passed& passed : std::exchange(_passed, {}))
    if (passed.Target) passed.Target->Call(passed.Event.Operation, passed.Event.Argument);
  if (_isPlaying && _time >= Length()) Stop();
}
