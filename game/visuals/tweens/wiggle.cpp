#include "game/visuals/tweens/wiggle.h"

#include <cmath>
#include <numbers>

#include "game/core/services/game_event_dispatcher.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/visuals/tweens/landing.h"
#include "loop/time.h"
#include "object/type.h"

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
  type.Field("Hangs", &Wiggle::_hangs);
  type.Field("SoundsItself", &Wiggle::_soundsItself);
  type.Field("Squish", &Wiggle::_squish);
  type.Field("Jump", &Wiggle::_jump);
  type.Method("OnWiggleStart", &Wiggle::OnWiggleStart);
}

namespace {
// Where it hangs, if it does.
std::optional<Vec3> HookOf(const SceneObject& thing) {
  static const std::string s_hook = "Hook";
  const Ref<IAttachment> attachment = thing.GetComponent<IAttachment>();
  const Ref<IAnchor> anchor = attachment ? attachment->CurrentAnchor() : nullptr;
  if (!anchor || anchor->ID() != s_hook) return {};
  const Ref<SceneObject> held = attachment->GetAlignment(s_hook);
  return held ? held->Position() : anchor->Root()->Position();
}
}  // namespace

void Wiggle::OnWiggleStart(Ref<SceneObject> root) { GameEventDispatcher::DispatchEvent(WiggleGameEvent{root}); }

void Wiggle::Tell(const SceneObject& target) {
  _toldAt = Time::Now();
  if (!_soundsItself) OnWiggleStart(target.Parent());
}

// What hangs swings for long, and each tap wants its answer.
void Wiggle::OnCalledAgain(SceneObject& target) {
  constexpr float HopSeconds = 0.4f;
  if (Time::Now() - _toldAt >= HopSeconds) Tell(target);
}

Tween Wiggle::DoAnimation(SceneObject& target) {
  Tell(target);
  if (const std::optional<Vec3> hook = _hangs ? OwnObject().Position() : HookOf(OwnObject()))
    return Swing(target, *hook);
  const Vec3 squat = target.LocalScale() * Vec3(1, _squish.Scale, 1);
  Sequence hop;
  hop.Insert(_squish.StartTime,
             Tweens::Scale(target, squat, _squish.Duration / 2, Axes::Y).Repeat(2, Passes::ThereAndBack))
      .Insert(_jump.StartTime, Tweens::MoveLocal(target, {0, _jump.Height, 0}, _jump.Duration / 2, Axes::Y)
                                   .ByOffset()
                                   .Repeat(2, Passes::ThereAndBack));
  if (const Ref<Landing> landing = GetComponent<Landing>()) hop.Then({&*landing, &Landing::Settle});
  return hop;
}

// To and fro before the wall, less each time.
Tween Wiggle::Swing(SceneObject& target, Vec3 hook) const {
  constexpr float Seconds = 1.6f, Turns = 2.5f, Widest = 20;
  const Pose rest = target.LocalPose();
  const Ref<SceneObject> parent = target.Parent();
  const Quat turned = parent ? glm::inverse(parent->Rotation()) : Quat(1, 0, 0, 0);
  const Vec3 pivot = parent ? Vec3(glm::inverse(parent->ToWorld()) * Vec4(hook, 1)) : hook;
  return Tweens::Value(
             0.0f, 1.0f, Seconds,
             {this,
              [=, model = Ref(target)](float part) {
                const float left = (1 - part) * (1 - part);
                const float angle = Widest * left * std::sin(2 * std::numbers::pi_v<float> * Turns * part);
                const Quat lean = glm::angleAxis(glm::radians(part < 1 ? angle : 0), turned * Vec3(0, 0, 1));
                model->SetLocalPose({pivot + lean * (rest.Position - pivot), lean * rest.Rotation, rest.Scale});
              }})
      .With(Ease::Linear)
      .For(target);
}
