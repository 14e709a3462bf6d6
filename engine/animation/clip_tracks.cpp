/*
 * Resamples keyed tracks into evenly spaced frames. Sample looks up each frame's time with
 * PlaceAmong, mixes the two keys it names and hands the row of samples to Add, which parts still
 * tracks from changing ones. After the last track, Interleave lays the changing ones out frame by
 * frame. Numbers that jump bypass this and keep their own keys.
 */
#include "animation/clip_tracks.h"

#include <algorithm>
#include <cmath>

namespace {
Quat ToQuat(const Vec4& v) { return Quat(v.w, v.x, v.y, v.z); }

struct KeyPlace {
  size_t From, To;
  float Share;
};
// Needs ascending times. Before the first key and after the last the nearest one holds, and a
// stepped track holds the key last reached. With keys at 0 and 0.4, time 0.1 gives keys 0 and 1
// and a share of 0.25.
KeyPlace PlaceAmong(const KeyTrack& track, float time) {
  const size_t next = size_t(std::upper_bound(track.Times.begin(), track.Times.end(), time) - track.Times.begin());
  if (next == 0) return {0, 0, 0};
  if (next == track.Times.size() || track.IsStepped) return {next - 1, next - 1, 0};
  const float span = track.Times[next] - track.Times[next - 1];
  return {next - 1, next, span > 0 ? (time - track.Times[next - 1]) / span : 1};
}

// Neighbours lie in the same half, so that samples can be mixed number by number.
template <class T>
void Add(SampledTracks<T>& tracks, uint16_t target, const std::vector<T>& samples,
         std::vector<std::vector<T>>& changing) {
  const bool isStill = std::all_of(samples.begin(), samples.end(), [&](const T& one) { return one == samples[0]; });
  if (isStill) {
    tracks.Targets.push_back(target);
    tracks.Still.push_back(samples[0]);
  } else {
    // Goes in behind the changing targets but before the still ones, so that Targets matches first
    // the columns of Frames, then Still: 3 changing, 5 still, then 7 changing gives 3, 7, 5.
    tracks.Targets.insert(tracks.Targets.begin() + ptrdiff_t(changing.size()), target);
    changing.push_back(samples);
  }
}

template <class T>
void Interleave(SampledTracks<T>& tracks, size_t frames, const std::vector<std::vector<T>>& changing) {
  tracks.Frames.reserve(frames * changing.size());
  for (size_t frame = 0; frame < frames; ++frame)
    for (const std::vector<T>& track : changing) tracks.Frames.push_back(track[frame]);
}
}  // namespace

ClipTracks ClipTracks::Sample(float length, const std::vector<KeyTrack>& tracks) {
  ClipTracks clip;
  // A length of 0.41 is 12.3 steps, so it gets 13 steps and 14 frames, the last exactly at the
  // end. The 0.01 keeps a tiny rounding error from adding a frame.
  clip.FrameCount = length > 0 ? int(std::ceil(length * SamplesPerSecond - 0.01f)) + 1 : 1;
  const size_t frames = size_t(clip.FrameCount);
  const auto timeOf = [&](size_t frame) { return frames > 1 ? length * float(frame) / float(frames - 1) : 0; };
  std::vector<std::vector<Quat>> rotations;
  std::vector<std::vector<Vec3>> vectors;
  std::vector<std::vector<float>> numbers;
  for (const KeyTrack& track : tracks) {
    // PlaceAmong would answer with key 0, which an empty track lacks.
    if (track.Times.empty()) continue;
    const auto target = uint16_t(clip.Targets.size());
    clip.Targets.push_back(track.Target);
    if (track.Target.What == ClipTarget::Rotation) {
      std::vector<Quat> samples(frames);
      for (size_t i = 0; i < frames; ++i) {
        const auto [from, to, share] = PlaceAmong(track, timeOf(i));
        samples[i] = glm::normalize(glm::slerp(ToQuat(track.Values[from]), ToQuat(track.Values[to]), share));
        // A quaternion and its negative are the same turn; comparing with the sample already
        // corrected carries the choice of sign along the whole track.
        if (i > 0 && glm::dot(samples[i], samples[i - 1]) < 0) samples[i] = -samples[i];
      }
      Add(clip.Rotations, target, samples, rotations);
    } else if (track.Target.IsNumber() && track.IsStepped) {
      // Sampled, a jump would be smeared between two frames; with its own times it stays exact.
      SteppedTrack steps{target, track.Times, {}};
      for (const Vec4& value : track.Values) steps.Values.push_back(value.x);
      clip.Steps.push_back(std::move(steps));
    } else {
      std::vector<Vec3> samples(frames);
      for (size_t i = 0; i < frames; ++i) {
        const auto [from, to, share] = PlaceAmong(track, timeOf(i));
        samples[i] = Vec3(glm::mix(track.Values[from], track.Values[to], share));
      }
      if (!track.Target.IsNumber()) {
        Add(clip.Vectors, target, samples, vectors);
        continue;
      }
      std::vector<float> single(frames);
      for (size_t i = 0; i < frames; ++i) single[i] = samples[i].x;
      Add(clip.Numbers, target, single, numbers);
    }
  }
  Interleave(clip.Rotations, frames, rotations);
  Interleave(clip.Vectors, frames, vectors);
  Interleave(clip.Numbers, frames, numbers);
  return clip;
}
