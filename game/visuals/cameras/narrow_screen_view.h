#pragma once
// NarrowScreenView: what the camera beside it must show lies side by side, and is authored for screens of a certain
// shape or broader ones. A narrower screen, such as an upright window, shows the same from side to side, and more above
// and below.
//
//   "NarrowScreenView": { "Narrowest": [4, 3], "KeepsLowerEdge": true }       // all that is more lies above: a sky
#include "scene/component.h"

class NarrowScreenView : public Component {
  DESCRIBED;

 public:
  float FieldOfView() const;  // of the camera, on this screen

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void Fit();
  float Growth() const;  // of the height that is seen

  Vec2 _narrowest{4, 3};  // width and height
  bool _keepsLowerEdge = false;
  float _authored = 0;  // degrees
};
