#include "game/alchemy/recipes/alchemy_configuration.h"

#include "object/log.h"

namespace {
// None if one of them is no tag.
std::optional<std::vector<Tag>> ReadTags(const ValueMap& recipe, std::string_view key) {
  std::vector<Tag> tags;
  const Value* found = recipe.Find(key);
  const ValueList* names = found ? found->Get<ValueList>() : nullptr;
  if (!names) return tags;
  for (const Value& name : *names) {
    const std::string* text = name.Get<std::string>();
    const std::optional<Tag> tag = text ? Tag::TryGetValue(*text) : std::nullopt;
    if (!tag) {
      Log::Message("No corresponding Tag exists for string '" + (text ? *text : std::string()) + "'.");
      return {};
    }
    tags.push_back(*tag);
  }
  return tags;
}
}  // namespace

void AlchemyConfiguration::LoadFromJsonFile(const JsonFile& json) {
  const Value* found = json.Values().Find("Combinations");
  const ValueList* recipes = found ? found->Get<ValueList>() : nullptr;
  if (!recipes) return;
  _combinations.clear();
  ++_edition;
  for (const Value& entry : *recipes) {
    const ValueMap* recipe = entry.Get<ValueMap>();
    if (!recipe) continue;
    Combination combination{ReadTags(*recipe, "Input"), ReadTags(*recipe, "Output")};
    if (combination.Input && !combination.Input->empty() && combination.Output)
      _combinations.push_back(std::move(combination));
  }
}
