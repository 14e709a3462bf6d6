// The module that keeps a family's choices on its account: it has nothing to start yet.
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

class CloudInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override { OnSuccess(); }
  bool IsModuleInitialized() const override { return true; }
};

TYPE(CloudInitializer, "Vantor.Cloud.CloudInitializer") { type.Base<ModuleInitializer<>>(); }
