/*
 * Works out rotations for limbs and constraints from plain numbers. SolveTwoBoneIK bends the
 * middle joint until the tip is as far from the root as the goal, swings the whole limb towards
 * it, turns the elbow to a hint and last sets the tip's rotation, through TwistLimitedSlerp when a
 * twist limit is given. Only rotations are written to the limb; its positions stay as they came
 * in.
 */
#include "game/characters/rig/limb_maths.h"

#include <algorithm>
#include <cmath>

#include "object/type.h"

TYPE(RigConstraints::Axis, "Vantor.Game.RigConstraints.Constraints.Axis") {
  type.Member("X", RigConstraints::Axis::X);
  type.Member("X_NEG", RigConstraints::Axis::X_NEG);
  type.Member("Y", RigConstraints::Axis::Y);
  type.Member("Y_NEG", RigConstraints::Axis::Y_NEG);
  type.Member("Z", RigConstraints::Axis::Z);
  type.Member("Z_NEG", RigConstraints::Axis::Z_NEG);
}
TYPE(RigConstraints::Axes, "Vantor.Game.RigConstraints.Constraints.Axes") {
  type.Field("X", &RigConstraints::Axes::X);
  type.Field("Y", &RigConstraints::Axes::Y);
  type.Field("Z", &RigConstraints::Axes::Z);
}

namespace {
constexpr float ShortestBone = 1e-5f;
constexpr float FlatLimb = 1e-8f;  // squared: upper and lower bone lie in one line
constexpr float SmallTurn = 37;    // no limit stops a turn below this, in degrees

float SquaredLength(Vec3 v) { return glm::dot(v, v); }

// Dividing by the squared length lets the normal have a length other than 1; for a zero normal v
// comes back as it is.
Vec3 OntoPlane(Vec3 v, Vec3 normal) {
  const float squared = SquaredLength(normal);
  return squared > 0 ? v - normal * (glm::dot(v, normal) / squared) : v;
}

float SignedAngle(Vec3 from, Vec3 to, Vec3 about) {
  const float lengths = std::sqrt(SquaredLength(from) * SquaredLength(to));
  if (lengths < 1e-15f) return 0;
  const float angle = glm::degrees(std::acos(std::clamp(glm::dot(from, to) / lengths, -1.0f, 1.0f)));
  return glm::dot(about, glm::cross(from, to)) < 0 ? -angle : angle;
}

// A hinge's axis, perpendicular to both bones; for a straight limb the hint or the way to the goal decides.
Vec3 BendAxis(Vec3 upper, Vec3 lower, Vec3 reach, std::optional<Vec3> toHint) {
  Vec3 axis = glm::cross(upper, lower);
  if (SquaredLength(axis) < FlatLimb) axis = toHint ? glm::cross(*toHint, lower) : Vec3();
  if (SquaredLength(axis) < FlatLimb) axis = glm::cross(reach, lower);
  // Not chosen to fit the limb, only there so that normalize does not get a zero vector.
  if (SquaredLength(axis) < FlatLimb) axis = {0, 1, 0};
  return glm::normalize(axis);
}
}  // namespace

Vec3 RigConstraints::Direction(Axis axis) {
  constexpr Vec3 Directions[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0}, {0, -1, 0}, {0, 0, 1}, {0, 0, -1}};
  return Directions[size_t(axis)];
}

Vec3 RigConstraints::Axes::Choose(Vec3 where, Vec3 elsewhere) const {
  return {X ? where.x : elsewhere.x, Y ? where.y : elsewhere.y, Z ? where.z : elsewhere.z};
}

Quat RigConstraints::Blend(Quat from, Quat to, float ratio) {
  if (ratio <= 0) return from;
  ratio = std::min(ratio, 1.0f);
  return glm::normalize(from * (1 - ratio) + (glm::dot(from, to) < 0 ? -to : to) * ratio);
}

Quat TwistLimitedSlerp::Slerp(Quat from, Quat to, float ratio, const Limits& limits) {
  const Quat direct = glm::slerp(from, to, std::clamp(ratio, 0.0f, 1.0f));
  const float angle = AngleBetween(from, to);
  if (angle < SmallTurn) return direct;

  using RigConstraints::Axis;
  const bool isAboutY = limits.Forward == Axis::Y || limits.Forward == Axis::Y_NEG;
  // A direction along Forward would not show any twist, so Y gives way to X there.
  const Vec3 up = isAboutY ? Vec3(1, 0, 0) : Vec3(0, 1, 0);
  const Vec3 about = limits.Reference * RigConstraints::Direction(limits.Forward), straight = limits.Reference * up;
  const auto twist = [&](Quat rotation) { return SignedAngle(straight, OntoPlane(rotation * up, about), about); };
  // Brings a difference into -180 to 180: from 170 to -170 is 20, not -340.
  const auto way = [](float start, float end) { return std::remainder(end - start, 360.0f); };
  // The halfway rotation shows which way the twist goes, which start and end alone leave open.
  const float start = twist(from), middle = twist(glm::slerp(from, to, 0.5f));
  const float first = way(start, middle);
  float second = way(middle, twist(to));
  // A first half of 100 and a second of -170 become 100 and 190, 290 in all.
  if (first * second < 0) second += first >= 0 ? 360.0f : -360.0f;  // both halves turn the same way
  const float total = start + first + second;
  if (total >= limits.MinLimit && total <= limits.MaxLimit) return direct;
  // For 90 degrees and a ratio of 1 the factor is -3: 270 degrees backwards to the same rotation.
  // The angle is at least SmallTurn here, so it can be divided by.
  return glm::slerp(from, to, -(360 - angle) / angle * ratio);  // the other way round
}

float AnimationRuntimeUtils::TriangleAngle(float aLen, float aLen1, float aLen2) {
  // The law of cosines: sides 5, 3 and 4 give 0, a right angle. A first side longer than the other
  // two together is clamped to a straight limb. aLen1 and aLen2 must not be 0.
  const float cosine = (aLen1 * aLen1 + aLen2 * aLen2 - aLen * aLen) / (aLen1 * aLen2) * 0.5f;
  return std::acos(std::clamp(cosine, -1.0f, 1.0f));
}

float AnimationRuntimeUtils::GetSnapRotationWeight(float rotationWeight, float& rotationSnapThreshold) {
  const float last = rotationSnapThreshold;
  // From a threshold of 0, the weights 0.3, 0.2, 0.2, 0.25 answer 1, 0, 0, 1: a held weight
  // repeats the last answer.
  const bool isOff = last <= 0 ? rotationWeight <= -last : rotationWeight < last;
  rotationSnapThreshold = isOff ? -rotationWeight : rotationWeight;
  return isOff ? 0 : 1;
}

void AnimationRuntimeUtils::SolveTwoBoneIK(Limb& limb, const LimbGoal& goal) {
  const Vec3 root = limb.Root.Position;
  const Vec3 upper = limb.Mid.Position - root, lower = limb.Tip.Position - limb.Mid.Position;
  const float upperLength = glm::length(upper), lowerLength = glm::length(lower);
  if (upperLength < ShortestBone || lowerLength < ShortestBone) return;
  const std::optional<Vec3> toHint = goal.Hint && goal.HintWeight > 0 ? std::optional(*goal.Hint - root) : std::nullopt;

  const Vec3 toGoal = goal.Position - root;
  // Bones of 3 and 4 reach 5.6 at 0.8, so a goal 10 away is drawn in to 5.6.
  const float limit = (upperLength + lowerLength) * goal.ClampTargetDistance;
  const Vec3 clamped = root + Normalized(toGoal) * std::min(glm::length(toGoal), limit);
  const float positionWeight = std::clamp(goal.PositionWeight, 0.0f, 1.0f);
  const Vec3 reach = glm::mix(limb.Tip.Position, clamped, positionWeight) - root;

  // The middle opens or closes until the tip is as far away as the goal, then all of it points there.
  const float before = TriangleAngle(glm::length(limb.Tip.Position - root), upperLength, lowerLength);
  const float after = TriangleAngle(glm::length(reach), upperLength, lowerLength);
  // Opening from 90 to 120 degrees gives a turn of -30, as a positive one about the axis folds the
  // limb.
  const Quat bend = glm::angleAxis(before - after, BendAxis(upper, lower, reach, toHint));
  const Vec3 bent = upper + bend * lower;
  const Quat swing = TurnBetween(bent, reach);
  limb.Root.Rotation = swing * limb.Root.Rotation;
  limb.Mid.Rotation = swing * bend * limb.Mid.Rotation;
  const Quat tip = swing * bend * limb.Tip.Rotation;

  if (toHint && SquaredLength(bent) > 0) {
    // A turn about the line from root to tip moves the elbow and leaves the tip in place.
    const Vec3 line = swing * bent;
    const Vec3 elbow = OntoPlane(swing * upper, line), wanted = OntoPlane(*toHint, line);
    const float length = upperLength + lowerLength;
    // A nearly straight limb has no clear elbow side; when it stands out by less than about 3
    // percent of the length, the hint is ignored.
    if (SquaredLength(elbow) > length * length * 0.001f && SquaredLength(wanted) > 0) {
      const Quat whole = TurnBetween(elbow, wanted);
      // Scaling only the vector part and normalizing gives a part of the turn: at weight 0.5, 90
      // degrees become about 53.
      const Quat turn = glm::normalize(Quat(whole.w, Vec3(whole.x, whole.y, whole.z) * goal.HintWeight));
      limb.Root.Rotation = turn * limb.Root.Rotation;
      limb.Mid.Rotation = turn * limb.Mid.Rotation;
    }
  }
  limb.Tip.Rotation = goal.Twist ? TwistLimitedSlerp::Slerp(tip, goal.Rotation, goal.RotationWeight, *goal.Twist)
                                 : glm::slerp(tip, goal.Rotation, std::clamp(goal.RotationWeight, 0.0f, 1.0f));
}
