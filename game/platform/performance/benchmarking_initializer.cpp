// The module that measures how strong the device is: it has nothing to start yet.
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

class BenchmarkingInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override { OnSuccess(); }
  bool IsModuleInitialized() const override { return true; }
};

TYPE(BenchmarkingInitializer, "Vantor.Benchmarking.BenchmarkingInitializer") { type.Base<ModuleInitializer<>>(); }
