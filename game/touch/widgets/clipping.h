#pragma once
// Clipping: all that is drawn below an object is seen only between two edges. It keeps its pictures and colours.
//
//   Clipping _clipping;                                      // one for each window
//   _clipping.Apply(*_content, {.IsVertical = true}, top, bottom);     // again whenever the window has moved
#include "game/touch/widgets/list_axis.h"
#include "render/material.h"
#include "scene/scene_object.h"

class Clipping {
 public:
  // Edges as the axis counts them, in the world.
  void Apply(const SceneObject& root, ListAxis axis, float begin, float end);

 private:
  Handle<Material> _pictures, _letters;  // shared by all that it clips
};
