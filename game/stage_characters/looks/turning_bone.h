#pragma once
// TurningBone: a bone that turns towards something, in each frame a part of the way: head, eye and tuft of a doll.
#include "scene/scene_object.h"

struct TurningBone {
  float FollowSpeed = 2.5f;  // per second: what part of the way is left grows smaller
  // How far it may turn: the direction is kept within them, along the axes that it turns in.
  Vec3 LimitMin{-1, -1, -1}, LimitMax{1, 1, 1};
  Vec3 Offset;  // added after that: for one that is built askew

  Ref<SceneObject> Bone;

  // From now on it starts where the clips have put it. `axes`: the doll's turn, in which it remembers its own.
  void Restart(Quat axes) { _turn = glm::conjugate(axes) * Bone->Rotation(); }
  // `forward` and `up` are directions in the world.
  void Turn(Quat axes, Vec3 forward, Vec3 up, float seconds, float weight);
  // `direction` within the limits, which go by `axes`.
  Vec3 Limited(Quat axes, Vec3 direction) const;

 private:
  Quat _turn;
};
