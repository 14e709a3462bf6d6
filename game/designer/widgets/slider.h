#pragma once
// ClothingDesignerSlider: a canvas slider whose ends mean what data says.
//
//   "ClothingDesignerSlider": { "Slider": "VUISlider", "MinValue": 2, "MaxValue": 0.5 }  // from the left to the right
//
//   slider->SetValue(1, false);                          // shows it, and tells nobody
#include "object/event.h"
#include "scene/component.h"

class Slider;

class ClothingDesignerSlider : public Component {
  DESCRIBED;

 public:
  Event<Ref<ClothingDesignerSlider>> ValueChanged;

  float Value() const { return _value; }
  void SetValue(float value, bool raiseEvent);
  void SetActive(bool isActive) { OwnObject().SetActive(isActive); }
  void IncrementValue() { Step(_stepValue); }  // towards MaxValue
  void DecrementValue() { Step(-_stepValue); }

 protected:
  void OnWake() override;

 private:
  void Step(float by);
  void OnMoved(float place);

  Ref<Slider> _slider;
  float _initialValue = 1, _minValue = 1.5f, _maxValue = 0.5f;
  float _stepValue = 0.2f;  // as the canvas slider counts
  float _value = 1;
};
