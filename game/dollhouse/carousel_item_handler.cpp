// CarouselItemHandler: brings into the room what a child takes out of a tray. A tapped tile's thing appears in sight;
// one that is dragged out hangs at the finger from then on.
//
//   "wire": [
//     { "on": "Carousel.CarouselItemTapped", "call": "/CarouselItemHandler.OnCarouselItemTapped" },
//     { "on": "Carousel.CarouselItemDraggedOut", "call": "/CarouselItemHandler.OnCarouselItemDraggedOut" }
//   ]
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/dollhouse/dollhouse_service.h"
#include "game/dollhouse/place_in_sight.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/spawning/thing_spawner.h"
#include "game/items/carousel/carousel_item.h"
#include "game/scene/spawning/stage_spawn_point.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/ui/pointer/drag_out.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"

class CarouselItemHandler : public ThingSpawner {
  DESCRIBED;

 public:
  void OnCarouselItemTapped(Ref<ICarouselItem> item, const PointerPtr& event) { Spawn(*item, event, _tapSpawnID); }
  void OnCarouselItemDraggedOut(Ref<ICarouselItem> item, const PointerPtr& event, Ref<VUIDragOut>) {
    Spawn(*item, event, _dragSpawnID);
  }

 private:
  void Spawn(ICarouselItem& item, const PointerPtr& finger, const std::string& spawnID);
  void OnLoaded(SceneObject& thing) override;
  void OnShown(SceneObject& thing, const PointerEvent& finger) override;
  void OnPutDown() override;

  std::string _tapSpawnID = "Dollhouse", _dragSpawnID = "DollhouseOffscreen";
  std::vector<Ref<SceneObject>> _underfoot;  // of a doll that is being put down
  std::vector<Ref<Collider>> _collidersUnderfoot;
};

TYPE(CarouselItemHandler, "Vantor.VIX.CarouselItemHandler") {
  type.Base<Component>();
  type.Field("TapSpawnID", &CarouselItemHandler::_tapSpawnID);
  type.Field("DragSpawnID", &CarouselItemHandler::_dragSpawnID);
  type.Method("OnCarouselItemTapped", &CarouselItemHandler::OnCarouselItemTapped);
  type.Method("OnCarouselItemDraggedOut", &CarouselItemHandler::OnCarouselItemDraggedOut);
}

void CarouselItemHandler::Spawn(ICarouselItem& item, const PointerPtr& finger, const std::string& spawnID) {
  try {
    const auto thing = item.Transform().GetComponent<IDollhouseItem>();
    if (!thing) throw ArgumentError("item", "does not implement IDollhouseItem.");
    const auto dollhouse = CoreServices::Get<DollhouseService>();
    const auto theatre = CoreServices::Get<ITheatreService>();
    if (thing->IsTool() || !dollhouse || !theatre) return;
    const std::optional<Guid> asset = Guid::Parse(thing->AssetGUID());
    if (!asset) throw ArgumentError("item", "IDollhouseItem AssetGUID is invalid.");
    const Ref<IStageSpawnPoint> point = theatre->TryGetSpawnPointByID(spawnID);
    if (!point) throw ArgumentError("spawnID", "There is no place " + spawnID);
    // A new thing each time, or the only one: its ID is that of its template.
    const AssetRef<> placeholder(*asset);
    const SpawnSettings place = point->GetSettings();
    ComingThing coming = thing->IsInstanced()
                             ? ComingThing(placeholder, {{}, place.Position, place.Rotation})
                             : ComingThing(dollhouse->Spawn({SerializableGuid(*asset), placeholder}, spawnID));
    StartRoutine(Deliver(std::move(coming), point->StageLayerID(), finger));
  } catch (const Error& error) {
    Log::Error(item.Id() + ": " + error.what(), item.Transform());
  }
}

void CarouselItemHandler::OnLoaded(SceneObject& thing) {
  if (const auto held = thing.GetComponent<DollhouseDragAndDroppable>()) held->IsCreatedFromTray = true;
}

// No finger says where it should be.
void CarouselItemHandler::OnShown(SceneObject& thing, const PointerEvent& finger) {
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageSpawnPoint> inSight = theatre ? theatre->TryGetSpawnPointByID(_tapSpawnID) : nullptr;
  if (finger.Dragging || !inSight) return;
  thing.SetPosition(FindPlaceInSight(thing, inSight->GetSettings().Position));
  _underfoot = ToysUnder(thing);
  for (const Ref<SceneObject>& toy : _underfoot)
    for (const Ref<Collider>& collider : toy->GetAllBelow<Collider>())
      if (collider->IsEnabled()) _collidersUnderfoot.push_back(collider);
  for (const Ref<Collider>& collider : _collidersUnderfoot) collider->SetEnabled(false);
}

// They hop aside.
void CarouselItemHandler::OnPutDown() {
  for (const Ref<Collider>& collider : std::exchange(_collidersUnderfoot, {}))
    if (collider) collider->SetEnabled(true);
  for (const Ref<SceneObject>& toy : std::exchange(_underfoot, {}))
    if (toy) SimulateEventSystemDragAndDrop(toy, true);
}
