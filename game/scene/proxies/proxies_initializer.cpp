// ProxiesInitializer: switches the AssetLoadQueue on, with the settings for this device.
//
//   "TieredSettings": [{ "GraphicsTier": "Low", "MemoryTier": "Low", "UnloadsPerProcess": 4 }]
//
// The first entry whose levels are both this device's counts; without one, DefaultSettings.
#include <vector>

#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "game/platform/performance/benchmarking_service.h"
#include "game/scene/proxies/asset_load_queue.h"
#include "object/log.h"
#include "object/type.h"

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

TYPE(TieredAssetLoadQueueSettings, "Vantor.VIX.Proxies.Initialization.TieredAssetLoadQueueSettings") {
  type.Field("GraphicsTier", &TieredAssetLoadQueueSettings::GraphicsTier);
  type.Field("MemoryTier", &TieredAssetLoadQueueSettings::MemoryTier);
  type.Field("LoadPriority", &TieredAssetLoadQueueSettings::LoadPriority);
  type.Field("UnloadsPerProcess", &TieredAssetLoadQueueSettings::UnloadsPerProcess);
  type.Field("UpdateInterval", &TieredAssetLoadQueueSettings::UpdateInterval);
}
TYPE(ProxiesInitializer, "Vantor.VIX.Proxies.Initialization.ProxiesInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("DefaultSettings", &ProxiesInitializer::_defaultSettings);
  type.Field("TieredSettings", &ProxiesInitializer::_tieredSettings);
}

void TieredAssetLoadQueueSettings::Apply() const {
  AssetLoadQueueSettings::SetLoadPriority(LoadPriority);
  AssetLoadQueueSettings::SetUnloadsPerProcess(UnloadsPerProcess);
  AssetLoadQueueSettings::SetUpdateInterval(UpdateInterval);
  Log::Message("Applying settings of the asset load queue:\n\tMemory tier: " + std::string(Types::NameOf(MemoryTier)) +
               "\tGraphics tier: " + std::string(Types::NameOf(GraphicsTier)) + "\tLoad priority: " +
               std::to_string(LoadPriority) + "\tUnloads per process: " + std::to_string(UnloadsPerProcess) +
               "\tUpdate interval: " + std::to_string(UpdateInterval));
}

void ProxiesInitializer::Initialize() {
  AssetLoadQueueSettings::SetIsEnabled(true);
  Choose();
  if (const auto service = CoreServices::Get<IBenchmarkingService>())
    service->RunAllCompleted.Add(this, &ProxiesInitializer::Choose);
}

void ProxiesInitializer::Choose() {
  const PerformanceLevel graphics = LevelOf(Benchmarks::Drawing), memory = LevelOf(Benchmarks::Memory);
  for (const TieredAssetLoadQueueSettings& tier : _tieredSettings)
    if (tier.GraphicsTier == graphics && tier.MemoryTier == memory) return tier.Apply();
  _defaultSettings.Apply();
}
