#pragma once
// Panel: an element whose buttons work only while it is shown, and that tells data what it does.
//
//   "Panel": { "ID": "Recipes", "ShowTransition": "UI/SlideIn", "HideTransition": "UI/SlideOut", "ShowOnStart": true }
//
// The buttons of data that names none are all below it.
#include <vector>

#include "canvas/selectable.h"
#include "game/ui/elements/ui_element.h"

class Authoring;

class Panel : public UIElementBehaviour {
  DESCRIBED;

 public:
  enum class Status { Hidden = 0, Hiding = 1, Shown = 2, Showing = 3 };

  Event<Ref<IShowable>> ShowStartedEvent, ShownEvent;
  Event<Ref<IHideable>> HideStartedEvent, HiddenEvent;

  bool IsSettingSelectables = true;  // whether it touches its buttons at all
  bool IsShownOrShowing() const { return _isShownOrShowing; }
  Status PanelStatus() const { return _status; }

 protected:
  void OnStart() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Author(Authoring& authoring);
  void OnShowStarted();
  void OnPanelShown(Ref<IShowable> element);
  void OnHideStarted();
  void OnPanelHidden(Ref<IHideable> element);
  void SetSelectables(bool isInteractable);

  bool _showOnStart = false, _isShownOrShowing = false;
  std::vector<Ref<Selectable>> _selectables;
  Status _status = Status::Hidden;
};
