#pragma once
// TagComparison: a question about an object's tags, as data asks it.
//
//   "Fits": { "Tags": ["Food", "Drink"], "Mode": "Or" }
//   if (_fits.AreTagsMatching(thing)) ...
//
// Who asks for no tags is content with all objects, whatever the mode.
#include <span>

#include "game/scene/tags/tag.h"
#include "object/described.h"

class SceneObject;

enum class TagComparisonMode {
  Not,    // none of them
  And,    // all
  Or,     // at least one
  NotAll  // at least one is missing
};

namespace TagsComparer {
bool AreTagsMatching(TagComparisonMode mode, std::span<const Tag> requirement, std::span<const Tag> compared);
// One without SceneObjectTags never matches.
bool AreTagsMatching(TagComparisonMode mode, std::span<const Tag> requirement, const SceneObject& thing);
// How many entries of the left list the right one has; repeated ones count each time.
int GetMatchingTagCount(std::span<const Tag> left, std::span<const Tag> right);
}  // namespace TagsComparer

class TagComparison {
  DESCRIBED;

 public:
  TagComparison() = default;
  explicit TagComparison(TagComparisonMode mode, std::vector<Tag> tags = {}) : _tags(std::move(tags)), _mode(mode) {}

  const std::vector<Tag>& Tags() const { return _tags; }
  bool AreTagsMatching(std::span<const Tag> tags) const { return TagsComparer::AreTagsMatching(_mode, _tags, tags); }
  bool AreTagsMatching(const SceneObject& thing) const { return TagsComparer::AreTagsMatching(_mode, _tags, thing); }

 private:
  std::vector<Tag> _tags;
  TagComparisonMode _mode = TagComparisonMode::Not;
};
