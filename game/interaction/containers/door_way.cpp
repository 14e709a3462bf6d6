// DoorWay: pushes aside what stands where a door swings to.
//
//   "DoorWay": { "Size": [0.66, 0.4, 0.42], "Center": [0, 0.2, 0.48] }  // where that is, as a box collider says it
//   "wire": [{ "on": "Door/Container.Opened", "call": "DoorWay.Clear" }]
//
// Tables with all they carry and dolls go too; what hangs or lies on something stays there.
#include <algorithm>
#include <array>

#include "animation/tween.h"
#include "game/core/house_layers.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/solvers/placement_lock_service.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"

class DoorWay : public Component {
  DESCRIBED;

 public:
  void Clear() {
    const Mat4 toWorld = OwnObject().ToWorld();
    const Box swung{Vec3(toWorld * Vec4(_center, 1)), _size / 2.0f, OwnObject().Rotation()};
    std::array<Ref<Collider>, 32> buffer;
    std::vector<Ref<SceneObject>> pushed;
    for (const Ref<Collider>& met : Physics::OverlapBox(swung, buffer, {.Layers = HouseLayers::Things})) {
      const auto thing = met->GetAbove<DollhouseDragAndDroppable>();
      if (!thing || thing->IsDragging() || thing->IsDropping() || HolderOf(thing->OwnObject())) continue;
      if (std::ranges::find(pushed, Ref(thing->OwnObject())) == pushed.end()) pushed.push_back(thing->OwnObject());
    }
    const Vec3 forward = OwnObject().Rotation() * Vec3(0, 0, 1);
    std::ranges::sort(pushed, std::greater(), [&](const auto& thing) { return glm::dot(thing->Position(), forward); });
    const AssumedPlace door(InstanceId(), {swung.Center, glm::abs(swung.Rotation * swung.HalfExtents)});
    for (const Ref<SceneObject>& thing : pushed)
      if (thing) Push(*thing);
  }

 private:
  // It goes to the nearest place beside the door, and else stays: never into another thing.
  static void Push(SceneObject& thing) {
    constexpr float Duration = 0.3f;
    const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
    const auto handler = thing.GetComponent<InteractionHandler>();
    const auto place = handler ? handler->FindRest(thing.Position()) : std::nullopt;
    if (!place) return;
    LockPlace(thing, place->Position);
    const auto onArrival = [held] {
      if (!held->IsDragging()) PutDownThing(held->OwnObject());
    };
    Tweens::Move(thing, place->Position, Duration).For(thing).Then({held.Get(), onArrival});
  }

  Vec3 _size, _center;
};

TYPE(DoorWay, "Vantor.Game.Containers.DoorWay") {
  type.Base<Component>();
  type.Field("Size", &DoorWay::_size);
  type.Field("Center", &DoorWay::_center);
  type.Method("Clear", &DoorWay::Clear);
}
