#include "game/touch/widgets/ui_slider.h"

#include <algorithm>

#include "game/visuals/cameras/camera_manager.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/camera.h"

TYPE(UISlider, "Vantor.UI.Components.UISlider") {
  type.Base<SubjectObserver>();
  type.Field("Slider", &UISlider::_slider);
  type.Field("MinBound", &UISlider::_minBound);
  type.Field("MaxBound", &UISlider::_maxBound);
  type.Field("MinValue", &UISlider::_minValue);
  type.Field("MaxValue", &UISlider::_maxValue);
  type.Field("MinButton", &UISlider::_minButton);
  type.Field("MaxButton", &UISlider::_maxButton);
  type.Field("ValueVelocity", &UISlider::_valueVelocity);
  type.Field("InitialRatio", &UISlider::_ratio);
  type.Field("TouchPriority", &UISlider::_touchPriority);
  type.Field("SwallowsTouches", &UISlider::_swallowsTouches);
  type.Field("UseMultiTouches", &UISlider::_useMultiTouches);
  type.Field("Camera", &UISlider::_camera);
  type.Event("ValueChanged", &UISlider::ValueChanged);
  type.Method("SetRatio", &UISlider::SetRatio);
}

void UISlider::OnWake() {
  if (!_camera && !CameraManager::IsInstanceNull()) _camera = CameraManager::Instance().GUICamera();
  if (_minButton) _minButton->ButtonDownResponse.Add(this, [this] { Step(-1); });
  if (_maxButton) _maxButton->ButtonDownResponse.Add(this, [this] { Step(1); });
  _touchableComponent = std::make_unique<SliderComponent>(*this);
  _touchableComponent->GetTouchHandler().SwallowsTouches = _swallowsTouches;
  _touchableComponent->GetTouchHandler().HandleMultipleTouch = _useMultiTouches;
  _touchableComponent->RegisterTouchComponent(_touchPriority);
  SetRatio(_ratio);
}

void UISlider::Step(float way) { SetRatio(_ratio + way * _valueVelocity * Time::Delta()); }

Vec3 UISlider::LocalOf(const Ref<SceneObject>& bound) const {
  return bound ? OwnObject().WorldPose().ToLocal(bound->Position()) : Vec3();
}

float UISlider::CurrentValue() const { return glm::mix(_minValue, _maxValue, _ratio); }
void UISlider::SetCurrentValue(float value) {
  if (_minValue != _maxValue) SetRatio((value - _minValue) / (_maxValue - _minValue));
}

void UISlider::SetRatio(float ratio) {
  _ratio = std::clamp(ratio, 0.0f, 1.0f);
  if (_slider) {
    const float depth = _slider->Position().z;
    const Vec3 place = OwnObject().WorldPose().ToWorld(glm::mix(LocalOf(_minBound), LocalOf(_maxBound), _ratio));
    _slider->SetPosition({Vec2(place), depth});
  }
  ValueChanged(CurrentValue());
  NotifyObservers(CurrentValue());
}

bool UISlider::OnTouchBegan(const TouchEvent& event) {
  if (!IsActiveAndEnabled()) return false;
  OnTouchMoved(event);
  return true;
}

// Where the finger is, seen from the line between its ends.
void UISlider::OnTouchMoved(const TouchEvent& event) {
  const Vec2 begin(LocalOf(_minBound)), line = Vec2(LocalOf(_maxBound)) - begin;
  if (!_camera || line == Vec2()) return;
  const float depth = _camera->WorldToScreen(OwnObject().Position()).z;
  const Vec3 finger = OwnObject().WorldPose().ToLocal(_camera->ScreenToWorld({event.Position, depth}));
  SetRatio(glm::dot(Vec2(finger) - begin, line) / glm::dot(line, line));
}
