// The module that draws rooms coarser where they would jerk: it has nothing to start yet.
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

class DynamicResolutionInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override { OnSuccess(); }
  bool IsModuleInitialized() const override { return true; }
};

TYPE(DynamicResolutionInitializer, "Vantor.DynamicResolution.DynamicResolutionInitializer") {
  type.Base<ModuleInitializer<>>();
}
