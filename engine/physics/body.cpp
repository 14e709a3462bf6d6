#include "physics/body.h"

#include "object/type.h"
#include "physics/collider.h"
#include "physics/simulation.h"
#include "physics/world.h"

TYPE(Body, "Vantor.Engine.Body") {
  type.Base<Component>();
  type.Field("IsKinematic", &Body::IsKinematic, &Body::SetKinematic);
  type.Field("Frozen", &Body::Frozen);
}
TYPE(FixedJoint, "Vantor.Engine.FixedJoint") {
  type.Base<Component>();
  type.Field("Connected", &FixedJoint::Connected);
  type.Method("Break", &FixedJoint::Break);
}

template <class F>
void Body::ForEachCollider(F change) const {
  for (const Ref<Collider>& collider : GetAllBelow<Collider>(Inactive::Include))
    if (collider->AttachedBody() == Ref<const Body>(this)) change(*collider);
}

void Body::OnWake() {
  _firstStep = Simulation::Get().CurrentStep();
  ColliderWorld& world = ColliderWorld::Get();
  world.Watch(OwnObject());
  ForEachCollider([&](Collider& collider) { world.Changed(collider); });
}

void Body::OnDestroyed() {
  ForEachCollider([](Collider& collider) { ColliderWorld::Get().Changed(collider); });
}

void Body::SetKinematic(bool isKinematic) {
  if (_isKinematic == isKinematic) return;
  _isKinematic = isKinematic;
  if (_firstStep > 0) ForEachCollider([](Collider& collider) { ColliderWorld::Get().Restart(collider); });
}

void Body::MoveTo(Vec3 position) {
  if (!_wantedPosition) Simulation::Get().WantMove(*this);
  _wantedPosition = position;
}

void Body::NoticePose() {
  const Pose& pose = OwnObject().WorldPose();
  if (pose == _seenPose) return;
  _seenPose = pose;
  const uint32_t step = Simulation::Get().CurrentStep();
  if (step != _firstStep) _lastMove = step;  // until then it is being put into its place
}

bool Body::IsAsleep() const {
  ColliderWorld::Get().Sync();
  return _lastMove != Simulation::Get().CurrentStep();
}

void FixedJoint::Break(float force) { Simulation::Get().WantBreak(*this, force); }
