/*
 * Drags an object by the world distance between the finger's grip and its present point, both
 * taken at the depth the object had at the start.
 */
#include "game/touch/components/touchable_components.h"

#include "object/type.h"
#include "render/camera.h"

TYPE(DragAxis, "Vantor.TouchInput.Components.DragAxis") {
  type.Member("XAxis", DragAxis::XAxis);
  type.Member("YAxis", DragAxis::YAxis);
  type.Member("ZAxis", DragAxis::ZAxis);
  type.Member("XyAxis", DragAxis::XyAxis);
  type.Member("XzAxis", DragAxis::XzAxis);
  type.Member("YzAxis", DragAxis::YzAxis);
  type.Member("AllAxis", DragAxis::AllAxis);
}

bool DraggableComponent::FingerBegin(const TouchEvent& event) {
  if (!_camera) _camera = Camera::Main();
  // The widget is asked last, so it hears of no drag that lacks an owner or camera.
  if (!Owner() || !_camera || !SliderComponent::FingerBegin(event)) return false;
  _start = Owner()->Position();
  _depth = _camera->WorldToScreen(_start).z;
  _grip = _camera->ScreenToWorld({event.Position, _depth});
  return true;
}

void DraggableComponent::FingerMove(const TouchEvent& event) {
  // Moves first, so OnTouchMoved finds the widget in its new place.
  SetPosition(event.Position);
  SliderComponent::FingerMove(event);
}

void DraggableComponent::SetPosition(Vec2 screenPoint) {
  constexpr Vec3 Ways[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}, {1, 1, 0}, {1, 0, 1}, {0, 1, 1}, {1, 1, 1}};  // as DragAxis
  if (!Owner() || !_camera) return;
  const Vec3 way = _camera->ScreenToWorld({screenPoint, _depth}) - _grip;
  // With XzAxis, a way of (2, 3, 1) becomes (2, 0, 1).
  Owner()->SetPosition(_start + way * Ways[int(Axis)]);
}
