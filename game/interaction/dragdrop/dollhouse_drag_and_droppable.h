#pragma once
// DollhouseDragAndDroppable: carries a thing under the finger through the room, a little above whatever the finger
// points at, and lets it down to where a solver says. On every thing and doll that a child can move.
//
//   "wire": [
//     { "on": "DollhouseDragAndDroppable.TakenAway", "call": "Attachment.Detach" },
//     { "on": "DollhouseDragAndDroppable.DragUpdated", "call": "InteractionHandler.UpdateInteractions" },
//     { "on": "DollhouseDragAndDroppable.DragEnded", "call": "InteractionHandler.ConfirmInteraction" }
//   ]
//
// A press held still for half a second lifts it too. Then it hangs over its own place until finger or view have moved;
// let go before, it comes down exactly there, and nobody is asked. A drop for which nobody has set a target ends at
// once, where it is.
#include <array>
#include <optional>

#include "animation/tween.h"
#include "assets/asset.h"
#include "game/core/house_layers.h"
#include "game/core/time/timer.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/interaction/dragdrop/held_place.h"
#include "game/interaction/solvers/solver.h"
#include "input/roles.h"

class Body;
class Camera;
class Collider;
class IAnchor;

enum class DragAndDropStatus { None, DragStart, DragEnd, DropStart, DropEnd, Tapped };

// A game event: what fingers do with things.
struct DragAndDropGameEvent {
  Ref<SceneObject> SceneObjectDragged;
  DragAndDropStatus Status = DragAndDropStatus::None;
  PointerPtr PointerEventData;       // none once the drop has ended
  bool SimulatedStartTouch = false;  // it has only just appeared, and finds its place
  bool CreatedFromTray = false;
};

// How things are held, for all of them.
struct DragControls : Asset {
  float DragHeight = 0.15f;               // above what the finger points at
  float TapDragDetectionDuration = 0.5f;  // a press held still that long lifts a thing
};

// Where the last step of physics held a thing.
struct DragData {
  Vec3 TargetPosition;
  Vec3 DragOffset;  // from what the finger points at
};

class DollhouseDragAndDroppable : public DragAndDroppable, public ICancel {
  DESCRIBED;

 public:
  Event<Ref<DragAndDroppable>> TakenAway;        // from its place: before DragStarted, or once a finger moves it
  Event<const SolverInput&> DragUpdated;         // each frame while it is held, once it was taken away
  Event<Ref<DragAndDroppable>> DroppedFromTray;  // its first drop has ended

  // Set by the solver that confirms the drop, in the end of the drag.
  std::optional<Vec3> DropTargetPosition;
  float DropDelay = 0;  // seconds for which it stays in the air: a tool works there

  bool IsCreatedFromTray = false;  // set by the tray that made it
  bool HasNoPlace = false;         // there was none for it when it was let go last, not even where it came from
  bool SimulateStartTouch = true;  // it finds its place when it appears
  bool IsSimulatingStartTouch() const { return _isSimulatingStartTouch; }
  bool IsMovedByFinger() const { return EventData() && !_isSimulatingStartTouch; }  // until it rests
  bool HasAppeared() const { return _hasAppeared; }      // and found its place: before, it is in nobody's way
  bool WasCancelled() const { return _wasCancelled; }    // since the last drag: somebody else has placed it
  Vec3 PressHitDelta() const { return _pressHitDelta; }  // from where it was taken to its pivot
  const DragData& FrameDragData() const { return _frameDragData; }
  bool IsOverItsPlace() const { return _isOverItsPlace; }  // only lifted, not taken away
  Vec3 PositionBeforeDrag() const { return _positionBeforeDrag; }
  std::optional<Vec3> FormerPlace() const;  // to which it may go back; out of a tray it has none
  bool PutBack();                           // to where it was taken from; false: nothing holds it there
  bool CanStay() const;                     // there, as it lay
  bool RestsHere() const;                   // or almost, if it is let go
  Ref<Body> Rigidbody() const { return _rigidbody; }
  Ref<Collider> Shape() const { return _collider; }

  void Cancel() override;  // before it has started, it also keeps it where it is
  void Settle();           // it finds its place as if it had only just appeared: here, if it can stay
  void OnCancel(const BasePtr&) override { ClearSelection(); }

 protected:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnStart() override;
  void OnPhysicsStep() override;
  void OnUpdate() override;
  void OnDragStarted(const PointerPtr& event) override;
  void OnTaken() override;
  void OnDragEnded(const PointerPtr& event) override;
  void OnDropStarted(const PointerPtr& event) override;
  void OnDropEnded(const PointerPtr& event) override;
  void FinishDrop() override;

 private:
  void Author(Authoring& authoring);
  Routine SettleWithOthers();
  bool Returns() const;  // its room opens, and it has been there before
  void OnPressed(Ref<PointerTrigger> trigger, const PointerPtr& event);
  void OnReleased(Ref<PointerTrigger> trigger, const PointerPtr& event);
  void OnHeldStill();
  void ClearSelection();
  void Announce(DragAndDropStatus status);
  bool HasMoved(const PointerEvent& event) const;
  void TakeAway(const PointerEvent& event);
  void ReturnToItsPlace();
  void Grasp(const PointerEvent& event);
  bool PointAt(const PointerEvent& event, const Camera& camera);
  void CatchUp(const PointerPtr& event);
  Vec3 FindPressHitDelta(const PointerEvent& event) const;
  Hold CurrentHold() const;
  void LiftLayers();
  void RestoreLayers();

  Handle<DragControls> _dragControls;
  bool _includeTriggerColliders = false;
  bool _snapDropOnSimulate = false;  // what only finds its place does not fall there
  LayerMask _placementLayerMask = HouseLayers::UnderFinger;
  LayerMask _surfaceLayerMask = HouseLayers::Shell;
  Ref<Body> _rigidbody;
  Ref<Collider> _collider;
  float _fallSpeedMultiplier = 1;
  DragPositionType _dragPosition = DragPositionType::Default;
  float _relativeDragPosition = 0;
  Vec3 _defaultDragOffset;

  Tween _dropTween;
  DragData _frameDragData;
  Vec3 _pressHitDelta, _positionBeforeDrag;
  Vec2 _behind;  // pixels by which it still follows the finger, since it was taken
  Ref<IAnchor> _anchorBeforeDrag;
  bool _isOverItsPlace = false;
  Pose _place;  // below its parent, until it is taken away
  Ref<SceneObject> _placeParent;
  std::vector<Ref<SceneObject>> _lifted;  // whatever of it no finger meets while it is held
  RayHit _hit;                            // of the last step that had one
  std::array<RayHit, 15> _hits;
  PointerPtr _selection;  // the press that is being timed
  AutoTimer _selectTimer{this};
  bool _isSimulatingStartTouch = false, _wasCancelled = false, _hasAppeared = false;
  bool _waitsForOthers = false;  // before it finds its place
};

// What nothing holds stays here, if it can; else it finds a place nearby that can be seen.
void PutDownThing(SceneObject& thing);
