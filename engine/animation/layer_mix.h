#pragma once
// LayerMix: the weighted mean of several clips. What only some of them drive counts for their share.
#include "animation/clip_set.h"
#include "scene/pose.h"

class LayerMix {
 public:
  void Clear(const ClipSet& set);
  // The clip at that moment. As a difference: from its first frame.
  void Add(const ClipSet& set, size_t clip, float place, float weight, bool isDifference = false);
  void Add(const LayerMix& other, float weight);

  struct Picture {
    std::vector<Pose>& Bones;
    std::vector<float>& Numbers;
  };
  void LayOver(Picture below, float weight, const ClipSet::Mask* mask) const;
  void AddDifferenceTo(Picture below, float weight, const ClipSet::Mask* mask) const;

 private:
  template <bool IsDifference>
  void AddTracks(const ClipSet& set, size_t clip, float place, float weight);

  // Sums, and the sums of their weights. Vectors: position and scale of each bone.
  std::vector<Quat> _rotations;
  std::vector<Vec3> _vectors;
  std::vector<float> _numbers;
  std::vector<float> _rotationWeights, _vectorWeights, _numberWeights;
  bool _hasVectors = true;  // most clips only turn bones
};
