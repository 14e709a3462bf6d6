/*
 * Turns the contacts of the object's colliders into Entered, Updated and Exited. The contact
 * callbacks filter by layer, and in 3D by the real shapes, then call Enter, Stay or Leave, which
 * keep _contents and pass on to Raise. Raise asks the EventMask and then ShouldRaiseEvents, so the
 * contents are kept up even where nothing is told. Author has to fill _colliders beforehand, as
 * the bounds and the overlap test read them.
 */
#include "game/scene/triggers/intersection_trigger.h"

#include <algorithm>

#include "authored/authoring.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/collider_2d.h"

template <class Self, class Shape>
std::vector<::Bounds> VolumeTrigger<Self, Shape>::Bounds() const {
  std::vector<::Bounds> bounds;
  // A collider that is gone leaves an empty reference, which is skipped. With none left, Contains
  // is false for every point.
  for (const Ref<Shape>& collider : _colliders)
    if (collider) bounds.push_back(collider->WorldBounds());
  return bounds;
}

template <class Self, class Shape>
bool VolumeTrigger<Self, Shape>::Contains(Vec3 point) const {
  return std::ranges::any_of(Bounds(), [&](const ::Bounds& box) { return box.Contains(point); });
}

template <class Self, class Shape>
bool VolumeTrigger<Self, Shape>::IsWatched(const Shape& other) const {
  return _layerMask.Has(other.OwnObject().Layer());
}

template <class Self, class Shape>
void VolumeTrigger<Self, Shape>::Enter(Shape& other) {
  // Drops dead references and an older entry of the same collider, so that it is listed once at
  // most.
  std::erase_if(_contents, [&](const Ref<Shape>& known) { return !known || known.Get() == &other; });
  _contents.push_back(other);
  Raise(Flags::Entered, Entered, other);
}

template <class Self, class Shape>
void VolumeTrigger<Self, Shape>::Stay(Shape& other) {
  // Only what Enter has let in is told as staying. The layer is asked again because it may have
  // changed since then.
  if (std::ranges::find(_contents, Ref<Shape>(other)) != _contents.end() && IsWatched(other))
    Raise(Flags::Updated, Updated, other);
}

template <class Self, class Shape>
void VolumeTrigger<Self, Shape>::Leave(Shape& other) {
  std::erase(_contents, Ref<Shape>(other));
  Raise(Flags::Exited, Exited, other);
}

template <class Self, class Shape>
void VolumeTrigger<Self, Shape>::Raise(Flags kind, const Told& event, const Shape& other) {
  // The mask has to be asked first: ShouldRaiseEvents notes the pose and the time of the move, so
  // a kind that is masked out would otherwise use up the one event that is kept back.
  if ((int32_t(EventMask) & int32_t(kind)) != 0 && ShouldRaiseEvents())
    event(static_cast<Self*>(this), &other.OwnObject());
}

// A volume that moves on and on would tell in every step of things that it only swept past: from the second step in a
// row on, the first event after each move is kept back.
template <class Self, class Shape>
bool VolumeTrigger<Self, Shape>::ShouldRaiseEvents() {
  const uint32_t pose = OwnObject().PoseVersion();
  // The exchange stores the new pose at once, so a further event in the same pose gets past this.
  // A dynamic trigger skips the whole test.
  if (!_isDynamic && std::exchange(_toldPose, pose) != pose) {
    const float sinceLastMove = Physics::Now() - std::exchange(_lastMove, Physics::Now());
    // Moves in two steps running lie one step apart, and 1 < 1.5 keeps the event back. With a step
    // of rest between them it is 2, and the event is told. The half step leaves room for rounding.
    if (sinceLastMove < 1.5f * Physics::StepLength) return false;
  }
  return IsActiveAndEnabled();
}

template <class Self, class Shape>
void VolumeTrigger<Self, Shape>::Author(Authoring&) {
  _colliders = OwnObject().template GetComponents<Shape>();
  for (const Ref<Shape>& collider : _colliders) {
    collider->SetTrigger(true);
    if (const Ref<MeshCollider> mesh = collider.template As<MeshCollider>()) mesh->SetMesh(mesh->GetMesh(), true);
  }
}

// The template's bodies stand in this file alone, so both kinds must be instantiated here for
// other files to link against them.
template class VolumeTrigger<IntersectionTrigger, Collider>;
template class VolumeTrigger<IntersectionTrigger2D, Collider2D>;

// Two boxes around the shapes may meet long before these do.
bool IntersectionTrigger::Overlaps(const Collider& other) const {
  // A collider that is switched off, on either side, overlaps nothing.
  return other.IsActiveAndEnabled() && std::ranges::any_of(_colliders, [&](const Ref<Collider>& own) {
           return own && own->IsActiveAndEnabled() && Separation(*own, other);
         });
}

void IntersectionTrigger::OnContactBegan(Collider& other) {
  if (IsWatched(other) && Overlaps(other)) Enter(other);
}
void IntersectionTrigger::OnContactStayed(Collider& other) { Stay(other); }
void IntersectionTrigger::OnContactEnded(Collider& other) {
  // With several colliders of its own, the end of one contact is no leaving as long as another one
  // still overlaps.
  if (IsWatched(other) && !Overlaps(other)) Leave(other);
}

// Here the contact itself is enough, without a test of the shapes as in 3D.
void IntersectionTrigger2D::OnContactBegan(Collider2D& other) {
  if (IsWatched(other)) Enter(other);
}
void IntersectionTrigger2D::OnContactEnded(Collider2D& other) {
  if (IsWatched(other)) Leave(other);
}

TYPE(IntersectionTriggerEventFlags, "Vantor.Triggers.IntersectionTriggerEventFlags") {
  type.Flags();
  type.Member("None", IntersectionTriggerEventFlags::None);
  type.Member("Entered", IntersectionTriggerEventFlags::Entered);
  type.Member("Exited", IntersectionTriggerEventFlags::Exited);
  type.Member("Updated", IntersectionTriggerEventFlags::Updated);
}

TYPE(IntersectionTrigger, "Vantor.Triggers.Behaviours.IntersectionTrigger") {
  type.Base<Component>();
  type.Field("Colliders", &IntersectionTrigger::_colliders);
  type.Field("EventMask", &IntersectionTrigger::EventMask);
  type.Field("IsDynamic", &IntersectionTrigger::_isDynamic);
  type.Field("LayerMask", &IntersectionTrigger::_layerMask);
  type.Event("Entered", &IntersectionTrigger::Entered);
  type.Event("Exited", &IntersectionTrigger::Exited);
  type.Event("Updated", &IntersectionTrigger::Updated);
  type.Authoring(&IntersectionTrigger::Author);
}

TYPE(IntersectionTrigger2D, "Vantor.Triggers.Behaviours.IntersectionTrigger2D") {
  type.Base<Component>();
  type.Field("Colliders", &IntersectionTrigger2D::_colliders);
  type.Field("EventMask", &IntersectionTrigger2D::EventMask);
  type.Field("IsDynamic", &IntersectionTrigger2D::_isDynamic);
  type.Field("LayerMask", &IntersectionTrigger2D::_layerMask);
  type.Event("Entered", &IntersectionTrigger2D::Entered);
  type.Event("Exited", &IntersectionTrigger2D::Exited);
  type.Event("Updated", &IntersectionTrigger2D::Updated);
  type.Authoring(&IntersectionTrigger2D::Author);
}
