#pragma once
// AlchemyConfiguration: the recipes as the build or a server gives them.
//
//   { "Combinations": [{ "Input": ["Tomato", "Knife"], "Output": ["TomatoSliced"] }] }
//
// A row with a word that no tag has is left out, and so is one without input: that would make its result of anything.
#include <vector>

#include "game/alchemy/recipes/combination.h"
#include "game/persistence/configurations/dynamic_configuration.h"

class AlchemyConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "Alchemy"; }
  const std::vector<Combination>& Combinations() const { return _combinations; }
  int Edition() const { return _edition; }  // another one whenever the list was made anew

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  std::vector<Combination> _combinations;
  int _edition = 0;
};
