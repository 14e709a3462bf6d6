#include "game/scene/proxies/proxies_initializer.h"

#include "game/core/services/core_services.h"
#include "game/scene/proxies/asset_load_queue.h"
#include "object/log.h"
#include "object/type.h"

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
