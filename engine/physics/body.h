#pragma once
// Body: marks the object that moves as one, with all colliders below it up to the next body.
//
// Kinematic means at rest, or carried by something else; dynamic means in a hand, or falling. Nothing moves a body but
// its transform and MoveTo.
#include <optional>

#include "scene/component.h"

class Collider;

class Body : public Component {
  DESCRIBED;

 public:
  bool IsKinematic() const { return _isKinematic; }
  void SetKinematic(bool isKinematic);  // all its contacts end and begin anew in the next step

  bool Frozen = false;         // MoveTo does nothing
  void MoveTo(Vec3 position);  // in this physics step, or in the next; the last call wins

  // It has stood still since the previous step. A new one sleeps until it moves after its first step.
  bool IsAsleep() const;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  friend class ColliderWorld;
  friend class Simulation;
  void NoticePose();
  template <class F>
  void ForEachCollider(F change) const;

  bool _isKinematic = false;
  Pose _seenPose;
  uint32_t _firstStep = 0, _lastMove = 0;  // steps are counted from 1
  std::optional<Vec3> _wantedPosition;
};

// The record of a link between two bodies: it stands on the attached one and never moves anything.
class FixedJoint : public Component {
  DESCRIBED;

 public:
  Ref<Body> Connected;
  void Break(float force);  // after the next contacts the object's IJointListeners hear of it, then the joint is gone
};
