// The module of the testers' dashboard. On a family's device it starts nothing.
#include "game/core/startup/module_initializer.h"
#include "game/dashboard/dashboard.h"
#include "game/dashboard/dashboard_activator.h"
#include "game/dashboard/tabs/engine_console.h"
#include "game/dashboard/telemetry_console.h"
#include "game/platform/system/authentication_service.h"
#include "object/type.h"

class DashboardInitializer : public ModuleInitializer<> {
 protected:
  void OnLoaded() override;
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return true; }
};

TYPE(DashboardInitializer, "Vantor.Debugging.Dashboard.DashboardInitializer") { type.Base<ModuleInitializer<>>(); }

// Long before its turn: a console that was asked to listen from the launch on hears what all other modules say.
void DashboardInitializer::OnLoaded() {
  ModuleInitializer::OnLoaded();
  for (const std::string& name : ContentTab::TabsToPrewarm())
    if (name == EngineConsoleTab::TabName) EngineConsoleTab::SetListening(true);
}

void DashboardInitializer::InitializeModule() {
  if (IsStaffDevice()) {
    DashboardActivator::Initialize();
    Dashboard::Prewarm();
    TelemetryConsole::Create();
  } else {
    EngineConsoleTab::SetListening(false);
  }
  OnSuccess();
}
