// SelectionTrigger: the event system selects its object, or another one in its place.
//
//   "SelectionTrigger": { "EventMask": ["Selected", "Deselected"] }
#include "input/event_system.h"
#include "object/type.h"

// Each kind is a bit of its own, so that a mask can hold several and Raise can test for one with
// &.
enum class SelectionTriggerEventFlags : int32_t {
  None = 0,
  Deselected = 2,
  Selected = 4,
  Supplanted = 8,
  Updated = 16
};

class SelectionTrigger : public Component, public ISelect, public IDeselect, public IUpdateSelected {
  DESCRIBED;

 public:
  using Flags = SelectionTriggerEventFlags;
  Event<Ref<SelectionTrigger>, const BasePtr&> Deselected, Selected;
  Event<Ref<SelectionTrigger>, const BasePtr&> Supplanted;  // after Deselected, once another one is selected
  Event<Ref<SelectionTrigger>, const BasePtr&> Updated;     // in each frame in which it is selected

  void Select();
  void Deselect();

  void OnSelect(const BasePtr& event) override;
  void OnDeselect(const BasePtr& event) override;
  void OnUpdateSelected(const BasePtr& event) override { Raise(Flags::Updated, Updated, event); }

 protected:
  void OnUpdate() override;

 private:
  // The mask silences only the event. The callers update their flags before they come here, so the
  // state stays right whatever the mask says.
  void Raise(Flags kind, const Event<Ref<SelectionTrigger>, const BasePtr&>& raised, const BasePtr& event) {
    if ((int32_t(_eventMask) & int32_t(kind)) != 0) raised(this, event);
  }

  Flags _eventMask = Flags::None;
  // The second flag is true from a deselection until either this object or another one is
  // selected.
  bool _isSelected = false, _isAwaitingSelectionChange = false;
};

void SelectionTrigger::OnSelect(const BasePtr& event) {
  // Being selected again while it is selected already is not told twice.
  if (std::exchange(_isSelected, true)) return;
  // Whoever comes back himself was not supplanted, so the waiting ends here.
  _isAwaitingSelectionChange = false;
  Raise(Flags::Selected, Selected, event);
}

void SelectionTrigger::OnDeselect(const BasePtr& event) {
  if (!std::exchange(_isSelected, false)) return;
  // This must come before Raise: a listener to Deselected may select the object again, and
  // OnSelect then clears the flag. Set afterwards, it would stay on for an object that is
  // selected.
  _isAwaitingSelectionChange = true;
  Raise(Flags::Deselected, Deselected, event);
}

void SelectionTrigger::OnUpdate() {
  const Ref<EventSystem> system = _isAwaitingSelectionChange ? EventSystem::Current() : nullptr;
  // As long as nothing is selected it goes on waiting, for any number of frames, so Supplanted may
  // come long after Deselected.
  if (!system || !system->Selected() || system->Selected().Get() == &OwnObject()) return;
  _isAwaitingSelectionChange = false;
  // No event of the input led here, so the listeners get a fresh plain one.
  Raise(Flags::Supplanted, Supplanted, std::make_shared<BaseEvent>());
}

void SelectionTrigger::Select() {
  if (const Ref<EventSystem> system = EventSystem::Current()) system->Select(OwnObject());
}

void SelectionTrigger::Deselect() {
  const Ref<EventSystem> system = EventSystem::Current();
  // Asks first whether the selection is its own, or else it would take it away from another
  // object.
  if (system && system->Selected().Get() == &OwnObject()) system->Select(nullptr);
}

TYPE(SelectionTriggerEventFlags, "Vantor.Triggers.SelectionTriggerEventFlags") {
  type.Flags();
  type.Member("None", SelectionTriggerEventFlags::None);
  type.Member("Deselected", SelectionTriggerEventFlags::Deselected);
  type.Member("Selected", SelectionTriggerEventFlags::Selected);
  type.Member("Supplanted", SelectionTriggerEventFlags::Supplanted);
  type.Member("Updated", SelectionTriggerEventFlags::Updated);
}

TYPE(SelectionTrigger, "Vantor.Triggers.Behaviours.SelectionTrigger") {
  type.Base<Component>();
  type.Field("EventMask", &SelectionTrigger::_eventMask);
  type.Event("Deselected", &SelectionTrigger::Deselected);
  type.Event("Selected", &SelectionTrigger::Selected);
  type.Event("Supplanted", &SelectionTrigger::Supplanted);
  type.Event("Updated", &SelectionTrigger::Updated);
  type.Method("Select", &SelectionTrigger::Select);
  type.Method("Deselect", &SelectionTrigger::Deselect);
}
