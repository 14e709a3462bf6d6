#pragma once
// TouchOnly: what a doll has in its hands is in nobody's way. Fingers still meet it, and small things more easily than
// before, but the doll needs no more room.
//
//   _touchOnly.Add(*plate.Root());          // with all that lies on it
//   _touchOnly.Remove(*cookie.Root());      // it was taken off the plate
#include <vector>

#include "object/maths.h"
#include "object/object.h"

class Collider;
class SceneObject;

class TouchOnly {
 public:
  void Add(const SceneObject& thing);
  void Remove(const SceneObject& thing);

 private:
  struct Softened {
    Ref<Collider> Shape;
    Vec3 Size, Center;  // as they were, if it is a box
  };
  std::vector<Softened> _softened;
};
