#pragma once
// Ceiling: how high a thing can be held in a room, so that no head goes through the roof. On the room, or on the floor
// of the house for all of its rooms; the lowest one counts.
//
//   "Ceiling": { "Height": 2.3 }
//   "Ceiling": { "Height": 2.3, "Eaves": 1.4, "HalfWidth": 2, "HalfRidge": 0.95 }     // an attic under its roof
#include "scene/component.h"

class Ceiling : public Component {
  DESCRIBED;

 public:
  static float Above(const Bounds& box);  // the highest that its top may be

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  float HeightAt(float x) const;

  float _height = 2.3f, _eaves = 0;              // metres; the latter at both sides
  float _halfWidth = Unlimited, _halfRidge = 0;  // of the room, and of what is as high as in its middle
};
