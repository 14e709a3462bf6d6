#include "game/telemetry/analytics_initializer.h"

#include "game/telemetry/vantor_telemetry.h"
#include "object/type.h"

TYPE(AnalyticsSettings, "Vantor.Analytics.AnalyticsSettings") { type.Base<ModuleSettings>(); }
TYPE(AnalyticsInitializer, "Vantor.Analytics.AnalyticsInitializer") { type.Base<ModuleInitializer<>>(); }

void AnalyticsInitializer::InitializeModule() {
  VantorTelemetry::Initialize();
  OnSuccess();
}
