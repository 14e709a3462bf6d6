#pragma once
// RectTransformFrame: a canvas element whose upper right corner springs to where it is wanted.
//
//   frame->TargetOffsetMax = {-300, 0};
#include "scene/component.h"

class RectTransformFrame : public Component {
  DESCRIBED;

 public:
  Vec2 TargetOffsetMax;

 protected:
  void OnWake() override;
  void OnUpdate() override;

 private:
  float _dampingRatio = 1, _frequency = 1;
  Vec2 _velocity;
};
