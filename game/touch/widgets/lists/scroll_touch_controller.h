#pragma once
// ScrollTouchController: the touch area of a list, on an object whose collider covers it. It swallows nothing: buttons
// in the list, whose priority comes later, get the same finger, and lose it when it begins to scroll.
//
//   "ScrollTouchController": { "ScrollItemController": "../List" }, "BoxCollider": { "Size": [900, 160, 1] }
#include <memory>

#include "game/touch/components/touchable_components.h"
#include "game/touch/widgets/base_touchable.h"

class ScrollItemController;

enum class ScrollTouchStates { TouchStart = 0, TouchMove = 1, TouchEnd = 2, TouchFail = 3 };
enum class ScrollTouchSubStates {
  TouchFail = 0,  // no scroll yet
  TouchScroll = 1,
  TouchOutside = 2  // it has left the list across its way
};

class ScrollTouchController : public BaseTouchable, public ITouchable {
  DESCRIBED;

 public:
  ScrollTouchStates TouchState() const { return _touchState; }
  ScrollTouchSubStates TouchSubState() const { return _touchSubState; }
  Vec3 Displacement() const { return _displacement; }  // of the finger since it came, in the list's lengths
  Vec3 BeginPoint() const { return _begin; }           // where it went down
  void CancelTouches();

  bool OnTouchBegan(const TouchEvent& event) override;
  void OnTouchMoved(const TouchEvent& event) override;
  void OnTouchEnded(const TouchEvent& event) override;

 protected:
  void OnStart() override;
  void OnDisabled() override { CancelTouches(); }
  void OnDeactivated() override { CancelTouches(); }

 private:
  Vec3 PointOf(const TouchEvent& event) const;
  bool IsTouchInsideCollider(const TouchEvent& event) const;

  Ref<ScrollItemController> _scrollItemController;
  Ref<Camera> _assignedCamera;          // none: the GUI camera
  bool _draggingOutsideCancels = true;  // leaving the list across its way ends the scroll
  bool _handleMutipleTouch = true, _cancelPreviousTouches = true;
  Vec2 _dragDeltaTolerance{10, 10};  // before it scrolls: to the right, and down
  float _touchFactor = 1;            // how far it goes for one unit of the finger

  std::unique_ptr<TouchableComponent> _touchComponent;  // from its start on
  ScrollTouchStates _touchState = ScrollTouchStates::TouchFail;
  ScrollTouchSubStates _touchSubState = ScrollTouchSubStates::TouchFail;
  Vec3 _begin, _displacement;
};
