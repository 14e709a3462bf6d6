#include "game/interaction/placing/placement_blocker.h"

#include "authored/authoring.h"
#include "game/core/house_layers.h"
#include "object/type.h"

TYPE(PlacementBlocker, "Vantor.VIX.Stacking.PlacementBlocker") {
  type.Base<Component>();
  type.Field("TagComparisonMode", &PlacementBlocker::_tagComparisonMode);
  type.Field("TagsRequirement", &PlacementBlocker::_tagsRequirement);
  type.Authoring(&PlacementBlocker::Author);
}

void PlacementBlocker::Author(Authoring& authoring) {
  if (OwnObject().Layer() != HouseLayers::PlacementBlockers)
    authoring.Mistake("", "Invalid layer set on " + OwnObject().Name() + ". It should be on PlacementBlocker layer.");
}

bool PlacementBlocker::IsPlacementBlocked(const SceneObject& toPlace) const {
  return TagsComparer::AreTagsMatching(_tagComparisonMode, _tagsRequirement, toPlace);
}
