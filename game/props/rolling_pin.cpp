// RollingPin: rolls away from the viewer and back when it flattens dough.
//
//   "RollingPin": { "MovePivot": "Roll", "RotationPivot": "Roll/Model" }
#include "animation/tween.h"
#include "game/alchemy/recipes/alchemy_tool.h"
#include "object/type.h"
#include "scene/component.h"

class RollingPin : public Component, public IAlchemyTool {
  DESCRIBED;

 public:
  void Play() override {
    _roll.Rewind();
    _roll.Stop();
    if (!_movePivot) return;
    Sequence roll;
    if (_rotationPivot) roll.Join(Tweens::TurnLocal(_rotationPivot, {_rollAngle, 0, 0}, _duration, TurnMode::AddLocal));
    roll.Join(Tweens::MoveLocal(_movePivot, {0, 0, _rollDistance}, _duration, Axes::Z));
    _roll = roll.Repeat(2, Passes::ThereAndBack).For(_movePivot);
  }

 private:
  Ref<SceneObject> _movePivot, _rotationPivot;
  float _duration = 0.5f;  // seconds, one way
  float _rollAngle = 360, _rollDistance = 0.2f;
  Tween _roll;
};

TYPE(RollingPin, "Vantor.VIX.Content.RollingPin.RollingPin") {
  type.Base<Component>();
  type.Field("MovePivot", &RollingPin::_movePivot);
  type.Field("RotationPivot", &RollingPin::_rotationPivot);
  type.Field("Duration", &RollingPin::_duration).NonNegative();
  type.Field("RollAngle", &RollingPin::_rollAngle);
  type.Field("RollDistance", &RollingPin::_rollDistance);
  type.Method("Roll", &RollingPin::Play);
}
