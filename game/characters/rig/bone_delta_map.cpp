/*
 * Records how the local poses of bones with the same name differ between two skeletons, and lays
 * those differences over a live one. Create walks both trees and keeps a delta per differing bone;
 * at the start BoneTransposer pairs the bones from its root down with these deltas. From then on
 * OnLateUpdate adds them and the next OnUpdate takes them off, with _hasAppliedDeltas keeping the
 * two in turn.
 */
#include "game/characters/rig/bone_delta_map.h"

#include "authored/authoring.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(DeltaTransform, "Vantor.Game.Characters.Bones.Serialization.DeltaTransform") {
  type.Field("DeltaPosition", &DeltaTransform::DeltaPosition);
  type.Field("DeltaRotation", &DeltaTransform::DeltaRotation);
  type.Field("DeltaScale", &DeltaTransform::DeltaScale);
}
TYPE(BoneDeltaMapAsset, "Vantor.Game.Characters.Bones.Assets.BoneDeltaMapAsset") {
  type.Base<Asset>();
  type.Field("Data", &BoneDeltaMapAsset::_data);
}
TYPE(BoneTransposer, "Vantor.Game.Characters.Bones.Behaviours.BoneTransposer") {
  type.Base<Component>();
  type.Field("Map", &BoneTransposer::Map);
  type.Field("RootBone", &BoneTransposer::RootBone);
  type.Authoring(&BoneTransposer::Author);
}

namespace {
// A quaternion and its negative are the same turn; staying on the side of before spares later
// blends the long way round.
Quat Near(const Quat& rotation, const Quat& before) { return glm::dot(rotation, before) < 0 ? -rotation : rotation; }

template <class Act>
void ForEachBone(const SceneObject& root, const Act& act) {
  act(root);
  for (int i = 0; i < root.ChildCount(); ++i) ForEachBone(root.Child(i), act);
}

// The lengths are squared, so 1e-10 allows 1e-5 of movement; the dot of the rotations allows a
// turn of about 0.16 degrees.
bool IsAlike(const Pose& a, const Pose& b) {
  const Vec3 move = a.Position - b.Position, growth = a.Scale - b.Scale;
  return glm::dot(move, move) < 1e-10f && glm::dot(growth, growth) < 1e-10f &&
         glm::dot(a.Rotation, b.Rotation) > 0.999999f;
}
}  // namespace

DeltaTransform DeltaTransform::Between(const Pose& source, const Pose& destination) {
  return {destination.Position - source.Position, destination.Rotation * glm::inverse(source.Rotation),
          DivideOr(destination.Scale, source.Scale, Vec3(1))};
}
Pose DeltaTransform::AddTo(const Pose& pose) const {
  return {pose.Position + DeltaPosition, Near(DeltaRotation * pose.Rotation, pose.Rotation), pose.Scale * DeltaScale};
}
// The inverse goes on the left, where AddTo multiplied, or the pair would not cancel out.
Pose DeltaTransform::SubtractFrom(const Pose& pose) const {
  return {pose.Position - DeltaPosition, Near(glm::inverse(DeltaRotation) * pose.Rotation, pose.Rotation),
          DivideOr(pose.Scale, DeltaScale, pose.Scale)};
}

Handle<BoneDeltaMapAsset> BoneDeltaMapAsset::Create(const SceneObject& sourceRoot, const SceneObject& destinationRoot) {
  std::map<std::string, Pose, ByName> goals;
  ForEachBone(destinationRoot, [&](const SceneObject& bone) { goals[bone.Name()] = bone.LocalPose(); });
  const Handle<BoneDeltaMapAsset> map = MakeAsset<BoneDeltaMapAsset>();
  ForEachBone(sourceRoot, [&](const SceneObject& bone) {
    const auto goal = goals.find(bone.Name());
    if (goal != goals.end() && !IsAlike(bone.LocalPose(), goal->second))
      map->_data[bone.Name()] = DeltaTransform::Between(bone.LocalPose(), goal->second);
  });
  return map;
}

const DeltaTransform* BoneDeltaMapAsset::TryGetDelta(const std::string& bone) const {
  const auto found = _data.find(bone);
  return found == _data.end() ? nullptr : &found->second;
}

void BoneTransposer::Author(Authoring& authoring) {
  const auto skin = GetBelow<SkinnedMeshRenderer>(Inactive::Include);
  if (skin) authoring.Default(RootBone, skin->RootBone);
}

void BoneTransposer::OnStart() {
  if (!Map || !RootBone) return;
  ForEachBone(*RootBone, [&](const SceneObject& bone) {
    // The pointers lead into the map's own data, so changing Map after the start leaves _bones on
    // the old one.
    if (const DeltaTransform* delta = Map->TryGetDelta(bone.Name()))
      _bones.emplace_back(const_cast<SceneObject*>(&bone), delta);
  });
}

void BoneTransposer::OnUpdate() {
  // Without this a bone that no clip moves would drift: at 1 with a delta of 2 it shows 3, goes
  // back to 1 here, and would otherwise reach 5.
  if (std::exchange(_hasAppliedDeltas, false)) SubtractDeltas();
}
void BoneTransposer::OnLateUpdate() {
  if (!std::exchange(_hasAppliedDeltas, true)) AddDeltas();
}

// Neither this nor SubtractDeltas touches the flag, so an outside caller must pair the calls
// itself.
void BoneTransposer::AddDeltas() {
  for (const auto& [bone, delta] : _bones)
    if (bone) bone->SetLocalPose(delta->AddTo(bone->LocalPose()));
}
void BoneTransposer::SubtractDeltas() {
  for (const auto& [bone, delta] : _bones)
    if (bone) bone->SetLocalPose(delta->SubtractFrom(bone->LocalPose()));
}
