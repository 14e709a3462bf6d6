// FirstLaunchAssetsInitializer: on the very first launch, what the child will meet first is loaded while the story is
// still told. It is let go when the first floor closes.
//
//   { "type": "FirstLaunchAssetsInitializer", "FirstLaunchAssets": ["generated/floors/MainFloor.tar"] }
#include "assets/asset_ref.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/startup/initializer.h"
#include "game/persistence/saves/save_manager.h"
#include "game/scene/theatre/stage_view.h"
#include "game/ui/flow/view_events.h"
#include "object/type.h"

class FirstLaunchAssetsInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override {
    if (SaveManager::Instance().IsFirstLaunch()) {
      for (const AssetRef<>& asset : _firstLaunchAssets) asset.Load();
      GameEventDispatcher::AddEventHandler<ViewGameEvent>(this, &FirstLaunchAssetsInitializer::OnViewGameEvent);
    }
    OnSuccess();
  }

 private:
  void OnViewGameEvent(const ViewGameEvent& event) {
    if (event.EventType != ViewEventType::ViewClosed || !event.View.As<StageView>()) return;
    GameEventDispatcher::RemoveEventHandler<ViewGameEvent>(this, &FirstLaunchAssetsInitializer::OnViewGameEvent);
    for (const AssetRef<>& asset : _firstLaunchAssets) asset.Release();
  }

  std::vector<AssetRef<>> _firstLaunchAssets;
};

TYPE(FirstLaunchAssetsInitializer, "Vantor.VIX.Initialization.FirstLaunchAssetsInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("FirstLaunchAssets", &FirstLaunchAssetsInitializer::_firstLaunchAssets);
}
