#pragma once
// What several constraints share.
#include <span>

#include "animation/rig.h"

// The weighted mean of places and turns, collected one by one.
class PoseMean {
 public:
  void Add(Vec3 position, Quat rotation, float weight);
  float Weight() const { return _weight; }
  Vec3 Position() const { return _position / _weight; }
  Quat Rotation() const { return glm::normalize(_rotation); }

 private:
  Vec3 _position;
  Quat _rotation{0, 0, 0, 0};
  float _weight = 0;
};

// Moves a chain of points so that the last one reaches the target, or points at it when it lies out of reach. The first
// one stays, and so do the distances. False if it was there already, within the tolerance.
bool ReachWithChain(std::span<Vec3> points, std::span<const float> lengths, Vec3 target, float tolerance,
                    float maxReach, int maxIterations);
