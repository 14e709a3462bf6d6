#include "game/interaction/surfaces/toys_in_the_way.h"

#include <algorithm>
#include <array>

#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/solvers/placement_lock_service.h"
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
    if (toy && MakesWayFor(guest, *toy) && std::ranges::find(toys, toy) == toys.end()) toys.push_back(toy);
  }
  std::erase_if(toys, [&](const Ref<SceneObject>& toy) {
    return std::ranges::any_of(toys, [&](const auto& other) { return other != toy && toy->IsBelow(*other); });
  });
  return toys;
}

static void HopAside(SceneObject& toy) {
  constexpr float Hop = 0.15f;
  TakeOffThing(toy);
  toy.SetPosition(toy.Position() + Vec3(0, Hop, 0));
  SimulateEventSystemDragAndDrop(toy, true);
}

void HopAside(const std::vector<Ref<SceneObject>>& toys) {
  for (const Ref<SceneObject>& toy : toys)
    if (toy) HopAside(*toy);
}

bool FindOtherPlaces(const std::vector<Ref<SceneObject>>& toys, SceneObject& guest) {
  constexpr float Away = 9;
  std::vector<std::pair<Ref<SceneObject>, Vec3>> moved;  // with their places
  bool isCrowded = false;
  for (const Ref<SceneObject>& toy : toys) {
    if (!toy) continue;
    moved.emplace_back(toy, toy->Position());
    const auto held = toy->GetComponent<DollhouseDragAndDroppable>();
    held->MakesWay = true;
    HopAside(*toy);
    if (held) held->MakesWay = false;
    isCrowded = held && held->HasNoPlace;
    if (isCrowded) break;  // a search in vain takes long
  }
  if (!isCrowded) return true;

  // All go back, or one would lie where another has been. The guest is not in their way.
  if (const auto locks = CoreServices::Get<PlacementLockService>()) locks->UnlockArea(guest.InstanceId());
  const Vec3 before = guest.Position();
  guest.SetPosition(before + Vec3(0, Away, 0));
  for (const auto& [toy, place] : moved) {
    if (!toy) continue;
    TakeOffThing(*toy);
    toy->GetComponent<DollhouseDragAndDroppable>()->Cancel();
    toy->SetPosition(place);
  }
  for (const auto& [toy, place] : moved)
    if (toy) toy->GetComponent<DollhouseDragAndDroppable>()->Settle();
  guest.SetPosition(before);
  return false;
}
