#pragma once
// Starts telemetry itself; the services that carry it away start after it.
#include "game/core/startup/module_initializer.h"

class AnalyticsSettings : public ModuleSettings {};

class AnalyticsInitializer : public ModuleInitializer<AnalyticsSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return true; }
};
