#pragma once
// A module that does nothing, for first scenes that rehearse the start: it may be late, or disabled.
//
//   { "type": "RehearsalInitializer", "FramesUntilReport": 10 }
#include "game/core/startup/module_initializer.h"

class RehearsalInitializer : public ModuleInitializer<> {
  DESCRIBED;

 public:
  bool IsEnabled() const override { return _isEnabled; }

 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return true; }

 private:
  bool _isEnabled = true;
  int _framesUntilReport = 0;  // 0: at once
};
