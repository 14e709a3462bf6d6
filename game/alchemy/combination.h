#pragma once
// A recipe: these tags together make those.
#include <optional>
#include <vector>

#include "game/scene/tags/tag.h"

struct Combination {
  std::optional<std::vector<Tag>> Input = std::vector<Tag>();
  std::optional<std::vector<Tag>> Output = std::vector<Tag>();
};
