#pragma once
// TouchOnly: what a doll has in its hands is in nobody's way. Fingers still meet it, but the doll needs no more room.
//
//   _touchOnly.Add(*plate.Root());          // with all that lies on it
//   _touchOnly.Remove(*cookie.Root());      // it was taken off the plate
#include <vector>

#include "object/object.h"

class Collider;
class SceneObject;

class TouchOnly {
 public:
  void Add(const SceneObject& thing);
  void Remove(const SceneObject& thing);

 private:
  std::vector<Ref<Collider>> _softened;
};
