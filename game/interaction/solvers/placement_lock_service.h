#pragma once
// PlacementLockService: keeps the places free at which things are about to land. Stands in the room.
#include <unordered_map>

#include "object/maths.h"
#include "scene/component.h"

struct DragAndDropGameEvent;

class PlacementLockService : public Component {
 public:
  // Until its drop has ended, or it is taken up again. `id`: of the dropped object.
  void LockArea(int32_t id, const Bounds& area) { _lockedAreas[id] = area; }
  void UnlockArea(int32_t id) { _lockedAreas.erase(id); }
  bool IsPlacementLocked(const Bounds& area) const;
  bool IsComing(int32_t id) const { return _lockedAreas.contains(id); }

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void OnDragAndDrop(const DragAndDropGameEvent& event);
  std::unordered_map<int32_t, Bounds> _lockedAreas;
};
