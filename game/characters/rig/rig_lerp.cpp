#include "game/characters/rig/rig_lerp.h"

#include <algorithm>

#include "game/characters/rig/bone_delta_map.h"
#include "object/type.h"
#include "scene/scene_object.h"

TYPE(RigLerp, "Vantor.Game.RigConstraints.RigLerp") {
  type.Base<RigConstraint>();
  type.Field("SourceRoot", &RigLerp::SourceRoot);
  type.Field("TargetRoot", &RigLerp::TargetRoot);
  type.Field("LocalPositionLerp", &RigLerp::LocalPositionLerp);
  type.Field("LocalRotationLerp", &RigLerp::LocalRotationLerp);
  type.Field("BoneMap", &RigLerp::BoneMap);
}

namespace {
// What else hangs on a bone, such as a held thing, has no partner.
template <class Act>
void ForEachPairBelow(SceneObject& source, SceneObject& target, const Act& act) {
  const std::vector<Ref<SceneObject>> bones = source.Children(), goals = target.Children();
  for (size_t i = 0; i < std::min(bones.size(), goals.size()); ++i) {
    act(bones[i], goals[i]);
    ForEachPairBelow(*bones[i], *goals[i], act);
  }
}
}  // namespace

void RigLerp::CollectBones(std::vector<Ref<SceneObject>>& bones) const {
  ForEachPairBelow(*SourceRoot, *TargetRoot, [&](const Ref<SceneObject>& bone, auto&) { bones.push_back(bone); });
}

void RigLerp::Measure() {
  _pairs.clear();
  ForEachPairBelow(*SourceRoot, *TargetRoot, [&](auto& bone, auto& goal) { _pairs.push_back({bone, goal}); });
}

void RigLerp::Solve(float weight, float) {
  if (weight <= 0) return;
  const float move = std::clamp(weight * LocalPositionLerp, 0.0f, 1.0f);
  const float turn = std::clamp(weight * LocalRotationLerp, 0.0f, 1.0f);
  for (const auto& [bone, goal] : _pairs) {
    if (!bone || !goal) continue;
    const DeltaTransform* delta = BoneMap && !BypassBoneMap ? BoneMap->TryGetDelta(goal->Name()) : nullptr;
    const Pose pose = delta ? delta->AddTo(goal->LocalPose()) : goal->LocalPose();
    bone->SetLocalPosition(glm::mix(bone->LocalPosition(), pose.Position, move));
    bone->SetLocalRotation(glm::slerp(bone->LocalRotation(), pose.Rotation, turn));
  }
}
