// A felt hand that shows what fingers can do: DragHint draws something from one place to another, TapHint taps where it
// stands, DragAndTapHint does both. It takes the size 1, so whoever places it gives the picture its size.
//
//   "DragHint": { "Visual": "Glove", "StartTransform": "../From", "TargetTransform": "../To", "MovementDuration": 1.2 }
#include "animation/tween.h"
#include "game/dollhouse/hints/tutorial_hint.h"
#include "object/type.h"
#include "scene/component.h"

class HandHint : public Component, public ITutorialHint {
  DESCRIBED;

 public:
  Ref<SceneObject> HintTransform() const override { return OwnObject(); }
  const std::string& ID() const override { return _id; }
  void Play() final {
    _hintSequence.Finish(false);
    const Vec3 start = StartPosition();
    OwnObject().SetPosition(start);
    OwnObject().SetLocalScale({});
    if (_visual) _visual->SetActive(true);
    _hintSequence = Sequence();
    AddSteps(_hintSequence, start);
    _hintSequence.Append(Tweens::Move(OwnObject(), start, 0));  // it begins there the next time, too
    _hintSequence.Then({this, &HandHint::OnCompleted});
  }
  void Stop(bool) override {
    _hintSequence.Finish(false);
    if (_visual) _visual->SetActive(false);
  }

 protected:
  explicit HandHint(float tapDelayTime) : _tapDelayTime(tapDelayTime) {}
  virtual Vec3 StartPosition() const { return OwnObject().Position(); }
  virtual void AddSteps(Sequence& steps, Vec3 start) const = 0;
  void OnDestroyed() override { _hintSequence.Stop(); }

  Tween Appear() const { return Tweens::Scale(OwnObject(), {1, 1, 1}, _scaleUpTime).With(Ease::OutBack); }
  Tween Vanish() const { return Tweens::Scale(OwnObject(), {}, _scaleDownTime).With(Ease::Linear); }
  void AddTap(Sequence& steps, Vec3 place) const {
    steps.Append(Appear())
        .Wait(_tapDelayTime)
        .Append(Tweens::Move(OwnObject(), place + _tapOffset, _tapSpeed))
        .Append(Tweens::Move(OwnObject(), place - _tapOffset, _tapSpeed))
        .Wait(_tapDelayTime)
        .Append(Vanish());
  }

 private:
  void OnCompleted() {
    if (_visual) _visual->SetActive(false);
    HintCompleted(this);
  }

  std::string _id;
  Ref<SceneObject> _visual;  // shown while it plays
  float _scaleUpTime = 1, _scaleDownTime = 1;
  float _tapDelayTime, _tapSpeed = 0.15f;  // before and after a tap; of each of its strokes
  Vec3 _tapOffset{-10, 20, 0};             // on a canvas a unit is a pixel
  Sequence _hintSequence;
};

class TapHint : public HandHint {
  DESCRIBED;

 public:
  TapHint() : HandHint(0.25f) {}

 protected:
  void AddSteps(Sequence& steps, Vec3 start) const override { AddTap(steps, start); }
};

class DragHint : public HandHint {
  DESCRIBED;

 public:
  DragHint() : DragHint(0) {}

 protected:
  explicit DragHint(float movementDuration) : HandHint(0.35f), _movementDuration(movementDuration) {}
  Vec3 StartPosition() const override {
    return _startTransform ? _startTransform->Position() : HandHint::StartPosition();
  }
  void AddSteps(Sequence& steps, Vec3 start) const override { AddDrag(steps, start); }
  void AddDrag(Sequence& steps, Vec3 start) const {
    const Handler<float> draw{this, [=, this](float way) { OwnObject().SetPosition(PlaceOn(start, way)); }};
    steps.Append(Appear())
        .Wait(_dragHoldTime)
        .Append(Tweens::Value(0.0f, 1.0f, _movementDuration, draw).With(Ease::InOutSine))
        .Append(Vanish());
  }

 private:
  // The way to the target, which may move meanwhile: a camera flies to what lies there.
  Vec3 PlaceOn(Vec3 start, float way) const {
    const Vec3 target = _targetTransform ? _targetTransform->Position() : start;
    if (!_center) return glm::mix(start, target, way);
    const Vec3 middle = _center->Position();
    return middle + glm::slerp(Quat(), TurnBetween(start - middle, target - middle), way) * (start - middle);
  }

  float _movementDuration, _dragHoldTime = 3;
  Ref<SceneObject> _startTransform, _targetTransform;
  Ref<SceneObject> _center;  // of a wheel that it turns; none: its way is straight
};

class DragAndTapHint : public DragHint {
  DESCRIBED;

 public:
  DragAndTapHint() : DragHint(2) {}

 protected:
  void AddSteps(Sequence& steps, Vec3 start) const override {
    AddDrag(steps, start);
    steps.Wait(_dragToTapInterval).Append(Tweens::Move(OwnObject(), start, 0).InWholeNumbers());
    AddTap(steps, start);
  }

 private:
  float _dragToTapInterval = 3;
};

TYPE(HandHint, "Vantor.VIX.Hints.HandHint") {
  type.Base<Component>();
  type.Field("ID", &HandHint::_id);
  type.Field("Visual", &HandHint::_visual);
  type.Field("ScaleUpTime", &HandHint::_scaleUpTime).NonNegative();
  type.Field("ScaleDownTime", &HandHint::_scaleDownTime).NonNegative();
  type.Field("TapDelayTime", &HandHint::_tapDelayTime).NonNegative();
  type.Field("TapSpeed", &HandHint::_tapSpeed).NonNegative();
  type.Field("TapOffset", &HandHint::_tapOffset);
}
TYPE(TapHint, "Vantor.VIX.Hints.TapHint") { type.Base<HandHint>(); }
TYPE(DragHint, "Vantor.VIX.Hints.DragHint") {
  type.Base<HandHint>();
  type.Field("MovementDuration", &DragHint::_movementDuration).NonNegative();
  type.Field("DragHoldTime", &DragHint::_dragHoldTime).NonNegative();
  type.Field("StartTransform", &DragHint::_startTransform);
  type.Field("TargetTransform", &DragHint::_targetTransform);
  type.Field("Center", &DragHint::_center);
}
TYPE(DragAndTapHint, "Vantor.VIX.Hints.DragAndTapHint") {
  type.Base<DragHint>();
  type.Field("DragToTapInterval", &DragAndTapHint::_dragToTapInterval).NonNegative();
}
