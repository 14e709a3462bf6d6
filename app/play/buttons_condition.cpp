// buttons: lists what can be pressed now, in front of the rooms, and on how many millimetres a finger meets it. What a
// list cuts off at its edge is spared. As a condition, buttons >= 10: all of them do so across and up.
// press: puts a finger on each of them and lifts it elsewhere. Each has to be heard, once.
#include <algorithm>
#include <cstdio>
#include <map>

#include "app/play/comparison.h"
#include "app/play/player.h"
#include "canvas/scroll_view.h"
#include "canvas/selectable.h"
#include "device/host.h"
#include "game/touch/components/button_component.h"
#include "input/event_system.h"
#include "render/screen.h"

namespace {
constexpr float Step = 0.5f;  // millimetres
constexpr double HeardSeconds = 0.12, PauseSeconds = 0.4;

bool IsButton(const SceneObject& object) {
  const Ref<Selectable> widget = object.GetComponent<Selectable>();
  return widget ? widget->IsInteractable() : Plays<Vantor::TouchInput::IButton>(object);
}

bool IsCutOff(const SceneObject& button) {
  const Ref<CanvasRect> rect = button.GetComponent<CanvasRect>();
  const Ref<ScrollView> list = button.GetAbove<ScrollView>();
  if (!rect || !list) return false;
  const Ref<CanvasRect> window = list->Viewport ? list->Viewport : list->GetComponent<CanvasRect>();
  const Rect seen = window->Local();
  for (const Vec3& corner : rect->Corners()) {
    const Vec3 at = window->OwnObject().WorldPose().ToLocal(corner);
    if (at.x < seen.X - 1 || at.y < seen.Y - 1 || at.x > seen.Right() + 1 || at.y > seen.Top() + 1) return true;
  }
  return false;
}

struct Pressable {
  std::string Path;
  Vec2 Size;  // millimetres on which a finger meets it
  Ref<SceneObject> Object;
  std::string Text() const {
    char text[40];
    std::snprintf(text, sizeof text, " %.1f x %.1f mm", Size.x, Size.y);
    return Path + text;
  }
};

std::vector<Pressable> Measure() {
  struct Extent {
    Vec2 Low{Unlimited}, High{-Unlimited};
  };
  std::map<SceneObject*, Extent> met;
  const float pixels = Step * Host::Current().Device->Dpi() / 25.4f;
  const Vec2 screen(Screen::Size());
  for (Vec2 at(pixels / 2); at.y < screen.y; at.y += pixels)
    for (at.x = pixels / 2; at.x < screen.x; at.x += pixels) {
      const Ref<SceneObject> taker = TakerAt(at);
      if (!taker) continue;
      Extent& extent = met[taker.Get()];
      extent.Low = glm::min(extent.Low, at), extent.High = glm::max(extent.High, at);
    }
  std::vector<Pressable> found;
  for (const auto& [object, extent] : met)
    if (IsButton(*object) && !IsCutOff(*object))
      found.push_back({PathOf(*object), (extent.High - extent.Low + pixels) * (Step / pixels), *object});
  std::ranges::sort(found, {}, &Pressable::Path);
  return found;
}

const PlayCommand s_listButtons("buttons", [](Words&) -> Action {
  return [](Player&) {
    for (const Pressable& button : Measure()) std::printf("%s\n", button.Text().c_str());
  };
});

// A tap of its own would lead elsewhere.
const PlayCommand s_press("press", [](Words&) -> Action {
  return [](Player& player) {
    player.AwaitRest();
    std::string wrong;
    for (const Pressable& button : Measure()) {
      const std::optional<Vec2> point = button.Object ? TouchPoint(*button.Object) : std::nullopt;
      if (!point) continue;
      player.FingerDown(0, *point);
      player.Wait(HeardSeconds);
      const std::set<std::string> heard = player.Heard();
      const float middle = float(Screen::Size().x) / 2;
      player.FingerMove(0, {point->x + (point->x < middle ? middle : -middle) / 2, point->y}, HeardSeconds);
      player.FingerUp(0);
      player.Wait(PauseSeconds);
      if (heard.size() == 1) continue;
      wrong += "\n  " + button.Path + (heard.empty() ? " stays silent" : " is heard as");
      for (const std::string& clip : heard) wrong += ' ' + clip;
    }
    if (!wrong.empty()) throw PlayFailure("under a finger" + wrong);
  };
});

const PlayCondition s_areButtons("buttons", [](Words& words) -> Check {
  return [wanted = Comparison::Read(words)](Player&) {
    Finding finding{true, ""};
    for (const Pressable& button : Measure())
      if (!wanted.Holds({std::to_string(std::min(button.Size.x, button.Size.y))}))
        finding = {false, finding.Was + "\n  " + button.Text()};
    return finding;
  };
});
}  // namespace
