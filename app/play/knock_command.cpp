// knock: taps all that a finger can reach in the room, one after another, buttons and dolls left out. Each has to
// answer with a sound of its own, or with that of its hop, and not with both. Whoever speaks meanwhile would count as
// an answer: grown-ups switch voices off.
//
//   knock but "Sign" "Door"
#include <algorithm>

#include "app/play/player.h"
#include "canvas/canvas_rect.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/things.h"

namespace {
constexpr double KnockAnswerSeconds = 0.3;  // a door is heard when it strikes its frame
constexpr double KnockRestSeconds = 1;      // until a hop is over, and what a tap lets flow

bool IsDoll(Ref<SceneObject> object) {
  for (; object; object = object->Parent())
    if (HasTag(*object, CharacterTags::Character)) return true;
  return false;
}

// Empty: nothing.
std::string WhatIsWrongWith(const std::set<std::string>& heard) {
  if (heard.empty()) return "stays silent";
  const auto isOfHop = [](const std::string& clip) { return clip.starts_with("wiggle"); };
  return heard.size() > 1 && std::ranges::any_of(heard, isOfHop) ? "sounds twice" : "";
}

const PlayCommand s_knock("knock", [](Words& words) -> Action {
  std::vector<std::string> spared;
  if (words.Take("but"))
    while (!words.AtEnd()) spared.push_back(words.Next("a name").Text);
  return [spared](Player& player) {
    player.AwaitRest();
    std::string wrong;
    int knocks = 0;
    for (const Ref<SceneObject>& thing : ListenersToFingers()) {
      if (!thing || !thing->IsActive() || thing->GetComponent<CanvasRect>() || IsDoll(thing)) continue;
      if (std::ranges::find(spared, thing->Name()) != spared.end()) continue;
      const std::optional<Vec2> point = TouchPoint(*thing);
      if (!point) continue;
      const std::string path = PathOf(*thing);
      player.Tap(*point);
      player.Wait(KnockAnswerSeconds);
      if (const std::string what = WhatIsWrongWith(player.Heard()); !what.empty()) wrong += "\n  " + path + ' ' + what;
      player.Wait(KnockRestSeconds);
      ++knocks;
    }
    if (knocks == 0) throw PlayFailure("there is nothing to knock at");
    if (!wrong.empty()) throw PlayFailure("of " + std::to_string(knocks) + " things:" + wrong);
  };
});
}  // namespace
