#include "game/interaction/surfaces/toys_in_the_way.h"

#include <algorithm>
#include <array>

#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "physics/collider.h"

static bool CarriesDoll(const SceneObject& thing, const SceneObject& guest) {
  return std::ranges::any_of(Tag(CharacterTags::Character).GetElements<SceneObject>(),
                             [&](const auto& doll) { return doll.Get() != &guest && doll->IsBelow(thing); });
}

bool MakesWayFor(const SceneObject& guest, const SceneObject& thing) {
  const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
  return held && !held->IsDragging() && !HasTag(thing, PropTags::FloorBound) &&
         !HasTag(thing, CharacterTags::Character) && !thing.IsBelow(guest) && !IsHeldByDoll(thing) &&
         !CarriesDoll(thing, guest);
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
  Bounds there = BoundsOf(SolidsInStack(guest));
  there.Center += target - guest.Position() + Vec3(0, Physics::ContactOffset, 0);
  return ToysInTheWay({there.Center, there.Extents, {}}, guest);
}

static void Lift(SceneObject& toy) {
  constexpr Vec3 Up(0, 0.15f, 0);
  TakeOffThing(toy);
  toy.SetPosition(toy.Position() + Up);
}

static void Hop(Ref<SceneObject> toy) {
  const auto held = toy ? toy->GetComponent<DollhouseDragAndDroppable>() : nullptr;
  const auto handler = toy ? toy->GetComponent<InteractionHandler>() : nullptr;
  if (!held || !handler || held->IsDragging() || IsStillComing(*toy)) return;
  const std::optional<RestingPlace> place = handler->FindHop();
  Lift(*toy);
  place ? handler->DropTo(*place) : SimulateEventSystemDragAndDrop(toy, true);
}

static Routine HopOneByOne(const PlacementLockService&, std::vector<Ref<SceneObject>> toys) {
  for (const Ref<SceneObject>& toy : toys) {
    co_await NextFrame();
    Hop(toy);
  }
}

void HopAside(std::vector<Ref<SceneObject>> toys) {
  const auto room = CoreServices::Get<PlacementLockService>();
  if (room) room->StartRoutine(HopOneByOne(*room, std::move(toys)));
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
    hops.push_back({toy, *place});
  }
  return hops;
}
