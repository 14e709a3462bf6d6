#pragma once
// For widgets that follow a finger themselves: TouchableComponent and SliderComponent tell them of it,
// DraggableComponent also takes them along, TappableComponent only tells that they were touched.
#include "game/touch/components/touch_component.h"

class Camera;

class ITouchable {
 public:
  virtual ~ITouchable() = default;
  virtual bool OnTouchBegan(const TouchEvent& event) = 0;  // false: it refuses
  virtual void OnTouchEnded(const TouchEvent& event) = 0;  // once, also when the finger is taken away
  virtual void OnTouchMoved(const TouchEvent& event) = 0;
};

class ITappable {
 public:
  virtual ~ITappable() = default;
  virtual bool OnTapped(const TouchEvent& event) = 0;
};

class TouchableComponent : public BaseTouchComponent {
 public:
  template <class Widget>
  TouchableComponent(Widget& owner, bool swallows) : BaseTouchComponent(owner, swallows), _touchable(owner) {}

  // A widget that is gone leaves this behind until the end of the frame.
  bool FingerBegin(const TouchEvent& event) override { return _touchable && _touchable->OnTouchBegan(event); }
  void FingerMove(const TouchEvent& event) override {
    if (_touchable) _touchable->OnTouchMoved(event);
  }
  void FingerEnd(const TouchEvent& event) override {
    if (_touchable) _touchable->OnTouchEnded(event);
  }
  void FingerCancel(const TouchEvent& event) override { FingerEnd(event); }

 protected:
  Ref<ITouchable> _touchable;
};

// One finger at a time.
class SliderComponent : public TouchableComponent {
 public:
  template <class Widget>
  explicit SliderComponent(Widget& owner) : TouchableComponent(owner, true) {}
  bool FingerBegin(const TouchEvent& event) override { return !IsHeld() && TouchableComponent::FingerBegin(event); }
};

enum class DragAxis { XAxis = 0, YAxis = 1, ZAxis = 2, XyAxis = 3, XzAxis = 4, YzAxis = 5, AllAxis = 6 };

class DraggableComponent : public SliderComponent {
 public:
  template <class Widget>
  explicit DraggableComponent(Widget& owner, Ref<Camera> camera = {}) : SliderComponent(owner), _camera(camera) {}

  DragAxis Axis = DragAxis::AllAxis;

  bool FingerBegin(const TouchEvent& event) override;
  void FingerMove(const TouchEvent& event) override;
  void SetPosition(Vec2 screenPoint);  // as if the finger were there

 private:
  Ref<Camera> _camera;  // none: the main camera when the finger goes down
  Vec3 _start, _grip;   // of the widget and of the finger, in the world
  float _depth = 0;     // on the screen
};

class TappableComponent : public BaseTouchComponent {
 public:
  template <class Widget>
  explicit TappableComponent(Widget& owner) : BaseTouchComponent(owner, true), _tappable(owner) {}
  bool FingerBegin(const TouchEvent& event) override { return _tappable && _tappable->OnTapped(event); }

 private:
  Ref<ITappable> _tappable;
};
