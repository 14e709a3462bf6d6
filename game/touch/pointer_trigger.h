#pragma once
// PointerTrigger: turns what fingers do to its object into events, for code and for wiring in data.
//
//   "PointerTrigger": { "EventMask": ["Clicked"] }
//   "wire": [{ "on": "PointerTrigger.Clicked", "call": "Light.SetEnabled", "with": true }]
//
// It takes every kind of pointer event, and raises only those in its event mask. Those in the forwarding mask go to the
// next object behind it that is a part of it and handles them; if there is none, it treats them itself.
#include "input/roles.h"
#include "object/event.h"

enum class PointerTriggerEventFlags : int32_t {
  None = 0,
  Clicked = 2,
  DragDetected = 4,
  DragEnded = 8,
  DragMoved = 16,
  DragStarted = 32,
  Dropped = 64,
  Entered = 128,
  Exited = 256,
  Pressed = 512,
  Released = 1024,
  Scrolled = 2048
};
constexpr PointerTriggerEventFlags operator|(PointerTriggerEventFlags a, PointerTriggerEventFlags b) {
  return PointerTriggerEventFlags(int32_t(a) | int32_t(b));
}
constexpr PointerTriggerEventFlags operator&(PointerTriggerEventFlags a, PointerTriggerEventFlags b) {
  return PointerTriggerEventFlags(int32_t(a) & int32_t(b));
}
constexpr PointerTriggerEventFlags operator~(PointerTriggerEventFlags a) {
  return PointerTriggerEventFlags(~int32_t(a));
}

// Plays every role that a finger has.
class AllPointerRoles : public Component,
                        public IPotentialDrag,
                        public IBeginDrag,
                        public IDrag,
                        public IDrop,
                        public IEndDrag,
                        public IPointerClick,
                        public IPointerDown,
                        public IPointerUp,
                        public IPointerEnter,
                        public IPointerExit,
                        public IScroll {};

class PointerTrigger : public AllPointerRoles, public IPressLost {
  DESCRIBED;

 public:
  using Flags = PointerTriggerEventFlags;
  using TriggerEvent = ::Event<Ref<PointerTrigger>, const PointerPtr&>;

  TriggerEvent Clicked, DragDetected, DragEnded, DragMoved, DragStarted, Dropped, Entered, Exited, Pressed, Released,
      Scrolled;
  Flags EventMask = Flags::None, ForwardingEventMask = Flags::None;

  // The next object behind `object` that is a part of it and plays the role; empty if there is none.
  template <class Role>
  static Ref<SceneObject> NextBehind(const SceneObject& object, const PointerPtr& event) {
    return FindBehind(object, event, &Plays<Role>);
  }

  void OnPotentialDrag(const PointerPtr& event) override;
  void OnBeginDrag(const PointerPtr& event) override;
  void OnDrag(const PointerPtr& event) override;
  void OnDrop(const PointerPtr& event) override;
  void OnEndDrag(const PointerPtr& event) override;
  void OnPointerClick(const PointerPtr& event) override;
  void OnPointerDown(const PointerPtr& event) override;
  void OnPointerUp(const PointerPtr& event) override;
  void OnPointerEnter(const PointerPtr& event) override;
  void OnPointerExit(const PointerPtr& event) override;
  void OnScroll(const PointerPtr& event) override;
  void OnPressLost(const PointerPtr& event) override;

 private:
  static Ref<SceneObject> FindBehind(const SceneObject& object, const PointerPtr& event,
                                     bool (*playsRole)(const SceneObject&));
  void Raise(Flags kind, TriggerEvent& raised, const PointerPtr& event);
  template <class Role>
  bool Forward(Flags kind, const PointerPtr& event);
  template <class Role>
  bool ForwardDrag(Flags kind, const PointerPtr& event);

  float _clickDuration = 0.2f;  // the longest press that still counts as a click
  PointerPtr _forwardedDrag;
};
