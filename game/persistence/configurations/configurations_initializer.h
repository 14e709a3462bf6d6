#pragma once
// Starts the configurations. Reports at once: replies of the server come when they come.
#include "game/core/startup/module_initializer.h"
#include "game/persistence/configurations/configurations_settings.h"

class ConfigurationsInitializer : public ModuleInitializer<ConfigurationsSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};
