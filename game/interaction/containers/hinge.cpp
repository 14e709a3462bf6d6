#include "game/interaction/containers/hinge.h"

#include "authored/authoring.h"
#include "object/type.h"

void Hinge::Animate(bool isOpen) {
  _tween.Stop();
  _tween =
      MoveTo(isOpen, _hasStarted ? _animationDuration : 0).With(_ease).Then({this, [this] { AnimationDone(this); }});
}

void Hinge::Set(bool isOpen) {
  _tween.Stop();
  MoveTo(isOpen, 0).Finish();
}

Tween MovingHinge::MoveTo(bool isOpen, float seconds) {
  return Tweens::MoveLocal(OwnObject(), isOpen ? _openedLocalPosition : _closedLocalPosition, seconds);
}

Tween RotatingHinge::MoveTo(bool isOpen, float seconds) {
  return Tweens::TurnLocal(OwnObject(), isOpen ? _openedLocalRotation : _closedLocalRotation, seconds, _rotateMode);
}

void MovingHinge::Author(Authoring& authoring) { authoring.Default(_closedLocalPosition, OwnObject().LocalPosition()); }
void RotatingHinge::Author(Authoring& authoring) { authoring.Default(_closedLocalRotation, OwnObject().LocalAngles()); }

TYPE(Hinge, "Vantor.Game.Containers.Hinge") {
  type.Base<Component>();
  type.Field("AnimationDuration", &Hinge::_animationDuration).NonNegative();
  type.Field("Ease", &Hinge::_ease);
  type.Event("AnimationDone", &Hinge::AnimationDone);
  type.Method("Open", &Hinge::Open);
  type.Method("Close", &Hinge::Close);
  type.Method("SetOpened", &Hinge::SetOpened);
  type.Method("SetClosed", &Hinge::SetClosed);
}

TYPE(MovingHinge, "Vantor.Game.Containers.MovingHinge") {
  type.Base<Hinge>();
  type.Field("ClosedLocalPosition", &MovingHinge::_closedLocalPosition);
  type.Field("OpenedLocalPosition", &MovingHinge::_openedLocalPosition);
  type.Authoring(&MovingHinge::Author);
}

TYPE(RotatingHinge, "Vantor.Game.Containers.RotatingHinge") {
  type.Base<Hinge>();
  type.Field("RotateMode", &RotatingHinge::_rotateMode);
  type.Field("ClosedLocalRotation", &RotatingHinge::_closedLocalRotation);
  type.Field("OpenedLocalRotation", &RotatingHinge::_openedLocalRotation);
  type.Authoring(&RotatingHinge::Author);
}
