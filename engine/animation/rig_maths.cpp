/*
 * Holds the sums for a weighted mean of poses and a solver that works on bare points, so that
 * callers turn the results into bone rotations themselves.
 */
#include "animation/rig_maths.h"

void PoseMean::Add(Vec3 position, Quat rotation, float weight) {
  // Written this way round, it turns away NaN as well.
  if (!(weight > 0)) return;
  _position += position * weight;
  // A quaternion and its negative are the same turn; with signs mixed they would cancel out in the
  // sum.
  _rotation += rotation * (glm::dot(_rotation, rotation) < 0 ? -weight : weight);
  _weight += weight;
}

bool ReachWithChain(std::span<Vec3> points, std::span<const float> lengths, Vec3 target, float tolerance,
                    float maxReach, int maxIterations) {
  const auto squared = [](Vec3 v) { return glm::dot(v, v); };
  const size_t last = points.size() - 1;
  const auto follow = [&](size_t next, size_t known, size_t length) {
    points[next] = points[known] + Normalized(points[next] - points[known]) * lengths[length];
  };
  if (squared(target - points[0]) > maxReach * maxReach) {
    const Vec3 direction = Normalized(target - points[0]);
    for (size_t i = 0; i < last; ++i) points[i + 1] = points[i] + direction * lengths[i];
    return true;
  }
  // False tells the caller that no bone needs turning.
  if (squared(target - points[last]) <= tolerance * tolerance) return false;
  const Vec3 root = points[0];
  for (int i = 0; i < maxIterations; ++i) {  // from the target back to the root, and forwards again
    points[last] = target;
    for (size_t link = last; link-- > 0;) follow(link, link + 1, link);
    points[0] = root;
    // This pass comes last, so root and distances hold even when the iterations run out short of
    // the target.
    for (size_t link = 0; link < last; ++link) follow(link + 1, link, link);
    if (squared(target - points[last]) <= tolerance * tolerance) break;
  }
  return true;
}
