#pragma once
// AlchemyHint: here a recipe is completed by what a finger holds. For stations, and for food itself.
//
//   "InnerHint": { "type": "AlchemyHint", "CombinableBehaviour": "..", "HintPosition": "." }
#include <vector>

#include "game/dollhouse/hints/hint.h"
#include "game/scene/tags/tag.h"

class CombinableBehaviour;

class AlchemyHint : public UIHint {
  DESCRIBED;

 public:
  bool IsCompatible(const SceneObject& held) override;

 protected:
  Ref<CombinableBehaviour> _combinableBehaviour;

 private:
  std::vector<Tag> _combinedTags;  // kept for its memory
};
