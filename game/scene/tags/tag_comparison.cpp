#include "game/scene/tags/tag_comparison.h"

#include <algorithm>

#include "game/scene/tags/scene_object_tags.h"
#include "object/type.h"

int TagsComparer::GetMatchingTagCount(std::span<const Tag> left, std::span<const Tag> right) {
  return int(std::ranges::count_if(left, [&](const Tag& tag) { return std::ranges::find(right, tag) != right.end(); }));
}

bool TagsComparer::AreTagsMatching(TagComparisonMode mode, std::span<const Tag> requirement,
                                   std::span<const Tag> compared) {
  if (requirement.empty()) return true;
  const int matching = GetMatchingTagCount(requirement, compared);
  switch (mode) {
    case TagComparisonMode::Not: return matching == 0;
    case TagComparisonMode::And: return matching == int(requirement.size());
    case TagComparisonMode::Or: return matching > 0;
    case TagComparisonMode::NotAll: return matching < int(requirement.size());
  }
  return false;
}

bool TagsComparer::AreTagsMatching(TagComparisonMode mode, std::span<const Tag> requirement, const SceneObject& thing) {
  const auto tags = thing.GetComponent<SceneObjectTags>();
  return tags && AreTagsMatching(mode, requirement, tags->Tags());
}

TYPE(TagComparisonMode, "Vantor.Game.Tags.TagComparisonMode") {
  type.Member("Not", TagComparisonMode::Not);
  type.Member("And", TagComparisonMode::And);
  type.Member("Or", TagComparisonMode::Or);
  type.Member("NotAll", TagComparisonMode::NotAll);
}

TYPE(TagComparison, "Vantor.Game.Tags.TagComparison") {
  type.Field("Tags", &TagComparison::_tags);
  type.Field("Mode", &TagComparison::_mode);
}
