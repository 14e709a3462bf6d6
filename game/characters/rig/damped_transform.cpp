/*
 * Makes a bone trail behind a source with a lag set by damping. Measure, which has to run first,
 * stores where the bone stands relative to the source at rest. Solve then blends the played pose
 * with that attached place by weight, lets Follow move _shown towards it in short steps, and
 * writes the result to the bone. _shown carries the lagging pose from one frame to the next.
 */
#include "game/characters/rig/damped_transform.h"

#include <algorithm>

#include "object/type.h"
#include "scene/scene_object.h"

TYPE(DampedTransform, "Vantor.Game.RigConstraints.Constraints.DampedTransform") {
  type.Base<RigConstraint>();
  type.Field("ConstrainedObject", &DampedTransform::ConstrainedObject);
  type.Field("SourceObject", &DampedTransform::SourceObject);
  type.Field("DampPosition", &DampedTransform::DampPosition).NonNegative();
  type.Field("DampRotation", &DampedTransform::DampRotation).NonNegative();
  type.Field("MaintainAim", &DampedTransform::MaintainAim);
  type.Field("MaintainLength", &DampedTransform::MaintainLength);
  type.Field("MaintainAnimation", &DampedTransform::MaintainAnimation);
  type.Field("ClampObject", &DampedTransform::ClampObject);
  type.Field("ClampDirection", &DampedTransform::ClampDirection);
}

namespace {
constexpr float LongestStep = 1 / 30.0f;  // seconds
constexpr float FollowingPerSecond = 40;

// Squared, so damping 0.5 leaves 0.25. A full step is 40 / 30 = 1.33, which then closes a third of
// the gap.
float Looseness(float damping) {
  const float free = 1 - std::clamp(damping, 0.0f, 1.0f);
  return free * free;
}
}  // namespace

// Where it stands below its source is read from the tree, which knows it even while a doll is shrunk to nothing.
void DampedTransform::Measure() {
  _isShown = false;
  _restPosition = ConstrainedObject->LocalPosition();
  _restRotation = ConstrainedObject->LocalRotation();
  _atRest = ConstrainedObject->LocalPose();
  Ref<SceneObject> above = ConstrainedObject->Parent();
  for (; above && above != SourceObject; above = above->Parent()) _atRest = above->LocalPose() * _atRest;
  // The climb passed the top without meeting the source, so what it gathered is replaced by a
  // comparison in the world.
  if (!above) {
    const Pose source = SourceObject->WorldPose();
    _atRest = {source.ToLocal(ConstrainedObject->Position()),
               glm::conjugate(source.Rotation) * ConstrainedObject->Rotation()};
  }
  _aim = MaintainAim ? Normalized(glm::conjugate(_atRest.Rotation) * -_atRest.Position) : Vec3();
}

void DampedTransform::Solve(float weight, float seconds) {
  const Pose played = ConstrainedObject->WorldPose();
  if (!std::exchange(_isShown, true)) _shown = played;
  // Starting over from the played pose keeps the bone from jumping back to an old place when the
  // weight returns.
  if (weight <= 0 || !(seconds > 0)) {
    _shown = played;
    return;
  }
  const Pose local = ConstrainedObject->LocalPose(), source = SourceObject->WorldPose();
  const Pose attached = source * _atRest;
  const Pose goal{glm::mix(played.Position, attached.Position, weight),
                  RigConstraints::Blend(played.Rotation, attached.Rotation, weight)};
  // At damping 0 a frame of 0.05 s taken at once would move by 2, twice the gap; it is split into
  // 1.33 and 0.67.
  for (float left = seconds; left > 0; left -= LongestStep)
    Follow(goal, source, std::min(left, LongestStep) * FollowingPerSecond);

  ConstrainedObject->SetPosition(_shown.Position);
  ConstrainedObject->SetRotation(_shown.Rotation);
  if (!MaintainAnimation) return;
  // What clips changed since rest goes onto the bone and not into _shown, so it does not pile up
  // over frames: rest at 2 and played at 2.5 adds 0.5.
  ConstrainedObject->SetLocalPosition(ConstrainedObject->LocalPosition() + local.Position - _restPosition);
  ConstrainedObject->SetLocalRotation(
      glm::normalize(ConstrainedObject->LocalRotation() * glm::conjugate(_restRotation) * local.Rotation));
}

void DampedTransform::Follow(const Pose& goal, const Pose& source, float step) {
  _shown.Position += (goal.Position - _shown.Position) * Looseness(DampPosition) * step;
  _shown.Rotation = RigConstraints::Blend(_shown.Rotation, goal.Rotation, Looseness(DampRotation) * step);
  const Vec3 toSource = source.Position - _shown.Position;
  const Vec3 aim = _shown.Rotation * _aim;
  // A source exactly behind it gives no axis to turn about.
  if (const Vec3 axis = Normalized(glm::cross(aim, toSource)); axis != Vec3())
    _shown.Rotation = glm::normalize(TurnBetween(aim, toSource) * _shown.Rotation);
  if (ClampObject) {
    const Vec3 normal = ClampObject->Rotation() * RigConstraints::Direction(ClampDirection);
    const float above = glm::dot(normal, _shown.Position - ClampObject->Position());
    // above is negative here: at -0.2 the bone moves 0.2 along the normal, onto the plane.
    if (above < 0) _shown.Position -= normal * above;
  }
  // Length 2 and distance 5 move it 0.6 of the way, leaving 2. A source shrunk to nothing gives
  // length 0 and skips this.
  const float length = glm::length(source.Scale * _atRest.Position), distance = glm::length(toSource);
  if (MaintainLength && length > 0 && distance > length) _shown.Position += toSource * (1 - length / distance);
}
