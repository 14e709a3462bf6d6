// What the more-apps button costs while nobody touches it.
#include "assets/assets.h"
#include "assets/template.h"
#include "game/promotion/button/hub_button_view_components.h"
#include "game/promotion/button/vantor_network_hub_button_manager.h"
#include "game/ui/flow/flow_manager.h"
#include "tests/screens/packed_game.h"
#include "tools/bench/bench.h"

BENCH("a hundred resting more-apps buttons, and the screens that have them") {
  const PackedGame game({.StartScene = "KitSample"});
  VantorNetworkHubButtonManager::PrewarmInstance();
  const Request<Handle<Template>> button = Assets::Load<Template>("Prefabs/VantorNetworkHubButton/Icon_Sparkle");
  const auto allocations = [] {
    PackedGame::Frames(300);  // until the screen itself has come to rest
    const int64_t before = AllocationCount();
    PackedGame::Frames(100);
    return AllocationCount() - before;
  };
  const int64_t without = allocations();
  for (int i = 0; i < 100; ++i) {
    Copy(button.Result()->Root());
    auto& component = SceneObject::Create("Screen").AddComponent<VantorNetworkHubButtonViewComponent>();
    component.CurrentView = FlowManager::Instance().CurrentView();
  }
  bench.Amount(0, "allocations in 100 frames", double(allocations() - without));
  bench.Microseconds(3000, [] { PackedGame::Frames(1); });
}
