/*
 * Passes a finger's events on to the tray while watching for one of three signs that the tile is
 * being pulled out: a hold, a distance or a zone. OnBeginDrag and OnDrag test zone and distance,
 * while a timer reports the hold. All of them set _isDraggedOut, which keeps DraggedOut from being
 * told again and decides what still passes through.
 */
#include "game/ui/pointer/drag_out.h"

#include <cmath>

#include "canvas/canvas_rect.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(VUIDragOut, "Vantor.UI.Scrollers.Draggable.VUIDragOut") {
  type.Base<Component>();
  type.Field("DragEnabled", &VUIDragOut::DragEnabled);
  type.Field("DragByHolding", &VUIDragOut::_dragByHolding);
  type.Field("HoldTime", &VUIDragOut::_holdTime);
  type.Field("EndDragOnDragOut", &VUIDragOut::_endDragOnDragOut);
  type.Field("DragByDistance", &VUIDragOut::_dragByDistance);
  type.Field("DragDistance", &VUIDragOut::_dragDistance);
  type.Field("DragByZone", &VUIDragOut::_dragByZone);
  type.Field("DragZone", &VUIDragOut::_dragZone);
  type.Field("StrayTime", &VUIDragOut::_strayTime);
  type.Event("DraggedOut", &VUIDragOut::DraggedOut);
  type.Event("PointerDownPassThrough", &VUIDragOut::PointerDownPassThrough);
  type.Event("PointerUpPassThrough", &VUIDragOut::PointerUpPassThrough);
  type.Event("BeginDragPassThrough", &VUIDragOut::BeginDragPassThrough);
  type.Event("DragPassThrough", &VUIDragOut::DragPassThrough);
  type.Event("EndDragPassThrough", &VUIDragOut::EndDragPassThrough);
}

void VUIDragOut::ToggleDragOutBehaviour(bool byHolding, bool byDistance, bool byZone) {
  _dragByHolding = byHolding;
  _dragByDistance = byDistance;
  _dragByZone = byZone;
}

bool VUIDragOut::IsDraggedToZone(const PointerPtr& event) {
  if (!DragEnabled || !_dragByZone || !_dragZone || !_dragZone->Contains(event->Position, event->PressCamera())) {
    // Leaving the zone also ends the stray time, so a swipe must stay there without a break.
    CancelHoldTimer();
    return false;
  }
  const Vec2 way = glm::abs(event->Position - event->PressPosition);
  // With a stray time, a way less than twice as wide as high counts at once: (110, 74) does, as
  // 110 < 148, but (110, 54) must wait, as 110 >= 108.
  if (_strayTime <= 0 || way.x < 2 * way.y) return true;
  // A running timer is left alone, or each further move would put off its end.
  if (!_holdTimer) Hold(event, _strayTime);
  return false;
}

bool VUIDragOut::IsDraggedByDistance(const PointerEvent& event) {
  _dragDelta += event.Delta;
  if (!DragEnabled || !_dragByDistance) return false;
  for (const int axis : {0, 1}) {
    const float wanted = _dragDistance[axis], moved = _dragDelta[axis];
    // For a wanted (0, 20), a sum of (15, 25) is enough: x is not asked, and 25 has the size and
    // sign of 20. A sum of (0, -30) fails by its sign.
    if (wanted != 0 && (std::abs(moved) < std::abs(wanted) || wanted * moved <= 0)) return false;
  }
  return true;
}

void VUIDragOut::OnPointerDown(const PointerPtr& event) {
  _isDraggedOut = false;
  if (DragEnabled && _dragByHolding) Hold(event, _holdTime);  // a second finger begins anew
  PointerDownPassThrough(event);
}

void VUIDragOut::Hold(const PointerPtr& event, float seconds) {
  _heldPointer = event;
  _holdTimer = std::make_unique<AutoTimer>(this, seconds);
  _holdTimer->Completed.Add(this, &VUIDragOut::OnHoldTimeElapsed);
  _holdTimer->Start();
}

void VUIDragOut::OnHoldTimeElapsed() {
  // Listeners may end the press, which empties _heldPointer, so the event is kept here for the
  // calls that follow.
  const PointerPtr event = _heldPointer;
  _isDraggedOut = true;
  DraggedOut(this, event);
  if (_isDragging && _endDragOnDragOut) EndDragPassThrough(event);
  PointerUpPassThrough(event);  // the tray's press has ended
  CancelHoldTimer();
}

void VUIDragOut::CancelHoldTimer() {
  _holdTimer.reset();
  _heldPointer.reset();
}

void VUIDragOut::OnPointerUp(const PointerPtr& event) {
  CancelHoldTimer();
  // After a pull the tray gets no release from here; a hold has already passed one on.
  if (!std::exchange(_isDraggedOut, false)) PointerUpPassThrough(event);
}

void VUIDragOut::OnBeginDrag(const PointerPtr& event) {
  CancelHoldTimer();
  _isDragging = true;
  // Cleared before the tests below, which add this event's own step to the sum.
  _dragDelta = {};
  if (_isDraggedOut) return;
  _isDraggedOut = IsDraggedToZone(event) || IsDraggedByDistance(*event);
  if (_isDraggedOut) DraggedOut(this, event);
  if (!_isDraggedOut) BeginDragPassThrough(event);
}

void VUIDragOut::OnDrag(const PointerPtr& event) {
  if (!_isDraggedOut) {
    _isDraggedOut = IsDraggedToZone(event) || IsDraggedByDistance(*event);
    if (_isDraggedOut) {
      CancelHoldTimer();  // a swipe that had strayed would bring a second one
      DraggedOut(this, event);
      if (_endDragOnDragOut) EndDragPassThrough(event);
    }
    if (!_isDraggedOut) return DragPassThrough(event);  // or a listener has ended the press
  }
  if (!_endDragOnDragOut) DragPassThrough(event);
}

void VUIDragOut::OnEndDrag(const PointerPtr& event) {
  _isDragging = false;
  const bool wasDraggedOut = std::exchange(_isDraggedOut, false);
  if (!wasDraggedOut || !_endDragOnDragOut) EndDragPassThrough(event);
}

// The tray, which hears of the finger through this tile alone, is let go as well.
void VUIDragOut::OnPressLost(const PointerPtr& event) {
  OnPointerUp(event);
  if (_isDragging) OnEndDrag(event);
}
