// view MAIN_MENU        the screen on top, open and still: nothing covers it, moves in or leads on
#include <algorithm>

#include "app/play/player.h"
#include "game/core/services/core_services.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/panels/panel.h"

namespace {
// Empty if nothing does.
std::string WhatMoves(const View& view) {
  if (view.State() != ViewStateId::Opened) return "is still opening";
  if (FlowManager::Instance().IsBusy()) return "is about to change";
  const Ref<ILoadingScreensService> screens = CoreServices::Get<ILoadingScreensService>();
  if (screens && screens->IsLoadingScreenActive()) return "is still covered by a loading screen";
  for (const Ref<Panel>& panel : view.GetAllBelow<Panel>())
    if (panel->PanelStatus() == Panel::Status::Showing) return "still shows its panel " + panel->OwnObject().Name();
  return "";
}

const PlayCondition s_view("view", [](Words& words) -> Check {
  return [key = words.Next("the key of a screen").Text](Player&) {
    const Ref<View> view = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
    if (!view) return Finding{false, "there is no screen"};
    if (view->Key != key) return Finding{false, "it is " + view->Key};
    const std::string moves = WhatMoves(*view);
    return Finding{moves.empty(), key + ' ' + moves};
  };
});
}  // namespace
