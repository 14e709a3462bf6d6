// The module that shows the maker's other games: it has nothing to start yet.
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

class VantorNetworkCrossPromotionInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override { OnSuccess(); }
  bool IsModuleInitialized() const override { return true; }
};

TYPE(VantorNetworkCrossPromotionInitializer, "Vantor.VantorNetwork.VantorNetworkCrossPromotionInitializer") {
  type.Base<ModuleInitializer<>>();
}
