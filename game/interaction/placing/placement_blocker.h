#pragma once
// PlacementBlocker: a volume on the layer PlacementBlockers under which nothing, or nothing of a kind, may be put down.
#include "game/scene/tags/tag_comparison.h"
#include "scene/component.h"

class Authoring;

class PlacementBlocker : public Component {
  DESCRIBED;

 public:
  bool IsPlacementBlocked(const SceneObject& toPlace) const;

 private:
  void Author(Authoring& authoring);
  TagComparisonMode _tagComparisonMode = TagComparisonMode::Not;
  std::vector<Tag> _tagsRequirement;  // none: everything that has tags
};
