#include "game/visuals/tweens/landing.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "game/core/scene/scene_objects.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(LandingManner, "Vantor.Game.Tweening.LandingManner") {
  type.Base<Asset>();
  type.Field("Hop", &LandingManner::Hop).NonNegative();
  type.Field("HopSeconds", &LandingManner::HopSeconds).NonNegative();
  type.Field("Tilt", &LandingManner::Tilt).NonNegative();
  type.Field("TiltSeconds", &LandingManner::TiltSeconds).NonNegative();
  type.Field("IsRocking", &LandingManner::IsRocking);
  type.Field("IsFloating", &LandingManner::IsFloating);
  type.Field("Liveliness", &LandingManner::Liveliness).NonNegative();
  type.Field("Roll", &LandingManner::Roll).NonNegative();
  type.Field("RollSeconds", &LandingManner::RollSeconds).NonNegative();
  type.Field("Sink", &LandingManner::Sink).NonNegative();
  type.Field("SinkSeconds", &LandingManner::SinkSeconds).NonNegative();
  type.Field("Quivers", &LandingManner::Quivers).NonNegative();
}
TYPE(Landing, "Vantor.Game.Tweening.Landing") {
  type.Base<BaseTweenAnimation>();
  type.Field("Manner", &Landing::_manner);
  type.Method("Fall", &Landing::Fall);
  type.Method("Land", &Landing::Land);
  type.Method("Settle", &Landing::Settle);
}

namespace {
constexpr float FromHand = 0.175f;  // seconds that a fall out of a child's hand takes
constexpr float Still = 0.03f;      // a hop of that share of the first one is none

// One throw after the other, each less high and shorter: that is how things fall.
struct Throw {
  int Number = 0;
  float Height = 0;  // 0 to 1, the top of the first one
  float Meets = 0;   // seconds until or since it touches the ground
};
Throw ThrowAt(float seconds, float length, float liveliness) {
  Throw now;
  liveliness = std::min(liveliness, 0.9f);
  for (float top = 1; length > 0 && top > Still; top *= liveliness * liveliness, length *= liveliness, ++now.Number) {
    if (seconds < length) {
      const float part = seconds / length;
      now.Height = top * 4 * part * (1 - part);
      now.Meets = std::min(seconds, length - seconds);
      return now;
    }
    seconds -= length;
  }
  now.Meets = 1;
  return now;
}
float ThrowsLast(float length, float liveliness) {
  float all = 0;
  liveliness = std::min(liveliness, 0.9f);
  for (float top = 1; top > Still; top *= liveliness * liveliness, length *= liveliness) all += length;
  return all;
}

void ShowHop(SceneObject& model, const Pose& rest, Vec3 from, float rise, float size, float part) {
  const Ref<SceneObject> parent = model.Parent();
  const Vec3 start = parent ? Vec3(glm::inverse(parent->ToWorld()) * Vec4(from, 1)) : from;
  Pose pose = rest;
  pose.Position = glm::mix(start, rest.Position, part) + Vec3(0, rise * 4 * part * (1 - part), 0);
  pose.Scale *= glm::mix(size, 1.0f, std::min(1.6f * part, 1.0f));
  model.SetLocalPose(pose);
}
}  // namespace

void Landing::Fall() {
  _fallsSince = Time::Now();
  if (!_manner || _manner->IsRocking || _manner->Tilt <= 0) return;
  Finish();
  Do();
}

// What only finds its place is there at once.
void Landing::Land() {
  constexpr float Least = 0.07f;  // seconds
  const float fell = _fallsSince ? Time::Now() - *_fallsSince : 0;
  _fallsSince.reset();
  Finish();
  if (fell < Least) return;
  _force = std::clamp(fell / FromHand, 0.6f, 1.6f);
  Do();
}

void Landing::Settle() {
  _fallsSince.reset();
  Finish();
  _force = 0.5f;
  Do();
}

void Landing::PartFrom(Vec3 place) { Begin({.From = place, .Rise = 0.07f, .Size = 1, .Seconds = 0.2f}); }
void Landing::HopFrom(Vec3 place) { Begin({.From = place, .Rise = 0.45f, .Size = 0.45f, .Seconds = 0.35f}); }

void Landing::Begin(Hop hop) {
  _fallsSince.reset();
  Finish();
  _hop = hop;
  _force = 1;
  Do();
}

Tween Landing::DoAnimation(SceneObject& target) {
  const Pose rest = target.LocalPose();
  const float halfWidth = GetCompositeRendererBounds(target, true).Extents.x;
  Sequence all;
  const bool isHopping = _hop.has_value();
  if (const std::optional<Hop> hop = std::exchange(_hop, {})) {
    const auto show = [=, model = Ref(target)](float part) {
      ShowHop(*model, rest, hop->From, hop->Rise, hop->Size, part);
    };
    show(0);  // it has not been seen in its place
    all.Append(Tweens::Value(0.0f, 1.0f, hop->Seconds, {this, show}).With(Ease::Linear));
  }
  if (!_manner) return all;
  if (_fallsSince) return LeanInTheAir(target, rest, halfWidth);
  const LandingManner& manner = *_manner;
  const float seconds =
      std::max({manner.Hop > 0 ? ThrowsLast(manner.HopSeconds * std::sqrt(_force), manner.Liveliness) : 0.0f,
                manner.Tilt > 0 ? ThrowsLast(manner.TiltSeconds * std::sqrt(_force), manner.Liveliness) : 0.0f,
                manner.Roll > 0 ? manner.RollSeconds : 0.0f, manner.Sink > 0 ? manner.SinkSeconds : 0.0f});
  const auto show = [=, this, force = _force, model = Ref(target)](float now) {
    if (now < seconds) return ShowLanding(*model, rest, halfWidth, force, now);
    model->SetLocalPose(rest);
  };
  if (!isHopping) show(0);  // it arrives leaning
  all.Append(Tweens::Value(0.0f, seconds, seconds, {this, show}).With(Ease::Linear));
  all.For(target);
  return all;
}

// One edge hurries ahead, until the ground ends it.
Tween Landing::LeanInTheAir(SceneObject& target, const Pose& rest, float halfWidth) const {
  constexpr float Longest = 3;  // seconds
  const auto show = [=, this, model = Ref(target)](float now) {
    const float part = std::min(now / FromHand, 1.0f);
    if (now < Longest) return model->SetLocalPose(Lean(*model, rest, halfWidth, part * _manner->Tilt, 1));
    model->SetLocalPose(rest);
  };
  return Tweens::Value(0.0f, Longest, Longest, {this, show}).With(Ease::Linear).For(target);
}

// Towards the viewer's left and right, over the edge that stays on the ground.
Pose Landing::Lean(const SceneObject& model, const Pose& rest, float halfWidth, float degrees, float side) const {
  const Ref<SceneObject> parent = model.Parent();
  const Quat turned = parent ? glm::inverse(parent->Rotation()) : Quat(1, 0, 0, 0);
  const Quat lean = glm::angleAxis(glm::radians(side * degrees), turned * Vec3(0, 0, 1));
  const Vec3 edge = turned * Vec3(_manner->IsFloating ? 0 : -side * halfWidth, 0, 0);
  return {rest.Position + edge - lean * edge, lean * rest.Rotation, rest.Scale};
}

void Landing::ShowLanding(SceneObject& model, const Pose& rest, float halfWidth, float force, float seconds) const {
  constexpr float Touch = 0.06f;  // seconds that a bouncing thing is flat for
  const LandingManner& manner = *_manner;
  const float stretch = std::sqrt(force);
  const Throw hop = manner.Hop > 0 ? ThrowAt(seconds, manner.HopSeconds * stretch, manner.Liveliness) : Throw();
  const float tiltSeconds = manner.TiltSeconds * stretch, isUp = manner.IsRocking ? 0 : tiltSeconds / 2;
  const Throw tilt = manner.Tilt > 0 ? ThrowAt(seconds + isUp, tiltSeconds, manner.Liveliness) : Throw();

  const float left = std::max(1 - seconds / manner.SinkSeconds, 0.0f);
  float sink = 0;
  if (manner.Hop > 0) {
    sink = std::max(1 - hop.Meets / Touch, 0.0f) * std::pow(manner.Liveliness, float(hop.Number));
  } else if (manner.Sink > 0) {
    constexpr float Soft = 0.15f;  // share of its time in which it gives way
    const float passed = 1 - left, turns = float(manner.Quivers) * 2 * std::numbers::pi_v<float>;
    sink = std::min(passed / Soft, 1.0f) * left * left * std::cos(turns * std::max(passed - Soft, 0.0f));
  }
  const float flat = 1 - manner.Sink * force * sink, wide = 1 / std::sqrt(flat);

  const float side = manner.IsRocking && tilt.Number % 2 ? -1.0f : 1.0f;
  const float degrees = manner.Tilt * tilt.Height * (manner.IsRocking ? force : std::min(force, 1.0f));
  Pose pose = Lean(model, rest, halfWidth, degrees, side);
  pose.Position.y += manner.Hop * force * force * hop.Height;
  pose.Scale *= Vec3(wide, flat, wide);

  if (manner.Roll > 0) {
    constexpr float Turns = 1.5f;
    const float rolled = std::min(seconds / manner.RollSeconds, 1.0f), slower = (1 - rolled) * (1 - rolled);
    const float away = slower * std::sin(2 * std::numbers::pi_v<float> * Turns * rolled);
    const Ref<SceneObject> parent = model.Parent();
    const Quat turned = parent ? glm::inverse(parent->Rotation()) : Quat(1, 0, 0, 0);
    pose.Position += turned * Vec3(manner.Roll * force * away, 0, 0);
  }
  model.SetLocalPose(pose);
}
