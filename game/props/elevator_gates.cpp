#include "game/props/elevator_gates.h"

#include <algorithm>

#include "authored/authoring.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/containers/hinge.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "object/type.h"

void ElevatorGates::OnWake() { _staying.Completed.Add(this, &ElevatorGates::Update); }

void ElevatorGates::OnEnabled() {
  GameEventDispatcher::AddEventHandler<DragAndDropGameEvent>(this, &ElevatorGates::OnDragAndDropGameEvent);
  if (!_anchor) return;
  _anchor->AttachmentAdded.Add(this, &ElevatorGates::Update);
  _anchor->AttachmentRemoved.Add(this, &ElevatorGates::Update);
  Update();
}

void ElevatorGates::OnDisabled() {
  GameEventDispatcher::RemoveEventHandler<DragAndDropGameEvent>(this, &ElevatorGates::OnDragAndDropGameEvent);
  _held.clear();
  _staying.Stop();
  if (!_anchor) return;
  _anchor->AttachmentAdded.Remove(this, &ElevatorGates::Update);
  _anchor->AttachmentRemoved.Remove(this, &ElevatorGates::Update);
}

void ElevatorGates::OnDragAndDropGameEvent(const DragAndDropGameEvent& event) {
  const Ref<SceneObject>& thing = event.SceneObjectDragged;
  if (event.Status == DragAndDropStatus::DragEnd) std::erase(_held, thing);
  if (event.Status == DragAndDropStatus::DragStart && thing && HasTag(*thing, CharacterTags::Character))
    _held.push_back(thing);
}

bool ElevatorGates::IsSomebodyNear() const {
  constexpr float Near = 1.1f;  // metres; who stands on the hall's carpet is not
  return std::ranges::any_of(_held, [&](const Ref<SceneObject>& doll) {
    const Vec3 way = doll && _anchor ? doll->Position() - _anchor->Root()->Position() : Vec3(Near);
    return glm::length(Vec2(way.x, way.z)) < Near;
  });
}

// Who is held before them comes and goes as a finger trembles.
void ElevatorGates::OnUpdate() {
  const bool isSomebodyNear = IsSomebodyNear();
  if (std::exchange(_isSomebodyNear, isSomebodyNear) == isSomebodyNear) return;
  isSomebodyNear ? Update() : StayOpenFor(0.6f);
}

void ElevatorGates::LookOut() { StayOpenFor(2); }

void ElevatorGates::StayOpenFor(float seconds) {
  _staying.SetDuration(seconds);
  _staying.Start();
  Update();
}

void ElevatorGates::SetRiding(bool isRiding) {
  _isRiding = isRiding;
  Update();
}

void ElevatorGates::Update() {
  const bool isWanted = _isSomebodyNear || _staying.IsStarted() || (_anchor && !_anchor->Attachments().empty());
  const bool isOpen = isWanted && !_isRiding;
  if (std::exchange(_isOpen, isOpen) == isOpen) return;
  for (const Ref<Hinge>& hinge : _hinges)
    if (hinge) isOpen ? hinge->Open() : hinge->Close();
  (isOpen ? _opened : _closed)();
}

void ElevatorGates::Author(Authoring& authoring) {
  authoring.Default(_hinges, GetAllBelow<Hinge>(Inactive::Include));
  if (_hinges.empty()) authoring.Mistake("Hinges", "without any there are no gates");
}

TYPE(ElevatorGates, "Vantor.VIX.Content.Elevator.ElevatorGates") {
  type.Base<Component>();
  type.Field("Anchor", &ElevatorGates::_anchor);
  type.Field("Hinges", &ElevatorGates::_hinges);
  type.Event("Opened", &ElevatorGates::_opened);
  type.Event("Closed", &ElevatorGates::_closed);
  type.Method("LookOut", &ElevatorGates::LookOut);
  type.Authoring(&ElevatorGates::Author);
}
