#include "game/interaction/solvers/placement_lock_service.h"

#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "object/type.h"

TYPE(PlacementLockService, "Vantor.VIX.Stacking.PlacementLockService") { type.Base<Component>(); }

void PlacementLockService::OnWake() {
  CoreServices::Set<PlacementLockService>(*this);
  GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &PlacementLockService::OnDragAndDrop);
}

void PlacementLockService::OnDestroyed() {
  CoreServices::Remove<PlacementLockService>(this, false);
  GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &PlacementLockService::OnDragAndDrop);
}

bool PlacementLockService::IsPlacementLocked(const Bounds& area) const {
  return std::any_of(_lockedAreas.begin(), _lockedAreas.end(),
                     [&](const auto& locked) { return locked.second.Overlaps(area); });
}

void PlacementLockService::OnDragAndDrop(const DragAndDropGameEvent& event) {
  if (event.Status == DragAndDropStatus::DragStart || event.Status == DragAndDropStatus::DropEnd)
    UnlockArea(event.SceneObjectDragged.InstanceId());
}
