// Footing: what lies on a pile comes down when whatever is below it goes: pulled away, eaten, thrown away. It falls as
// out of a hand, and what lay on it follows. On every thing that can be carried.
//
// What stands on a table, a tray or a plate is held by that, and goes with it.
#include <algorithm>
#include <optional>

#include "game/core/scene/scene_objects.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/surfaces/carried.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/things.h"
#include "object/type.h"
#include "physics/collider.h"
#include "scene/scenes.h"

class Footing : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override {
    const auto held = GetComponent<DollhouseDragAndDroppable>();
    if (!held) return;
    held->DropEnded.Add(this, &Footing::OnDropEnded);
    if (held->HasAppeared()) OnDropEnded();  // the view has been elsewhere
  }
  void OnDisabled() override {
    if (const auto held = GetComponent<DollhouseDragAndDroppable>()) held->DropEnded.RemoveAll(this);
  }

 private:
  void OnDropEnded() {
    _watch.Stop();
    const Vec3 place = OwnObject().Position();
    const bool fellNowhere = _fellFrom && glm::distance(place, *_fellFrom) < Physics::ContactOffset;
    if (!fellNowhere) _watch = StartRoutine(Watch(place));
  }

  Routine Watch(Vec3 place) {
    constexpr float Interval = 0.1f;
    const auto held = GetComponent<DollhouseDragAndDroppable>();
    do {
      co_await Seconds(Interval);
      const bool isAtRest = !held->IsDragging() && !held->IsDropping() && OwnObject().Position() == place;
      if (!isAtRest || HolderOf(OwnObject()) || IsOnFloor(*held)) co_return;
    } while (IsCarried(*held->Shape(), place) || CarriedByLifted(*held) ||
             ObjectProxy::SleepsBelow(held->Shape()->WorldBounds()));
    _fellFrom = place;
    SimulateEventSystemDragAndDrop(OwnObject(), true);
  }

  static bool IsOnFloor(const DollhouseDragAndDroppable& held) {
    constexpr float Low = 0.01f;
    return !held.Shape() || held.Shape()->WorldBounds().Min().y < Low;
  }

  // What is only lifted may come back.
  static bool CarriedByLifted(const DollhouseDragAndDroppable& held) {
    constexpr float Gap = 0.01f;
    const Bounds own = held.Shape()->WorldBounds();
    const Bounds foot{own.Center - Vec3(0, own.Extents.y, 0), {own.Extents.x, Gap, own.Extents.z}};
    return std::ranges::any_of(Scenes::FindAll<DollhouseDragAndDroppable>(), [&](const auto& other) {
      if (!other->IsOverItsPlace()) return false;
      Bounds place = other->Shape()->WorldBounds();
      place.Center += other->PositionBeforeDrag() - other->OwnObject().Position();
      return place.Overlaps(foot);
    });
  }

  RunningRoutine _watch;
  std::optional<Vec3> _fellFrom;
};

TYPE(Footing, "Vantor.VIX.DragAndDrop.Footing") { type.Base<Component>(); }
