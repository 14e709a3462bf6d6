#pragma once
// PreloadView: stands in the very first scene, fetches what the store delivers apart from the game, and then opens the
// scene that starts it. Whatever fails, the game starts.
#include "game/content/delivery/asset_delivery_service.h"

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
