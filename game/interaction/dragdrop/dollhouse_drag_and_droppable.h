#pragma once
// DollhouseDragAndDroppable: carries a thing under the finger through the room, a little above whatever the finger
// points at, and lets it down to where a solver says. On every thing and doll that a child can move.
//
//   "wire": [
//     { "on": "DollhouseDragAndDroppable.DragUpdated", "call": "InteractionHandler.UpdateInteractions" },
//     { "on": "DollhouseDragAndDroppable.DragEnded", "call": "InteractionHandler.ConfirmInteraction" }
//   ]
//
// A press held still for half a second lifts it too. A drop for which nobody has set a target ends at once, where it
// is.
#include <optional>

#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/interaction/solvers/solver.h"

enum class DragAndDropStatus { None, DragStart, DragEnd, DropStart, DropEnd, Tapped };

// Tells the whole game what fingers do with things.
struct DragAndDropGameEvent {
  Ref<SceneObject> SceneObjectDragged;
  DragAndDropStatus Status = DragAndDropStatus::None;
  PointerPtr EventData;                // none once the drop has ended
  bool IsSimulatedStartTouch = false;  // it has only just appeared, and finds its place
  bool IsCreatedFromTray = false;
};

class DollhouseDragAndDroppable : public DragAndDroppable {
  DESCRIBED;

 public:
  Event<const SolverInput&> DragUpdated;         // each frame while it is held
  Event<Ref<DragAndDroppable>> DroppedFromTray;  // its first drop has ended

  // Set by the solver that confirms the drop, in the end of the drag.
  std::optional<Vec3> DropTargetPosition;

  bool IsCreatedFromTray = false;  // set by the tray that made it
  bool SimulateStartTouch = true;  // it finds its place when it appears
  bool IsSimulatingStartTouch() const;
  Vec3 PressHitDelta() const;  // from where it was taken to its pivot
  Vec3 DragOffset() const;     // from what the finger points at to where it is held
  Ref<Body> Rigidbody() const;
  Ref<Collider> Shape() const;

  void Cancel() override;  // before it has started, it also keeps it where it is

 protected:
  void OnDragStarted(const PointerPtr& event) override;
  void OnDragEnded(const PointerPtr& event) override;
  void OnDropStarted(const PointerPtr& event) override;
  void OnDropEnded(const PointerPtr& event) override;
};
