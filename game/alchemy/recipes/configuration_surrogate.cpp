#include "game/alchemy/recipes/configuration_surrogate.h"

#include <set>

#include "data/files.h"
#include "data/json.h"
#include "game/alchemy/recipes/combination.h"
#include "game/core/values/texts.h"
#include "object/error.h"

static std::vector<std::string> NamesOf(const std::optional<std::vector<Tag>>& tags) {
  std::vector<std::string> names;
  for (const Tag& tag : tags.value_or(std::vector<Tag>())) names.emplace_back(tag.Value());
  return names;
}

namespace Vantor::Alchemy {
ConfigurationSurrogate::ConfigurationSurrogate(const std::vector<Combination>& recipes) {
  for (const Combination& recipe : recipes) Combinations.push_back({NamesOf(recipe.Input), NamesOf(recipe.Output)});
}

std::vector<std::string> ConfigurationSurrogate::GetUniqueTagNames() const {
  std::set<std::string, IgnoringCase> names;
  for (const CombinationSurrogate& recipe : Combinations) {
    names.insert(recipe.Input.begin(), recipe.Input.end());
    names.insert(recipe.Output.begin(), recipe.Output.end());
  }
  return {names.begin(), names.end()};
}

std::string ConfigurationSurrogate::ToJson() const {
  ValueList all;
  for (const auto& [input, output] : Combinations)
    all.push_back(ValueMap{{"Input", ValueList(input.begin(), input.end())},
                           {"Output", ValueList(output.begin(), output.end())}});
  return WriteJson(ValueMap{{"Combinations", std::move(all)}}, 1);
}
}  // namespace Vantor::Alchemy

void JsonConfigurationFileWriter::WriteFile(const std::string& path, const std::vector<Combination>& recipes) {
  if (path.empty()) throw ArgumentError("path");
  Files::WriteText(path, Vantor::Alchemy::ConfigurationSurrogate(recipes).ToJson());
}
