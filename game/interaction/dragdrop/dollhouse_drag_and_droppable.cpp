#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"

#include <algorithm>
#include <unordered_map>

#include "authored/authoring.h"
#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/dragdrop/drag_targets.h"
#include "game/interaction/placing/placing_rules.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/interaction/surfaces/carried.h"
#include "game/interaction/surfaces/changed_boards.h"
#include "game/scene/contexts/stage_contexts.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/registry/scene_object_tracking.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "game/touch/pointer_trigger.h"
#include "input/event_system.h"
#include "loop/session.h"
#include "object/type.h"
#include "physics/body.h"
#include "physics/collider.h"
#include "render/camera.h"
#include "render/screen.h"
#include "scene/scenes.h"

TYPE(DragControls, "Vantor.VIX.DragAndDrop.DragControls") {
  type.Base<Asset>();
  type.Field("DragHeight", &DragControls::DragHeight);
  type.Field("TapDragDetectionDuration", &DragControls::TapDragDetectionDuration);
}
TYPE(DollhouseDragAndDroppable, "Vantor.VIX.DragAndDrop.DollhouseDragAndDroppable") {
  type.Base<DragAndDroppable>();
  type.Field("DragControls", &DollhouseDragAndDroppable::_dragControls);
  type.Field("IncludeTriggerColliders", &DollhouseDragAndDroppable::_includeTriggerColliders);
  type.Field("SnapDropOnSimulate", &DollhouseDragAndDroppable::_snapDropOnSimulate);
  type.Field("PlacementLayerMask", &DollhouseDragAndDroppable::_placementLayerMask);
  type.Field("SurfaceLayerMask", &DollhouseDragAndDroppable::_surfaceLayerMask);
  type.Field("Rigidbody", &DollhouseDragAndDroppable::_rigidbody);
  type.Field("Collider", &DollhouseDragAndDroppable::_collider);
  type.Field("FallSpeedMultiplier", &DollhouseDragAndDroppable::_fallSpeedMultiplier);
  type.Field("DragPosition", &DollhouseDragAndDroppable::_dragPosition);
  type.Field("RelativeDragPosition", &DollhouseDragAndDroppable::_relativeDragPosition);
  type.Field("DefaultDragOffset", &DollhouseDragAndDroppable::_defaultDragOffset);
  type.Field("SimulateStartTouch", &DollhouseDragAndDroppable::SimulateStartTouch);
  type.Event("TakenAway", &DollhouseDragAndDroppable::TakenAway);
  type.Event("DragUpdated", &DollhouseDragAndDroppable::DragUpdated);
  type.Event("DroppedFromTray", &DollhouseDragAndDroppable::DroppedFromTray);
  type.Authoring(&DollhouseDragAndDroppable::Author);
}

namespace {
constexpr LayerMask Taken = HouseLayers::Things | HouseLayers::Surfaces;  // no finger meets them while they are held
constexpr float CatchingUp = 0.06f;  // seconds in which most of the way is made up that might have been a tap

struct Lift {
  int Layer, Holders;  // before it was lifted; by how many drags it is
};
std::unordered_map<int32_t, Lift> s_lifts;  // by the object's ID
const SessionReset s_liftsReset([] { s_lifts.clear(); });

}  // namespace

void DollhouseDragAndDroppable::Author(Authoring& authoring) {
  using Flags = PointerTriggerEventFlags;
  authoring.Default(_rigidbody, GetComponent<Body>());
  authoring.Default(_collider, GetComponent<Collider>());
  if (Trigger()) Trigger()->EventMask = Trigger()->EventMask | Flags::Pressed | Flags::Released;
}

// ---- Life ----

void DollhouseDragAndDroppable::OnEnabled() {
  DragAndDroppable::OnEnabled();
  if (const Ref<PointerTrigger> trigger = Trigger()) {
    trigger->Pressed.Add(this, &DollhouseDragAndDroppable::OnPressed);
    trigger->Released.Add(this, &DollhouseDragAndDroppable::OnReleased);
    trigger->Clicked.Add(this, [this] { Announce(DragAndDropStatus::Tapped); });
  }
  _selectTimer.Completed.Add(this, &DollhouseDragAndDroppable::OnHeldStill);
  if (const auto tracking = CoreServices::Get<ISceneObjectTrackingService>()) tracking->Register(OwnObject());
  if (_waitsForOthers) StartRoutine(SettleWithOthers());  // the view had left again meanwhile
}

void DollhouseDragAndDroppable::OnDisabled() {
  DragAndDroppable::OnDisabled();
  if (const Ref<PointerTrigger> trigger = Trigger())
    for (auto* event : {&trigger->Pressed, &trigger->Released, &trigger->Clicked})
      event->RemoveAll(Ref<const Object>(this));
  _selectTimer.Completed.Clear();
  ClearSelection();
  if (const auto tracking = CoreServices::Get<ISceneObjectTrackingService>()) tracking->Unregister(OwnObject());
  FinishDrop();
}

void DollhouseDragAndDroppable::OnStart() {
  bool isCancelled = !IsDragging() && std::exchange(_wasCancelled, false);
  if (isCancelled && !StandsOnItsBoard(OwnObject())) {
    TakeOffThing(OwnObject());
    isCancelled = false;
  }
  if (isCancelled && _rigidbody) _rigidbody->SetKinematic(true);
  if (isCancelled || IsDragging() || !SimulateStartTouch) {
    _hasAppeared = true;
  } else if (_collider && !IsCarried(*_collider, OwnObject().Position()) &&
             (IsRoomLoading() || ObjectProxy::SleepsBelow(_collider->WorldBounds()))) {
    _waitsForOthers = true;
    StartRoutine(SettleWithOthers());
  } else {
    Settle();
  }
}

// A finger held it when the room was left, or it lies on others that are still being loaded. By then all have their
// place.
Routine DollhouseDragAndDroppable::SettleWithOthers() {
  constexpr float Interval = 0.1f;
  for (;;) {
    RoutineWait open = Until([] { return !IsRoomLoading(); });
    co_await open;
    if (!ObjectProxy::SleepsBelow(_collider->WorldBounds())) break;
    co_await Seconds(Interval);
  }
  if (!std::exchange(_waitsForOthers, false)) co_return;
  if (!IsDragging() && !_wasCancelled) Settle();
  _hasAppeared = true;
}

void DollhouseDragAndDroppable::Settle() {
  _isSimulatingStartTouch = true;
  SimulateEventSystemDragAndDrop(OwnObject());
  _isSimulatingStartTouch = false;
  _hasAppeared = true;
}

bool DollhouseDragAndDroppable::Returns() const {
  return _isSimulatingStartTouch && !_hasAppeared && !ObjectProxy::IsFurnishing();
}

bool DollhouseDragAndDroppable::CanStay() const {
  return _collider && ::CanStay(*_collider, _positionBeforeDrag, Returns());
}

void DollhouseDragAndDroppable::Announce(DragAndDropStatus status) {
  const bool isDrag = status == DragAndDropStatus::DragStart || status == DragAndDropStatus::DragEnd;
  GameEventDispatcher::DispatchEvent(
      DragAndDropGameEvent{.SceneObjectDragged = OwnObject(),
                           .Status = status,
                           .PointerEventData = EventData(),
                           .SimulatedStartTouch = isDrag && _isSimulatingStartTouch,
                           .CreatedFromTray = status == DragAndDropStatus::DragStart && IsCreatedFromTray});
}

// ---- A press held still ----

void DollhouseDragAndDroppable::OnPressed(Ref<PointerTrigger>, const PointerPtr& event) {
  if (_selection || !_dragControls) return;
  _selection = event;
  _selectTimer.SetDuration(_dragControls->TapDragDetectionDuration);
  _selectTimer.Start();
}

void DollhouseDragAndDroppable::OnReleased(Ref<PointerTrigger>, const PointerPtr& event) {
  if (_selection && _selection->Id == event->Id) ClearSelection();
}

void DollhouseDragAndDroppable::ClearSelection() {
  _selectTimer.Stop();
  _selection.reset();
}

void DollhouseDragAndDroppable::OnHeldStill() {
  if (!_selection) return;
  const PointerPtr press = _selection;
  Send<IBeginDrag>(OwnObject(), press);
  press->Dragged = OwnObject();
  press->Dragging = true;
}

// ---- Held ----

void DollhouseDragAndDroppable::OnDragStarted(const PointerPtr& event) {
  _place = OwnObject().LocalPose();
  _placeParent = OwnObject().Parent();
  const bool isPressed = event->Pressed && event->Pressed->IsBelow(OwnObject());
  _isOverItsPlace = isPressed && !IsDropping() && !HasMoved(*event);  // caught in its fall, it has none
  _anchorBeforeDrag = HolderOf(OwnObject());
  DragAndDroppable::OnDragStarted(event);
  _dropTween.Stop();
  DropTargetPosition.reset();
  _selectTimer.Stop();
  _wasCancelled = HasNoPlace = false;
  _positionBeforeDrag = OwnObject().Position();
  if (!_isOverItsPlace) Grasp(*event);
  LiftLayers();
  OwnObject().SetPosition(Lifted(_positionBeforeDrag, _collider, CurrentHold()));
  Announce(DragAndDropStatus::DragStart);
  // Until now it hung above the house, where rooms put to sleep what is far away. The next step of physics may be
  // frames from here.
  if (!IsCreatedFromTray) return;
  OnPhysicsStep();
  if (_hit) OwnObject().SetPosition(_frameDragData.TargetPosition);
}

void DollhouseDragAndDroppable::OnTaken() {
  if (!_isOverItsPlace) TakenAway(this);
}

// Fingers tremble, and the view may glide on below one. What somebody else takes from there has no place any more.
bool DollhouseDragAndDroppable::HasMoved(const PointerEvent& event) const {
  const Ref<Camera> camera = DragCamera(event);
  const Ref<EventSystem> system = EventSystem::Current();
  if (!camera || !system || OwnObject().Parent() != _placeParent) return true;
  const Vec2 pressed = camera->WorldToScreen(event.PressHit.Point);
  return glm::distance(pressed, event.Position) >= float(system->DragThreshold);
}

void DollhouseDragAndDroppable::TakeAway(const PointerEvent& event) {
  ReturnToItsPlace();
  TakenAway(this);
  _positionBeforeDrag = OwnObject().Position();
  Grasp(event);
  OwnObject().SetPosition(Lifted(_positionBeforeDrag, _collider, CurrentHold()));
}

void DollhouseDragAndDroppable::ReturnToItsPlace() {
  if (std::exchange(_isOverItsPlace, false) && OwnObject().Parent() == _placeParent) OwnObject().SetLocalPose(_place);
}

void DollhouseDragAndDroppable::Grasp(const PointerEvent& event) {
  _pressHitDelta = FindPressHitDelta(event);
  const Ref<Camera> camera = DragCamera(event);
  const bool wasTaken = event.Pressed && event.Pressed->IsBelow(OwnObject());
  _behind = wasTaken && camera ? event.Position - Vec2(camera->WorldToScreen(event.PressHit.Point)) : Vec2();
  _rigidbody->SetKinematic(false);
}

Vec3 DollhouseDragAndDroppable::FindPressHitDelta(const PointerEvent& event) const {
  const Vec3 extents = _collider ? _collider->WorldBounds().Extents : Vec3();
  if (_dragPosition == DragPositionType::RelativeHeight) return {0, -2 * extents.y * _relativeDragPosition, 0};
  if (_dragPosition != DragPositionType::FromPointerHit) return {};
  if (event.Pressed && event.Pressed->IsBelow(OwnObject())) return OwnObject().Position() - event.PressHit.Point;
  return {0, -extents.y, 0};
}

Hold DollhouseDragAndDroppable::CurrentHold() const {
  return {.By = _dragPosition,
          .Offset = _defaultDragOffset,
          .Height = _dragControls->DragHeight,
          .Solid = _surfaceLayerMask,
          .Grip = _pressHitDelta,
          .TakenFrom = _positionBeforeDrag,
          .Behind = _behind};
}

// False: the finger points at nothing.
bool DollhouseDragAndDroppable::PointAt(const PointerEvent& event, const Camera& camera) {
  const HeldThing held{.Rigidbody = _rigidbody,
                       .Shape = _collider,
                       .Layers = _placementLayerMask,
                       .OnTriggers = _includeTriggerColliders ? Triggers::Find : Triggers::Skip};
  const std::optional<HeldPlace> place = FindHeldPlace(event, camera, held, CurrentHold(), _hits);
  if (!place) return false;
  _hit = place->Pointed;
  _frameDragData = {place->Position, place->Position - _hit.Point};
  return true;
}

void DollhouseDragAndDroppable::OnPhysicsStep() {
  const PointerPtr event = EventData();
  if (!IsDragging() || !event || !event->Hit.Source) return;
  const Ref<Camera> camera = DragCamera(*event);
  if (!camera) return;
  if (_isOverItsPlace) {
    if (!HasMoved(*event)) return;
    TakeAway(*event);
    if (!IsDragging()) return;
  }
  if (PointAt(*event, *camera)) _rigidbody->MoveTo(_frameDragData.TargetPosition);
  _behind *= std::exp(-Physics::StepLength / CatchingUp);
}

void DollhouseDragAndDroppable::OnUpdate() {
  const PointerPtr event = EventData();
  if (!IsDragging() || !event || !(_hit || _isOverItsPlace)) return;
  if (event->Position.x < 0 || event->Position.x > float(Screen::Size().x)) {
    Send<IEndDrag>(OwnObject(), event);
    event->Dragged = {};
    event->Dragging = false;
    return;
  }
  if (!_isOverItsPlace) DragUpdated(SolverInput{_hit, _hits, event});
  if (IsDragging() && !event->Dragged) Cancel();
}

// One finger may hold a table, and another one take the cup off it: the cup is met again once both have let go.
void DollhouseDragAndDroppable::LiftLayers() {
  RestoreLayers();
  for (const Ref<Collider>& collider : GetAllBelow<Collider>(Inactive::Include)) {
    SceneObject& object = collider->OwnObject();
    if (std::find(_lifted.begin(), _lifted.end(), Ref(object)) != _lifted.end()) continue;
    const auto known = s_lifts.find(object.InstanceId());
    if (known != s_lifts.end()) {
      ++known->second.Holders;
    } else if (Taken.Has(object.Layer())) {
      s_lifts[object.InstanceId()] = {object.Layer(), 1};
      object.SetLayer(HouseLayers::IgnoredByRays);
    } else {
      continue;
    }
    _lifted.push_back(object);
  }
}

void DollhouseDragAndDroppable::RestoreLayers() {
  for (const Ref<SceneObject>& object : std::exchange(_lifted, {})) {
    const auto lift = s_lifts.find(object.InstanceId());
    if (lift == s_lifts.end() || --lift->second.Holders > 0) continue;
    if (object) object->SetLayer(lift->second.Layer);
    s_lifts.erase(lift);
  }
}

// ---- Let go ----

// Quick hands let go before it has come to their finger, and mean the place below that.
void DollhouseDragAndDroppable::CatchUp(const PointerPtr& event) {
  constexpr float Near = 1;  // pixel
  const bool isBehind = glm::length(std::exchange(_behind, Vec2())) > Near;
  if (!isBehind || !event || event->WasCanceled || !event->Hit.Source) return;
  const Ref<Camera> camera = DragCamera(*event);
  if (!camera || !PointAt(*event, *camera)) return;
  OwnObject().SetPosition(_frameDragData.TargetPosition);
  DragUpdated(SolverInput{_hit, _hits, event});
}

void DollhouseDragAndDroppable::OnDragEnded(const PointerPtr& event) {
  CatchUp(event);
  RestoreLayers();
  ClearSelection();
  DragAndDroppable::OnDragEnded(event);
  _hit = {};
  Announce(DragAndDropStatus::DragEnd);
}

void DollhouseDragAndDroppable::OnDropStarted(const PointerPtr& event) {
  DragAndDroppable::OnDropStarted(event);
  const float delay = std::exchange(DropDelay, 0.0f);
  _hit = {};
  // What lies on a pile by its edge would find the floor below its middle.
  const bool isElsewhere =
      DropTargetPosition && glm::distance(*DropTargetPosition, _positionBeforeDrag) > Physics::ContactOffset;
  if (_isOverItsPlace || (isElsewhere && Returns() && CanStay())) DropTargetPosition = _positionBeforeDrag;
  if (DropTargetPosition) {
    const Vec3 way = *DropTargetPosition - _rigidbody->OwnObject().Position();
    const bool falls = (!_snapDropOnSimulate || (event && event->Dragging)) && way.y < 0;
    const float duration = falls ? std::sqrt(glm::length(way) / 4.9f) / _fallSpeedMultiplier : 0;
    _dropTween = Tweens::Move(_rigidbody->OwnObject(), *DropTargetPosition, duration);
    _dropTween.After(delay).With(Ease::InQuad).Then({this, [this] { OnDropEnded(PointerPtr(EventData())); }});
  }
  Announce(DragAndDropStatus::DropStart);
  if (_isSimulatingStartTouch) FinishDrop();  // before anybody sees it hop
  const auto destruction = CoreServices::Get<IDestructionService>();
  const bool isGoing = destruction && destruction->IsSceneObjectMarkedToBeDestroyed(OwnObject());
  if (!DropTargetPosition && IsDropping() && !isGoing) OnDropEnded(event);
}

void DollhouseDragAndDroppable::OnDropEnded(const PointerPtr& event) {
  ReturnToItsPlace();
  DragAndDroppable::OnDropEnded(event);
  if (_rigidbody) _rigidbody->SetKinematic(true);
  _dropTween.Stop();
  DropTargetPosition.reset();
  if (std::exchange(IsCreatedFromTray, false)) DroppedFromTray(this);
  Announce(DragAndDropStatus::DropEnd);
}

std::optional<Vec3> DollhouseDragAndDroppable::FormerPlace() const {
  return IsCreatedFromTray ? std::nullopt : std::optional(_positionBeforeDrag);
}

bool DollhouseDragAndDroppable::PutBack() {
  OwnObject().SetPosition(_positionBeforeDrag);
  const auto attachment = GetComponent<IAttachment>();
  if (!attachment || !_anchorBeforeDrag || !_anchorBeforeDrag->IsAttachable(*attachment)) return false;
  _anchorBeforeDrag->AddAttachment(*attachment);
  return true;
}

void DollhouseDragAndDroppable::FinishDrop() {
  if (IsDropping()) _dropTween.Finish();
}

void DollhouseDragAndDroppable::Cancel() {
  _wasCancelled = true;
  RestoreLayers();
  _dropTween.Stop();
  DragAndDroppable::Cancel();
}

bool DollhouseDragAndDroppable::RestsHere() const {
  constexpr float Here = 0.06f;  // metres
  const Vec3 place = OwnObject().Position();
  const auto handler = GetComponent<InteractionHandler>();
  const auto below =
      handler ? handler->FindRestBelow(Lifted(place, _collider, CurrentHold()), Occasion::Returns) : std::nullopt;
  return below ? glm::distance(below->Position, place) < Here : _collider && ::CanStay(*_collider, place, false);
}

void PutDownThing(SceneObject& thing) {
  const auto held = thing.GetComponent<DollhouseDragAndDroppable>();
  if (!held || HolderOf(thing)) return;
  held->RestsHere() ? held->Settle() : SimulateEventSystemDragAndDrop(thing);
}
