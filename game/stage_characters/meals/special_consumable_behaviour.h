#pragma once
// SpecialConsumableBehaviour: what one thing does besides being eaten. Stands on it or on what lies on it.
//
//   class BellConsumableBehaviour : public SpecialConsumableBehaviour {
//     void OnConsumptionStarted() override { Ring(); }
//   };
#include <vector>

#include "scene/component.h"

class IAnchor;

class SpecialConsumableBehaviour : public Component {
  DESCRIBED;

 public:
  virtual void OnConsumptionStarted() {}
  virtual void OnBitten() {}  // for the first time
  virtual void OnConsumptionEnded() {}
};

// On a plate, a pan, a box of cupcakes, which bear the tag "ContainerConsumable": what these anchors hold is eaten from
// it.
class ContainerConsumableBehaviour : public SpecialConsumableBehaviour {
  DESCRIBED;

 public:
  const std::vector<Ref<IAnchor>>& Anchors() const { return _anchors; }

 private:
  std::vector<Ref<IAnchor>> _anchors;
};
