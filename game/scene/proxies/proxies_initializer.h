#pragma once
// ProxiesInitializer: switches the AssetLoadQueue on, with the settings for this device.
#include "game/core/startup/initializer.h"

class ProxiesInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override;

 private:
  int32_t _loadPriority = 1, _unloadsPerProcess = 1, _updateInterval = 1;
};
