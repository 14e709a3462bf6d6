#include "game/visuals/tweens/wiggle.h"

#include "game/core/services/game_event_dispatcher.h"
#include "object/type.h"

TYPE(BaseTweenAnimation, "Vantor.Game.Tweening.BaseTweenAnimation") {
  type.Base<Component>();
  type.Field("Transform", &BaseTweenAnimation::_transform);
  type.Method("Do", &BaseTweenAnimation::Do);
  type.Method("Finish", &BaseTweenAnimation::Finish);
}
TYPE(Wiggle::SquishSettings, "Vantor.Game.Tweening.Wiggle.SquishSettings") {
  type.Field("StartTime", &Wiggle::SquishSettings::StartTime).NonNegative();
  type.Field("Scale", &Wiggle::SquishSettings::Scale);
  type.Field("Duration", &Wiggle::SquishSettings::Duration).NonNegative();
}
TYPE(Wiggle::JumpSettings, "Vantor.Game.Tweening.Wiggle.JumpSettings") {
  type.Field("StartTime", &Wiggle::JumpSettings::StartTime).NonNegative();
  type.Field("Height", &Wiggle::JumpSettings::Height);
  type.Field("Duration", &Wiggle::JumpSettings::Duration).NonNegative();
}
TYPE(Wiggle, "Vantor.Game.Tweening.Wiggle") {
  type.Base<BaseTweenAnimation>();
  type.Field("Squish", &Wiggle::_squish);
  type.Field("Jump", &Wiggle::_jump);
  type.Method("OnWiggleStart", &Wiggle::OnWiggleStart);
}

void BaseTweenAnimation::Do() {
  if (!IsActiveAndEnabled() || _animation.IsPlaying()) return;
  for (const Ref<BaseTweenAnimation>& other : OwnObject().GetComponents<BaseTweenAnimation>())
    if (other->_transform == _transform) other->Finish();
  _animation = DoAnimation(_transform ? *_transform : OwnObject());
}

void BaseTweenAnimation::Finish() { _animation.Finish(); }

void Wiggle::OnWiggleStart(Ref<SceneObject> root) { GameEventDispatcher::DispatchEvent(WiggleGameEvent{root}); }

Tween Wiggle::DoAnimation(SceneObject& target) {
  OnWiggleStart(target.Parent());
  const Vec3 squat = target.LocalScale() * Vec3(1, _squish.Scale, 1);
  return Sequence()
      .Insert(_squish.StartTime,
              Tweens::Scale(target, squat, _squish.Duration / 2, Axes::Y).Repeat(2, Passes::ThereAndBack))
      .Insert(_jump.StartTime, Tweens::MoveLocal(target, {0, _jump.Height, 0}, _jump.Duration / 2, Axes::Y)
                                   .ByOffset()
                                   .Repeat(2, Passes::ThereAndBack));
}
