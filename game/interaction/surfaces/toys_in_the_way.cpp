#include "game/interaction/surfaces/toys_in_the_way.h"

#include <algorithm>
#include <array>

#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "physics/collider.h"

bool MakesWayFor(const SceneObject& guest, const SceneObject& thing) {
  const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
  return held && !held->IsDragging() && !HasTag(thing, PropTags::FloorBound) &&
         !HasTag(thing, CharacterTags::Character) && !thing.IsBelow(guest) && !IsHeldByDoll(thing);
}

std::vector<Ref<SceneObject>> ToysInTheWay(const Box& room, const SceneObject& guest) {
  std::array<Ref<Collider>, 32> buffer;
  std::vector<Ref<SceneObject>> toys;
  for (const Ref<Collider>& met : Physics::OverlapBox(room, buffer, {.Layers = HouseLayers::Things})) {
    const auto held = met->GetAbove<DollhouseDragAndDroppable>();
    const Ref<SceneObject> toy = held ? Ref(held->OwnObject()) : nullptr;
    if (toy && !IsStillComing(*toy) && MakesWayFor(guest, *toy) && std::ranges::find(toys, toy) == toys.end())
      toys.push_back(toy);
  }
  std::erase_if(toys, [&](const Ref<SceneObject>& toy) {
    return std::ranges::any_of(toys, [&](const auto& other) { return other != toy && toy->IsBelow(*other); });
  });
  return toys;
}

std::vector<Ref<SceneObject>> ToysInTheWay(const SceneObject& guest, Vec3 target) {
  Bounds there = guest.GetComponent<Collider>()->WorldBounds();
  there.Center += target - guest.Position() + Vec3(0, Physics::ContactOffset, 0);
  return ToysInTheWay({there.Center, there.Extents, {}}, guest);
}

static constexpr Vec3 Hop(0, 0.15f, 0);

static void Lift(SceneObject& toy) {
  TakeOffThing(toy);
  toy.SetPosition(toy.Position() + Hop);
}

void HopAside(const std::vector<Ref<SceneObject>>& toys) {
  for (const Ref<SceneObject>& toy : toys) {
    const auto handler = toy ? toy->GetComponent<InteractionHandler>() : nullptr;
    if (!handler) continue;
    const std::optional<RestingPlace> place = handler->FindHop();
    Lift(*toy);
    place ? handler->DropTo(*place) : SimulateEventSystemDragAndDrop(toy, true);
  }
}

void HopAside(const HopsAside& hops) {
  for (const auto& [toy, place] : hops) {
    if (!toy) continue;
    Lift(*toy);
    toy->GetComponent<InteractionHandler>()->DropTo(place);
  }
}

std::optional<HopsAside> FindHops(const std::vector<Ref<SceneObject>>& toys, const SceneObject& guest, Vec3 target,
                                  int* patience) {
  std::vector<AssumedPlace> assumed;
  assumed.emplace_back(guest, target);
  HopsAside hops;
  for (const Ref<SceneObject>& toy : toys) {
    const auto handler = toy->GetComponent<InteractionHandler>();
    const auto place = handler ? handler->FindHop(patience) : std::nullopt;
    if (!place) return {};
    assumed.emplace_back(*toy, place->Position);
    for (const ToyHop& next : place->MakeWay) assumed.emplace_back(*next.Toy, next.Place.Position);
    hops.push_back({toy, *place});
  }
  return hops;
}
