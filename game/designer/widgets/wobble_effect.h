#pragma once
// ClothingDesignerWobbleEffect: rocks a canvas element as long as it is switched on: this one might go.
#include "object/event.h"
#include "scene/component.h"

class ClothingDesignerWobbleEffect : public Component {
  DESCRIBED;

 public:
  Event<Ref<ClothingDesignerWobbleEffect>> Enabled, Disabled;
  void SetRotation(float degrees);

 protected:
  void OnEnabled() override { Enabled(this); }
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  float _maxAngle = 5, _speed = 20;  // degrees; radians of its swing in a second
  float _time = 0;
};
