#pragma once
// PopupMessage: a message over a page, UI/Dashboard/Popup. A tap takes it away; what lies behind it does not answer
// before.
#include <functional>
#include <string>
#include <vector>

#include "scene/component.h"

class PopupMessage : public Component {
  DESCRIBED;

 public:
  void ActivatePopup(const std::string& message, std::function<void()> popupClosed = {});
  void OnPopupButtonClicked();

 private:
  void SetShown(bool isShown);
  std::vector<std::function<void()>> _popupClosed;
};
