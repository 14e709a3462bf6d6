/*
 * Each handler of EventForwarder pairs one role with one flag and ends in Forward, which checks
 * the mask, calls OnForwarding and then sends the same event to the receivers in their order.
 * EventSystemBlocker has the same handlers with empty bodies: being there to take the event is all
 * it does.
 */
#pragma once
// EventForwarder: what fingers do to its object also reaches others, unchanged.
// EventSystemBlocker: events that reach its object go no further up.
#include <vector>

#include "game/touch/pointer_trigger.h"
#include "input/roles.h"

class EventForwarder : public AllPointerRoles {
  DESCRIBED;

 public:
  using Flags = PointerTriggerEventFlags;

  void SetEventMask(Flags mask) { _eventMask = mask; }
  const std::vector<Ref<SceneObject>>& EventReceivers() const { return _eventReceivers; }
  void AddReceiver(SceneObject& receiver);
  void RemoveReceiver(SceneObject& receiver);

  void OnPotentialDrag(const PointerPtr& event) override { Forward<IPotentialDrag>(Flags::DragDetected, event); }
  void OnBeginDrag(const PointerPtr& event) override { Forward<IBeginDrag>(Flags::DragStarted, event); }
  void OnDrag(const PointerPtr& event) override { Forward<IDrag>(Flags::DragMoved, event); }
  void OnDrop(const PointerPtr& event) override { Forward<IDrop>(Flags::Dropped, event); }
  void OnEndDrag(const PointerPtr& event) override { Forward<IEndDrag>(Flags::DragEnded, event); }
  void OnPointerClick(const PointerPtr& event) override { Forward<IPointerClick>(Flags::Clicked, event); }
  void OnPointerDown(const PointerPtr& event) override { Forward<IPointerDown>(Flags::Pressed, event); }
  void OnPointerUp(const PointerPtr& event) override { Forward<IPointerUp>(Flags::Released, event); }
  void OnPointerEnter(const PointerPtr& event) override { Forward<IPointerEnter>(Flags::Entered, event); }
  void OnPointerExit(const PointerPtr& event) override { Forward<IPointerExit>(Flags::Exited, event); }
  void OnScroll(const PointerPtr& event) override { Forward<IScroll>(Flags::Scrolled, event); }

 protected:
  // Runs for each event that the mask lets through, before the loop, so a receiver added here gets
  // that very event.
  virtual void OnForwarding() {}  // the last chance to add receivers

 private:
  // Role cannot be deduced from the arguments, so each handler names the interface that its
  // receivers are to be called by.
  template <class Role>
  void Forward(Flags kind, const PointerPtr& event) {
    if ((_eventMask & kind) == Flags::None) return;
    OnForwarding();
    // The size is read anew at each step, so a receiver added during the loop is reached as well,
    // and growth of the vector leaves no stale iterator.
    for (size_t i = 0; i < _eventReceivers.size(); ++i)  // a receiver may change the list
      if (_eventReceivers[i]) Send<Role>(_eventReceivers[i], event);
  }

  // Until data or SetEventMask names some kinds, nothing is forwarded.
  Flags _eventMask = Flags::None;
  std::vector<Ref<SceneObject>> _eventReceivers;
};

class EventSystemBlocker : public AllPointerRoles {
 public:
  void OnPotentialDrag(const PointerPtr&) override {}
  void OnBeginDrag(const PointerPtr&) override {}
  void OnDrag(const PointerPtr&) override {}
  void OnDrop(const PointerPtr&) override {}
  void OnEndDrag(const PointerPtr&) override {}
  void OnPointerClick(const PointerPtr&) override {}
  void OnPointerDown(const PointerPtr&) override {}
  void OnPointerUp(const PointerPtr&) override {}
  void OnPointerEnter(const PointerPtr&) override {}
  void OnPointerExit(const PointerPtr&) override {}
  void OnScroll(const PointerPtr&) override {}
};
