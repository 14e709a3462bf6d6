#pragma once
// PlacementLockService: keeps the places free at which things are about to land. Stands in the room.
//
// Whoever looks for a place asks it what will stand where: what is still in the air is in nobody's way there.
#include <optional>
#include <unordered_map>

#include "object/maths.h"
#include "scene/component.h"

class Collider;
struct DragAndDropGameEvent;

class PlacementLockService : public Component {
 public:
  // Until its drop has ended, or it is taken up again. `id`: of the dropped object.
  void LockArea(int32_t id, const Bounds& area) { _lockedAreas[id] = area; }
  void UnlockArea(int32_t id) { _lockedAreas.erase(id); }
  bool IsPlacementLocked(const Bounds& area) const;
  bool IsComing(int32_t id) const { return _lockedAreas.contains(id); }
  const std::unordered_map<int32_t, Bounds>& LockedAreas() const { return _lockedAreas; }

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void OnDragAndDrop(const DragAndDropGameEvent& event);
  std::unordered_map<int32_t, Bounds> _lockedAreas;
};

bool IsStillComing(const SceneObject& thing);           // or what carries it is
Bounds BoundsAtRest(const Collider& shape);             // of what still falls: where it lands
void LockPlace(const SceneObject& thing, Vec3 target);  // of its pivot; does nothing outside of a room

// What if that thing were on its way there, or a door about to swing there? While it lives, it is.
class AssumedPlace {
 public:
  static constexpr Vec3 Nowhere{0, 10, 0};  // above the house
  AssumedPlace(const SceneObject& thing, Vec3 target);
  AssumedPlace(int32_t id, const Bounds& area);
  AssumedPlace(AssumedPlace&& other) noexcept : _id(std::exchange(other._id, 0)), _before(other._before) {}
  ~AssumedPlace();

 private:
  int32_t _id;
  std::optional<Bounds> _before;
};
