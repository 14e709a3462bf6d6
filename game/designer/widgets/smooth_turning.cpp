// Two parts that move smoothly what hangs on them, a garment on a turntable:
//
//   "ClothingDesignerModelAxle": { "Pivot": "Board" }         // SetTargetRotation: it turns there, the short way
//   "ClothingDesignerDampedAnchor": { "Pivot": "Board" }      // SetTargetPosition: it glides there, in the world
#include "animation/smoothing.h"
#include "authored/authoring.h"
#include "loop/time.h"
#include "object/type.h"
#include "scene/component.h"
#include "scene/scene_object.h"

class ClothingDesignerModelAxle : public Component {
  DESCRIBED;

 public:
  void Rotate(float angle) {  // at once
    if (!_pivot) return;
    _pivot->SetLocalRotation(_pivot->LocalRotation() * AxisAngle({0, 1, 0}, angle));
    _rotation += angle;
    _targetRotation += angle;
  }
  void SetTargetRotation(float angle) { _targetRotation = angle; }

 protected:
  void OnUpdate() override {
    _rotation = SmoothDampAngle(_rotation, _targetRotation, _velocity, _smoothTime, Time::Delta());
    if (_pivot) _pivot->SetLocalRotation(AxisAngle({0, 1, 0}, _rotation));
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_pivot, Ref<SceneObject>(OwnObject())); }
  Ref<SceneObject> _pivot;
  float _smoothTime = 0.1f;                                 // seconds
  float _rotation = 0, _targetRotation = 0, _velocity = 0;  // degrees
};

class ClothingDesignerDampedAnchor : public Component {
  DESCRIBED;

 public:
  void SetTargetPosition(Vec3 position) { _targetPosition = position; }

 protected:
  void OnWake() override {
    if (_pivot) _position = _targetPosition = _pivot->Position();
  }
  void OnUpdate() override {
    _position = SmoothDamp(_position, _targetPosition, _velocity, _smoothTime, Time::Delta());
    if (_pivot) _pivot->SetPosition(_position);
  }

 private:
  void Author(Authoring& authoring) { authoring.Default(_pivot, Ref<SceneObject>(OwnObject())); }
  Ref<SceneObject> _pivot;
  float _smoothTime = 0.1f;  // seconds
  Vec3 _position, _targetPosition, _velocity;
};

TYPE(ClothingDesignerModelAxle, "Vantor.VIX.ClothingDesigner.ClothingDesignerModelAxle") {
  type.Base<Component>();
  type.Field("Pivot", &ClothingDesignerModelAxle::_pivot);
  type.Field("SmoothTime", &ClothingDesignerModelAxle::_smoothTime).NonNegative();
  type.Method("Rotate", &ClothingDesignerModelAxle::Rotate);
  type.Method("SetTargetRotation", &ClothingDesignerModelAxle::SetTargetRotation);
  type.Authoring(&ClothingDesignerModelAxle::Author);
}
TYPE(ClothingDesignerDampedAnchor, "Vantor.VIX.ClothingDesigner.ClothingDesignerDampedAnchor") {
  type.Base<Component>();
  type.Field("Pivot", &ClothingDesignerDampedAnchor::_pivot);
  type.Field("SmoothTime", &ClothingDesignerDampedAnchor::_smoothTime).NonNegative();
  type.Method("SetTargetPosition", &ClothingDesignerDampedAnchor::SetTargetPosition);
  type.Authoring(&ClothingDesignerDampedAnchor::Author);
}
