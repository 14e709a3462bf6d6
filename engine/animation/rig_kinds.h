#pragma once
// The constraints that any rig can use. What they refer to may be replaced, before Build, by the bones of another body.
#include "animation/curve.h"
#include "animation/rig.h"

// Between two poses.
class PoseBlend : public RigConstraint {
 public:
  Ref<SceneObject> Constrained, SourceA, SourceB;
  float PositionShare = 0.5f, RotationShare = 0.5f;  // 0: A, 1: B
  bool BlendsPosition = true, BlendsRotation = true;
  bool KeepsOffsets = false;  // to both, as they are at rest

  bool IsValid() const override { return Constrained && SourceA && SourceB; }
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override { bones.push_back(Constrained); }
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  Pose _offsetA, _offsetB;
};

// Bends all bones from root to tip so that the tip reaches the target.
class ChainReach : public RigConstraint {
 public:
  Ref<SceneObject> Root, Tip, Target;
  float BendWeight = 1, TipRotationWeight = 1;
  int Iterations = 15;
  float Tolerance = 0.0001f;  // metres
  bool KeepsOffset = false;   // of the tip to the target, as it is at rest

  bool IsValid() const override;
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override;
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  std::vector<Ref<SceneObject>> _bones;  // from the root
  std::vector<Vec3> _places;
  std::vector<float> _lengths;
  Pose _offset;
};

// Follows the weighted mean of several sources. Where their weights sum up to less than 1, the rest is its own pose.
class MeanConstraint : public RigConstraint {
 public:
  Ref<SceneObject> Constrained;
  std::vector<WeightedTransform> Sources;
  bool KeepsOffsets = false;  // to each source, as it is at rest

  bool IsValid() const override { return Constrained && !Sources.empty(); }
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override { bones.push_back(Constrained); }
  void Measure() override;
  void Solve(float weight, float seconds) override;

 protected:
  MeanConstraint(bool moves, bool turns) : _moves(moves), _turns(turns) {}

 private:
  DESCRIBED;
  bool _moves, _turns;
  std::vector<Pose> _offsets;
};
class MeanPose : public MeanConstraint {
 public:
  MeanPose() : MeanConstraint(true, true) {}
};
class MeanPosition : public MeanConstraint {
 public:
  MeanPosition() : MeanConstraint(true, false) {}
};
class MeanRotation : public MeanConstraint {
 public:
  MeanRotation() : MeanConstraint(false, true) {}
};

// Several objects of which one leads: the others follow it as if they were fixed to it.
class FollowChosen : public RigConstraint {
 public:
  std::vector<Ref<SceneObject>> Sources;
  int Leader = 0;  // another one needs another Build

  bool IsValid() const override { return Sources.size() > 1; }
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override;
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  std::vector<Pose> _rest;
};

// Puts a bone where a source or two numbers say.
class PoseOverride : public RigConstraint {
 public:
  enum class Space { World, Local, Added };  // Added: on top of its own local pose
  Ref<SceneObject> Constrained, Source;      // without a source the numbers count
  Vec3 Position, Rotation;                   // degrees
  Space In = Space::World;
  float PositionWeight = 1, RotationWeight = 1;

  bool IsValid() const override { return bool(Constrained); }
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override { bones.push_back(Constrained); }
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
};

// Turns the bones of a chain from one target's rotation to the other's, along a curve.
class TwistChain : public RigConstraint {
 public:
  Ref<SceneObject> Root, Tip, RootTarget, TipTarget;
  Curve Shares{{{0, 0, 1, 1}, {1, 1, 1, 1}}};  // from the share of the chain's length to that of the turn

  bool IsValid() const override;
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override;
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  struct Link {
    Ref<SceneObject> Bone;
    float Share;
    Quat Offset;
  };
  std::vector<Link> _links;
};

// Passes shares of a bone's twist on to others: a forearm that turns with its hand.
class TwistShare : public RigConstraint {
 public:
  Ref<SceneObject> Source;
  Axis About = Axis::X;                  // of the source
  std::vector<WeightedTransform> Nodes;  // -1 to 1

  bool IsValid() const override { return Source && !Nodes.empty(); }
  void CollectBones(std::vector<Ref<SceneObject>>& bones) const override;
  void Measure() override;
  void Solve(float weight, float seconds) override;

 private:
  DESCRIBED;
  Quat _rest;
};
