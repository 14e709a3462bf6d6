#pragma once
// UISlider: a handle on a straight line, which goes where the finger is. Two buttons may push it, too: as long as a
// finger moves on them.
//
//   "UISlider": { "Slider": "Moon", "MinBound": "Left", "MaxBound": "Right", "MinValue": 1, "MaxValue": 0.3 }
#include <memory>

#include "game/touch/components/touchable_components.h"
#include "game/touch/widgets/ui_button.h"

class UISlider : public SubjectObserver, public ITouchable {
  DESCRIBED;

 public:
  Event<float> ValueChanged;  // also when it is set; observers are told the same

  float Ratio() const { return _ratio; }
  void SetRatio(float ratio);  // 0 to 1
  float CurrentValue() const;
  void SetCurrentValue(float value);

  bool OnTouchBegan(const TouchEvent& event) override;
  void OnTouchMoved(const TouchEvent& event) override;
  void OnTouchEnded(const TouchEvent&) override {}

 protected:
  void OnWake() override;

 private:
  void Step(float way);
  Vec3 LocalOf(const Ref<SceneObject>& bound) const;

  Ref<SceneObject> _slider, _minBound, _maxBound;
  float _minValue = 0, _maxValue = 1;
  Ref<UIButton> _minButton, _maxButton;
  float _valueVelocity = 0.4f;  // of the ratio in a second, by the buttons
  float _ratio = 0.5f;
  TouchPriority _touchPriority = TouchPriority::Interface6;
  bool _swallowsTouches = true, _useMultiTouches = true;
  Ref<Camera> _camera;  // none: the GUI camera
  std::unique_ptr<SliderComponent> _touchableComponent;
};
