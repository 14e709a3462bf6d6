// What hands cost in a full room: 300 things on a floor.
#include <chrono>

#include "assets/asset.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "input/input.h"
#include "render/camera.h"
#include "render/screen.h"
#include "tools/bench/bench.h"

namespace {
constexpr const char* Cup = R"({ "layer": "Touchable",
  "components": { "CompositeObject": {}, "SceneObjectTags": { "Tags": ["Prop"] }, "PointerTrigger": {}, "Body": {},
    "BoxCollider": { "Size": [0.2, 0.2, 0.2], "Center": [0, 0.1, 0] }, "Attachment": {},
    "DollhouseDragAndDroppable": { "DragControls": "controls", "DragPosition": "FromPointerHit" },
    "InteractionHandler": { "Solvers": [{ "type": "DestructionSolver" },
        { "type": "PointerConversionSolver", "InternalSolver": { "type": "AnchoringSolver" } },
        { "type": "StackingSolver" }], "PlacementHandler": { "type": "FloorPlacement" } } },
  "wire": [
    { "on": "DollhouseDragAndDroppable.DragUpdated", "call": "InteractionHandler.UpdateInteractions" },
    { "on": "DollhouseDragAndDroppable.DragEnded", "call": "InteractionHandler.ConfirmInteraction" }] })";

class Builder : public TestObjectBuilder {
 protected:
  Object* FindAsset(const Node&, const ReferenceKind&) override { return _controls.Get(); }
  Handle<DragControls> _controls = MakeAsset<DragControls>();
};

double MillisecondsOf(int frames) {
  const auto start = std::chrono::steady_clock::now();
  GameRun::Frames(frames);
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count() / frames;
}
}  // namespace

BENCH("hands in a full room") {
  GameRun game;
  Screen::IsDrawn = false;
  PutObject("Events", R"({ "components": { "EventSystem": {}, "PointerModule": {} } })");
  PutObject("Floor", R"({ "layer": "Terrain", "components": {
    "BoxCollider": { "Size": [60, 1, 60], "Center": [0, -0.5, 0] } } })");
  PutObject("Eye", R"({ "position": [0, 6, -12], "rotation": [28, 0, 0], "components": {
    "Camera": { "IsMain": true }, "PhysicsRaycaster": { "Layers": ["Touchable"] } } })");
  Builder builder;
  std::vector<Ref<SceneObject>> cups;
  double drops = 1e9;
  for (int room = 0; room < (bench.IsOnce() ? 1 : 5); ++room) {  // a game has seen others before
    for (const Ref<SceneObject>& cup : std::exchange(cups, {})) DestroyNow(*cup);
    GameRun::Frames(1);
    for (int i = 0; i < 300; ++i) {
      cups.push_back(ObjectTree::Plant(builder.Make("Cup", Cup), {}));
      cups.back()->SetPosition({float(i % 20) * 0.5f - 5, 0, float(i / 20) * 0.5f - 4});
    }
    drops = std::min(drops, MillisecondsOf(1));
  }
  bench.Amount(10, "ms for all start-up drops", drops);
  MillisecondsOf(10);
  const int64_t beforeIdle = AllocationCount();
  const double idle = MillisecondsOf(200);
  const double idleAllocations = double(AllocationCount() - beforeIdle) / 200;

  const auto feed = [&](DeviceEvent::Kind kind, float way) {
    for (int finger = 1; finger <= 3; ++finger) {
      const Vec3 place = Camera::Main()->WorldToScreen(Vec3(float(finger) * 2 - 4.5f, 0.1f, 0));
      Input::Feed({.Is = kind, .Position = Vec2(place) + Vec2(way, way / 2), .Finger = finger});
    }
  };
  feed(DeviceEvent::TouchBegan, 0);
  GameRun::Frames(1);
  double held = 0;
  int64_t allocations = 0;
  for (int frame = 1; frame <= 200; ++frame) {
    feed(DeviceEvent::TouchMoved,
         frame <= 45 ? float(frame) : 45 + 0.5f * float(frame % 2));  // at last beside all other cups
    const int64_t before = AllocationCount();
    held += MillisecondsOf(1);
    if (frame > 50) allocations += AllocationCount() - before;
  }
  int taken = 0;
  for (const Ref<SceneObject>& cup : cups) taken += cup->GetComponent<DollhouseDragAndDroppable>()->IsDragging();
  if (taken != 3) throw InvalidOperationError("three cups should be held, not " + std::to_string(taken));
  bench.Amount(0.5, "ms a frame for three held things", held / 200 - idle);
  bench.Amount(0, "allocations a frame in a steady drag", double(allocations) / 150 - idleAllocations);
  feed(DeviceEvent::TouchEnded, 200);
  GameRun::Frames(60);

  const auto drop = [&](Vec3 place) {
    cups[0]->SetPosition(place);
    SimulateEventSystemDragAndDrop(cups[0]);
    cups[0]->GetComponent<DollhouseDragAndDroppable>()->Cancel();
  };
  bench.Microseconds(1000, [&] { drop(cups[150]->Position()); });
  PutObject("Blocker", R"({ "layer": "PlacementBlockers", "components": {
    "BoxCollider": { "IsTrigger": true, "Size": [60, 0.1, 60] }, "PlacementBlocker": {} } })");
  bench.Microseconds(60000, [&] { drop({0.2f, 0, 0.2f}); });
}
