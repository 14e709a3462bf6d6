// CarouselItemHandler: brings into the room what a child takes out of a tray. A tapped tile's thing hops out into
// sight; one that is dragged out hangs at the finger from then on. Toys make way for dolls and furniture. What finds no
// place in sight flies back into its tile, which shakes its head. Tools are only lent, one at a time.
//
//   "wire": [
//     { "on": "Carousel.CarouselItemTapped", "call": "/CarouselItemHandler.OnCarouselItemTapped" },
//     { "on": "Carousel.CarouselItemDraggedOut", "call": "/CarouselItemHandler.OnCarouselItemDraggedOut" }
//   ]
#include <map>

#include "animation/tween.h"
#include "assets/template.h"
#include "canvas/canvas.h"
#include "game/core/services/core_services.h"
#include "game/dollhouse/dollhouse_service.h"
#include "game/dollhouse/dollhouse_tool.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/solvers/place_in_sight.h"
#include "game/interaction/spawning/thing_spawner.h"
#include "game/items/carousel/carousel_item.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/spawning/stage_spawn_point.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/theatre/narrow_picture.h"
#include "game/scene/theatre/theatre_service.h"
#include "game/scene/things.h"
#include "game/touch/pointer_trigger.h"
#include "game/ui/pointer/drag_out.h"
#include "game/visuals/tweens/landing.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

class CarouselItemHandler : public ThingSpawner {
  DESCRIBED;

 public:
  void OnCarouselItemTapped(Ref<ICarouselItem> item, const PointerPtr& event) { Spawn(*item, event); }
  void OnCarouselItemDraggedOut(Ref<ICarouselItem> item, const PointerPtr& event, Ref<VUIDragOut>);

 private:
  Routine Lend(AssetRef<Template> tool, std::string id, PointerPtr finger);
  Routine LetGo(Ref<SceneObject> thing, PointerPtr finger);
  void Spawn(ICarouselItem& item, const PointerPtr& finger);
  void OnLoaded(SceneObject& thing) override;
  void OnShown(SceneObject& thing, const PointerPtr& finger) override;
  void PutDown(SceneObject& thing) override;
  void FindPlaceNear(SceneObject& thing, Vec3 start);
  void OnDropped(Ref<DollhouseDragAndDroppable> held, bool hasLooked, Ref<SceneObject> tile);
  Routine FindPlace(Ref<DollhouseDragAndDroppable> held, bool hasLooked, Ref<SceneObject> tile);
  void TakeBack(SceneObject& thing, Ref<SceneObject> tile);

  std::string _tapSpawnID = "Dollhouse", _dragSpawnID = "DollhouseOffscreen";
  std::map<PointerPtr, Ref<SceneObject>> _tiles;  // of what is still to come
  Ref<SceneObject> _newcomersTile;
  std::optional<RestingPlace> _place;  // that was found for the newcomer
  RunningRoutine _lending;
  Ref<SceneObject> _tool;
};

TYPE(CarouselItemHandler, "Vantor.VIX.CarouselItemHandler") {
  type.Base<Component>();
  type.Field("TapSpawnID", &CarouselItemHandler::_tapSpawnID);
  type.Field("DragSpawnID", &CarouselItemHandler::_dragSpawnID);
  type.Method("OnCarouselItemTapped", &CarouselItemHandler::OnCarouselItemTapped);
  type.Method("OnCarouselItemDraggedOut", &CarouselItemHandler::OnCarouselItemDraggedOut);
}

// The point of the room that is seen there, so many metres away.
static std::optional<Vec3> BehindTile(Ref<SceneObject> tile, float depth = 5.2f) {
  const Ref<Canvas> tray = tile ? tile->GetAbove<Canvas>() : nullptr;
  const Ref<Camera> eye = Camera::Main();
  if (!tray || !tray->WorldCamera() || !eye) return {};
  return eye->ScreenRay(tray->WorldCamera()->WorldToScreen(tile->Position())).At(depth);
}

void CarouselItemHandler::OnCarouselItemDraggedOut(Ref<ICarouselItem> item, const PointerPtr& event, Ref<VUIDragOut>) {
  const auto thing = item->Transform().GetComponent<IDollhouseItem>();
  if (!thing || !thing->IsTool()) return Spawn(*item, event);
  if (!_lending && !_tool) _lending = StartRoutine(Lend(AssetRef<Template>(thing->AssetGUID()), item->Id(), event));
}

// A quick finger may have lifted already: then the tool works where it did.
Routine CarouselItemHandler::Lend(AssetRef<Template> tool, std::string id, PointerPtr finger) {
  const Handle<Template> source = co_await tool.Load();
  if (!source || !source->Root().GetComponent<IDollhouseTool>()) {
    Log::Error(id + " has no tool to lend", OwnObject());
    co_return;
  }
  _tool = Copy(source->Root(), {.Parent = OwnObject()});
  const auto lent = _tool->GetComponent<IDollhouseTool>();
  lent->Released.Add(this, [this] { DestroyLater(std::exchange(_tool, nullptr)); });
  lent->Initialize(id);
  const bool isHeld = finger->Dragging;
  HandOver(finger, _tool);
  if (!isHeld) Send<IEndDrag>(_tool, finger);
}

void CarouselItemHandler::Spawn(ICarouselItem& item, const PointerPtr& finger) {
  try {
    const auto thing = item.Transform().GetComponent<IDollhouseItem>();
    if (!thing) throw ArgumentError("item", "does not implement IDollhouseItem.");
    const auto dollhouse = CoreServices::Get<DollhouseService>();
    const auto theatre = CoreServices::Get<ITheatreService>();
    if (thing->IsTool() || !dollhouse || !theatre) return;
    const std::optional<Guid> asset = Guid::Parse(thing->AssetGUID());
    if (!asset) throw ArgumentError("item", "IDollhouseItem AssetGUID is invalid.");
    const Ref<IStageSpawnPoint> point = theatre->TryGetSpawnPointByID(_dragSpawnID);
    if (!point) throw InvalidOperationError("There is no place " + _dragSpawnID);
    // A new thing each time, or the only one: its ID is that of its template. Nobody sees it until it has a place. A
    // new one is above the house, else a plate would take along what lies there.
    constexpr float AboveTheHouse = 10;
    const AssetRef<> placeholder(*asset);
    const SpawnSettings place = point->GetSettings();
    ComingThing coming =
        thing->IsInstanced()
            ? ComingThing(placeholder, {{}, place.Position + Vec3(0, AboveTheHouse, 0), place.Rotation})
            : ComingThing(dollhouse->Spawn({SerializableGuid(*asset), placeholder}, _dragSpawnID));
    _tiles[finger] = item.Transform();
    StartRoutine(Deliver(std::move(coming), point->StageLayerID(), finger));
  } catch (const Error& error) {
    Log::Error(item.Id() + ": " + error.what(), item.Transform());
  }
}

void CarouselItemHandler::OnLoaded(SceneObject& thing) {
  if (const auto held = thing.GetComponent<DollhouseDragAndDroppable>()) held->IsCreatedFromTray = true;
}

void CarouselItemHandler::OnShown(SceneObject& thing, const PointerPtr& finger) {
  const bool hasLetGo = !finger->Dragging && finger->PressHit && !finger->WasCanceled;  // a tap tells of no finger
  if (hasLetGo) StartRoutine(LetGo(thing, finger));
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageSpawnPoint> inSight = theatre ? theatre->TryGetSpawnPointByID(_tapSpawnID) : nullptr;
  const bool isPlaced = !finger->Dragging && inSight;  // no finger says where it should be
  if (const auto held = thing.GetComponent<DollhouseDragAndDroppable>())
    held->DroppedFromTray.Add(this, [=, this, tile = _tiles[finger]] { OnDropped(held, isPlaced, tile); });
  _newcomersTile = _tiles[finger];
  _tiles.erase(finger);
  _place.reset();
  if (isPlaced) FindPlaceNear(thing, inSight->GetSettings().Position);
}

// A quick finger may have lifted before the thing was there: it lands where that let go.
Routine CarouselItemHandler::LetGo(Ref<SceneObject> thing, PointerPtr finger) {
  finger->Dragging = true;
  co_await NextFrame();  // it hangs there
  co_await NextFrame();  // and has looked at what lies below
  if (thing) Send<IEndDrag>(thing, finger);
  finger->Dragging = false;
  finger->Dragged = finger->Pressed = {};
}

// In a full room the newcomer looks for the nearest place by itself.
void CarouselItemHandler::FindPlaceNear(SceneObject& thing, Vec3 start) {
  _place = FindPlaceInSight(thing, start);
  if (_place && HasTag(thing, CharacterTags::Character)) GlideIntoPicture(_place->Position);
  thing.SetPosition(_place ? _place->Position : start);
}

void CarouselItemHandler::PutDown(SceneObject& thing) {
  const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
  if (const std::optional<RestingPlace> place = std::exchange(_place, {})) {
    thing.GetComponent<InteractionHandler>()->DropTo(*place, false);
  } else {
    ThingSpawner::PutDown(thing);
  }
  const auto landing = held && !held->HasNoPlace ? held->GetComponent<Landing>() : nullptr;
  if (const std::optional<Vec3> start = BehindTile(_newcomersTile); landing && start) landing->HopFrom(*start);
}

void CarouselItemHandler::OnDropped(Ref<DollhouseDragAndDroppable> held, bool hasLooked, Ref<SceneObject> tile) {
  held->DroppedFromTray.RemoveAll(this);
  if (held->HasNoPlace) StartRoutine(FindPlace(held, hasLooked, tile));
}

// Where a finger let it go there was no room, nor beside.
Routine CarouselItemHandler::FindPlace(Ref<DollhouseDragAndDroppable> held, bool hasLooked, Ref<SceneObject> tile) {
  co_await NextFrame();  // its drop has ended
  if (!held || held->IsDragging()) co_return;
  SceneObject& thing = held->OwnObject();
  const auto theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageSpawnPoint> inSight = theatre ? theatre->TryGetSpawnPointByID(_tapSpawnID) : nullptr;
  if (!hasLooked && inSight) {
    const Vec3 start = inSight->GetSettings().Position;
    held->IsCreatedFromTray = true;
    _newcomersTile = {};  // it comes out of a hand
    FindPlaceNear(thing, {thing.Position().x, start.y, start.z});
    PutDown(thing);
    if (!held || !held->HasNoPlace) co_return;
  }
  TakeBack(thing, tile);
}

void CarouselItemHandler::TakeBack(SceneObject& thing, Ref<SceneObject> tile) {
  constexpr float Flight = 0.35f, Tiny = 0.1f;
  if (const auto held = thing.GetComponent<DollhouseDragAndDroppable>()) {
    held->Cancel();
    if (held->Trigger()) held->Trigger()->SetEnabled(false);
  }
  if (const std::optional<Vec3> home = BehindTile(tile, 1.5f)) {
    Tweens::Move(thing, *home, Flight).With(Ease::InQuad);
    Tweens::PunchRotation(tile, {0, 0, 14}, 0.6f, 4, 1).After(Flight);
  }
  const auto onHome = [whole = Ref(thing)] {
    const auto service = CoreServices::Get<IDestructionService>();
    if (!service || !whole) return;
    whole->SetLocalScale(Vec3(1));  // a doll is kept as it is
    if (HasTag(*whole, CharacterTags::Character)) return service->HandleDestruction(*whole, true);
    service->HandleStackDestruction(*whole);
  };
  Tweens::Scale(thing, Vec3(Tiny), Flight).With(Ease::InQuad).Then({this, onHome});
}
