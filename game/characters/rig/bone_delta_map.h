#pragma once
// BoneDeltaMapAsset: how the bones of one skeleton stand apart from those of the same names in another, as made from
// two dolls of different build. It carries a pose of the one over to the other.
//
//   Handle<BoneDeltaMapAsset> map = BoneDeltaMapAsset::Create(*thin, *thick);
//   if (const DeltaTransform* delta = map->TryGetDelta("Arm_L_skn")) bone->SetLocalPose(delta->AddTo(pose));
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "data/text.h"
#include "scene/component.h"
#include "scene/pose.h"

class Authoring;

struct DeltaTransform {
  Vec3 DeltaPosition;
  Quat DeltaRotation;
  Vec3 DeltaScale{1, 1, 1};

  static DeltaTransform Between(const Pose& source, const Pose& destination);
  Pose AddTo(const Pose& pose) const;
  Pose SubtractFrom(const Pose& pose) const;
};

class BoneDeltaMapAsset : public Asset {
  DESCRIBED;

 public:
  // Of each bone that differs. Whatever only one of them has is left out.
  static Handle<BoneDeltaMapAsset> Create(const SceneObject& sourceRoot, const SceneObject& destinationRoot);
  const DeltaTransform* TryGetDelta(const std::string& bone) const;  // in any letter case; null if there is none

 private:
  struct ByName {
    bool operator()(const std::string& a, const std::string& b) const { return Upper(a) < Upper(b); }
  };
  std::map<std::string, DeltaTransform, ByName> _data;
};

// Gives a skeleton another build, in each frame after its clips, which find it as it was.
class BoneTransposer : public Component {
  DESCRIBED;

 public:
  Handle<BoneDeltaMapAsset> Map;
  Ref<SceneObject> RootBone;
  void AddDeltas();
  void SubtractDeltas();

 protected:
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;

 private:
  void Author(Authoring& authoring);
  std::vector<std::pair<Ref<SceneObject>, const DeltaTransform*>> _bones;  // those that the map has
  bool _hasAppliedDeltas = false;
};
