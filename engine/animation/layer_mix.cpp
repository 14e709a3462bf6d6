#include "animation/layer_mix.h"

#include <algorithm>

namespace {
template <class T>
void Reset(std::vector<T>& sums, std::vector<float>& weights, size_t count, T nothing) {
  sums.assign(count, nothing);
  weights.assign(count, 0);
}

// Calls `take(track, value)` for each track, between the two frames around a moment.
template <class T, class F>
void ForEachValue(const SampledTracks<T>& tracks, size_t frame, float share, F&& take) {
  const size_t changing = tracks.ChangingCount();
  const T* from = tracks.Frames.data() + frame * changing;
  const T* to = share > 0 ? from + changing : from;
  for (size_t i = 0; i < changing; ++i) take(i, from[i] * (1 - share) + to[i] * share);
  for (size_t i = changing; i < tracks.Targets.size(); ++i) take(i, tracks.Still[i - changing]);
}
template <class T>
const T& First(const SampledTracks<T>& tracks, size_t track) {
  const size_t changing = tracks.ChangingCount();
  return track < changing ? tracks.Frames[track] : tracks.Still[track - changing];
}

void AddRotation(Quat& sum, const Quat& rotation, float weight) {
  sum += rotation * (glm::dot(sum, rotation) < 0 ? -weight : weight);
}

float ValueAt(const SteppedTrack& steps, float time) {
  const auto next = std::upper_bound(steps.Times.begin(), steps.Times.end(), time);
  return steps.Values[next == steps.Times.begin() ? 0 : size_t(next - steps.Times.begin()) - 1];
}
}  // namespace

void LayerMix::Clear(const ClipSet& set) {
  Reset(_rotations, _rotationWeights, set.Bones.size(), Quat(0, 0, 0, 0));
  if (std::exchange(_hasVectors, false) || _vectors.size() != 2 * set.Bones.size())
    Reset(_vectors, _vectorWeights, 2 * set.Bones.size(), Vec3());
  Reset(_numbers, _numberWeights, set.Numbers.size(), 0.0f);
}

void LayerMix::Add(const ClipSet& set, size_t clip, float place, float weight, bool isDifference) {
  if (!(weight > 0) || clip >= set.Clips.size() || !set.Clips[clip]) return;
  isDifference ? AddTracks<true>(set, clip, place, weight) : AddTracks<false>(set, clip, place, weight);
}

template <bool IsDifference>
void LayerMix::AddTracks(const ClipSet& set, size_t clip, float place, float weight) {
  const ClipTracks& tracks = set.Clips[clip]->Tracks();
  const ClipSet::Use& use = set.Uses[clip];
  const float length = set.Clips[clip]->Length();
  const float at = length > 0 ? place / length * float(tracks.FrameCount - 1) : 0;
  const size_t frame = std::min(size_t(at), size_t(tracks.FrameCount - 1));
  const float share = frame + 1 < size_t(tracks.FrameCount) ? at - float(frame) : 0;

  ForEachValue(tracks.Rotations, frame, share, [&](size_t track, const Quat& value) {
    const size_t bone = use.Rotations[track];
    AddRotation(_rotations[bone], IsDifference ? glm::conjugate(First(tracks.Rotations, track)) * value : value,
                weight);
    _rotationWeights[bone] += weight;
  });
  _hasVectors |= !tracks.Vectors.Targets.empty();
  ForEachValue(tracks.Vectors, frame, share, [&](size_t track, const Vec3& value) {
    const size_t vector = use.Vectors[track];
    const Vec3 first = IsDifference ? First(tracks.Vectors, track) : Vec3();
    const bool isScale = vector & 1;
    _vectors[vector] += (IsDifference && isScale ? DivideOr(value, first, Vec3(1)) : value - first) * weight;
    _vectorWeights[vector] += weight;
  });
  const auto addNumber = [&](size_t number, float value) {
    _numbers[number] += value * weight;
    _numberWeights[number] += weight;
  };
  ForEachValue(tracks.Numbers, frame, share, [&](size_t track, float value) {
    addNumber(use.Numbers[track], IsDifference ? value - First(tracks.Numbers, track) : value);
  });
  for (size_t i = 0; i < tracks.Steps.size(); ++i) {
    const SteppedTrack& steps = tracks.Steps[i];
    addNumber(use.Steps[i], ValueAt(steps, place) - (IsDifference ? steps.Values[0] : 0));
  }
}

void LayerMix::Add(const LayerMix& other, float weight) {
  _hasVectors |= other._hasVectors;
  for (size_t i = 0; i < _rotations.size(); ++i) {
    AddRotation(_rotations[i], other._rotations[i], weight);
    _rotationWeights[i] += other._rotationWeights[i] * weight;
  }
  for (size_t i = 0; i < _vectors.size(); ++i) {
    _vectors[i] += other._vectors[i] * weight;
    _vectorWeights[i] += other._vectorWeights[i] * weight;
  }
  for (size_t i = 0; i < _numbers.size(); ++i) {
    _numbers[i] += other._numbers[i] * weight;
    _numberWeights[i] += other._numberWeights[i] * weight;
  }
}

void LayerMix::LayOver(Picture below, float weight, const ClipSet::Mask* mask) const {
  const auto share = [&](float sum) { return std::min(sum, 1.0f) * weight; };
  for (size_t i = 0; i < _rotations.size(); ++i) {
    if (mask && !mask->Bones[i]) continue;
    Pose& pose = below.Bones[i];
    if (const float sum = _rotationWeights[i]; sum > 0) {
      Quat mean = glm::normalize(_rotations[i]);
      if (const float part = share(sum); part < 0.9999f) {
        if (glm::dot(pose.Rotation, mean) < 0) mean = -mean;
        mean = glm::normalize(pose.Rotation * (1 - part) + mean * part);
      }
      pose.Rotation = mean;
    }
    if (!_hasVectors) continue;
    const auto layVector = [&](Vec3& value, size_t vector) {
      const float sum = _vectorWeights[vector];
      if (sum > 0) value += (_vectors[vector] / sum - value) * share(sum);
    };
    layVector(pose.Position, 2 * i);
    layVector(pose.Scale, 2 * i + 1);
  }
  for (size_t i = 0; i < _numbers.size(); ++i) {
    const float sum = _numberWeights[i];
    if (sum > 0 && (!mask || mask->Numbers[i])) below.Numbers[i] += (_numbers[i] / sum - below.Numbers[i]) * share(sum);
  }
}

void LayerMix::AddDifferenceTo(Picture below, float weight, const ClipSet::Mask* mask) const {
  for (size_t i = 0; i < _rotations.size(); ++i) {
    if (mask && !mask->Bones[i]) continue;
    Pose& pose = below.Bones[i];
    if (const float sum = _rotationWeights[i]; sum > 0) {
      const float part = std::min(sum, 1.0f) * weight;
      const Quat turn = _rotations[i].w < 0 ? -_rotations[i] : _rotations[i];
      pose.Rotation = glm::normalize(pose.Rotation * (Quat() * (1 - part) + turn * (part / sum)));
    }
    pose.Position += _vectors[2 * i] * weight;
    if (const float sum = _vectorWeights[2 * i + 1]; sum > 0)
      pose.Scale *= glm::mix(Vec3(1), _vectors[2 * i + 1] / sum, std::min(sum, 1.0f) * weight);
  }
  for (size_t i = 0; i < _numbers.size(); ++i)
    if (!mask || mask->Numbers[i]) below.Numbers[i] += _numbers[i] * weight;
}
