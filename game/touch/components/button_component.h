#pragma once
// ButtonComponent: a widget that is pressed with a finger, which may slide off and come back.
#include "game/touch/components/touch_component.h"

namespace Vantor::TouchInput {
class IButton {
 public:
  virtual ~IButton() = default;
  virtual bool OnButtonDown() = 0;  // again and again while a finger moves on it; false at first: it refuses
  virtual void OnButtonUp() = 0;    // while fingers move beside it
  virtual void OnButtonFire() = 0;
  virtual void OnButtonCancel() = 0;
};
}  // namespace Vantor::TouchInput

class ButtonComponent : public BaseTouchComponent {
 public:
  template <class Widget>
  explicit ButtonComponent(Widget& owner) : BaseTouchComponent(owner, true), _button(owner) {}

  float CancelThreshold = 0;  // pixels from where the finger went down at which the press ends; 0: never

  bool FingerBegin(const TouchEvent& event) override;
  void FingerMove(const TouchEvent& event) override;
  void FingerEnd(const TouchEvent& event) override;
  void FingerCancel(const TouchEvent&) override {
    if (_button) _button->OnButtonCancel();
  }

 private:
  bool IsHitBy(int finger) const;

  Ref<Vantor::TouchInput::IButton> _button;
  Vec2 _fingerBeginPosition;
};
