/*
 * Tells a child's own deeds from the game's by the finger or tray behind an event.
 */
#include "game/telemetry/play/deeds.h"

#include "input/event_system.h"

bool ChildsDeeds::IsFinger(const PointerPtr& event) { return event && event->PressHit.Source; }

bool ChildsDeeds::IsPutDown(const SolverGameEvent& event) {
  if (event.EventType != SolverEventType::ConfirmInteraction || !event.DraggedObject) return false;
  const auto held = event.DraggedObject->GetComponent<DollhouseDragAndDroppable>();
  return held && (held->IsCreatedFromTray || IsFinger(held->EventData()));
}

bool ChildsDeeds::Newcomer::IsTaken(const DragAndDropGameEvent& event) {
  if (event.Status != DragAndDropStatus::DragStart || !event.CreatedFromTray) return false;
  // Only the latest thing is remembered. Taking the same one again is no news and leaves _isPlaced
  // as it was.
  if (std::exchange(_thing, event.SceneObjectDragged) == event.SceneObjectDragged) return false;
  _isPlaced = false;
  return true;
}

bool ChildsDeeds::Newcomer::IsPlaced(const SolverGameEvent& event) {
  const bool isIt = _thing && event.DraggedObject == _thing && event.EventType == SolverEventType::ConfirmInteraction;
  const bool isPlaced = isIt && (!event.Solver || event.Acting<IPlacementSolver>());
  // The exchange runs only for a real placement, so after a drop elsewhere the thing can still
  // count.
  return isPlaced && !std::exchange(_isPlaced, true);
}
