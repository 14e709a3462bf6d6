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
  type.Field("IsRound", &LandingManner::IsRound);
  type.Field("Flutter", &LandingManner::Flutter).NonNegative();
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
constexpr float FromHand = 0.15f;  // metres
constexpr float Slide = 0.4f;      // seconds for which a sheet of paper slides on
constexpr float Still = 0.03f;     // a hop of that share of the first one is none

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

// A direction of the room, as the model's parent sees it.
Vec3 FromRoom(const SceneObject& model, Vec3 direction) {
  const Ref<SceneObject> parent = model.Parent();
  return parent ? glm::inverse(parent->Rotation()) * direction : direction;
}

// Towards the viewer's left and right, about a point beside its foot.
Pose Turned(const SceneObject& model, const Pose& rest, float degrees, Vec3 about) {
  const Quat turn = glm::angleAxis(glm::radians(degrees), FromRoom(model, {0, 0, 1}));
  const Vec3 middle = FromRoom(model, about);
  return {rest.Position + middle - turn * middle, turn * rest.Rotation, rest.Scale};
}

// Seen from the front: bananas and pizzas rock instead.
bool IsRoundAsABall(Vec3 halves) {
  constexpr float Flattest = 0.7f;
  return std::min(halves.x, halves.y) > Flattest * std::max(halves.x, halves.y);
}

// To one side, back beyond its place, and home: as a share of the furthest.
float RolledAt(float part) {
  constexpr float Turns = 1.5f;
  const float left = std::max(1 - part, 0.0f);
  return left * left * std::sin(2 * std::numbers::pi_v<float> * Turns * (1 - left));
}

}  // namespace

void Landing::Fall() {
  _falls = Air{Time::ExactNow(), OwnObject().Position().y};
  const bool leans = _manner && (_manner->Flutter > 0 || (!_manner->IsRocking && _manner->Tilt > 0));
  if (!leans || IsHopping()) return;
  Finish();
  _hop.reset();
  Do();
}

// What only finds its place is there at once; if it is still on its way, it hops on to the new one.
void Landing::Land() {
  constexpr float Least = 0.07f;  // seconds
  const Air fall = _falls.value_or(Air{Time::ExactNow(), 0});
  const bool isHopping = IsHopping();
  _falls.reset();
  Finish();
  _fell = float(Time::ExactNow() - fall.Since);
  if (_fell < Least) return isHopping ? Do() : void();
  _hop.reset();
  _side = 1;
  const float height = std::max(fall.Height - OwnObject().Position().y, 0.0f);
  _force = std::clamp(std::sqrt(height / FromHand), 0.6f, 1.6f);
  Do();
}

void Landing::Settle() {
  _falls.reset();
  _hop.reset();
  Finish();
  _force = 0.5f;
  Do();
}

void Landing::PartFrom(Vec3 place) {
  Begin({.From = place, .Rise = 0.11f, .Size = 0.9f, .Seconds = 0.26f, .Lean = 28});
}
void Landing::HopFrom(Vec3 place) { Begin({.From = place, .Rise = 0.45f, .Size = 0.45f, .Seconds = 0.35f}); }

void Landing::Begin(Hop hop) {
  _falls.reset();
  Finish();
  _hop = hop;
  _hop->Since = Time::ExactNow();
  _side = OwnObject().Position().x < hop.From.x ? -1.0f : 1.0f;
  _force = 1;
  Do();
}

bool Landing::IsHopping() const {
  return _hop && IsPlaying() && Time::ExactNow() < _hop->Since + double(_hop->Seconds);
}

void Landing::Yield(int32_t blows, float seconds) {
  Finish();
  _blows = Blows{blows, seconds};
  Do();
}

Tween Landing::DoAnimation(SceneObject& target) {
  const Pose rest = target.LocalPose();
  const Vec3 halves = GetCompositeRendererBounds(target, true).Extents;
  const float halfWidth = halves.x;
  if (const std::optional<Blows> blows = std::exchange(_blows, {})) return ShowBlows(target, rest, *blows);
  if (_falls && _manner) return ShowFall(target, rest, halfWidth);
  Sequence all;
  if (_hop) {
    const auto passed = float(Time::ExactNow() - _hop->Since);
    const auto show = [=, this, hop = *_hop, model = Ref(target)](float now) {
      ShowHop(*model, rest, hop, now / hop.Seconds);
    };
    show(passed);  // it has not been seen in its place
    all.Append(Tweens::Value(passed, _hop->Seconds, _hop->Seconds - passed, {this, show}).With(Ease::Linear));
  }
  if (!_manner) return all;
  const LandingManner& manner = *_manner;
  _rolls = manner.Roll > 0 && (!manner.IsRound || IsRoundAsABall(halves));
  const float seconds =
      std::max({manner.Hop > 0 ? ThrowsLast(manner.HopSeconds * std::sqrt(_force), manner.Liveliness) : 0.0f,
                manner.Tilt > 0 ? ThrowsLast(manner.TiltSeconds * std::sqrt(_force), manner.Liveliness) : 0.0f,
                _rolls ? manner.RollSeconds : 0.0f, manner.Flutter > 0 ? Slide : 0.0f,
                manner.Sink > 0 ? manner.SinkSeconds : 0.0f});
  const auto show = [=, this, force = _force, model = Ref(target)](float now) {
    if (now < seconds) return ShowLanding(*model, rest, halfWidth, force, now);
    model->SetLocalPose(rest);
  };
  if (!_hop) show(0);  // it arrives leaning
  all.Append(Tweens::Value(0.0f, seconds, seconds, {this, show}).With(Ease::Linear));
  all.For(target);
  return all;
}

void Landing::ShowHop(SceneObject& model, const Pose& rest, const Hop& hop, float part) const {
  const Ref<SceneObject> parent = model.Parent();
  const Vec3 start = parent ? Vec3(glm::inverse(parent->ToWorld()) * Vec4(hop.From, 1)) : hop.From;
  const float high = 4 * part * (1 - part);
  Pose pose = Turned(model, rest, -_side * hop.Lean * high, {});
  pose.Position += (start - rest.Position) * (1 - part) + Vec3(0, hop.Rise * high, 0);
  pose.Scale *= glm::mix(hop.Size, 1.0f, std::min(1.6f * part, 1.0f));
  model.SetLocalPose(pose);
}

Tween Landing::ShowBlows(SceneObject& target, const Pose& rest, Blows blows) const {
  const auto show = [=, model = Ref(target)](float now) {
    constexpr float Met = 0.2f, Left = 0.85f, Depth = 0.16f;  // shares of a stroke, and of its height
    const float stroke = now - std::floor(now), part = (stroke - Met) / (Left - Met);
    const float flat = 1 - (part > 0 && part < 1 ? Depth * std::sin(std::numbers::pi_v<float> * part) : 0);
    model->SetLocalPose(
        {rest.Position, rest.Rotation, rest.Scale * Vec3(1 / std::sqrt(flat), flat, 1 / std::sqrt(flat))});
  };
  const auto count = float(blows.Count);
  return Tweens::Value(0.0f, count, blows.Seconds, {this, show}).With(Ease::Linear).For(target);
}

Tween Landing::ShowFall(SceneObject& target, const Pose& rest, float halfWidth) const {
  constexpr float Longest = 3;  // seconds
  const auto show = [=, this, model = Ref(target)](float now) {
    model->SetLocalPose(now < Longest ? InTheAir(*model, rest, halfWidth, now, 1) : rest);
  };
  return Tweens::Value(0.0f, Longest, Longest, {this, show}).With(Ease::Linear).For(target);
}

Pose Landing::InTheAir(const SceneObject& model, const Pose& rest, float halfWidth, float seconds, float much) const {
  constexpr float Hurries = 0.175f, Swing = 0.42f;  // seconds until one edge is ahead, and for a leaf's way to and fro
  if (_manner->Flutter <= 0) return Lean(model, rest, halfWidth, std::min(seconds / Hurries, 1.0f) * _manner->Tilt, 1);
  const float aside = much * std::sin(2 * std::numbers::pi_v<float> * seconds / Swing);
  Pose pose = Lean(model, rest, halfWidth, std::abs(aside) * _manner->Tilt, aside < 0 ? -1.0f : 1.0f);
  pose.Position += FromRoom(model, {aside * _manner->Flutter, 0, 0});
  return pose;
}

// Over the edge that stays on the ground.
Pose Landing::Lean(const SceneObject& model, const Pose& rest, float halfWidth, float degrees, float side) const {
  return Turned(model, rest, side * degrees, {_manner->IsFloating ? 0 : -side * halfWidth, 0, 0});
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

  const float side = manner.IsRocking && tilt.Number % 2 ? -_side : _side;
  const float degrees = manner.Tilt * tilt.Height * (manner.IsRocking ? force : std::min(force, 1.0f));
  const float rolled = _rolls ? manner.Roll * force * RolledAt(seconds / manner.RollSeconds) : 0;
  Pose pose;
  if (manner.Flutter > 0) {
    const float slides = std::max(1 - seconds / Slide, 0.0f);
    pose = InTheAir(model, rest, halfWidth, _fell, slides * slides);
  } else if (_rolls && manner.IsRound) {
    pose = Turned(model, rest, glm::degrees(-rolled / std::max(halfWidth, 0.01f)), {0, halfWidth, 0});
  } else {
    pose = Lean(model, rest, halfWidth, degrees, side);
  }
  pose.Position += FromRoom(model, {rolled, manner.Hop * force * force * hop.Height, 0});
  pose.Scale *= Vec3(wide, flat, wide);
  model.SetLocalPose(pose);
}
