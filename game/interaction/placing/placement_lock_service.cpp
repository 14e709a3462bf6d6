#include "game/interaction/placing/placement_lock_service.h"

#include <algorithm>

#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/placing/stack_boxes.h"
#include "object/type.h"
#include "physics/collider.h"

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

bool IsStillComing(const SceneObject& thing) {
  const auto locks = CoreServices::Get<PlacementLockService>();
  if (!locks || locks->LockedAreas().empty()) return false;
  for (Ref<const SceneObject> object = thing; object; object = object->Parent())
    if (locks->IsComing(object->InstanceId())) return true;
  return false;
}

Bounds BoundsAtRest(const Collider& shape) {
  Bounds box = shape.WorldBounds();
  const auto locks = CoreServices::Get<PlacementLockService>();
  const int32_t id = shape.OwnObject().InstanceId();
  if (locks && locks->IsComing(id)) box.Center = locks->LockedAreas().at(id).Center;
  return box;
}

void LockPlace(const SceneObject& thing, Vec3 target) {
  const auto locks = CoreServices::Get<PlacementLockService>();
  const std::vector<Ref<Collider>> parts = SolidsInStack(thing);  // also of a box of cupcakes
  if (!locks || parts.empty()) return;
  const Bounds box = BoundsOf(parts);
  locks->LockArea(thing.InstanceId(), {box.Center + target - thing.Position(), box.Extents});
}

AssumedPlace::AssumedPlace(const SceneObject& thing, Vec3 target) : _id(thing.InstanceId()) {
  const auto locks = CoreServices::Get<PlacementLockService>();
  if (locks && locks->IsComing(_id)) _before = locks->LockedAreas().at(_id);
  LockPlace(thing, target);
}

AssumedPlace::AssumedPlace(int32_t id, const Bounds& area) : _id(id) {
  if (const auto locks = CoreServices::Get<PlacementLockService>()) locks->LockArea(id, area);
}

AssumedPlace::~AssumedPlace() {
  const auto locks = CoreServices::Get<PlacementLockService>();
  if (!locks || _id == 0) return;
  _before ? locks->LockArea(_id, *_before) : locks->UnlockArea(_id);
}
