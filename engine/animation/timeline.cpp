/*
 * Plays clips placed on tracks, each track on its own target. Step advances the time, and Show
 * writes the poses through a Puppet and collects the events passed on the way. TellEvents hands
 * these out later and TellEnd stops a player that has reached its length, so neither handlers nor
 * Stopped run from within Step itself.
 */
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

// Muted tracks count too, so muting one does not move the end.
float TimelinePlayer::Length() const {
  float length = 0;
  for (const TimelineTrack& track : Tracks)
    for (const PlacedClip& placed : track.Clips)
      if (placed.Clip) length = std::max(length, placed.At + placed.Clip->Length());
  return length;
}

void TimelinePlayer::Play() {
  if (_isPlaying) return;
  _isPlaying = true;
  if (!std::exchange(_hasEnded, false)) return;
  _time = 0;
  _hasBegun = false;
}

void TimelinePlayer::Stop() {
  // The state is settled before Stopped is raised, so a handler can call Play at once and start
  // again from 0.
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
  // Show takes the start of the next clip as the end of this one, which needs clips in order of
  // time.
  for (TimelineTrack& track : Tracks)
    if (!std::ranges::is_sorted(track.Clips, {}, &PlacedClip::At))
      std::ranges::stable_sort(track.Clips, {}, &PlacedClip::At);
  for (size_t i = 0; i < std::min(Tracks.size(), _shown.size()); ++i)
    if (!Tracks[i].Muted && Tracks[i].Target) Show(i, from, isFirst);
}

// Clip after clip, so that a long step leaves what many short ones do.
void TimelinePlayer::Show(size_t track, double from, bool isFirst) {
  for (size_t i = 0; track < Tracks.size() && i < Tracks[track].Clips.size();
       ++i) {  // what is switched may change them
    const std::vector<PlacedClip>& clips = Tracks[track].Clips;
    const PlacedClip placed = clips[i];
    const Ref<SceneObject> target = Tracks[track].Target;
    const double until = i + 1 < clips.size() ? clips[i + 1].At : double(Unlimited);
    // Passes over clips that are still to come and those already replaced when the step began.
    // With clips at 0 and 2, a step from 1.5 to 2.5 writes the first at 2 and then the second at
    // 0.5; the next step writes only the second.
    if (!placed.Clip || !target || placed.At > _time || until <= from) continue;

    const double played = std::min(_time, until) - placed.At;
    std::vector<ClipEvent> passed;
    placed.Clip->PassedEvents(std::max(from - placed.At, 0.0), played, isFirst || placed.At > from, passed);
    for (ClipEvent& event : passed) _passed.push_back({target, std::move(event)});

    Shown& known = _shown[track];
    // The puppet is kept from step to step and built anew only when the track has moved on to
    // another clip or target.
    if (!known.Moves || known.Target != target || known.Clip != placed.Clip) {
      auto set = std::make_shared<ClipSet>(std::vector<Handle<AnimationClip>>{placed.Clip});
      known = {target, placed.Clip, std::make_shared<Puppet>(*target, std::move(set))};
    }
    known.Moves->WriteClip(placed.Clip->PlaceOf(played));
  }
}

void TimelinePlayer::TellEvents() {
  // The list is emptied before the first call, so whatever a handler adds waits for the next time.
  for (const Passed& passed : std::exchange(_passed, {}))
    if (passed.Target) passed.Target->Call(passed.Event.Operation, passed.Event.Argument);
}

void TimelinePlayer::TellEnd() {
  // Without `_hasBegun`, a player of no length would end before its first step.
  if (_isPlaying && _hasBegun && _time >= Length()) Stop();
}
