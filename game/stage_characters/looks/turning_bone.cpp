#include "game/stage_characters/looks/turning_bone.h"

#include <algorithm>

#include "object/type.h"

TYPE(TurningBone, "Vantor.VIX.Characters.Rig.TurningBone") {
  type.Field("FollowSpeed", &TurningBone::FollowSpeed).NonNegative();
  type.Field("LimitMin", &TurningBone::LimitMin);
  type.Field("LimitMax", &TurningBone::LimitMax);
  type.Field("Offset", &TurningBone::Offset);
}

Vec3 TurningBone::Limited(Quat axes, Vec3 direction) const {
  return axes * (glm::clamp(glm::conjugate(axes) * Normalized(direction), LimitMin, LimitMax) + Offset);
}

void TurningBone::Turn(Quat axes, Vec3 forward, Vec3 up, float seconds, float weight) {
  const Vec3 towards = Normalized(forward);
  if (towards == Vec3()) return;
  const Quat goal = glm::conjugate(axes) * LookRotation(towards, up);
  _turn = glm::slerp(_turn, goal, std::clamp(seconds * FollowSpeed, 0.0f, 1.0f));
  Bone->SetRotation(glm::slerp(Bone->Rotation(), axes * _turn, weight));
}
