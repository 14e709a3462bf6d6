/*
 * Translates between a canvas slider's position and a value between two authored ends, which may
 * run downwards. SetValue moves the slider quietly, while a move of the slider itself comes back
 * through OnMoved.
 */
#include "game/designer/widgets/slider.h"

#include <algorithm>

#include "canvas/scroll_bar.h"
#include "object/type.h"

TYPE(ClothingDesignerSlider, "Vantor.VIX.ClothingDesigner.ClothingDesignerSlider") {
  type.Base<Component>();
  type.Field("Slider", &ClothingDesignerSlider::_slider);
  type.Field("InitialValue", &ClothingDesignerSlider::_initialValue);
  type.Field("MinValue", &ClothingDesignerSlider::_minValue);
  type.Field("MaxValue", &ClothingDesignerSlider::_maxValue);
  type.Field("StepValue", &ClothingDesignerSlider::_stepValue);
  type.Method("IncrementValue", &ClothingDesignerSlider::IncrementValue);
  type.Method("DecrementValue", &ClothingDesignerSlider::DecrementValue);
  type.Method("SetActive", &ClothingDesignerSlider::SetActive);
}

void ClothingDesignerSlider::OnWake() {
  SetValue(_initialValue, false);
  if (_slider) _slider->ValueChanged.Add(this, &ClothingDesignerSlider::OnMoved);
}

void ClothingDesignerSlider::SetValue(float value, bool raiseEvent) {
  // Clamping needs its bounds in order, and _minValue may be the larger one.
  const auto [low, high] = std::minmax(_minValue, _maxValue);
  _value = std::clamp(value, low, high);
  // With ends 2 and 0.5, a value of 1 gives -1 / -1.5, about 0.67 of the way. Equal ends would
  // divide by zero.
  const float share = _minValue == _maxValue ? 0 : (_value - _minValue) / (_maxValue - _minValue);
  if (_slider) _slider->SetQuietly(_slider->Minimum() + (_slider->Maximum() - _slider->Minimum()) * share);
  if (raiseEvent) ValueChanged(this);
}

void ClothingDesignerSlider::Step(float by) {
  if (_slider) _slider->SetValue(_slider->Value() + by);
}

void ClothingDesignerSlider::OnMoved(float) {
  // With the same ends, a share of 0.5 gives 2 - 1.5 * 0.5 = 1.25.
  _value = _minValue + (_maxValue - _minValue) * _slider->Share();
  ValueChanged(this);
}
