/*
 * Opens and shuts a container on its hinges, saves which of the two it is, and tells those who
 * hide or put out what is inside. Move sets the passing status and starts the hinges; the last one
 * to finish settles it as Opened or Closed. StatusChanged links the classes: the toggle switches
 * contents on or off by it, and the enclosure marks itself shut and sends Stowed to the things
 * within. When enabled, the container poses its hinges from the saved data without an animation,
 * and for that it needs its data by then.
 */
#include "game/interaction/containers/container.h"

#include <algorithm>

#include "authored/authoring.h"
#include "game/scene/composites/composite_object.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scenes.h"

static constexpr const char *StatusKey = "Status", *SceneHandleKey = "SceneHandle";

// The prop's first container, or one without a prop, uses the bare key. Another one on an object
// called Door saves under "Status_Door", so the two do not overwrite each other.
std::string Container::SaveKey(const char* key) const {
  const Ref<CompositeObject> prop = GetAbove<CompositeObject>();
  const Ref<Container> first = prop ? prop->GetCachedComponent<Container>() : nullptr;
  return !first || first.Get() == this ? key : key + ("_" + OwnObject().Name());
}

void Container::Move(bool isOpen) {
  // Opening counts as open and Closing as shut, so a second call in the same direction does
  // nothing, while the opposite one turns the movement round.
  if (IsOpen() == isOpen) return;
  _status = isOpen ? ContainerStatus::Opening : ContainerStatus::Closing;
  // The end is saved before the hinges have moved, so a container that is left halfway is found
  // where it was going.
  Save(isOpen);
  StatusChanged(this);
  // Filled before any hinge starts, since OnHingeAnimationDone takes them off this list one by
  // one. With no hinges nothing settles the status from there; OnHingesOpened or OnHingesClosed
  // can.
  _animatingHinges = _hinges;
  for (const Ref<Hinge>& hinge : _hinges)
    if (hinge) isOpen ? hinge->Open() : hinge->Close();
  (isOpen ? Opened : Closed)();
}

void Container::Save(bool isOpen) {
  if (!_data) return;
  // Only Opened or Closed is ever stored, never a status in between, and IsFoundOpen relies on
  // that.
  _data->Set(SaveKey(StatusKey), int32_t(isOpen ? ContainerStatus::Opened : ContainerStatus::Closed));
  _data->Set(SaveKey(SceneHandleKey), OwnObject().GetScene().Id());
}

void Container::Shut() {
  if (!IsOpen()) return;
  Save(false);
  // Sets the hinges straight to their end. Closed is not raised, but StatusChanged is, so contents
  // and enclosure still follow.
  PoseHinges(false);
  SetStatus(ContainerStatus::Closed);
}

void Container::OnHingeAnimationDone(Ref<Hinge> hinge) {
  std::erase(_animatingHinges, hinge);
  if (!_animatingHinges.empty()) return;
  // Only a passing status is settled. A hinge that finishes while the container is already Opened
  // or Closed changes nothing.
  if (_status == ContainerStatus::Opening) SetStatus(ContainerStatus::Opened);
  if (_status == ContainerStatus::Closing) SetStatus(ContainerStatus::Closed);
}

void Container::SetStatus(ContainerStatus status) {
  _status = status;
  StatusChanged(this);
}

// Reads _data without a check, so callers have to make sure of it first. The saved scene id has to
// match the present one, unless the status is kept between sessions.
bool Container::IsFoundOpen() const {
  const bool isSameRoom = _data->Get<int32_t>(SaveKey(SceneHandleKey)) == OwnObject().GetScene().Id();
  return (isSameRoom || _saveStatusBetweenSessions) &&
         _data->Get<int32_t>(SaveKey(StatusKey)) == int32_t(ContainerStatus::Opened);
}

void Container::PoseHinges(bool isOpen) {
  for (const Ref<Hinge>& hinge : _hinges)
    if (hinge) isOpen ? hinge->SetOpened() : hinge->SetClosed();
}

// What lies in a drawer is put there next, and must not move with it.
void Container::SetData(std::shared_ptr<IGenericData> data) {
  _data = std::move(data);
  // Only the pose is set this early. The status follows in OnEnabled, which reads the same data
  // again; an enabled container is not posed anew.
  if (_data && !IsActiveAndEnabled()) PoseHinges(IsFoundOpen());
}

void Container::OnEnabled() {
  for (const Ref<Hinge>& hinge : _hinges)
    if (hinge) hinge->AnimationDone.Add(this, &Container::OnHingeAnimationDone);
  if (!_data)
    return Log::Error("The data of this container is null. Is the root of its template switched on in the template?",
                      this);
  const bool isOpen = IsFoundOpen();
  PoseHinges(isOpen);
  // Raises StatusChanged even if the status is the same as before, so listeners that are already
  // there fall in line with the saved state.
  SetStatus(isOpen ? ContainerStatus::Opened : ContainerStatus::Closed);
}

void Container::OnDisabled() {
  for (const Ref<Hinge>& hinge : _hinges)
    if (hinge) hinge->AnimationDone.Remove(this, &Container::OnHingeAnimationDone);
}

void Container::Author(Authoring& authoring) {
  authoring.Default(_hinges, GetAllBelow<Hinge>(Inactive::Include));
  // Both would be saved in the same place.
  if (const Ref<CompositeObject> prop = GetAbove<CompositeObject>())
    for (const Ref<Container>& other : prop->GetAllBelow<Container>(Inactive::Include))
      if (other != this && other->OwnObject().Name() == OwnObject().Name())
        authoring.Mistake("Hinges", "another container of this prop is on an object called " + OwnObject().Name());
}

void ContainerContentsToggle::OnEnabled() {
  if (!_container) return;
  _container->StatusChanged.Add(this, &ContainerContentsToggle::OnStatusChanged);
  // Events from before the subscription are lost, so the present status is applied once here,
  // whatever _toggleContentsOnStatusChange says.
  ShowContents();
}

void ContainerContentsToggle::OnDisabled() {
  if (_container) _container->StatusChanged.Remove(this, &ContainerContentsToggle::OnStatusChanged);
}

void ContainerContentsToggle::OnStatusChanged() {
  if (_toggleContentsOnStatusChange) ShowContents();
}

// Contents stay visible while the container is Closing and vanish only at Closed. _container is
// not checked here: without one OnEnabled returns before it subscribes or calls this.
void ContainerContentsToggle::ShowContents() {
  for (const Ref<SceneObject>& content : _contents)
    if (content) content->SetActive(_container->Status() != ContainerStatus::Closed);
}

void ContainerContentsToggle::Author(Authoring& authoring) { authoring.Default(_container, GetComponent<Container>()); }

void ContainerEnclosure::OnEnabled() {
  Enclosure::OnEnabled();
  if (_container) _container->StatusChanged.Add(this, &ContainerEnclosure::OnStatusChanged);
  // Called without a container too, which leaves IsShut false.
  OnStatusChanged();
}

void ContainerEnclosure::OnDisabled() {
  Enclosure::OnDisabled();
  if (_container) _container->StatusChanged.Remove(this, &ContainerEnclosure::OnStatusChanged);
}

void ContainerEnclosure::OnStatusChanged() {
  // Nothing counts as shut before the container is quite Closed, but ShutsIn already holds while
  // it is Closing. One closing therefore raises Stowed twice on a thing inside, and what is wired
  // to it has to bear that.
  IsShut = _container && _container->Status() == ContainerStatus::Closed;
  for (const Ref<Stowable>& thing : Scenes::FindAll<Stowable>())
    if (thing && ShutsIn(thing->OwnObject())) thing->Stowed();
}

bool ContainerEnclosure::ShutsIn(const SceneObject& thing) const {
  if (!_container || _container->IsOpen()) return false;
  // Bounds takes half sizes. A Size of 0.6, 0.86, 0.5 round a Center of 0, 0.46, 0 reaches from
  // -0.3 to 0.3 in x, 0.03 to 0.89 in y and -0.25 to 0.25 in z.
  const Bounds inside{Center, Size / 2.0f};
  // What hangs below the container's object counts wherever it is. Anything else is judged by its
  // position alone, in the enclosure's own space, so a turned prop works as well.
  return thing.IsBelow(_container->OwnObject()) || inside.Contains(OwnObject().WorldPose().ToLocal(thing.Position()));
}

// A thing that starts inside a container that is already shut has missed the status change, so it
// asks each enclosure itself.
void Stowable::OnStart() {
  const auto enclosures = Scenes::FindAll<ContainerEnclosure>();
  if (std::ranges::any_of(enclosures, [&](const auto& one) { return one->ShutsIn(OwnObject()); })) Stowed();
}

TYPE(Container, "Vantor.Game.Containers.Container") {
  type.Base<Component>();
  type.Field("Hinges", &Container::_hinges);
  type.Field("SaveStatusBetweenSessions", &Container::_saveStatusBetweenSessions);
  type.Event("StatusChanged", &Container::StatusChanged);
  type.Event("Opened", &Container::Opened);
  type.Event("Closed", &Container::Closed);
  // These names are what authored wires call, as in "Container.Toggle"; renaming one breaks the
  // data that uses it.
  type.Method("Open", &Container::Open);
  type.Method("Close", &Container::Close);
  type.Method("Toggle", &Container::Toggle);
  type.Method("Shut", &Container::Shut);
  type.Method("OnHingesOpened", &Container::OnHingesOpened);
  type.Method("OnHingesClosed", &Container::OnHingesClosed);
  type.Authoring(&Container::Author);
}

TYPE(ContainerContentsToggle, "Vantor.Game.Containers.ContainerContentsToggle") {
  type.Base<Component>();
  type.Field("Container", &ContainerContentsToggle::_container);
  type.Field("Contents", &ContainerContentsToggle::_contents);
  type.Field("ToggleContentsOnStatusChange", &ContainerContentsToggle::_toggleContentsOnStatusChange);
  type.Authoring(&ContainerContentsToggle::Author);
}

TYPE(ContainerEnclosure, "Vantor.Game.Containers.ContainerEnclosure") {
  type.Base<Enclosure>();
  type.Field("Container", &ContainerEnclosure::_container);
}

TYPE(Stowable, "Vantor.Game.Containers.Stowable") {
  type.Base<Component>();
  type.Event("Stowed", &Stowable::Stowed);
}
