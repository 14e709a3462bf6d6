// The module of the testers' window: it has nothing to start yet.
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

class DashboardInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override { OnSuccess(); }
  bool IsModuleInitialized() const override { return true; }
};

TYPE(DashboardInitializer, "Vantor.Debugging.Dashboard.DashboardInitializer") { type.Base<ModuleInitializer<>>(); }
