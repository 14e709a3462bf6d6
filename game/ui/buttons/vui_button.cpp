/*
 * Turns pointer, selection and submit callbacks into the four events of IVUIButton, and into
 * colours for the picture and the label. A press normally runs enter, down, up, click. The release
 * is told on the lift if that was a tap, and otherwise on the click, with a flag between the two
 * so that one press releases once. VUIButtonAds puts a gate before the same path.
 */
#include "game/ui/buttons/vui_button.h"

#include "game/ui/input/vui_event_system.h"
#include "game/ui/text/vui_text.h"
#include "input/input.h"
#include "object/type.h"

TYPE(IVUIButton, "Vantor.VUI.IVUIButton") {}
TYPE(VUIButton, "Vantor.VUI.VUIButton") {
  type.Base<Button>();
  type.Field("Text", &VUIButton::_text);
  type.Field("IsTextStyled", &VUIButton::_isTextStyled);
  type.Field("TextColors", &VUIButton::_textColors);
  type.Field("DefaultStyleMask", &VUIButton::DefaultStyleMask);
  type.Field("PlatformSpecificStyleMasks", &VUIButton::PlatformSpecificStyleMasks);
  type.Event("Deselected", &VUIButton::Deselected);
  type.Event("Pressed", &VUIButton::Pressed);
  type.Event("Released", &VUIButton::Released);
  type.Event("Selected", &VUIButton::Selected);
}
TYPE(VUIButtonAds, "Vantor.VUI.VUIButtonAds") { type.Base<VUIButton>(); }

bool VUIButton::IsEventSystemEnabled() { return bool(EventSystem::Current()); }

// From (100, 100) to (103, 104) is a distance of 5: a tap with a threshold of 6, but not with 5.
// Under any other event system the answer is false, and the release is left to the click.
bool VUIButton::IsBelowDragThreshold(Vec2 press, Vec2 lift) {
  const auto system = EventSystem::Current().As<VUIEventSystem>();
  return system && glm::distance(press, lift) < float(system->DragThreshold);
}

// Rooms of the house that still comes down move on between press and lift, the further the slower the frames are. What
// stands in a room is tapped all the same, if only the room has moved and no screen has come between.
static bool HasMovedAway(const PointerEvent& event, const SceneObject& button) {
  const Ref<Camera> eye = event.PressCamera();
  return event.Pressed == Ref(button) && eye && (!event.Hit || event.HitCamera() == eye);
}

void VUIButton::Tell(const Event<Ref<IVUIButton>>& event) {
  // Asked at the moment of telling: a button that is not interactable still keeps its pointer
  // flags up to date, but its listeners hear nothing.
  if (IsInteractable()) event(this);
}

// Listeners run before the selection is cleared, so they may already have hidden this button by
// then.
void VUIButton::Release() {
  Tell(Released);
  VUIEventSystem::SetSelectedSceneObject({});
}

void VUIButton::OnPointerEnter(const PointerPtr& event) {
  Button::OnPointerEnter(event);
  _isPointerInside = true;
  ShowColors(SelectableState::Highlighted);
  Tell(Selected);
}

void VUIButton::OnPointerExit(const PointerPtr& event) {
  Button::OnPointerExit(event);
  _isPointerInside = false;
  ShowColors(SelectableState::Normal);
  Tell(Deselected);
  VUIEventSystem::SetSelectedSceneObject({});
}

void VUIButton::OnPointerDown(const PointerPtr& event) {
  // Cleared first, or a flag left by a press whose click never came would swallow the click of
  // this one.
  _didPointerUpHandleReleasedAction = false;
  Button::OnPointerDown(event);
  // Needs the enter to have come before, since that sets _isPointerInside.
  if (_isPointerInside) Tell(Pressed);
  ShowColors(SelectableState::Pressed);
}

void VUIButton::OnPointerUp(const PointerPtr& event) {
  Button::OnPointerUp(event);
  // A press that can be no click any more was taken away by a scroll view, or by the system.
  const bool isOn = _isPointerInside || HasMovedAway(*event, OwnObject());
  // All of it must hold: a finger on the button, or a button that moved from under it, a press
  // that may still click, and no drag.
  const bool isTap = isOn && event->CanClick && !event->Dragging;
  if (isTap && IsBelowDragThreshold(event->PressPosition, event->Position) && IsEventSystemEnabled()) {
    _didPointerUpHandleReleasedAction = true;
    Release();
    // Whoever was hidden by that gets no click; whoever was shown again does.
    _didPointerUpHandleReleasedAction = IsActiveAndEnabled();
  }
  ShowColors(SelectableState::Normal);
}

void VUIButton::OnPointerClick(const PointerPtr& event) {
  Button::OnPointerClick(event);
  // Takes the flag and clears it in one step: the click of a lift that has released is skipped,
  // and the next one is not.
  if (std::exchange(_didPointerUpHandleReleasedAction, false)) return;
  if (IsEventSystemEnabled()) Release();
}

// There is no finger here, so Released is told without a Pressed from this method. It uses Tell
// and not Release, which would take the selection away.
void VUIButton::OnSubmit(const BasePtr& event) {
  Button::OnSubmit(event);
  _isPointerInside = true;
  if (!IsEventSystemEnabled()) return;
  Tell(Released);
  ShowColors(SelectableState::Pressed);
}

void VUIButton::OnSelect(const BasePtr& event) {
  Button::OnSelect(event);
  _isPointerInside = true;
  Tell(Selected);
  ShowColors(SelectableState::Highlighted);
}

void VUIButton::OnDeselect(const BasePtr& event) {
  Button::OnDeselect(event);
  _isPointerInside = false;
  Tell(Deselected);
  ShowColors(SelectableState::Normal);
}

void VUIButton::OnDisabled() {
  Button::OnDisabled();
  // Forgets a press that was under way, so that the button starts afresh when it is enabled again.
  _didPointerUpHandleReleasedAction = _isPointerInside = false;
}

void VUIButton::OnState(SelectableState state, bool instant) {
  Button::OnState(state, instant);
  ShowColors(state, instant);
}

void VUIButton::SetForegroundColors(const ColorBlock& colors) {
  _textColors = colors;
  ShowColors(SelectableState::Normal, true);  // or the words of every new screen would fade in from white
}

void VUIButton::ShowColors(SelectableState state, bool instant) {
  if (!Interactable()) return;  // the look of one that is switched off stays
  const auto colorIn = [&](const ColorBlock& colors) {
    switch (state) {
      case SelectableState::Highlighted: return colors.Highlighted;
      case SelectableState::Pressed: return colors.Pressed;
      case SelectableState::Disabled: return colors.Disabled;
      default: return colors.Normal;
    }
  };
  // Picture and label both fade in the time of the background's colours; the FadeSeconds of
  // _textColors is not read.
  const float seconds = instant ? 0 : Colors().FadeSeconds;
  const Ref<Graphic> background = Target() ? Target() : GetComponent<Graphic>();
  // The style mask governs the picture alone. The label goes by _isTextStyled, so either can be
  // coloured without the other.
  if (background && Has(ActiveStyleMask(), VUIStyleMask::Background))
    background->CrossFade(colorIn(Colors()), seconds, true);
  if (!_text || !_isTextStyled) return;
  _text->SetOwnColor({});
  _text->CrossFade(colorIn(_textColors), seconds, true);
}

void VUIButtonAds::OnPointerDown(const PointerPtr& event) {
  // Kept after the lift, because the click that follows must still pass. Only the next pointer
  // down decides anew.
  _wasButtonPressed = Input::Primary().WentDown;
  if (_wasButtonPressed) VUIButton::OnPointerDown(event);
}
void VUIButtonAds::OnPointerUp(const PointerPtr& event) {
  if (_wasButtonPressed) VUIButton::OnPointerUp(event);
}
void VUIButtonAds::OnPointerEnter(const PointerPtr& event) {
  // An enter can come before the down that sets the flag, so the input is asked as well. Without
  // that, _isPointerInside would stay false and the down would tell no Pressed.
  if (_wasButtonPressed || Input::Primary().WentDown) VUIButton::OnPointerEnter(event);
}
void VUIButtonAds::OnPointerExit(const PointerPtr& event) {
  if (_wasButtonPressed) VUIButton::OnPointerExit(event);
}
void VUIButtonAds::OnPointerClick(const PointerPtr& event) {
  if (_wasButtonPressed) VUIButton::OnPointerClick(event);
}
