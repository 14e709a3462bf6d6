#pragma once
// TouchManager: hands fingers to things in rooms and screens that are no canvas widgets. A finger that goes down is
// offered to the TouchHandlers of what lies under it, through all cameras: by priority, then from front to back.
//
//   TouchManager::Instance().TouchBegan.Add(this, &Sleepyhead::WakeUp);        // any finger, anywhere
//
// Screen changes and loading screens hold all touches meanwhile. While nobody touches the screen, the mouse is a
// finger.
#include <span>
#include <vector>

#include "game/core/services/singleton.h"
#include "game/touch/touch_handler.h"

class Camera;

// A collider under a finger whose object has a handler.
struct TouchHit {
  Ref<SceneObject> Object;
  float Distance = 0;
  int FingerId = 0;
  TouchPriority Priority = TouchPriority::Lowest;
};

class TouchManager : public SingletonComponent<TouchManager> {
  DESCRIBED;

 public:
  Event<const TouchEvent&> TouchBegan, TouchMoved, TouchEnded;  // before any handler hears of it

  // The fingers of this frame, the mouse included; none while they are held back.
  std::span<const TouchEvent> Touches() const { return _touches; }
  bool IsHandlingTouches() const { return _isHandlingTouches; }
  void SetHandlingTouches(bool handles);  // false: takes all fingers away
  void CancelAllTouches();

  // One for each object; a second one is ignored. A handler that leaves hears the rest of this frame.
  void AddTouchHandler(TouchHandler& handler);
  void RemoveTouchHandler(TouchHandler& handler);
  Ref<TouchHandler> HandlerOf(const Ref<SceneObject>& object) const;  // none: it has no part in this

  // While there are any, only these are offered new fingers.
  void AddToAllowableTouches(TouchHandler& handler);
  void RemoveFromAllowableTouches(TouchHandler& handler);

  // A finger counts where one of them shows something.
  void AddCamera(Camera& camera);
  void RemoveCamera(Camera& camera);
  bool HasCamera(Camera& camera) const;

  // What lay under the finger when it went down or last moved, in the order of being asked.
  std::span<const TouchHit> GetRaycastHitsList(int fingerId) const;

  int MaxTouchesCount = 5;  // further fingers are not seen

 protected:
  void OnUpdate() override;
  void OnDisabled() override { CancelAllTouches(); }
  void Initialize() override;

 private:
  void Dispatch(TouchEvent event);
  void Offer(const TouchEvent& event);
  void TellHolders(const TouchEvent& event);
  std::vector<TouchHit> HitsOf(const TouchEvent& event) const;
  bool IsOnScreen(Vec2 position) const;

  bool _isHandlingTouches = true;
  Vec2 _mousePosition;
  std::vector<TouchEvent> _touches;
  std::vector<Ref<Camera>> _cameras;
  std::vector<Ref<TouchHandler>> _touchHandlers, _allowedTouchHandlers;
  std::vector<Ref<TouchHandler>> _activeTouchHandlers;  // that hold fingers, in the order of their first claim
  std::map<int, std::vector<TouchHit>> _touchHits;      // by finger
};
