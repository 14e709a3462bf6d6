// The module that knows the maker's games on this device: it has nothing to start yet.
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

class VantorNetworkInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override { OnSuccess(); }
  bool IsModuleInitialized() const override { return true; }
};

TYPE(VantorNetworkInitializer, "Vantor.VantorNetwork.VantorNetworkInitializer") { type.Base<ModuleInitializer<>>(); }
