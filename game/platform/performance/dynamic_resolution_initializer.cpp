// The module that draws rooms coarser where they would jerk.
#include "game/core/services/core_services.h"
#include "game/core/startup/module_initializer.h"
#include "game/platform/performance/dynamic_resolution_service.h"
#include "object/type.h"

class DynamicResolutionInitializer : public ModuleInitializer<DynamicResolutionSettings> {
 protected:
  void InitializeModule() override {
    const Handle<DynamicResolutionSettings> settings(&Settings());
    CoreServices::Own<IDynamicResolutionService>(std::make_unique<DynamicResolutionService>(settings));
    OnSuccess();
  }
  bool IsModuleInitialized() const override { return bool(CoreServices::Get<IDynamicResolutionService>()); }
};

TYPE(DynamicResolutionInitializer, "Vantor.DynamicResolution.DynamicResolutionInitializer") {
  type.Base<ModuleInitializer<>>();
}
