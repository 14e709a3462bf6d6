#pragma once
// NarrowScreenView: what the camera beside it must show lies side by side, and is authored for screens of a certain
// shape or broader ones. A narrower screen, such as an upright window, shows the same from side to side, and more above
// and below.
//
//   "NarrowScreenView": { "Narrowest": [4, 3], "Below": 0.2 }       // a fifth of what is more lies below: much sky
//   "NarrowScreenView": { "Rise": 0.4 }
//
// Where twice the height is seen, the camera is so many metres higher: who stands at the lower edge stays near it.
#include "object/maths.h"
#include "scene/component.h"

class NarrowScreenView : public Component {
  DESCRIBED;

 public:
  float FieldOfView() const;  // of the camera, on this screen
  Vec3 Place() const;         // of it there, in the world

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void Fit();
  float Growth() const;  // of the height that is seen

  Vec2 _narrowest{4, 3};  // width and height
  float _below = 0.5f;
  float _rise = 0;
  float _authored = 0;  // degrees
  Vec3 _authoredPlace;
};
