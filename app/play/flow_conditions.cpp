// view MAIN_MENU        the screen on top, once it has opened
#include "app/play/player.h"
#include "game/ui/flow/flow_manager.h"

namespace {
const PlayCondition s_view("view", [](Words& words) -> Check {
  return [key = words.Next("the key of a screen").Text](Player&) {
    const Ref<View> view = FlowManager::IsInstanceNull() ? Ref<View>() : FlowManager::Instance().CurrentView();
    const bool hasOpened = view && view->State() == ViewStateId::Opened;
    return Finding{hasOpened && view->Key == key, !view       ? "there is no screen"
                                                  : hasOpened ? "it is " + view->Key
                                                              : view->Key + " is still opening"};
  };
});
}  // namespace
