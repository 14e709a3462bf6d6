#include "game/scene/proxies/proxies_initializer.h"

#include "game/scene/proxies/asset_load_queue.h"
#include "object/type.h"

TYPE(ProxiesInitializer, "Vantor.VIX.Proxies.Initialization.ProxiesInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("LoadPriority", &ProxiesInitializer::_loadPriority);
  type.Field("UnloadsPerProcess", &ProxiesInitializer::_unloadsPerProcess);
  type.Field("UpdateInterval", &ProxiesInitializer::_updateInterval);
}

void ProxiesInitializer::Initialize() {
  AssetLoadQueueSettings::SetIsEnabled(true);
  AssetLoadQueueSettings::SetLoadPriority(_loadPriority);
  AssetLoadQueueSettings::SetUnloadsPerProcess(_unloadsPerProcess);
  AssetLoadQueueSettings::SetUpdateInterval(_updateInterval);
}
