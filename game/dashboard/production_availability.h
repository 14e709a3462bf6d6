#pragma once
// ProductionAvailability: on what testers see, and players must not: Execute leaves only the roots that it names.
// ProductionSafeguard does that for each child that its object gets, and takes away the ones without.
#include <vector>

#include "object/event.h"
#include "scene/component.h"

class ProductionAvailability : public Component {
  DESCRIBED;

 public:
  std::vector<Ref<SceneObject>> AvailableRoots;
  Event<> OnProduction;

  void Execute();
  // Of the node and all below it, only these stay, with what is below them and the way there.
  static void ClearChildTransforms(SceneObject& node, const std::vector<Ref<SceneObject>>& kept);
};
