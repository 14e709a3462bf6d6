#pragma once
// Roles: what a component can do with events. Mix in those it plays; each has one function.
//
//   class Knob : public Component, public IPointerDown { void OnPointerDown(const PointerPtr& press) override; };
//
//   Send<IPointerDown>(knob, press);                          // every enabled component of that object
//   Ref<SceneObject> taker = SendUp<IPointerDown>(hit, press);  // the nearest object upwards that plays the role
//
// Any code may send any role to any object, without a finger.
#include "input/pointer_event.h"
#include "object/guard.h"
#include "scene/component.h"

// One interface and the way to call it. Message is not called Event, which components with roles have, too.
#define POINTER_ROLE(Role, Function, EventPtr)                                            \
  struct Role {                                                                           \
    virtual ~Role() = default;                                                            \
    virtual void Function(const EventPtr& event) = 0;                                     \
    using Message = EventPtr;                                                             \
    static void Tell(Role& receiver, const EventPtr& event) { receiver.Function(event); } \
  }
POINTER_ROLE(IPointerEnter, OnPointerEnter, PointerPtr);
POINTER_ROLE(IPointerExit, OnPointerExit, PointerPtr);
POINTER_ROLE(IPointerDown, OnPointerDown, PointerPtr);
POINTER_ROLE(IPointerUp, OnPointerUp, PointerPtr);
POINTER_ROLE(IPointerClick, OnPointerClick, PointerPtr);
POINTER_ROLE(IPotentialDrag, OnPotentialDrag, PointerPtr);
POINTER_ROLE(IBeginDrag, OnBeginDrag, PointerPtr);
POINTER_ROLE(IDrag, OnDrag, PointerPtr);
POINTER_ROLE(IEndDrag, OnEndDrag, PointerPtr);
POINTER_ROLE(IDrop, OnDrop, PointerPtr);
POINTER_ROLE(IScroll, OnScroll, PointerPtr);
// To Pressed and Dragged of a press that its module forgets: no up and no end of the drag will come.
POINTER_ROLE(IPressLost, OnPressLost, PointerPtr);
POINTER_ROLE(ISelect, OnSelect, BasePtr);
POINTER_ROLE(IDeselect, OnDeselect, BasePtr);
POINTER_ROLE(IUpdateSelected, OnUpdateSelected, BasePtr);
POINTER_ROLE(ISubmit, OnSubmit, BasePtr);
POINTER_ROLE(ICancel, OnCancel, BasePtr);
POINTER_ROLE(IMove, OnMove, MovePtr);
#undef POINTER_ROLE

template <class Role>
bool Plays(const SceneObject& object) {  // an enabled component of this active object has the role
  if (!object.IsActive()) return false;
  for (const Ref<Role>& receiver : object.GetComponents<Role>())
    if (receiver.template As<Component>()->IsEnabled()) return true;
  return false;
}

template <class Role>
bool Send(Ref<SceneObject> object, const typename Role::Message& event) {
  if (!object) throw NullArgumentError("object");
  if (!event) throw NullArgumentError("event");
  if (!object->IsActive()) return false;
  bool wasHeard = false;
  for (const Ref<Role>& receiver : object->GetComponents<Role>()) {
    Ref<Component> component = receiver.template As<Component>();
    if (!component || !component->IsActiveAndEnabled()) continue;  // an earlier one may have ended it
    wasHeard = true;
    Guarded(component, [&] { Role::Tell(*receiver, event); });
  }
  return wasHeard;
}

// The nearest object, this one or above, that plays the role. One that does nothing with the event still takes it.
template <class Role>
Ref<SceneObject> HandlerOf(Ref<SceneObject> object) {
  for (; object; object = object->Parent())
    if (Plays<Role>(*object)) return object;
  return {};
}

template <class Role>
Ref<SceneObject> SendUp(Ref<SceneObject> object, const typename Role::Message& event) {
  Ref<SceneObject> handler = HandlerOf<Role>(object);
  if (handler) Send<Role>(handler, event);
  return handler;
}
