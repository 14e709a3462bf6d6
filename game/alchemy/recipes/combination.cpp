#include "game/alchemy/recipes/combination.h"

#include <algorithm>

bool Combination::ContainsInput(std::span<const Tag> tags) const {
  return Input && std::ranges::all_of(*Input, [&](const Tag& tag) {
           return std::ranges::count(tags, tag) >= std::ranges::count(*Input, tag);
         });
}

bool Combination::EqualsInput(std::span<const Tag> tags) const {
  return Input && Input->size() == tags.size() && ContainsInput(tags);
}

std::string Combination::ToString() const {
  const auto list = [](const std::optional<std::vector<Tag>>& tags) {
    std::string text;
    for (const Tag& tag : tags.value_or(std::vector<Tag>())) text += (text.empty() ? "" : ", ") + tag.Value();
    return '[' + text + ']';
  };
  return list(Input) + " → " + list(Output);
}
