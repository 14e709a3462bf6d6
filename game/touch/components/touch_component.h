#pragma once
// BaseTouchComponent: one way to be touched, as a part that a widget makes for itself:
//
//   _touch = std::make_unique<ButtonComponent>(*this);           // the widget is an IButton
//   _touch->RegisterTouchComponent(TouchPriority::Interface2);   // until the part goes
#include "game/touch/touch_handler.h"
#include "scene/component.h"

class BaseTouchComponent : public Object, public ITouchHandler {
 public:
  ~BaseTouchComponent() override { UnregisterTouchComponent(); }

  // Empty as soon as the widget is destroyed: another one may take its place at once.
  Ref<SceneObject> Owner() const override { return _widget ? Ref<SceneObject>(_widget->OwnObject()) : nullptr; }
  TouchHandler& GetTouchHandler() { return _touchHandler; }
  // Does nothing but set the priority while there is no TouchManager yet.
  void RegisterTouchComponent(TouchPriority priority = TouchPriority::Lowest);
  void UnregisterTouchComponent();

  void FingerCancel(const TouchEvent&) override {}
  void FingerEnd(const TouchEvent&) override {}
  void FingerMove(const TouchEvent&) override {}

 protected:
  BaseTouchComponent(Component& widget, bool swallows);
  bool IsHeld() const { return !_touchHandler.ClaimedTouches().empty(); }

  TouchHandler _touchHandler;

 private:
  Ref<Component> _widget;
};

// Takes every finger, and does nothing with it.
class BlockingComponent : public BaseTouchComponent {
 public:
  explicit BlockingComponent(Component& owner) : BaseTouchComponent(owner, true) {
    _touchHandler.HandleMultipleTouch = true;
  }
  bool FingerBegin(const TouchEvent&) override { return true; }
};
