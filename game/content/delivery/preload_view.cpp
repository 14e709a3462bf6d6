#include "assets/assets.h"
#include "game/content/delivery/asset_delivery_service.h"
#include "object/type.h"
#include "scene/scenes.h"

// PreloadView: stands in the very first scene, fetches what the store delivers apart from the game, and then opens the
// scene that starts it. Whatever fails, the game starts.

// "Initialization/PreloadSettings": may name another scene to go on with.
class PreloadSettings : public Asset {
  DESCRIBED;

 public:
  const std::string& InitialScene() const { return _initialScene; }

 private:
  std::string _initialScene = "Initialization";
};

class PreloadView : public Component {
  DESCRIBED;

 protected:
  void OnStart() override { StartRoutine(Preload()); }

 private:
  Routine Preload();
  Ref<AssetDeliveryService> _assetDeliveryService;
};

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
