#pragma once
// ScrollableView: a window, as large as the BoxCollider beside it, in which something longer glides under the finger.
//
//   "BoxCollider": { "Size": [500, 300, 1] }, "ScrollableView": { "ScrollingObject": "Lines" }
//
// The content has a collider of its own, which says how long it is. It may grow at any time.
#include <memory>

#include "game/core/services/observers.h"
#include "game/touch/components/touchable_components.h"
#include "game/touch/widgets/clipping.h"
#include "object/event.h"

class Collider;
class UIButton;

class ScrollableView : public Subject, public ITouchable {
  DESCRIBED;

 public:
  Event<> Moved;                    // observers are told the finger's TouchPhase as well: Began, Moved, Ended
  void MoveWithDelta(float delta);  // along its way; it stays inside

  bool OnTouchBegan(const TouchEvent& event) override;
  void OnTouchMoved(const TouchEvent& event) override;
  void OnTouchEnded(const TouchEvent& event) override;

 protected:
  void OnStart() override;
  void OnUpdate() override;

 private:
  struct Stretch {
    float Begin = 0, End = 0;
    float Length() const { return End - Begin; }
    bool operator==(const Stretch&) const = default;
  };
  Stretch StretchOf(const Ref<SceneObject>& object) const;
  Stretch Window() const;
  float FingerAt(const TouchEvent& event) const;

  Ref<SceneObject> _scrollingObject;
  bool _isVertical = true;
  bool _isClipBoxToScreen = false;                    // the window ends where the screen does
  Ref<SceneObject> _parentRoot;                       // the middle of that screen; none: the camera's
  std::vector<Ref<UIButton>> _buttonsToCancelOnMove;  // when it begins to scroll, besides those in its content
  TouchPriority _touchPriority = TouchPriority::Interface6;
  bool _handleMultiTouches = true;
  Ref<Camera> _camera;  // none: the GUI camera
  std::unique_ptr<TouchableComponent> _touchableComponent;
  Clipping _clipping;
  Stretch _window, _content;  // as they were last seen
  float _lastFinger = 0, _speed = 0;
  double _lastTime = 0;
  bool _isDragging = false;
};
