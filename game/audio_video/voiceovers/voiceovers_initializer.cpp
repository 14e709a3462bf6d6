// The module of the narrator's voice: it has nothing to start yet.
#include "game/core/startup/module_initializer.h"
#include "object/type.h"

class VoiceoversInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override { OnSuccess(); }
  bool IsModuleInitialized() const override { return true; }
};

TYPE(VoiceoversInitializer, "Vantor.Audio.VoiceoversInitializer") { type.Base<ModuleInitializer<>>(); }
