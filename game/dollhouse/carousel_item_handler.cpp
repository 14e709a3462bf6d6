// CarouselItemHandler: brings into the room what a child takes out of a tray. A tapped tile's thing appears in sight;
// one that is dragged out hangs at the finger from then on.
//
//   "wire": [
//     { "on": "Carousel.CarouselItemTapped", "call": "/CarouselItemHandler.OnCarouselItemTapped" },
//     { "on": "Carousel.CarouselItemDraggedOut", "call": "/CarouselItemHandler.OnCarouselItemDraggedOut" }
//   ]
#include <array>

#include "canvas/canvas_raycaster.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/dollhouse/dollhouse_service.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/stack_boxes.h"
#include "game/items/carousel/carousel_item.h"
#include "game/scene/spawning/stage_spawn_point.h"
#include "game/scene/spawning/thing_spawner.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/stage_characters/character_handler.h"
#include "game/ui/pointer/drag_out.h"
#include "input/event_system.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/physics.h"
#include "render/camera.h"

static const LayerMask Terrain = LayerMask::Of(3), Walls = LayerMask::Of(6), Touchable = LayerMask::Of(7),
                       Surfaces = LayerMask::Of(10);

class CarouselItemHandler : public ThingSpawner {
  DESCRIBED;

 public:
  void OnCarouselItemTapped(Ref<ICarouselItem> item, const PointerPtr& event) { Spawn(*item, event, _tapSpawnID); }
  void OnCarouselItemDraggedOut(Ref<ICarouselItem> item, const PointerPtr& event, Ref<VUIDragOut>) {
    Spawn(*item, event, _dragSpawnID);
  }

 private:
  void Spawn(ICarouselItem& item, const PointerPtr& finger, const std::string& spawnID);
  Routine Place(std::unique_ptr<ProxySpawnOperation> spawning, PointerPtr finger);
  void OnLoaded(SceneObject& thing) override;
  void OnShown(SceneObject& thing, const PointerEvent& finger) override;

  std::string _tapSpawnID = "Dollhouse", _dragSpawnID = "DollhouseOffscreen";
};

TYPE(CarouselItemHandler, "Vantor.VIX.CarouselItemHandler") {
  type.Base<Component>();
  type.Field("TapSpawnID", &CarouselItemHandler::_tapSpawnID);
  type.Field("DragSpawnID", &CarouselItemHandler::_dragSpawnID);
  type.Method("OnCarouselItemTapped", &CarouselItemHandler::OnCarouselItemTapped);
  type.Method("OnCarouselItemDraggedOut", &CarouselItemHandler::OnCarouselItemDraggedOut);
}

// A new thing each time, or the only one: its ID is that of its template.
static ProxyDescriptor ToProxyDescriptor(const IDollhouseItem& item) {
  const std::optional<Guid> asset = Guid::Parse(item.AssetGUID());
  if (!asset) throw ArgumentError("item", "IDollhouseItem AssetGUID is invalid.");
  return {item.IsInstanced() ? SerializableGuid::NewGuid() : SerializableGuid(*asset), AssetRef<>(*asset)};
}

void CarouselItemHandler::Spawn(ICarouselItem& item, const PointerPtr& finger, const std::string& spawnID) {
  try {
    const auto thing = item.Transform().GetComponent<IDollhouseItem>();
    if (!thing) throw ArgumentError("item", "does not implement IDollhouseItem.");
    const auto dollhouse = CoreServices::Get<DollhouseService>();
    if (thing->IsTool() || !dollhouse) return;
    std::unique_ptr<ProxySpawnOperation> spawning = dollhouse->Spawn(ToProxyDescriptor(*thing), spawnID);
    if (!spawning) throw ArgumentError("spawnID", "There is no place " + spawnID);
    StartRoutine(Place(std::move(spawning), finger));
  } catch (const Error& error) {
    Log::Error(item.Id() + ": " + error.what(), item.Transform());
  }
}

Routine CarouselItemHandler::Place(std::unique_ptr<ProxySpawnOperation> spawning, PointerPtr finger) {
  std::optional<Ref<ObjectProxy>> placed;
  spawning->Completed.Add(this, [&placed](Ref<IProxySpawnOperation>, Ref<ObjectProxy> proxy) { placed = proxy; });
  spawning->Execute();  // which ends at once for a doll that stands here already
  RoutineWait isPlaced = Until([&placed] { return placed.has_value(); });
  co_await isPlaced;
  if (!*placed) co_return;
  Routine delivery = Deliver(*placed, finger);
  co_await delivery;
}

void CarouselItemHandler::OnLoaded(SceneObject& thing) {
  const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
  if (!held) return;
  held->Cancel();
  held->IsCreatedFromTray = true;
}

// Neither things nor trays stand before it.
static bool IsSeen(SceneObject& thing, Vec3 place) {
  const Ref<Camera> eye = Camera::Main();
  if (!eye || !EventSystem::Current()) return true;
  const RayHit before = Physics::Linecast(eye->OwnObject().Position(), place, {Touchable, Triggers::Skip});
  if (before && !before.Hit->OwnObject().IsBelow(thing)) return false;
  const auto finger = std::make_shared<PointerEvent>();
  finger->Position = eye->WorldToScreen(place);
  std::vector<PointerHit> hits;
  EventSystem::Current()->Raycast(finger, hits);
  return hits.empty() || !hits[0].Source.As<CanvasRaycaster>();
}

// Small things lie about where a doll can stand: it finds its place among them.
static bool IsToy(const Collider& collider) {
  constexpr float Tallest = 0.35f;
  const auto held = collider.GetAbove<DollhouseDragAndDroppable>();
  return held && 2 * BoundsOf(held->OwnObject().GetComponents<Collider>()).Extents.y < Tallest;
}

enum class Room { None, AmongToys, Free };

// Whether it would stand there alone. What is hollow answers rays only.
static Room RoomAt(SceneObject& thing, const Bounds& box) {
  constexpr float Above = 2;
  Room room = Room::Free;
  const auto isInTheWay = [&](const Ref<Collider>& met) {
    if (met->OwnObject().IsBelow(thing)) return false;
    room = Room::AmongToys;
    return !IsToy(*met);
  };
  std::array<Ref<Collider>, 8> met;
  const auto all = Physics::OverlapBox({box.Center, box.Extents, {}}, met, {Walls | Touchable, Triggers::Skip});
  if (std::ranges::any_of(all, isInTheWay)) return Room::None;
  for (const float x : {-0.9f, 0.0f, 0.9f})
    for (const float z : {-0.9f, 0.9f}) {
      const Vec3 foot = box.Center + box.Extents * Vec3(x, -0.9f, z);
      const RayHit hit = Physics::Linecast({foot.x, Above, foot.z}, foot, {Touchable, Triggers::Skip});
      if (hit && isInTheWay(hit.Hit)) return Room::None;
    }
  return room;
}

// Of six looks past it, how many would meet a doll that it hides.
static int HiddenDolls(SceneObject& thing, const Bounds& box) {
  constexpr float Behind = 1.4f;  // times as far from the eye
  const Ref<Camera> eye = Camera::Main();
  if (!eye) return 0;
  const Vec3 from = eye->OwnObject().Position();
  int hidden = 0;
  for (const float x : {-0.8f, 0.0f, 0.8f})
    for (const float y : {0.0f, 0.8f}) {
      const Vec3 way = box.Center + box.Extents * Vec3(x, y, 1) - from;
      const RayHit hit = Physics::Linecast(from + way, from + way * Behind, {Touchable, Triggers::Skip});
      if (hit && !hit.Hit->OwnObject().IsBelow(thing) && hit.Hit->GetAbove<CharacterHandler>()) ++hidden;
    }
  return hidden;
}

// How well a child would see it there, and the dolls around it.
static constexpr int GoodView = 14, BestView = 15;
static int ViewOf(SceneObject& thing, const Bounds& box) {
  const auto isSeen = [&](Vec3 side) {
    return IsSeen(thing, box.Center + box.Extents * side) &&
           IsSeen(thing, box.Center + box.Extents * side * Vec3(-1, 1, 1));
  };
  const int shown = 7 - HiddenDolls(thing, box);
  if (!isSeen({0.8f, 0.5f, 0})) return shown;
  return shown + (isSeen({0.8f, -0.5f, -0.8f}) ? 8 : 7);  // its foot, too
}

// No finger says where it should be: it stands in sight, beside what a child has put there before.
void CarouselItemHandler::OnShown(SceneObject& thing, const PointerEvent& finger) {
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageSpawnPoint> inSight = theatre ? theatre->TryGetSpawnPointByID(_tapSpawnID) : nullptr;
  if (finger.Dragging || !inSight) return;
  const Vec3 middle = inSight->GetSettings().Position;
  thing.SetPosition(middle);
  Bounds box = BoundsOf(thing.GetComponents<Collider>());
  constexpr float Head = 0.7f;  // is broad, and arms may touch
  box.Extents.x = std::max(box.Extents.x, Head * GetCompositeRendererBounds(thing, true).Extents.x);
  constexpr float Step = 0.1f, Rise = 0.3f;
  constexpr float Sight = 0.27f;  // of the picture, to each side: this room and not the next
  const Ref<Camera> eye = Camera::Main();
  const bool isDoll = bool(thing.GetComponent<CharacterHandler>());  // it would stand on a sofa
  const LayerMask grounds = isDoll ? Terrain : Terrain | Surfaces;
  Vec3 best;
  int bestMerit = 0;
  for (int row = 0; row <= 6 && bestMerit < BestView + GoodView; ++row)
    for (int i = 0; i <= 40 && bestMerit < BestView + BestView; ++i) {  // to both sides, in turn
      Vec3 way(Step * float(i % 2 ? (i + 1) / 2 : -i / 2), Rise, -Step * float(row));
      if (eye && std::abs(eye->WorldToViewport(middle + way).x - 0.5f) > Sight) continue;
      const RayHit ground = Physics::Raycast({middle + way, {0, -1, 0}}, {grounds, Triggers::Find});
      if (!ground) continue;
      way.y = ground.Point.y + Physics::ContactOffset - middle.y;
      const Bounds there{box.Center + way, box.Extents};
      const Room room = RoomAt(thing, there);
      const int merit = room == Room::Free ? BestView : 0;
      if (room == Room::None || merit + BestView <= bestMerit) continue;
      if (const int whole = merit + ViewOf(thing, there); whole > bestMerit) bestMerit = whole, best = way;
    }
  thing.SetPosition(middle + best);
}
