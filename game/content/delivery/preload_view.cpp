#include "game/content/delivery/preload_view.h"

#include "assets/assets.h"
#include "object/type.h"
#include "scene/scenes.h"

TYPE(PreloadSettings, "Vantor.AssetDelivery.PreloadSettings") {
  type.Base<Asset>();
  type.Field("InitialScene", &PreloadSettings::_initialScene);
}
TYPE(PreloadView, "Vantor.AssetDelivery.PreloadView") {
  type.Base<Component>();
  type.Field("AssetDeliveryService", &PreloadView::_assetDeliveryService);
}

Routine PreloadView::Preload() {
  Scenes::KeepAcrossLoads(_assetDeliveryService->OwnObject());
  co_await _assetDeliveryService->DownloadAssetPacks();
  const Handle<PreloadSettings> settings = Packaged::Find<PreloadSettings>("Initialization/PreloadSettings");
  const std::string scene = settings ? settings->InitialScene() : "";
  Scenes::LoadNow(scene.empty() ? "Initialization" : scene, SceneMode::Replace);
}
