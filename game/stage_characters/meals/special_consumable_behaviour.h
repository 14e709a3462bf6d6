#pragma once
// SpecialConsumableBehaviour: what one thing does besides being eaten. Stands on it or on what lies on it.
//
//   class BellConsumableBehaviour : public SpecialConsumableBehaviour {
//     void OnConsumptionStarted() override { Ring(); }
//   };
#include "scene/component.h"

class SpecialConsumableBehaviour : public Component {
  DESCRIBED;

 public:
  virtual void OnConsumptionStarted() {}
  virtual void OnBitten() {}  // for the first time
  virtual void OnConsumptionEnded() {}
};
