#pragma once
// Saved values that a configuration replaces: {"SaveManagerOverrides": {"FirstLaunch": 0}}.
//
//   _overrides = std::make_unique<SaveDataOverrides>(SaveManager::Instance());
//   _overrides->KeepApplied();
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

class SaveDataOverrides : public Object {
 public:
  explicit SaveDataOverrides(SaveManager& manager);
  void Apply() { Apply(_manager, *_configuration); }
  void KeepApplied();  // now, and with each new content
  static void Apply(SaveManager& manager, const SaveDataOverridesConfiguration& configuration);

 private:
  Handle<SaveDataOverridesConfiguration> _configuration;
  SaveManager& _manager;
};
