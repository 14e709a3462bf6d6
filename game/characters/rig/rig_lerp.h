#pragma once
// Bends the bones below one object towards the pose of those below another: fingers that close round what is held. They
// are paired by their places in the two trees.
#include "animation/rig.h"
#include "assets/asset.h"

class BoneDeltaMapAsset;

class RigLerp : public RigConstraint {
 public:
  Ref<SceneObject> SourceRoot, TargetRoot;
  float LocalPositionLerp = 1, LocalRotationLerp = 1;  // parts of its weight
  Handle<BoneDeltaMapAsset> BoneMap;  // for goals that belong to a doll of another build, by their names
  bool BypassBoneMap = false;         // they are of the same build for now

  bool IsValid() const override { return SourceRoot && TargetRoot; }
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override;
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  struct Pair {
    Ref<SceneObject> Bone, Goal;
  };
  std::vector<Pair> _pairs;
};
