#pragma once
// SettingsInitializer: loads the settings' configuration, and applies what grown-ups have chosen.
//
//   const Handle<SettingsConfiguration>& settings = SettingsInitializer::Configuration();    // none before
#include "game/core/startup/module_initializer.h"
#include "game/grownups/settings/settings_configuration.h"

class SettingsInitializer : public ModuleInitializer<> {
 public:
  static const Handle<SettingsConfiguration>& Configuration();
  static Event<> ConfigurationUpdated;

 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return true; }
};
