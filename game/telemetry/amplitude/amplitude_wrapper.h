#pragma once
// AmplitudeWrapper: starts the device's analytics client, once a run, as soon as the settings "Amplitude" allow it.
//
// While a server can be asked its answer is awaited. Until then events wait in the service's queue.
#include "game/core/startup/module_initializer.h"

class AmplitudeConfiguration;

namespace AmplitudeWrapper {
void Load();  // registers the service and loads the settings
AmplitudeConfiguration& Configuration();
bool Initialized();  // the client runs
bool UsesId();       // and may tell this device from others
}  // namespace AmplitudeWrapper

class AmplitudeSettings : public ModuleSettings {};

class AmplitudeInitializer : public ModuleInitializer<AmplitudeSettings> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return AmplitudeWrapper::Initialized(); }
};
