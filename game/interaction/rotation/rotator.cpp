#include "game/interaction/rotation/rotator.h"

#include "authored/authoring.h"
#include "game/core/house_layers.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/interaction/rotation/overlap_detector.h"
#include "game/scene/composites/composite_object.h"
#include "object/type.h"
#include "physics/collider.h"

class DefaultRotator : public Rotator {
 protected:
  bool IsRotationValid(Vec3, Vec3) override { return true; }
};

class OverlapRotator : public Rotator {
  DESCRIBED;

 protected:
  bool IsRotationValid(Vec3 target, Vec3 offset) override {
    const auto colliders = _checkCollidersInStack ? CollidersInStack(Root()) : Root().GetComponents<Collider>();
    return !OverlapDetector::IsOverlapping(colliders, FromAngles(target), Root().Position(), FromAngles(offset),
                                           _collisionsLayerMask, Root());
  }

 private:
  LayerMask _collisionsLayerMask = HouseLayers::Touchable;
  bool _checkCollidersInStack = true;
};

TYPE(RotationControls, "Vantor.Game.Rotation.RotationControls") {
  type.Base<Asset>();
  type.Field("RotationAxis", &RotationControls::RotationAxis);
  type.Field("PossibleOrientations", &RotationControls::PossibleOrientations);
  type.Field("DefaultIndex", &RotationControls::DefaultIndex);
}
TYPE(Rotator, "Vantor.Game.Rotation.Rotator") {
  type.Base<Component>();
  type.Field("Root", &Rotator::_root);
  type.Field("RotationControls", &Rotator::_rotationControls);
  type.Field("ResetOrientationIndexOnWake", &Rotator::_resetOrientationIndexOnWake);
  type.Field("KeySuffix", &Rotator::_keySuffix);
  type.Event("Rotated", &Rotator::Rotated);
  type.Method("RotateToNext", &Rotator::RotateToNext);
  type.Method("ResetOrientation", &Rotator::ResetOrientation);
  type.Authoring(&Rotator::Author);
}
TYPE(DefaultRotator, "Vantor.Game.Rotation.DefaultRotator") { type.Base<Rotator>(); }
TYPE(OverlapRotator, "Vantor.Game.OverlapDetection.OverlapRotator") {
  type.Base<Rotator>();
  type.Field("CollisionsLayerMask", &OverlapRotator::_collisionsLayerMask);
  type.Field("CheckCollidersInStack", &OverlapRotator::_checkCollidersInStack);
}

void Rotator::Author(Authoring& authoring) {
  if (!authoring.IsGiven("RotationControls")) authoring.Mistake("RotationControls", "it needs to know its directions");
  const Ref<CompositeObject> thing = GetAbove<CompositeObject>();
  const auto all = thing ? thing->GetAllBelow<Rotator>(Inactive::Include) : std::vector<Ref<Rotator>>();
  if (!all.empty() && all[0] != this) authoring.Default(_keySuffix, "_" + OwnObject().Name());
}

Vec3 Rotator::AnglesOf(int index) const {
  return _rotationControls->RotationAxis * _rotationControls->PossibleOrientations[size_t(index)];
}

void Rotator::OnWake() {
  if (_data && _data->HasKey(SaveKey())) {
    _orientationIndex = _data->Get<int32_t>(SaveKey());
  } else if (_resetOrientationIndexOnWake) {
    ResetOrientationIndex();
  }
}

void Rotator::Save() const {
  if (_data) _data->Set(SaveKey(), _orientationIndex);
}

void Rotator::SetOrientation(int index) {
  _orientationIndex = index;
  Root().SetAngles(AnglesOf(index));
  Save();
}

void Rotator::ResetOrientationIndex() {
  if (!_rotationControls || _rotationControls->PossibleOrientations.empty()) return;
  const int count = int(_rotationControls->PossibleOrientations.size());
  for (int i = 0; i < count; ++i) {
    const Vec3 way = Root().Angles() - AnglesOf(i);
    if (glm::dot(way, way) < 1) return SetOrientation(i);
  }
  ResetOrientation();
}

void Rotator::ResetOrientation() { SetOrientation(_rotationControls->DefaultIndex); }

void Rotator::RotateToNext() {
  if (!IsEnabled() || !_rotationControls) return;
  const int count = int(_rotationControls->PossibleOrientations.size());
  const int current = _orientationIndex >= 0 && _orientationIndex < count ? _orientationIndex : 0;
  for (int step = 1; step < count; ++step) {
    const int next = (current + step) % count;
    if (!IsRotationValid(AnglesOf(next), AnglesOf(next) - AnglesOf(current))) continue;
    SetOrientation(next);
    Rotated(this);
    return GameEventDispatcher::DispatchEvent(RotatorGameEvent{Root()});
  }
}
