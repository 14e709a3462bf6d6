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

// Whether it would stand there alone. What is hollow answers rays only.
static bool IsFree(SceneObject& thing, const Bounds& box) {
  constexpr float Above = 2;
  const auto isOwn = [&](const Ref<Collider>& met) { return met->OwnObject().IsBelow(thing); };
  std::array<Ref<Collider>, 8> met;
  const auto all = Physics::OverlapBox({box.Center, box.Extents, {}}, met, {Walls | Touchable, Triggers::Skip});
  if (!std::ranges::all_of(all, isOwn)) return false;
  for (const float x : {-0.9f, 0.0f, 0.9f})
    for (const float z : {-0.9f, 0.9f}) {
      const Vec3 foot = box.Center + box.Extents * Vec3(x, -0.9f, z);
      const RayHit hit = Physics::Linecast({foot.x, Above, foot.z}, foot, {Touchable, Triggers::Skip});
      if (hit && !isOwn(hit.Hit)) return false;
    }
  return true;
}

// No finger says where it should be: it stands in sight, beside what a child has put there before.
void CarouselItemHandler::OnShown(SceneObject& thing, const PointerEvent& finger) {
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageSpawnPoint> inSight = theatre ? theatre->TryGetSpawnPointByID(_tapSpawnID) : nullptr;
  if (finger.Dragging || !inSight) return;
  const Vec3 middle = inSight->GetSettings().Position;
  thing.SetPosition(middle);
  Bounds box = BoundsOf(thing.GetComponents<Collider>());
  box.Extents.x = std::max(box.Extents.x, GetCompositeRendererBounds(thing, true).Extents.x);  // a doll's head is broad
  constexpr float Step = 0.05f, Rise = 0.3f;
  for (const Vec3& part : {Vec3(0.8f, -0.5f, -0.8f), Vec3(0.8f, 0.5f, 0)})  // its foot, too, or at least its upper half
    for (const float nearer : {0.0f, 0.06f, 0.12f, 0.18f, 0.3f})
      for (int i = 0; i <= 60; ++i) {  // to both sides, in turn
        Vec3 way(Step * float(i % 2 ? (i + 1) / 2 : -i / 2), Rise, -nearer);
        const RayHit ground = Physics::Raycast({middle + way, {0, -1, 0}}, {Terrain | Surfaces, Triggers::Find});
        if (!ground) continue;
        way.y = ground.Point.y + Physics::ContactOffset - middle.y;
        const Vec3 place = box.Center + way, right = box.Extents * part, left = right * Vec3(-1, 1, 1);
        if (IsFree(thing, {place, box.Extents}) && IsSeen(thing, place + left) && IsSeen(thing, place + right))
          return thing.SetPosition(middle + way);
      }
}
