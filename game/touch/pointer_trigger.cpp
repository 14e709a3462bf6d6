/*
 * Takes pointer events from the event system and either hands each to an object behind this one or
 * raises it here, as the two masks decide. Single events look for their target anew each time. A
 * drag chooses its target once, in OnPotentialDrag, and keeps it in _forwardedDrag, which the
 * later drag events update and send on. Forwarding is tried first, and the trigger's own event is
 * raised only if that returns false.
 */
#include "game/touch/pointer_trigger.h"

#include <algorithm>

#include "input/event_system.h"
#include "loop/time.h"
#include "object/type.h"

using Flags = PointerTriggerEventFlags;

TYPE(PointerTriggerEventFlags, "Vantor.Triggers.PointerTriggerEventFlags") {
  type.Flags();
  type.Member("None", Flags::None);
  type.Member("Clicked", Flags::Clicked);
  type.Member("DragDetected", Flags::DragDetected);
  type.Member("DragEnded", Flags::DragEnded);
  type.Member("DragMoved", Flags::DragMoved);
  type.Member("DragStarted", Flags::DragStarted);
  type.Member("Dropped", Flags::Dropped);
  type.Member("Entered", Flags::Entered);
  type.Member("Exited", Flags::Exited);
  type.Member("Pressed", Flags::Pressed);
  type.Member("Released", Flags::Released);
  type.Member("Scrolled", Flags::Scrolled);
}

TYPE(PointerTrigger, "Vantor.Triggers.Behaviours.PointerTrigger") {
  type.Base<Component>();
  type.Field("ClickDuration", &PointerTrigger::_clickDuration);
  type.Field("EventMask", &PointerTrigger::EventMask);
  type.Field("ForwardingEventMask", &PointerTrigger::ForwardingEventMask);
  type.Event("Clicked", &PointerTrigger::Clicked);
  type.Event("DragDetected", &PointerTrigger::DragDetected);
  type.Event("DragEnded", &PointerTrigger::DragEnded);
  type.Event("DragMoved", &PointerTrigger::DragMoved);
  type.Event("DragStarted", &PointerTrigger::DragStarted);
  type.Event("Dropped", &PointerTrigger::Dropped);
  type.Event("Entered", &PointerTrigger::Entered);
  type.Event("Exited", &PointerTrigger::Exited);
  type.Event("Pressed", &PointerTrigger::Pressed);
  type.Event("Released", &PointerTrigger::Released);
  type.Event("Scrolled", &PointerTrigger::Scrolled);
}

namespace {
constexpr Flags DragAndDrop =
    Flags::DragDetected | Flags::DragEnded | Flags::DragMoved | Flags::DragStarted | Flags::Dropped;

// One shared bit is enough, so a mask of several kinds asks whether any of them is set.
bool Has(Flags mask, Flags kind) { return (mask & kind) != Flags::None; }

// What the target of a forwarded event sees: itself under the finger.
void Readdress(PointerEvent& copy, Ref<SceneObject> target) { copy.Entered = copy.Dragged = copy.Pressed = target; }

// The original stays addressed to this trigger, since whoever sent it still holds the same event;
// only the copy names the target.
PointerPtr CopyFor(Ref<SceneObject> target, const PointerPtr& event) {
  auto copy = std::make_shared<PointerEvent>();
  copy->CopyFrom(*event);
  Readdress(*copy, target);
  return copy;
}

void Need(const PointerPtr& event) {
  if (!event) throw NullArgumentError("eventData");
}
}  // namespace

// Casts a fresh ray for the event and takes the first hit after this object's last one that is
// below it in the scene and plays the role. Without a current event system the result is empty.
Ref<SceneObject> PointerTrigger::FindBehind(const SceneObject& object, const PointerPtr& event,
                                            bool (*playsRole)(const SceneObject&)) {
  Need(event);
  const Ref<EventSystem> system = EventSystem::Current();
  if (!system) return {};
  std::vector<PointerHit> hits;
  system->Raycast(event, hits);
  const auto isObject = [&](const PointerHit& hit) { return hit.Object.Get() == &object; };
  const auto last = std::find_if(hits.rbegin(), hits.rend(), isObject);
  // An object can be hit by several of its colliders. For the hits A, object, B, object, C the
  // search starts at C; if the object was not hit at all, it starts at A.
  for (auto hit = last.base() == hits.begin() ? hits.begin() : last.base(); hit != hits.end(); ++hit)
    if (!isObject(*hit) && hit->Object->IsBelow(object) && playsRole(*hit->Object)) return hit->Object;
  return {};
}

// EventMask filters only what is raised here, not what is forwarded; while it is None, listeners
// hear nothing.
void PointerTrigger::Raise(Flags kind, TriggerEvent& raised, const PointerPtr& event) {
  if (Has(EventMask, kind)) raised(this, event);
}

// True means that a target was found and has been sent its copy. On false the caller has to treat
// the event itself, whether the mask or a missing target was the reason.
template <class Role>
bool PointerTrigger::Forward(Flags kind, const PointerPtr& event) {
  Need(event);
  if (!Has(ForwardingEventMask, kind)) return false;
  const Ref<SceneObject> target = NextBehind<Role>(OwnObject(), event);
  if (target) Send<Role>(target, CopyFor(target, event));
  return bool(target);
}

// All events of one drag go to the object that took its beginning.
template <class Role>
bool PointerTrigger::ForwardDrag(Flags kind, const PointerPtr& event) {
  Need(event);
  if (!Has(ForwardingEventMask, kind) || !_forwardedDrag) return false;
  // Has to be read before CopyFrom, which overwrites Dragged with the object of the incoming
  // event; Readdress then puts the target back.
  const Ref<SceneObject> target = _forwardedDrag->Dragged;
  _forwardedDrag->CopyFrom(*event);
  Readdress(*_forwardedDrag, target);
  // If the target has been destroyed in the middle of the drag, the event is dropped and still
  // counts as forwarded, so this trigger does not take up a drag it gave away.
  if (target) Send<Role>(target, _forwardedDrag);
  return true;
}

void PointerTrigger::OnPotentialDrag(const PointerPtr& event) {
  Need(event);
  // Any drag kind in the forwarding mask sends the detection on, even without DragDetected itself.
  // With DragMoved alone, the target gets the detection and the moves, while the start is raised
  // here.
  const Ref<SceneObject> target =
      Has(ForwardingEventMask, DragAndDrop) ? NextBehind<IPotentialDrag>(OwnObject(), event) : Ref<SceneObject>();
  if (!target) return Raise(Flags::DragDetected, DragDetected, event);
  _forwardedDrag = CopyFor(target, event);
  Send<IPotentialDrag>(target, _forwardedDrag);
}

void PointerTrigger::OnBeginDrag(const PointerPtr& event) {
  if (!ForwardDrag<IBeginDrag>(Flags::DragStarted, event)) Raise(Flags::DragStarted, DragStarted, event);
}
void PointerTrigger::OnDrag(const PointerPtr& event) {
  if (!ForwardDrag<IDrag>(Flags::DragMoved, event)) Raise(Flags::DragMoved, DragMoved, event);
}
void PointerTrigger::OnDrop(const PointerPtr& event) {
  if (!ForwardDrag<IDrop>(Flags::Dropped, event)) Raise(Flags::Dropped, Dropped, event);
}

void PointerTrigger::OnEndDrag(const PointerPtr& event) {
  if (ForwardDrag<IEndDrag>(Flags::DragEnded, event)) {
    // The target has had its last event; the next drag has to find its own.
    _forwardedDrag = nullptr;
    return;
  }
  // Comes before DragEnded is raised, so listeners hear of the drop while the drag is still open.
  if (event->Hit.Object != event->Dragged) OnDrop(event);  // otherwise the event system's own drop has come here
  Raise(Flags::DragEnded, DragEnded, event);
}

void PointerTrigger::OnPointerClick(const PointerPtr& event) {
  // A forwarded click is not timed here; _clickDuration holds only for clicks raised by this
  // trigger.
  if (Forward<IPointerClick>(Flags::Clicked, event)) return;
  // Somewhen since the last frame the finger has lifted; a slow one makes no long press of a tap.
  const double held = Time::RealTime() - double(Time::RawDelta()) - event->PressTime;
  // Pressed at 10.00, handled at 10.25 after a frame of 0.10: held is 0.15, which is within the
  // default 0.2 and counts as a click.
  if (held <= double(_clickDuration)) Raise(Flags::Clicked, Clicked, event);
}

void PointerTrigger::OnPointerDown(const PointerPtr& event) {
  if (!Forward<IPointerDown>(Flags::Pressed, event)) Raise(Flags::Pressed, Pressed, event);
}

// A door that swings away from under a finger at rest was tapped all the same, unless a screen has come between.
void PointerTrigger::OnPointerUp(const PointerPtr& event) {
  const Ref<EventSystem> system = EventSystem::Current();
  // The threshold itself already counts as movement, and without an event system no finger is at
  // rest.
  const bool isAtRest = system && glm::distance(event->PressPosition, event->Position) < float(system->DragThreshold);
  // A finger that now hits nothing is not covered: the object may simply have moved away.
  const bool isCovered = event->Hit && event->HitCamera() != event->PressCamera();
  // Changes the shared event itself, before it is forwarded or raised, so the receivers and the
  // sender all see the hit from the press.
  if (event->CanClick && event->Pressed == OwnObject() && isAtRest && !isCovered) event->Hit = event->PressHit;
  if (!Forward<IPointerUp>(Flags::Released, event)) Raise(Flags::Released, Released, event);
}
void PointerTrigger::OnPointerEnter(const PointerPtr& event) {
  if (!Forward<IPointerEnter>(Flags::Entered, event)) Raise(Flags::Entered, Entered, event);
}
void PointerTrigger::OnPointerExit(const PointerPtr& event) {
  if (!Forward<IPointerExit>(Flags::Exited, event)) Raise(Flags::Exited, Exited, event);
}
void PointerTrigger::OnScroll(const PointerPtr& event) {
  if (!Forward<IScroll>(Flags::Scrolled, event)) Raise(Flags::Scrolled, Scrolled, event);
}

// Whatever runs while a finger holds it has to stop.
void PointerTrigger::OnPressLost(const PointerPtr& event) {
  // Ends as a normal release, forwarding included, so what began with Pressed also gets its
  // Released. Presses that belong to another object are ignored.
  if (event->Pressed == OwnObject()) OnPointerUp(event);
}
