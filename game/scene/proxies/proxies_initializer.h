#pragma once
// ProxiesInitializer: switches the AssetLoadQueue on, with the settings for this device.
//
//   "TieredSettings": [{ "GraphicsTier": "Low", "MemoryTier": "Low", "UnloadsPerProcess": 4 }]
//
// The first entry whose levels are both this device's counts; without one, DefaultSettings.
#include <vector>

#include "game/core/startup/initializer.h"
#include "game/platform/performance/benchmarking_service.h"

struct TieredAssetLoadQueueSettings {
  PerformanceLevel GraphicsTier = PerformanceLevel::Low, MemoryTier = PerformanceLevel::Low;
  int32_t LoadPriority = 1, UnloadsPerProcess = 1, UpdateInterval = 1;
  void Apply() const;
};

class ProxiesInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override;

 private:
  void Choose();  // at the start, and again when the benchmarks have ended
  TieredAssetLoadQueueSettings _defaultSettings;
  std::vector<TieredAssetLoadQueueSettings> _tieredSettings;
};
