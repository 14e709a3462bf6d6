#pragma once
// Rigs: constraints that correct the pose after the clips of a frame.
//
//   RigStack& stack = animatorObject.AddComponent<RigStack>();
//   for (const Ref<Rig>& rig : rigObject.GetAllBelow<Rig>()) stack.Layers.push_back({rig});
//   stack.Build();
//
// All bones that constraints write return to their rest pose before each step, so nothing adds up.
#include <vector>

#include "animation/shown_poses.h"
#include "object/event.h"
#include "scene/component.h"

struct WeightedTransform {
  Ref<SceneObject> Transform;
  float Weight = 1;  // clips reach it as "Sources[0]"
};

class RigConstraint : public Component {
 public:
  float Weight = 1;
  virtual bool IsValid() const = 0;                                     // complete enough to run
  virtual void CollectBones(std::vector<Ref<SceneObject>>&) const = 0;  // what it writes
  virtual void Measure() {}                                             // called by Build, with everything at rest
  // In the order of the tree: it sees what earlier ones wrote. A weight of 0 must leave every bone as it is.
  virtual void Solve(float weight, float seconds) = 0;

 private:
  DESCRIBED;
};

// Weighs all constraints that lie below it.
class Rig : public Component {
 public:
  float Weight = 1;
};

struct RigLayer {
  Ref<Rig> Source;
  bool Active = true;
};

// Stands on the animator's object and runs its rigs, layer by layer.
class RigStack : public Component {
 public:
  std::vector<RigLayer> Layers;
  void Build();  // after layers, constraints or what they refer to have changed
  void Clear();  // the bones stand as the clips alone have put them

  static Event<Ref<RigStack>> Added, Removed;

 protected:
  void OnEnabled() override;    // builds
  void OnDisabled() override;   // clears
  void OnDestroyed() override;  // clears

 private:
  DESCRIBED;
  friend class Animator;
  friend struct AnimationSteps;
  struct Bone {
    Ref<SceneObject> Object, Parent;
    Pose Rest, Played;  // Played: by the clips alone, in the last step
    bool IsUsed = false;
    bool IsInPlace() const { return Object && Object->Parent() == Parent; }  // else it belongs to others
    bool IsWritten() const { return IsUsed && IsInPlace(); }
  };
  struct Part {
    Ref<Rig> Source;
    Ref<RigConstraint> Constraint;
  };
  void Use(SceneObject& object, ShownPoses& shown);  // puts it at rest
  void Rest();
  void Solve(float seconds);

  std::vector<Bone> _bones;  // those of earlier builds keep their first rest pose
  std::vector<Part> _parts;
  bool _isSolved = false;  // since the bones were last put at rest
};
