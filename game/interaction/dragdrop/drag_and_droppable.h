#pragma once
// DragAndDroppable: what a child can pick up and put down. It follows one finger from the beginning of a drag to the
// end of the drop, and says so in a fixed order: drag started, drag ended, drop started, drop ended. It moves nothing;
// derived classes do.
//
//   drag->DragStarted.Add(this, &Bird::OnPickedUp);          // or wired in data
//   drag->Cancel();                                          // whatever was going on ends now, with all its news
//
// Other fingers are refused until the drop has ended.
#include "input/pointer_event.h"
#include "object/event.h"
#include "scene/component.h"

class Authoring;
class PointerTrigger;

class DragAndDroppable : public Component {
  DESCRIBED;

 public:
  Event<Ref<DragAndDroppable>> DragStarted, DragEnded, DropStarted, DropEnded;  // flags have changed before

  bool IsDragging() const { return _isDragging; }
  bool IsDropping() const { return _isDropping; }
  // The press that owns the drag and the drop; none while it rests.
  const PointerPtr& EventData() const { return _eventData; }
  Ref<PointerTrigger> Trigger() const { return _trigger; }  // whose drags it follows; authored, or on its own object

  void CancelDrag();  // the drop follows
  void CancelDrop();
  virtual void Cancel();  // both

 protected:
  virtual void OnDragStarted(const PointerPtr& event);
  virtual void OnTaken() {}  // the drag runs, and nobody has heard of it yet
  virtual void OnDragEnded(const PointerPtr& event);
  virtual void OnDropStarted(const PointerPtr& event);
  virtual void OnDropEnded(const PointerPtr& event);
  virtual void FinishDrop() { CancelDrop(); }  // at its end, now
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Author(Authoring& authoring);
  void Tell(const Event<Ref<DragAndDroppable>>& event);
  void OnFocusChanged(bool hasFocus);
  void OnTriggerDragStarted(Ref<PointerTrigger> trigger, const PointerPtr& event);
  void OnTriggerDragEnded(Ref<PointerTrigger> trigger, const PointerPtr& event);

  Ref<PointerTrigger> _trigger;
  PointerPtr _eventData;
  bool _isDragging = false, _isDropping = false;
};
