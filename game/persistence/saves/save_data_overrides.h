#pragma once
// Saved values that a configuration replaces: {"SaveManagerOverrides": {"FirstLaunch": 0}}. For tests with real
// players; the game itself applies none.
//
//   SaveDataOverrides(SaveManager::Instance()).Apply();
#include "game/persistence/configurations/dynamic_configuration.h"

class SaveManager;

class SaveDataOverridesConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "SaveManager"; }
  const ValueMap& Overrides() const { return _overrides; }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  ValueMap _overrides;  // an entry stays when a later content leaves it out
};

class SaveDataOverrides {
 public:
  explicit SaveDataOverrides(SaveManager& manager);
  void Apply() { Apply(_manager, *_configuration); }
  static void Apply(SaveManager& manager, const SaveDataOverridesConfiguration& configuration);

 private:
  Handle<SaveDataOverridesConfiguration> _configuration;
  SaveManager& _manager;
};
