/*
 * Makes a toggle report presses, releases and selection as a button does, and lets a group tell
 * which of its toggles is on. Pointer and selection handlers run the base first and then raise
 * their event through Tell, which stays silent while the toggle is not interactable. The group
 * listens to the value of each toggle added to it and passes on only real changes of the active
 * one.
 */
#include "game/ui/toggles/vui_toggle.h"

#include <algorithm>

#include "game/ui/input/vui_event_system.h"
#include "object/type.h"

TYPE(VUIToggle, "Vantor.VUI.VUIToggle") {
  type.Base<Toggle>();
  type.Field("Style", &VUIToggle::_style);
  type.Field("DefaultStyleMask", &VUIToggle::DefaultStyleMask);
  type.Field("PlatformSpecificStyleMasks", &VUIToggle::PlatformSpecificStyleMasks);
  type.Event("Deselected", &VUIToggle::Deselected);
  type.Event("Pressed", &VUIToggle::Pressed);
  type.Event("Released", &VUIToggle::Released);
  type.Event("Selected", &VUIToggle::Selected);
}
TYPE(VUIToggleGroup, "Vantor.VUI.VUIToggleGroup") {
  type.Base<ToggleGroup>();
  type.Event("ActiveToggleChanged", &VUIToggleGroup::ActiveToggleChanged);
}

void VUIToggle::Tell(const Event<Ref<IVUIButton>>& event) {
  if (IsInteractable()) event(this);
}

void VUIToggle::OnEnabled() {
  Toggle::OnEnabled();
  ValueChanged.Add(this, &VUIToggle::Changed);
}
void VUIToggle::OnDisabled() {
  Toggle::OnDisabled();
  ValueChanged.Remove(this, &VUIToggle::Changed);
  // A toggle disabled under the finger may get no exit event; a stale true would let a later
  // release outside count as one inside.
  _isPointerInside = false;
}

void VUIToggle::OnPointerDown(const PointerPtr& event) {
  Toggle::OnPointerDown(event);
  Tell(Pressed);
}
// Released is raised only if the pointer is still inside, the event can click and nothing is
// dragged. Otherwise the selection is cleared.
void VUIToggle::OnPointerUp(const PointerPtr& event) {
  Toggle::OnPointerUp(event);
  if (_isPointerInside && event->CanClick && !event->Dragging) return Tell(Released);
  VUIEventSystem::SetSelectedSceneObject({});  // so that its effects hear of the press's end
}
void VUIToggle::OnPointerEnter(const PointerPtr& event) {
  Toggle::OnPointerEnter(event);
  _isPointerInside = true;
}
void VUIToggle::OnPointerExit(const PointerPtr& event) {
  Toggle::OnPointerExit(event);
  _isPointerInside = false;
}
void VUIToggle::OnSelect(const BasePtr& event) {
  Toggle::OnSelect(event);
  Tell(Selected);
}
void VUIToggle::OnDeselect(const BasePtr& event) {
  Toggle::OnDeselect(event);
  Tell(Deselected);
}
void VUIToggle::OnSubmit(const BasePtr& event) {
  Tell(Released);  // before it changes, as with a finger
  Toggle::OnSubmit(event);
}

void VUIToggleGroup::AddToggle(Ref<Toggle> toggle) {
  // A toggle added twice would be subscribed twice.
  if (!toggle || std::find(_added.begin(), _added.end(), toggle) != _added.end()) return;
  _added.push_back(toggle);
  toggle->SetGroup(this);
  toggle->ValueChanged.Add(this, &VUIToggleGroup::OnToggleChanged);
}

void VUIToggleGroup::RemoveToggle(Ref<Toggle> toggle) {
  // One that was not added here is left alone, along with any group it belongs to.
  if (!toggle || std::erase(_added, toggle) == 0) return;
  toggle->SetGroup({});
  toggle->ValueChanged.Remove(this, &VUIToggleGroup::OnToggleChanged);
}

void VUIToggleGroup::OnToggleChanged() {
  const Ref<Toggle> active = GetActiveToggle();
  // Turning one toggle on may turn another off, and each change arrives here; the comparison lets
  // a given active toggle be told once.
  if (active == _selectedToggle) return;
  // Stored before the event, so a listener that switches a toggle itself is compared with the new
  // state.
  _selectedToggle = active;
  ActiveToggleChanged(active);
}
