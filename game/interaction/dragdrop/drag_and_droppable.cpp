#include "game/interaction/dragdrop/drag_and_droppable.h"

#include "authored/authoring.h"
#include "device/app.h"
#include "game/touch/pointer_trigger.h"
#include "object/guard.h"
#include "object/type.h"

TYPE(DragAndDroppable, "Vantor.Game.DragAndDrop.DragAndDroppable") {
  type.Base<Component>();
  type.Field("Trigger", &DragAndDroppable::_trigger);
  type.Event("DragStarted", &DragAndDroppable::DragStarted);
  type.Event("DragEnded", &DragAndDroppable::DragEnded);
  type.Event("DropStarted", &DragAndDroppable::DropStarted);
  type.Event("DropEnded", &DragAndDroppable::DropEnded);
  type.Method("Cancel", &DragAndDroppable::Cancel);
  type.Method("CancelDrag", &DragAndDroppable::CancelDrag);
  type.Method("CancelDrop", &DragAndDroppable::CancelDrop);
  type.Authoring(&DragAndDroppable::Author);
}

void DragAndDroppable::Author(Authoring& authoring) {
  using Flags = PointerTriggerEventFlags;
  authoring.Default(_trigger, GetComponent<PointerTrigger>());
  if (_trigger) _trigger->EventMask = _trigger->EventMask | Flags::DragStarted | Flags::DragEnded | Flags::Dropped;
}

void DragAndDroppable::OnEnabled() {
  if (!_trigger) return;
  _trigger->DragStarted.Add(this, &DragAndDroppable::OnTriggerDragStarted);
  _trigger->DragEnded.Add(this, &DragAndDroppable::OnTriggerDragEnded);
  App::FocusChanged.Add(this, &DragAndDroppable::OnFocusChanged);
  App::Quitting.Add(this, [this] { OnFocusChanged(false); });
}

void DragAndDroppable::OnDisabled() {
  App::FocusChanged.Remove(this, &DragAndDroppable::OnFocusChanged);
  App::Quitting.RemoveAll(this);
  if (!_trigger) return;
  _trigger->DragStarted.Remove(this, &DragAndDroppable::OnTriggerDragStarted);
  _trigger->DragEnded.Remove(this, &DragAndDroppable::OnTriggerDragEnded);
}

// Whoever leaves the game may not come back: a thing is where it will be, not in mid-air.
void DragAndDroppable::OnFocusChanged(bool hasFocus) {
  if (hasFocus) return;
  if (_isDragging && _eventData) _eventData->WasCanceled = true;
  CancelDrag();
  FinishDrop();
}

void DragAndDroppable::OnTriggerDragStarted(Ref<PointerTrigger>, const PointerPtr& event) {
  if (_eventData && _eventData->Id != event->Id) return;
  _eventData = event;
  OnDragStarted(event);
}

void DragAndDroppable::OnTriggerDragEnded(Ref<PointerTrigger>, const PointerPtr& event) {
  if (!_isDragging || !_eventData || _eventData->Id != event->Id) return;
  OnDragEnded(event);
  OnDropStarted(event);
}

void DragAndDroppable::CancelDrag() {
  if (!_isDragging) return;
  const PointerPtr event = _eventData;
  OnDragEnded(event);
  OnDropStarted(event);
}

void DragAndDroppable::CancelDrop() {
  if (_isDropping) OnDropEnded(PointerPtr(_eventData));
}

void DragAndDroppable::Cancel() {
  CancelDrag();
  CancelDrop();
}

// Whoever fails to hear of it keeps nothing hanging in mid-air.
void DragAndDroppable::Tell(const Event<Ref<DragAndDroppable>>& event) {
  Guarded(this, [&] { event(this); });
}

void DragAndDroppable::OnDragStarted(const PointerPtr&) {
  _isDragging = true;
  _isDropping = false;
  OnTaken();
  Tell(DragStarted);
}

void DragAndDroppable::OnDragEnded(const PointerPtr&) {
  _isDragging = false;
  Tell(DragEnded);
}

void DragAndDroppable::OnDropStarted(const PointerPtr&) {
  _isDropping = true;
  Tell(DropStarted);
}

void DragAndDroppable::OnDropEnded(const PointerPtr&) {
  _isDropping = false;
  Tell(DropEnded);
  _eventData.reset();
}
