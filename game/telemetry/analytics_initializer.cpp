/*
 * Brings up telemetry as a startup module and lets dynamic configurations set user properties
 * through it. Success is reported as soon as both are done.
 */
#include "game/core/startup/module_initializer.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/telemetry/vantor_telemetry.h"
#include "object/type.h"

// Starts telemetry itself; the services that carry it away start after it.
class AnalyticsSettings : public ModuleSettings {};

class AnalyticsInitializer : public ModuleInitializer<AnalyticsSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return true; }
};

TYPE(AnalyticsSettings, "Vantor.Analytics.AnalyticsSettings") { type.Base<ModuleSettings>(); }
TYPE(AnalyticsInitializer, "Vantor.Analytics.AnalyticsInitializer") { type.Base<ModuleInitializer<>>(); }

namespace {
// Holds no state of its own and only forwards to the static telemetry functions.
struct ConfigurationsUserProperties : IUserProperties {
  void Set(const std::string& name, const std::string& value) override {
    VantorTelemetry::SetUserProperty(name, value);
  }
};
}  // namespace

void AnalyticsInitializer::InitializeModule() {
  // Put in place before telemetry initializes, so a configuration that loads from here on can
  // already set its properties.
  DynamicConfiguration::UserProperties = std::make_unique<ConfigurationsUserProperties>();
  VantorTelemetry::Initialize();
  OnSuccess();
}
