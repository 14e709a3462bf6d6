// browse: turns through the pages of the shelf that is open. On each it taps all that listens; whoever is selected by
// that also gets an arrow, Enter, and the back key if it waits for one, which else would leave the screen. Two seconds
// later the page is pictured, and no lamp may be dark.
#include <algorithm>

#include "app/play/player.h"
#include "game/ui/flow/flow_manager.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/flow/view.h"
#include "game/workbench/shelf.h"
#include "input/event_system.h"
#include "scene/scenes.h"

namespace {
constexpr double PageRestSeconds = 0.2, PageAnswerSeconds = 2;

void Tap(Player& player, SceneObject& object) {
  const std::optional<Vec2> point = TouchPoint(object);
  if (!point) return;
  player.Tap(*point);
  player.Wait(PageRestSeconds);
}

Ref<SceneObject> Selected() {
  const Ref<EventSystem> system = EventSystem::Current();
  return system ? system->Selected() : nullptr;
}

// A question or a loading screen that has come over the shelf goes again.
void Uncover(Player& player, const Ref<View>& own) {
  const auto isOpen = [&] { return FlowManager::Instance().CurrentView() == own && !IsLoadingScreenActive(); };
  for (int tries = 0; tries < 3 && !player.WaitUntil(isOpen, PageAnswerSeconds); ++tries) player.PressKey(Key::Back);
}

void TryAll(Player& player, const SceneObject& shelf) {
  const Ref<View> own = FlowManager::Instance().CurrentView();
  for (const Ref<SceneObject>& object : ListenersToFingers()) {
    if (!object || !object->IsActive() || !object->IsBelow(shelf)) continue;
    Tap(player, *object);
    for (const Key key : {Key::Right, Key::Enter, Key::Back}) {
      const Ref<SceneObject> selected = Selected();
      if (!selected || !selected->IsBelow(shelf)) break;  // an arrow may have led elsewhere
      if (key != Key::Back || Plays<ICancel>(*selected)) player.PressKey(key);
    }
    Uncover(player, own);
  }
  player.Wait(PageAnswerSeconds);
}

const PlayCommand s_browse("browse", [](Words&) -> Action {
  return [](Player& player) {
    const std::vector<Ref<Shelf>> open = Scenes::FindAll<Shelf>();
    if (open.empty()) throw PlayFailure("there is no shelf");
    const Ref<Shelf> shelf = open.front();
    std::string dark;
    const std::string first = shelf->Page();
    do {
      TryAll(player, shelf->OwnObject());
      std::string picture = shelf->Page();
      std::ranges::replace(picture, '/', '_');
      player.TakePicture(picture);
      for (const std::string& example : shelf->InTheDark()) dark += "\n  " + shelf->Page() + '/' + example;
      if (shelf->Arrow()) Tap(player, *shelf->Arrow());
    } while (shelf->Page() != first);
    if (!dark.empty()) throw PlayFailure("in the dark:" + dark);
  };
});
}  // namespace
