#pragma once
// TouchHandler: how one receiver takes part in what the TouchManager hands out. Whoever accepts a finger (claims it)
// hears of it until it lifts.
//
//   class Bell : public Component, public ITouchHandler {
//     bool FingerBegin(const TouchEvent& event) override { return Ring(); }     // false: the next one is asked
//     ...
//     TouchHandler _handler;
//   };
//   _handler.Delegate = this;
//   TouchManager::Instance().AddTouchHandler(_handler);
#include <map>

#include "input/input.h"
#include "object/described.h"
#include "scene/scene_object.h"

enum class TouchPriority {  // the first one is asked first
  Critical = 0,
  Interface1 = 1,
  Interface2 = 2,
  Interface3 = 3,
  Interface4 = 4,
  Interface5 = 5,
  Interface6 = 6,
  High = 7,
  High2 = 8,
  Medium = 9,
  Low = 10,
  Low2 = 11,
  Lowest = 12
};

using TouchEvent = Touch;

class ITouchHandler {
 public:
  virtual ~ITouchHandler() = default;
  virtual bool FingerBegin(const TouchEvent& event) = 0;
  virtual void FingerCancel(const TouchEvent& event) = 0;
  virtual void FingerEnd(const TouchEvent& event) = 0;
  virtual void FingerMove(const TouchEvent& event) = 0;
  virtual Ref<SceneObject> Owner() const = 0;  // whose colliders a finger has to meet
};

class TouchHandler : public Object {
  DESCRIBED;

 public:
  Ref<ITouchHandler> Delegate;
  TouchPriority Priority = TouchPriority::Lowest;
  bool SwallowsTouches = false;  // what lies behind is not asked once this one has accepted
  bool IsEnabled = true;         // false: takes no further finger
  bool HandleMultipleTouch = false;
  bool ShouldCancelPreviousTouches = false;  // then a further finger takes over from those before

  Ref<SceneObject> Owner() const { return Delegate ? Delegate->Owner() : nullptr; }
  const std::map<int, TouchEvent>& ClaimedTouches() const { return _claimedTouches; }  // by finger, as they began
  void CancelAllTouches();

 private:
  friend class TouchManager;
  bool TouchBegan(const TouchEvent& event);

  std::map<int, TouchEvent> _claimedTouches;
};
