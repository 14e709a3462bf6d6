// DoorWay: pushes aside what stands where a door or a drawer moves, to and fro.
//
//   "DoorWay": {}  // beside its hinges and its box
//   "wire": [{ "on": "Container.Opened", "call": "DoorWay.Clear" },
//            { "on": "Container.Closed", "call": "DoorWay.Clear" }]
//
// Tables and dolls go with all they carry. What lies on other furniture stays.
#include <algorithm>
#include <array>

#include "animation/tween.h"
#include "game/core/house_layers.h"
#include "game/interaction/containers/hinge.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/placing/stack_boxes.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/surfaces/toys_in_the_way.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/mesh.h"

class DoorWay : public Component {
  DESCRIBED;

 public:
  void Clear() {
    _clearing.Stop();
    _clearing = StartRoutine(PushAll());
  }

 private:
  struct Way {
    std::vector<Box> Parts;  // where its own come to be, one after the other
    Bounds Whole, End;
  };

  bool IsOpen() const { return GetComponent<Hinge>()->IsOpen(); }

  // What stood on them comes down later, and may not stay in the open door.
  Routine PushAll() {
    constexpr float Fall = 0.5f;  // seconds
    constexpr int MostTimes = 4;
    co_await PushOutOf(FindWay(0));
    for (int i = 0; i < MostTimes && IsOpen(); ++i) {
      co_await Seconds(Fall);
      co_await PushOutOf(FindWay(Steps));
    }
  }

  // One in each frame: in a full room each search takes some milliseconds.
  Routine PushOutOf(Way way) {
    for (const Ref<SceneObject>& thing : InTheWay(way)) {
      if (thing) Push(*thing, way, InstanceId());
      co_await NextFrame();
    }
  }

  Way FindWay(int from) const {
    constexpr float Touch = 0.005f;
    const int end = IsOpen() ? Steps : 0;
    const Pose frame = OwnObject().Parent()->WorldPose();
    Way way;
    const auto include = [](Bounds& all, const Bounds& part) {
      all.Extents == Vec3() ? void(all = part) : all.Include(part);
    };
    for (int step = from; step <= Steps; ++step) {
      Pose part = OwnObject().LocalPose();
      for (const Ref<Hinge>& hinge : OwnObject().GetComponents<Hinge>()) hinge->Place(part, float(step) / Steps);
      const Pose there = frame * part;
      for (const Ref<BoxCollider>& leaf : OwnObject().GetComponents<BoxCollider>()) {
        const Vec3 half = leaf->Size() / 2.0f;
        const Bounds bounds = BoundsThrough({leaf->Center(), half}, there.ToMatrix());
        include(way.Whole, bounds);
        if (step == end) include(way.End, bounds);
        way.Parts.push_back(
            {there.ToWorld(leaf->Center()), glm::max(glm::abs(half * there.Scale) - Touch, Vec3()), there.Rotation});
      }
    }
    return way;
  }

  // The foremost first: it makes room for the others.
  std::vector<Ref<SceneObject>> InTheWay(const Way& way) const {
    std::array<Ref<Collider>, 32> buffer;
    std::vector<Ref<SceneObject>> pushed;
    const auto add = [&](const Box& part, bool onlyDolls) {
      for (const Ref<Collider>& met : Physics::OverlapBox(part, buffer, {HouseLayers::Things, Triggers::Skip})) {
        const Ref<DollhouseDragAndDroppable> thing = FindMovable(*met);
        if (!thing || thing->IsDragging() || thing->IsDropping() || IsStillComing(thing->OwnObject())) continue;
        if (onlyDolls && !HasTag(met->GetAbove<DollhouseDragAndDroppable>()->OwnObject(), CharacterTags::Character))
          continue;
        if (std::ranges::find(pushed, Ref(thing->OwnObject())) == pushed.end()) pushed.push_back(thing->OwnObject());
      }
    };
    for (const Box& part : way.Parts) {
      add(part, false);
      add({part.Center, part.HalfExtents + Ears, part.Rotation}, true);
    }
    std::ranges::sort(pushed, {}, [](const auto& thing) { return thing->Position().z; });
    return pushed;
  }

  // Who sits on a chair goes with that. The cover of a book moves only toys, on the floor or on the same table.
  Ref<DollhouseDragAndDroppable> FindMovable(const Collider& met) const {
    const auto own = GetAbove<DollhouseDragAndDroppable>();
    const Ref<SceneObject> ground = own ? SupportOf(own->OwnObject()) : nullptr;
    if (own && IsHeldByDoll(own->OwnObject())) return {};
    auto thing = met.GetAbove<DollhouseDragAndDroppable>();
    while (thing && HolderOf(thing->OwnObject())) {
      const Ref<SceneObject> below = SupportOf(thing->OwnObject());
      if (below && below == ground) break;
      thing = below ? below->GetComponent<DollhouseDragAndDroppable>() : nullptr;
    }
    const bool stays = thing && own && !MakesWayFor(own->OwnObject(), thing->OwnObject());
    return stays ? nullptr : thing;
  }

  static void Push(SceneObject& thing, const Way& way, int32_t door) {
    constexpr float Duration = 0.2f, Touch = 0.001f;
    const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
    if (held->IsDragging() || held->IsDropping()) return;
    const auto place = FindPlace(thing, way, door);
    if (!place || glm::distance(place->Position, thing.Position()) < Touch) return;
    TakeOffThing(thing);
    Tween move = Tweens::Move(thing, place->Position, Duration);
    const auto unlessTaken = [held, move]() mutable {
      if (held->IsDragging()) move.Stop();
    };
    const auto onArrival = [held, taken = std::make_shared<AssumedPlace>(thing, place->Position)]() mutable {
      taken.reset();
      if (!held->IsDragging()) PutDownThing(held->OwnObject());
    };
    move.For(thing).EachStep({held.Get(), unlessTaken}).Then({held.Get(), onArrival});
  }

  // Beside the whole way. In a full room it only leaves what the open door itself takes, and may come to lie on others.
  static std::optional<RestingPlace> FindPlace(const SceneObject& thing, const Way& way, int32_t door) {
    const auto handler = thing.GetComponent<InteractionHandler>();
    if (!handler) return {};
    const Vec3 around = CarriesDoll(thing) ? Vec3(Ears, 0, Ears) : Vec3();
    {
      const AssumedPlace taken(door, {way.Whole.Center, way.Whole.Extents + around});
      if (auto place = handler->FindRest(thing.Position())) return place;
    }
    const Bounds end{way.End.Center, way.End.Extents + around};
    const AssumedPlace taken(door, end);
    return handler->FindRestOrPile(thing.Position(), thing.Position() + WayOut(thing, end));
  }

  // The shortest, to the sides or towards the child, rather not into a table.
  static Vec3 WayOut(const SceneObject& thing, const Bounds& door) {
    constexpr float Gap = 2 * Physics::ContactOffset;
    const Bounds own = BoundsOf(CollidersInStack(thing));
    if (!own.Overlaps(door)) return {};
    const Vec3 left(door.Min().x - own.Max().x - Gap, 0, 0), right(door.Max().x - own.Min().x + Gap, 0, 0),
        front(0, 0, door.Min().z - own.Max().z - Gap);
    const auto isTaken = [&](Vec3 out) {
      std::array<Ref<Collider>, 32> met;
      return std::ranges::any_of(Physics::OverlapBox({own.Center + out, own.Extents, {}}, met,
                                                     {HouseLayers::Things | HouseLayers::Walls, Triggers::Skip}),
                                 [&](const Ref<Collider>& other) {
                                   const auto toy = other->GetAbove<DollhouseDragAndDroppable>();
                                   return !other->OwnObject().IsBelow(thing) &&
                                          !(toy && MakesWayFor(thing, toy->OwnObject()));
                                 });
    };
    return std::ranges::min({left, right, front}, {},
                            [&](Vec3 out) { return std::pair(isTaken(out), glm::length(out)); });
  }

  static constexpr int Steps = 12;
  static constexpr float Ears = 0.08f;  // and elbows, beside what hands know of a doll
  RunningRoutine _clearing;
};

TYPE(DoorWay, "Vantor.Game.Containers.DoorWay") {
  type.Base<Component>();
  type.Method("Clear", &DoorWay::Clear);
}
