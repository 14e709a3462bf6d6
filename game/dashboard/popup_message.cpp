/*
 * Shows a message over its page and switches the page's other controls off until it is tapped,
 * then calls those who waited for that.
 */
#include "game/dashboard/popup_message.h"

#include "canvas/label.h"
#include "canvas/selectable.h"
#include "object/type.h"

TYPE(PopupMessage, "Vantor.Debugging.Dashboard.PopupMessage") {
  type.Base<Component>();
  type.Method("OnPopupButtonClicked", &PopupMessage::OnPopupButtonClicked);
}

void PopupMessage::ActivatePopup(const std::string& message, std::function<void()> popupClosed) {
  GetBelow<Label>(Inactive::Include)->SetText(message);
  if (popupClosed) _popupClosed.push_back(std::move(popupClosed));
  SetShown(true);
}

void PopupMessage::OnPopupButtonClicked() {
  SetShown(false);
  // The list is emptied before the first call, so a callback may open the popup again; what it
  // adds waits for the next tap.
  for (const std::function<void()>& tell : std::exchange(_popupClosed, {})) tell();
}

void PopupMessage::SetShown(bool isShown) {
  OwnObject().SetActive(isShown);
  const Ref<SceneObject> page = OwnObject().Parent();
  for (const Ref<Selectable>& control : page->GetAllBelow<Selectable>(Inactive::Include))
    if (&control->OwnObject() != &OwnObject()) control->SetInteractable(!isShown);
}
