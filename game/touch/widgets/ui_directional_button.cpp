// UIDirectionalButton: one broad touch area for two buttons, such as those of a page turner. The one on the finger's
// side is pressed; it never fires.
#include <memory>

#include "game/touch/components/touchable_components.h"
#include "game/touch/widgets/ui_button.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

class UIDirectionalButton : public BaseTouchable, public ITouchable {
  DESCRIBED;

 public:
  Event<UIButtonDirection> DirectionChanged;
  Event<> WentLeft, WentRight;

  bool OnTouchBegan(const TouchEvent& event) override;
  void OnTouchMoved(const TouchEvent& event) override { UpdateDirection(event); }
  void OnTouchEnded(const TouchEvent&) override { Take(UIButtonDirection::None); }

 protected:
  void OnStart() override;
  void OnDisabled() override { Take(UIButtonDirection::None); }
  void OnDeactivated() override { Take(UIButtonDirection::None); }

 private:
  UIButtonDirection DirectionOf(const TouchEvent& event) const;
  void UpdateDirection(const TouchEvent& event);
  void Take(UIButtonDirection direction);

  Ref<UIButton> _buttonLeft, _buttonRight;
  TouchPriority _touchPriority = TouchPriority::Critical;
  bool _swallowsTouches = true, _useMultiTouches = true;
  std::unique_ptr<TouchableComponent> _touchableComponent;
  UIButtonDirection _currentDirection = UIButtonDirection::None;
};

TYPE(UIButtonDirection, "Vantor.UI.Components.UIButtonDirection") {
  type.Member("None", UIButtonDirection::None);
  type.Member("Left", UIButtonDirection::Left);
  type.Member("Right", UIButtonDirection::Right);
}
TYPE(UIDirectionalButton, "Vantor.UI.Components.UIDirectionalButton") {
  type.Base<BaseTouchable>();
  type.Field("ButtonLeft", &UIDirectionalButton::_buttonLeft);
  type.Field("ButtonRight", &UIDirectionalButton::_buttonRight);
  type.Field("TouchPriority", &UIDirectionalButton::_touchPriority);
  type.Field("SwallowsTouches", &UIDirectionalButton::_swallowsTouches);
  type.Field("UseMultiTouches", &UIDirectionalButton::_useMultiTouches);
  type.Event("DirectionChanged", &UIDirectionalButton::DirectionChanged);
  type.Event("WentLeft", &UIDirectionalButton::WentLeft);
  type.Event("WentRight", &UIDirectionalButton::WentRight);
}

void UIDirectionalButton::OnStart() {
  _touchableComponent = std::make_unique<TouchableComponent>(*this, _swallowsTouches);
  _touchableComponent->GetTouchHandler().HandleMultipleTouch = _useMultiTouches;
  _touchableComponent->RegisterTouchComponent(_touchPriority);
}

bool UIDirectionalButton::OnTouchBegan(const TouchEvent& event) {
  if (!IsActive() || !IsActiveAndEnabled()) return false;
  UpdateDirection(event);
  return true;
}

void UIDirectionalButton::UpdateDirection(const TouchEvent& event) {
  const UIButtonDirection direction = DirectionOf(event);
  Log::Message("Dir: " + std::string(Types::NameOf(direction)), this);
  Take(direction);
}

UIButtonDirection UIDirectionalButton::DirectionOf(const TouchEvent& event) const {
  const Ref<Collider> collider = GetComponent<Collider>();
  const Ref<Camera> camera = CameraManager::IsInstanceNull() ? Ref<Camera>() : CameraManager::Instance().GUICamera();
  if (!collider || !camera) return UIButtonDirection::None;
  const Bounds bounds = collider->WorldBounds();
  const Vec2 point(camera->ScreenToWorld({event.Position, 0}));
  if (!bounds.Contains({point, bounds.Center.z})) return UIButtonDirection::None;
  return point.x < bounds.Center.x ? UIButtonDirection::Left : UIButtonDirection::Right;
}

void UIDirectionalButton::Take(UIButtonDirection direction) {
  if (std::exchange(_currentDirection, direction) == direction) return;
  for (const auto& [button, side] :
       {std::pair(_buttonLeft, UIButtonDirection::Left), {_buttonRight, UIButtonDirection::Right}})
    if (button) side == direction ? void(button->OnButtonDown()) : button->OnButtonCancel();
  DirectionChanged(direction);
  NotifyObservers(direction);
  if (direction == UIButtonDirection::Left) WentLeft();
  if (direction == UIButtonDirection::Right) WentRight();
}
