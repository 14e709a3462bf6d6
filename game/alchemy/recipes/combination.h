#pragma once
// Combination: a recipe. These tags together make those.
//
//   [Tomato, Knife] -> [TomatoSliced]
//
// Tags count as often as they stand there: a tower of two takes two.
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/scene/tags/tag.h"

struct Combination {
  std::optional<std::vector<Tag>> Input = std::vector<Tag>();
  std::optional<std::vector<Tag>> Output = std::vector<Tag>();

  // All that goes in is among these, which may be more.
  bool ContainsInput(std::span<const Tag> tags) const;
  bool EqualsInput(std::span<const Tag> tags) const;  // and nothing else is
  std::string ToString() const;                       // "[Tomato, Knife] → [TomatoSliced]"
};
