#pragma once
// UIElementBehaviour: a part of a screen (a tray, a panel, a row of buttons) that appears and leaves, each in its own
// manner:
//
//   "UIElementBehaviour": { "ID": "PropsTray", "ShowTransition": "ui/slide_in", "HideTransition": "ui/slide_out" }
//
// Whoever does not hold it finds it by its id (IUIService).
#include <string>

#include "game/ui/transitions/transition.h"
#include "scene/component.h"

class IShowable {
 public:
  virtual ~IShowable() = default;
  Event<Ref<IShowable>> Shown;
  virtual void Show() = 0;
};

class IHideable {
 public:
  virtual ~IHideable() = default;
  Event<Ref<IHideable>> Hidden;
  virtual void Hide() = 0;
};

class IUIElement : public IShowable, public IHideable {
 public:
  virtual const std::string& ID() const = 0;
};

// An element without a transition for one of the two never does that, and tells nothing of it.
class UIElementBehaviour : public Component, public IUIElement {
  DESCRIBED;

 public:
  Event<> HideTransitionStarted, ShowTransitionStarted;

  const std::string& ID() const override { return _id; }
  void SetID(std::string id) { _id = std::move(id); }
  void Hide() override;  // before it has woken: when it does
  void Show() override;

  const Handle<TransitionAsset>& HideTransitionInstance() const { return _hideTransitionInstance; }
  const Handle<TransitionAsset>& ShowTransitionInstance() const { return _showTransitionInstance; }

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;

 private:
  void OnHideCompleted() { Hidden(this); }
  void OnShowCompleted() { Shown(this); }

  std::string _id;
  Handle<TransitionAsset> _hideTransition, _showTransition;                  // as authored
  Handle<TransitionAsset> _hideTransitionInstance, _showTransitionInstance;  // its own
  bool _isHideRequested = false, _isShowRequested = false;
};

// Decides by itself whether it is seen, whenever it is asked to.
class ConditionalElementBehaviour : public UIElementBehaviour {
  DESCRIBED;

 public:
  void Refresh() { ShouldShow() ? Show() : Hide(); }

 protected:
  virtual bool ShouldShow() const = 0;
};
