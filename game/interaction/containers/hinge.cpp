#include "game/interaction/containers/hinge.h"

#include <cmath>

#include "authored/authoring.h"
#include "object/type.h"

void Hinge::Animate(bool isOpen) {
  constexpr float Strikes = 0.6f;  // of its time; the rest is for the rebound
  _tween.Stop();
  _isOpen = isOpen;
  const float seconds = _hasStarted ? _animationDuration : 0, end = isOpen ? 1 : 0;
  Sequence way;
  if (isOpen && seconds > 0) way.Wait(_waitsToOpen);
  if (_rebound == 0 || seconds == 0) {
    way.Append(MoveTo(end, seconds).With(_ease));
  } else {
    way.Append(MoveTo(end, seconds * Strikes).With(Ease::InQuad));
  }
  if (!isOpen) way.Call({this, [this] { Shut(); }});
  if (_rebound != 0 && seconds != 0) {
    const float spring = seconds * (1 - Strikes) / 2;
    way.Append(MoveTo(std::abs(end - _rebound), spring).With(Ease::OutQuad));
    way.Append(MoveTo(end, spring).With(Ease::InQuad));
  }
  way.Then({this, [this] { AnimationDone(this); }});
  _tween = way;
}

void Hinge::Set(bool isOpen) {
  _tween.Stop();
  _isOpen = isOpen;
  MoveTo(isOpen ? 1 : 0, 0).Finish();
}

void MovingHinge::Place(Pose& part, float share) const {
  part.Position = glm::mix(_closedLocalPosition, _openedLocalPosition, share);
}

void RotatingHinge::Place(Pose& part, float share) const {
  part.Rotation = FromAngles(glm::mix(_closedLocalRotation, _openedLocalRotation, share));
}

Tween MovingHinge::MoveTo(float share, float seconds) {
  return Tweens::MoveLocal(OwnObject(), glm::mix(_closedLocalPosition, _openedLocalPosition, share), seconds);
}

Tween RotatingHinge::MoveTo(float share, float seconds) {
  const Vec3 angles = glm::mix(_closedLocalRotation, _openedLocalRotation, share);
  return Tweens::TurnLocal(OwnObject(), angles, seconds, _rotateMode);
}

void MovingHinge::Author(Authoring& authoring) { authoring.Default(_closedLocalPosition, OwnObject().LocalPosition()); }
void RotatingHinge::Author(Authoring& authoring) { authoring.Default(_closedLocalRotation, OwnObject().LocalAngles()); }

TYPE(Hinge, "Vantor.Game.Containers.Hinge") {
  type.Base<Component>();
  type.Field("AnimationDuration", &Hinge::_animationDuration).NonNegative();
  type.Field("WaitsToOpen", &Hinge::_waitsToOpen).NonNegative();
  type.Field("Ease", &Hinge::_ease);
  type.Field("Rebound", &Hinge::_rebound).NonNegative();
  type.Event("AnimationDone", &Hinge::AnimationDone);
  type.Event("Shut", &Hinge::Shut);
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
