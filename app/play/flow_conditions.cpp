// view MAIN_MENU        the screen on top, open and still: nothing covers it, moves in, loads or leads on
#include "animation/timeline.h"
#include "app/play/player.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/panels/panel.h"
#include "scene/scenes.h"

namespace {
// Empty if nothing does.
std::string WhatMoves(const View& view) {
  // The first reason that applies is the one reported. The flow and the room are asked before the
  // single objects are searched.
  if (!FlowManager::IsSettled()) return "is still opening, covered, or about to change";
  if (IsRoomLoading()) return "still loads what stands there";
  for (const Ref<Panel>& panel : view.GetAllBelow<Panel>())
    if (panel->PanelStatus() == Panel::Status::Showing) return "still shows its panel " + panel->OwnObject().Name();
  for (const Ref<TimelinePlayer>& opening : view.GetAllBelow<TimelinePlayer>())
    if (opening->IsPlaying()) return "still plays its opening " + opening->OwnObject().Name();
  // Panels and openings are looked for below the view, but these proxies in all scenes, as they
  // need not belong to the screen.
  for (const Ref<ObjectProxy>& thing : Scenes::FindAll<ObjectProxy>())
    if (thing->IsLoading()) return "still brings " + thing->OwnObject().Name();
  return "";
}

const PlayCondition s_view("view", [](Words& words) -> Check {
  return [key = words.Next("the key of a screen").Text](Player&) {
    // Before the flow manager exists there is no instance to ask, which reads as no screen instead
    // of a failure.
    const Ref<View> view = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
    if (!view) return Finding{false, "there is no screen"};
    if (view->Key != key) return Finding{false, "it is " + view->Key};
    // The key is compared first, so movement is reported only of the screen that was wanted.
    const std::string moves = WhatMoves(*view);
    return Finding{moves.empty(), key + ' ' + moves};
  };
});
}  // namespace
