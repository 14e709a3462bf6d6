#pragma once
#include "game/core/startup/module_initializer.h"

// Publishes the ITheatreService.
class TheatreInitializer : public ModuleInitializer<> {
  DESCRIBED;

 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};
