#pragma once
// Arrivals: objects that a load has just put into the game, told before their first frame so that what they will need
// can be made ready. A scene, the first living instance of a template, or what a placeholder shows.
#include <vector>

#include "assets/asset_format.h"
#include "object/event.h"

class SceneObject;

struct Arrival {
  std::vector<Ref<SceneObject>> Roots;
  HeldAssets Held;  // all that a scene's data names, as the asset compiler has listed it

  static inline Event<const Arrival&> Told;
};
