#pragma once
// Constraints of single objects, for props and garments: they run after all rigs, parents before their children.
#include <vector>

#include "animation/rig.h"

class TransformConstraint : public Component {
 public:
  std::vector<WeightedTransform> Sources;  // can be replaced at any time
  float Weight = 1;
  bool Active = true;

 protected:
  virtual void Solve() = 0;  // with at least one source
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  DESCRIBED;
  friend struct AnimationSteps;
  void Run();
};

// Turns its object's +z to the mean of its sources.
class AimConstraint : public TransformConstraint {
 public:
  Vec3 RotationOffset;  // degrees, about its own axes afterwards

 private:
  DESCRIBED;
  void Solve() override;
};

// Carries its object along as its sources move, in the place that it had to them when it woke. That stays the same when
// sources are replaced, as by the bones of another body.
class ParentConstraint : public TransformConstraint {
 private:
  DESCRIBED;
  void OnWake() override;
  void Solve() override;
  std::vector<Pose> _offsets;  // in the space of each source
};
