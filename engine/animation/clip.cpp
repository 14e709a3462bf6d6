/*
 * Builds clips and turns a running time into a place in the clip and into the events passed on the
 * way. Make samples the key tracks and hands all to Fill, which enters events through AddEvent, so
 * that they stay within the length and sorted by time. PlaceOf and PassedEvents take time that
 * runs on over the loops, also below 0.
 */
#include "animation/clip.h"

#include <algorithm>
#include <cmath>

#include "animation/clip_tracks.h"
#include "object/type.h"

TYPE(WrapMode, "Vantor.Engine.WrapMode") {
  type.Member("Default", WrapMode::Default);
  type.Member("Once", WrapMode::Once);
  type.Member("Loop", WrapMode::Loop);
  type.Member("PingPong", WrapMode::PingPong);
  type.Member("ClampForever", WrapMode::ClampForever);
}
TYPE(AnimationClip, "Vantor.Engine.AnimationClip") {}

AnimationClip::AnimationClip() : _tracks(std::make_unique<ClipTracks>()) {}
AnimationClip::~AnimationClip() = default;

Handle<AnimationClip> AnimationClip::Make(std::string name, float length, WrapMode wrap, std::vector<KeyTrack> tracks,
                                          std::vector<ClipEvent> events) {
  Handle<AnimationClip> clip = MakeAsset<AnimationClip>(std::move(name));
  clip->Fill(length, wrap, ClipTracks::Sample(length, tracks), std::move(events));
  return clip;
}

void AnimationClip::Fill(float length, WrapMode wrap, ClipTracks tracks, std::vector<ClipEvent> events) {
  // The length must be set before the events are added, as AddEvent limits their times by it.
  _length = length;
  _wrap = wrap;
  *_tracks = std::move(tracks);
  _events.clear();
  for (ClipEvent& event : events) AddEvent(std::move(event));
}

void AnimationClip::AddEvent(ClipEvent event) {
  event.Time = event.Time > 0 ? std::min(event.Time, _length) : 0;
  // Events of the same time keep the order in which they were added.
  const auto place = std::upper_bound(_events.begin(), _events.end(), event.Time,
                                      [](float time, const ClipEvent& one) { return time < one.Time; });
  _events.insert(place, std::move(event));
}

float AnimationClip::PlaceOf(double time) const {
  if (!Loops() || _length <= 0) return float(std::clamp(time, 0.0, double(_length)));
  const double loops = std::floor(time / _length);
  const double place = std::clamp(time - loops * _length, 0.0, double(_length));
  // With length 2, time 2.5 is 0.5 into loop 1, which runs backwards, and gives 1.5. Below 0 the
  // remainder is -1 for odd loops, hence the test against 0.
  return float(_wrap == WrapMode::PingPong && std::fmod(loops, 2) != 0 ? _length - place : place);
}

// Adds to the list what lies after from, up to and including to, in the order of play, which may
// run backwards. An event at from itself counts only with fromStart, so steps that follow each
// other don't report it twice.
void AnimationClip::PassedEvents(double from, double to, bool fromStart, std::vector<ClipEvent>& passed) const {
  if (_events.empty() || (from == to && !fromStart)) return;
  struct Pass {
    double Time, Loop;  // at a seam the end of the one comes before the start of the next
    size_t Event;
  };
  std::vector<Pass> passes;
  const double low = std::min(from, to), high = std::max(from, to);
  const auto add = [&](double time, double loop, size_t event, bool isOfStart) {
    const bool isInside = time > low && time < high;
    if (isInside || (time == to && from != to) || (time == from && fromStart && isOfStart))
      passes.push_back({time, loop, event});
  };
  for (size_t i = 0; i < _events.size(); ++i) {
    const double at = _events[i].Time;
    if (!Loops() || _length <= 0) {
      add(at, 0, i, true);
      continue;
    }
    const double round = _wrap == WrapMode::PingPong ? 2.0 * _length : _length;
    // Begins a round early, because an event at the end of that round falls on the start of the
    // next.
    for (double start = std::floor(low / round) * round - round; start <= high; start += round) {
      // At a seam two rounds meet; the start belongs to the one that play is about to enter.
      const bool isOfStart = from <= to ? start <= from && from < start + round : start < from && from <= start + round;
      add(start + at, start, i, isOfStart);
      // On the way back an event comes again: with length 2, one at 0.5 passes at 0.5 and 3.5.
      // Those at either end are met once a round.
      if (_wrap == WrapMode::PingPong && at > 0 && at < _length) add(start + round - at, start, i, isOfStart);
    }
  }
  std::stable_sort(passes.begin(), passes.end(), [&](const Pass& a, const Pass& b) {
    const auto left = std::pair(a.Time, a.Loop), right = std::pair(b.Time, b.Loop);
    return from <= to ? left < right : left > right;
  });
  for (const Pass& pass : passes) passed.push_back(_events[pass.Event]);
}
