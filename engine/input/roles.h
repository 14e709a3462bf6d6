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
#include "scene/object_tree.h"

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
  bool plays = false;
  if (object.IsActive())
    ObjectTree::ForEachComponent(object, [&](Component& component) {
      plays |= component.IsEnabled() && ComponentTest::For<Role>().As(component);
    });
  return plays;
}

template <class Role>
bool Send(Ref<SceneObject> object, const typename Role::Message& event) {
  if (!object) throw NullArgumentError("object");
  if (!event) throw NullArgumentError("event");
  if (!object->IsActive()) return false;
  // Of all calls that run, the innermost last; kept, so that a finger that moves allocates nothing.
  static std::vector<Ref<Component>> s_receivers;
  const size_t first = s_receivers.size();
  ObjectTree::ForEachComponent(*object, [&](Component& component) {
    if (ComponentTest::For<Role>().As(component)) s_receivers.push_back(component);
  });
  const size_t last = s_receivers.size();
  bool wasHeard = false;
  for (size_t i = first; i < last; ++i) {
    const Ref<Component> receiver = s_receivers[i];
    if (!receiver || !receiver->IsActiveAndEnabled()) continue;  // an earlier one may have ended it
    wasHeard = true;
    Guarded(receiver, [&] { Role::Tell(*static_cast<Role*>(ComponentTest::For<Role>().As(*receiver)), event); });
  }
  s_receivers.resize(first);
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
