// wild 60 seed 3 fingers 2       that many drops of food, tools and dishes, wherever fingers may end
// romp 60 seed 3 fingers 2       that many taps and drags of whatever answers: things, dolls, buttons, tiles
// expect tidy                    whatever can be picked up rests on something, and no recipe still holds it
// expect stowed                  nothing shows of what is shut in, and no finger gets at it
#include <algorithm>
#include <random>

#include "app/play/player.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/house_layers.h"
#include "game/interaction/containers/container.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/raycast_helper.h"
#include "game/interaction/spawning/clone_spawner.h"
#include "game/interaction/surfaces/surface.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "game/stage_characters/character_handler.h"
#include "physics/collider.h"
#include "render/renderer.h"
#include "render/screen.h"
#include "scene/scenes.h"

namespace {
std::vector<Ref<SceneObject>> ThingsToPickUp() {
  std::vector<Ref<SceneObject>> things = Tag(TheatreTags::Prop).GetElements<SceneObject>();
  std::erase_if(things, [](const Ref<SceneObject>& thing) {
    return !thing->IsActive() || !thing->GetComponent<DollhouseDragAndDroppable>();
  });
  return things;
}

// By the same seed they always do the same.
class SeededFingers {
 public:
  SeededFingers(Player& player, unsigned seed, int count) : _player(player), _chance(seed), _down(size_t(count)) {}

 protected:
  size_t Below(size_t count) { return _chance() % count; }
  void Lift(size_t finger) {
    _player.FingerUp(int(finger));
    _down[finger] = false;
  }

  Player& _player;
  std::mt19937 _chance;
  std::vector<bool> _down;
};

template <class Fingers>
Action ReadPlay(Words& words) {
  const int count = int(words.Number());
  const auto seed = unsigned(words.NumberAfter("seed", 1));
  const int fingers = int(words.NumberAfter("fingers", 1));
  return [=](Player& player) { Fingers(player, seed, fingers).Play(count); };
}

class WildHands : SeededFingers {
 public:
  using SeededFingers::SeededFingers;

  void Play(int count) {
    while (count > 0) {
      const size_t finger = Below(_down.size());
      if (!_down[finger]) {
        if (Take(finger)) continue;
        LookElsewhere(finger);
        --count;  // it must come to an end, also where nothing is left to take
      } else if (Below(3) > 0) {
        _player.FingerMove(int(finger), Anywhere(), 0.2 + 0.1 * double(Below(5)));
        _player.Wait(0.1 * double(Below(9)));
      } else {
        LetGo(finger);
        --count;
      }
    }
    for (size_t finger = 0; finger < _down.size(); ++finger)
      if (_down[finger]) LetGo(finger);
  }

 private:
  static bool IsForCooking(const SceneObject& thing) {
    static const std::vector<Tag> dishes{PropTags::Bowl, PropTags::DrinkingVessel, PropTags::PotStew};
    const auto composite = thing.GetComponent<CompositeObject>();
    return (composite && (composite->GetCachedComponent<CombinableBehaviour>() ||
                          composite->GetCachedComponent<CloneSpawner>())) ||  // a bowl of dough
           std::ranges::any_of(dishes, [&](const Tag& tag) { return HasTag(thing, tag); });
  }

  std::optional<Vec2> On(std::vector<Ref<SceneObject>> things) {
    std::erase_if(things, [](const Ref<SceneObject>& thing) { return !IsForCooking(*thing); });
    std::ranges::shuffle(things, _chance);
    for (const Ref<SceneObject>& thing : things)
      if (const std::optional<Vec2> point = TouchPoint(*thing)) return point;
    return {};
  }
  bool Take(size_t finger) {
    const std::optional<Vec2> point = On(ThingsToPickUp());
    if (point) _player.FingerDown(int(finger), *point);
    _down[finger] = point.has_value();
    return _down[finger];
  }
  void LookElsewhere(size_t finger) {  // mostly to the left, where the kitchen is
    const float from = Below(4) ? 0.15f : 0.85f;
    _player.FingerDown(int(finger), Vec2(from, 0.7f) * Vec2(Screen::Size()));
    _player.FingerMove(int(finger), Vec2(1 - from, 0.7f) * Vec2(Screen::Size()), 0.4);
    _player.FingerUp(int(finger));
    _player.Wait(0.5);
  }
  Vec2 Anywhere() {  // mostly onto something; not onto the buttons in the corners
    const std::optional<Vec2> thing = Below(4) ? On(Tag(TheatreTags::Prop).GetElements<SceneObject>()) : std::nullopt;
    const Vec2 point(0.15f + 0.7f * float(Below(101)) / 100, 0.05f + 0.8f * float(Below(101)) / 100);
    return thing.value_or(point * Vec2(Screen::Size()));
  }
  void LetGo(size_t finger) {
    Lift(finger);
    _player.Wait(0.1 * double(Below(9)));
  }
};
const PlayCommand s_wild("wild", &ReadPlay<WildHands>);

class Romp : SeededFingers {
 public:
  using SeededFingers::SeededFingers;

  void Play(int count) {
    for (int i = 0; i < count; ++i) {
      const size_t finger = Below(_down.size());
      if (!_down[finger]) {
        _player.FingerDown(int(finger), Something());
        _down[finger] = true;
      }
      if (Below(2) > 0)
        _player.FingerMove(int(finger), Below(2) ? Something() : Anywhere(), 0.1 * double(1 + Below(5)));
      if (Below(4) > 0) Lift(finger);
      _player.Wait(0.1 * double(Below(8)));
    }
    for (size_t finger = 0; finger < _down.size(); ++finger)
      if (_down[finger]) Lift(finger);
  }

 private:
  Vec2 Anywhere() { return Vec2(float(Below(101)), float(Below(101))) / 100.0f * Vec2(Screen::Size()); }
  Vec2 Something() {
    const std::vector<Ref<SceneObject>> things = ListenersToFingers();
    for (int tries = 0; tries < 30 && !things.empty(); ++tries)
      if (const std::optional<Vec2> point = TouchPoint(*things[Below(things.size())])) return *point;
    return Anywhere();
  }
};
const PlayCommand s_romp("romp", &ReadPlay<Romp>);

// On the edge of a plate it would tip over.
bool IsBalanced(const SceneObject& thing, const Bounds& bounds) {
  constexpr int Rays = 5, Enough = 6;  // on each side; of all of them
  constexpr float Gap = 0.05f, Lift = 0.02f;
  int carried = 0;
  for (int i = 0; i < Rays * Rays; ++i) {
    const Vec3 way = 2.0f * Vec3(i % Rays, 0, i / Rays) / float(Rays - 1) - Vec3(1, 0, 1);
    const Vec3 from = bounds.Center + bounds.Extents * Vec3(0.8f * way.x, -1, 0.8f * way.z) + Vec3(0, Lift, 0);
    carried +=
        bool(RaycastHelper::RaycastExceptSelf(thing, from, {0, -1, 0}, {.OnTriggers = Triggers::Skip}, Gap + Lift));
  }
  return carried >= Enough;
}

// Empty: nothing.
std::string WhatIsWrongWith(const SceneObject& thing) {
  constexpr float Gap = 0.02f;
  const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
  if (held->IsDragging() || held->IsDropping()) return "is still on its way";
  if (glm::length(thing.Scale()) < 0.5f) return "is tiny";
  const Ref<Collider> shape = held->Shape();
  const Ref<IAnchor> holder = HolderOf(thing);
  if (!shape) return "";
  if (holder) {
    if (thing.GetAbove<CharacterHandler>()) return "";  // on what a doll holds, it leans with that
    // The floor of an open drawer is only thought: it lies higher than the drawer's own.
    const auto board = holder->Root() ? holder->Root()->GetComponent<Surface>() : nullptr;
    return !board || board->IsShutIn() || IsBalanced(thing, shape->WorldBounds()) ? "" : "stands on an edge";
  }
  const auto combinable = thing.GetComponent<CombinableBehaviour>();
  if (combinable && combinable->IsActiveAndEnabled() && !combinable->IsOffered()) return "is held by a recipe";
  if (thing.Layer() == HouseLayers::IgnoredByRays) return "is met by no finger";
  const Bounds bounds = shape->WorldBounds();
  const Box foot{bounds.Center, bounds.Extents * Vec3(0.9f, 0, 0.9f), {}};
  std::array<RayHit, 16> buffer;
  for (const RayHit& below : Physics::BoxCastAll(foot, {0, -1, 0}, buffer, {}, bounds.Extents.y + Gap))
    if (!below.Hit->OwnObject().IsBelow(thing)) return IsBalanced(thing, bounds) ? "" : "stands on an edge";
  return ObjectProxy::SleepsBelow(bounds) ? "" : "hangs in the air";  // the view has left, and its cupboard with it
}

const PlayCondition s_tidy("tidy", [](Words&) -> Check {
  return [](Player&) {
    for (const Ref<SceneObject>& thing : ThingsToPickUp())
      if (const std::string wrong = WhatIsWrongWith(*thing); !wrong.empty())
        return Finding{false, PathOf(*thing) + ' ' + wrong};
    return Finding{true, "all is tidy"};
  };
});

// Of what is behind a shut door or in a shut drawer nothing shows, and no finger gets at it.
std::string WhatShowsOf(const SceneObject& thing) {
  constexpr float Flat = 0.001f;  // its blob
  const Ref<Collider> shape = thing.GetComponent<DollhouseDragAndDroppable>()->Shape();
  for (const auto& enclosure : Scenes::FindAll<ContainerEnclosure>()) {
    const std::optional<Enclosure::Walls> walls = enclosure->Shut();
    if (!shape || !walls || !walls->Around.Contains(shape->WorldBounds().Center)) continue;
    for (const Ref<MeshRenderer>& part : thing.GetAllBelow<MeshRenderer>())
      if (part->WorldBounds().Size().y > Flat && !walls->Hide(part->WorldBounds()))
        return "sticks out of " + PathOf(enclosure->OwnObject());
    if (TouchPoint(const_cast<SceneObject&>(thing))) return "can be touched in " + PathOf(enclosure->OwnObject());
  }
  return "";
}

const PlayCondition s_stowed("stowed", [](Words&) -> Check {
  return [](Player&) {
    for (const Ref<SceneObject>& thing : ThingsToPickUp())
      if (const std::string wrong = WhatShowsOf(*thing); !wrong.empty())
        return Finding{false, PathOf(*thing) + ' ' + wrong};
    return Finding{true, "nothing shows"};
  };
});
}  // namespace
