#pragma once
// TransformableController: one finger moves its object; a second one, wherever it is, makes it larger or smaller and
// turns it. Only one object at a time is held. Observers are told its TransformableTouchStates.
#include <memory>

#include "assets/asset_ref.h"
#include "game/core/services/observers.h"
#include "game/touch/components/touchable_components.h"
#include "object/event.h"

class AudioClip;
class Camera;

enum class TransformableTouchStates { TouchStart = 0, TouchMove = 1, TouchEnd = 2, TouchFail = 3 };

class TransformableController : public Subject, public ITouchable {
  DESCRIBED;

 public:
  enum class TransformType { Draggable = 0, Rotatable = 1, Scalable = 2, All = 3, None = 4 };
  TransformType Type = TransformType::All;
  float MinScaleRatio = 0.5f, MaxScaleRatio = 2;  // of its size when it woke
  ::TouchPriority TouchPriority = ::TouchPriority::Medium;
  bool SwallowsTouches = true, HandleMultipleTouch = true;
  void UpdateTouchHandlerProperties();  // after one of these three has changed
  Handle<AudioClip> SfxTouchBegin, SfxTouchEnd;
  Ref<ITouchable> DraggableObject;  // hears the same fingers, and may refuse them
  Event<Ref<TransformableController>> TouchBegan, TouchEnded;

  bool IsHeld() const { return s_held.Get() == this; }
  float CurrentScaleRatio() const { return _scaleRatio; }

  bool OnTouchBegan(const TouchEvent& event) override;
  void OnTouchMoved(const TouchEvent& event) override;
  void OnTouchEnded(const TouchEvent& event) override;

 protected:
  void OnWake() override;
  void OnUpdate() override;
  void OnDisabled() override { LetGo(); }

 private:
  void LetGo();
  void Grip(Vec2 first, Vec2 second);
  Vec2 PointOf(const TouchEvent& touch) const;

  static inline Ref<TransformableController> s_held;  // empty once it is destroyed

  bool _useLocalScaleAtStart = true;  // else its size is 1
  bool _useLossyScale = false;        // in the world
  Ref<Camera> _camera;                // none: the GUI camera
  std::unique_ptr<TouchableComponent> _touchComponent;
  Vec3 _startingScale{1, 1, 1};
  float _scaleRatio = 1;

  int _firstFinger = -1, _secondFinger = -1;
  Vec2 _offset;                                   // from the first finger
  float _initialDistance = 0, _initialTheta = 0;  // between both, when the second one came
  float _initialScaleRatio = 1, _initialRotation = 0;
};
