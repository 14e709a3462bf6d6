#pragma once
// Component: behaviour of a scene object. Override what you need; only that is called.
//
//   class Fan : public Component {
//     void OnWake() override { _blades = OwnObject().Find("Blades"); }
//     void OnUpdate() override { _blades->SetLocalAngles({0, 0, _angle += 90 * Time::Delta()}); }
//     ...
//
// Life: constructed and filled from data -> OnWake, once, when its object is first active; inside the call when that is
// switched on, copied or loaded -> OnEnabled -> OnStart, before its first frame call -> OnPhysicsStep, OnUpdate,
// OnLateUpdate -> OnDisabled -> OnDestroyed. Direct calls and events can reach it before OnWake: build members in the
// constructor. At the end of the program there are no callbacks: work belongs into OnDestroyed, not into a destructor.
#include "loop/routine.h"
#include "object/described.h"
#include "object/object.h"
#include "scene/scene_object.h"

class Component : public Object, public Recycled {
 public:
  SceneObject& OwnObject() const;  // not yet known in the constructor

  bool IsEnabled() const { return _isEnabled; }
  bool IsActiveAndEnabled() const;
  // Off means: no frame calls and no pointer events. Everything else still reaches it.
  void SetEnabled(bool enabled);

  // A routine ends with its component and when the object becomes inactive; it does not begin on an inactive one.
  RunningRoutine StartRoutine(Routine routine, RoutineGate gate = {});
  void StopRoutines();
  bool MayRunRoutines() const;

  // The object's look-ups.
  template <class T>
  Ref<T> GetComponent() const {
    return OwnObject().GetComponent<T>();
  }
  template <class T>
  Ref<T> GetBelow(Inactive inactive = Inactive::Skip) const {
    return OwnObject().GetBelow<T>(inactive);
  }
  template <class T>
  std::vector<Ref<T>> GetAllBelow(Inactive inactive = Inactive::Skip) const {
    return OwnObject().GetAllBelow<T>(inactive);
  }
  template <class T>
  Ref<T> GetAbove() const {
    return OwnObject().GetAbove<T>();
  }

 protected:
  Component() = default;
  virtual void OnWake() {}
  virtual void OnEnabled() {}
  virtual void OnStart() {}
  virtual void OnPhysicsStep() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  virtual void OnDisabled() {}
  virtual void OnDestroyed() {}
  virtual void OnParentChanged() {}    // its object's parent
  virtual void OnChildrenChanged() {}  // its object's children: new ones, lost ones, another order
  virtual void OnFieldsAnimated() {}   // described fields were written by a clip

 private:
  friend struct ObjectLife;
  friend struct FrameCalls;
  friend struct ObjectTree;
  friend class SceneObject;
  friend class ComponentClass;
  friend class ComponentTest;
  template <class>
  friend struct OverriddenCallbacks;

  SceneObject* _object = nullptr;
  std::unique_ptr<Component> _next;
  uint32_t _enabling = 0;  // counts all that were ever switched on; 0: it is off
  uint16_t _class = 0;
  bool _isEnabled : 1 = true;
  bool _hasWoken : 1 = false;
  bool _isWaking : 1 = false;
  bool _hasStarted : 1 = false;
  bool _isDying : 1 = false, _isDestroyed : 1 = false;  // it will be, it has heard of it
  mutable bool _hasRoutines : 1 = false;
};

// Each look-up asks it of many components.
inline void* ComponentTest::As(Component& component) {
  if (component._class >= _offsets.size()) _offsets.resize(component._class + 1u, Unknown);
  int32_t& offset = _offsets[component._class];
  if (offset == Unknown) offset = FindOffset(component);
  return offset == IsNone ? nullptr : reinterpret_cast<char*>(&component) + offset;
}

// The target works on until the frame's destruction step, or that of a later frame after `delay` seconds of game time.
// Then everything below it hears OnDisabled, then OnDestroyed, and all references read as empty.
void DestroyLater(Ref<Object> objectOrComponent, float delay = 0);
// The same at once; only the memory waits.
void DestroyNow(Ref<Object> objectOrComponent);

// Which callbacks T overrides: &T::OnUpdate of one that does not is still a member of Component; an own one is a member
// of T, or private.
template <class T>
requires std::is_base_of_v<Component, T>
struct OverriddenCallbacks<T> {
#define OVERRIDDEN(Name)                                                                           \
  (uint32_t(!requires { requires std::is_same_v<decltype(&T::On##Name), void (Component::*)()>; }) \
   << int(Callback::Name))
  static constexpr uint32_t Bits = OVERRIDDEN(Wake) | OVERRIDDEN(Enabled) | OVERRIDDEN(Start) |
                                   OVERRIDDEN(PhysicsStep) | OVERRIDDEN(Update) | OVERRIDDEN(LateUpdate) |
                                   OVERRIDDEN(Disabled) | OVERRIDDEN(Destroyed) | OVERRIDDEN(ParentChanged) |
                                   OVERRIDDEN(ChildrenChanged) | OVERRIDDEN(FieldsAnimated);
#undef OVERRIDDEN
};
