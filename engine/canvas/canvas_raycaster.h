#pragma once
// CanvasRaycaster: fingers meet the graphics of the canvas beside it, those drawn last first.
#include "input/event_system.h"

class CanvasRaycaster : public Raycaster {
  DESCRIBED;

 public:
  Ref<Camera> EventCamera() const override;
  bool CanSee() const override;
  void Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) override;
};
