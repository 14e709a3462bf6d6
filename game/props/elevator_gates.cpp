#include "game/props/elevator_gates.h"

#include "authored/authoring.h"
#include "game/interaction/containers/hinge.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/things.h"
#include "game/scene/triggers/intersection_trigger.h"
#include "object/type.h"

void ElevatorGates::OnWake() { _staying.Completed.Add(this, &ElevatorGates::Update); }

void ElevatorGates::OnEnabled() {
  if (!_anchor) return;
  _anchor->AttachmentAdded.Add(this, &ElevatorGates::Update);
  _anchor->AttachmentRemoved.Add(this, &ElevatorGates::Update);
  Update();
}

void ElevatorGates::OnDisabled() {
  _near.clear();
  _staying.Stop();
  if (!_anchor) return;
  _anchor->AttachmentAdded.Remove(this, &ElevatorGates::Update);
  _anchor->AttachmentRemoved.Remove(this, &ElevatorGates::Update);
}

void ElevatorGates::OnNear(Ref<IntersectionTrigger>, Ref<SceneObject> held) {
  if (!held || !HasTag(*held, CharacterTags::Character)) return;
  _near.push_back(held);
  Update();
}

// What is held before them comes and goes as a finger trembles.
void ElevatorGates::OnLeft(Ref<IntersectionTrigger>, Ref<SceneObject> held) {
  if (std::erase(_near, held)) StayOpenFor(0.6f);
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
  std::erase_if(_near, [](const Ref<SceneObject>& held) { return !held; });
  const bool isWanted = !_near.empty() || _staying.IsStarted() || (_anchor && !_anchor->Attachments().empty());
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
  type.Method("OnNear", &ElevatorGates::OnNear);
  type.Method("OnLeft", &ElevatorGates::OnLeft);
  type.Method("LookOut", &ElevatorGates::LookOut);
  type.Authoring(&ElevatorGates::Author);
}
