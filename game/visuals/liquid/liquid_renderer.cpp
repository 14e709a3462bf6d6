/*
 * Turns the movement of a glass into a slanting liquid surface and hands that to the material.
 * OnStart picks the object to follow and the material, and remembers the pose. Each late update
 * then compares the new pose with the remembered one, advances the wobble, gathers a Look and
 * passes it to Show only if it differs from the last one shown. The pose is stored at the end,
 * since the wobble needs the previous one.
 */
#include "game/visuals/liquid/liquid_renderer.h"

#include <cmath>

#include "authored/authoring.h"
#include "loop/time.h"
#include "object/type.h"
#include "render/renderer.h"

TYPE(LiquidRenderer, "Vantor.VIX.Rendering.Liquids.LiquidRenderer") {
  type.Base<Component>();
  type.Field("Transform", &LiquidRenderer::_transform);
  type.Field("FillOffset", &LiquidRenderer::_fillOffset);
  // UpdateWobble clamps between minus and plus this value, so it must not be negative.
  type.Field("WobbleIntensity", &LiquidRenderer::_wobbleIntensity).NonNegative();
  type.Field("WobbleSpeed", &LiquidRenderer::_wobbleSpeed).NonNegative();
  type.Field("WobbleRecovery", &LiquidRenderer::_wobbleRecovery).NonNegative();
  type.Field("FillAmount", &LiquidRenderer::_fillAmount);
  type.Field("MiddleLayerRatio", &LiquidRenderer::_middleLayerRatio);
  type.Field("BottomLayerRatio", &LiquidRenderer::_bottomLayerRatio);
  type.Field("OverfillLayerRatio", &LiquidRenderer::_overfillLayerRatio);
  type.Field("TopLayerColor", &LiquidRenderer::_topLayerColor);
  type.Field("MiddleLayerColor", &LiquidRenderer::_middleLayerColor);
  type.Field("BottomLayerColor", &LiquidRenderer::_bottomLayerColor);
  type.Field("OverfillLayerColor", &LiquidRenderer::_overfillLayerColor);
  type.Field("LocalGravity", &LiquidRenderer::_localGravity);
  type.Authoring(&LiquidRenderer::Author);
}

namespace {
constexpr float ShownFrom = 0.05f;   // less than that is not worth seeing
constexpr float StillBelow = 2e-4f;  // a slope that nobody sees; the material is left alone

// The turn from one rotation to the other, in radians a second. Turns of some degrees cannot be measured.
Vec3 CalculateAngularVelocity(Quat last, Quat current, float seconds) {
  const Quat turn = current * glm::inverse(last);
  // The limit is a turn of about 3.6 degrees between two frames: acos(1 - 1/2048) is 0.031, half
  // of 0.0625 radians. Smaller turns count as none, which also keeps the division by the sine
  // below away from zero.
  if (std::abs(turn.w) > 1 - 1 / 2048.0f) return {};
  const float angle = std::acos(std::abs(turn.w));
  // The acos gives half the turn, hence the 2, and dividing by the sine makes the vector part a
  // unit axis. A negative w means the same rotation written the long way round, so the sign flips.
  // A quarter turn in half a second: 2 * 0.785 / 0.5 = 3.14 radians a second.
  const Vec3 velocity = Vec3(turn.x, turn.y, turn.z) * ((turn.w < 0 ? -2 : 2) * angle / (std::sin(angle) * seconds));
  return IsFinite(velocity) ? velocity : Vec3();
}
}  // namespace

void LiquidRenderer::Author(Authoring& authoring) { authoring.Default(_transform, Ref<SceneObject>(OwnObject())); }

void LiquidRenderer::OnStart() {
  if (!_transform) _transform = OwnObject();
  _meshRenderer = GetComponent<MeshRenderer>();
  // Only the first material is driven. Without one _material stays empty and OnLateUpdate never
  // calls Show.
  if (_meshRenderer && !_meshRenderer->Materials().empty()) _material = _meshRenderer->OwnMaterials()[0];
  // Starting from the present pose keeps the first update from seeing a jump.
  _lastPosition = _transform->Position();
  _lastRotation = _transform->Rotation();
  _timeAccumulator = 0.5f;
}

// The shown wobble comes from the movement of earlier calls; the new movement is measured after
// that, so a push shows one update later. Divides by seconds, which must not be 0.
void LiquidRenderer::UpdateWobble(float seconds) {
  _timeAccumulator += seconds;
  const float target = std::sin(_timeAccumulator * _wobbleSpeed * 2 * float(M_PI));
  // At 0.02 seconds and a recovery of 1, 98% is kept. The clamp stops a long frame from turning
  // the wobble round.
  const Vec2 kept = _wobble * (1 - glm::clamp(seconds * _wobbleRecovery, 0.0f, 1.0f));
  // At least 1, so the wave goes on following the sine when the glass stands still.
  const float speed = glm::clamp(glm::length(_velocity) + glm::length(_angularVelocity), 1.0f, 10.0f);
  _wave += (target - _wave) * glm::clamp(seconds * speed, 0.0f, 1.0f);
  _lastWobble = kept * _wave;

  // Last minus present: this points against the movement, as the liquid lags behind.
  _velocity = (_lastPosition - _transform->Position()) / seconds;
  _angularVelocity = CalculateAngularVelocity(_lastRotation, _transform->Rotation(), seconds);
  const Vec3 v = _velocity, a = _angularVelocity;
  const Vec2 push = Vec2(v.x + 0.2f * v.y + a.z + a.y, v.z + 0.2f * v.y + a.x + a.y) * _wobbleIntensity;
  // Limits what one frame adds on each axis: with an intensity of 0.02 a push of 3 metres a second
  // gives 0.06 and counts as 0.02.
  _wobble = kept + glm::clamp(push, -_wobbleIntensity, _wobbleIntensity);
}

// Asks the gathered wobble, not the shown one, which passes through zero with each swing.
bool LiquidRenderer::IsCalm() const { return glm::length(_wobble) <= StillBelow; }

void LiquidRenderer::OnLateUpdate() {
  if (!_meshRenderer || !_meshRenderer->GetMesh() || !_transform) return;
  // No time passes in some frames, and the velocities would be divided by 0. The look is still
  // brought up to date.
  if (const float seconds = Time::Delta(); seconds != 0) UpdateWobble(seconds);
  _meshRenderer->SetEnabled(_fillAmount > ShownFrom);

  const Pose pose = _transform->WorldPose();
  // Measured in the world, so the height changes when the glass is tilted.
  const Bounds bounds = BoundsThrough(_meshRenderer->GetMesh()->LocalBounds(), pose.ToMatrix());
  const float height = bounds.Size().y;
  // From 1 when empty down to _fillOffset when full: half full with an offset of 0.1 gives 0.55.
  const float fill = 1 + (_fillOffset - 1) * _fillAmount;

  Look look;
  look.FillAmount = fill;
  look.Height = height;
  // The surface relative to the transform: a fill of 1 puts it at the bottom of the bounds, 0 at
  // the top. With a height of 2 and a fill of 0.1 it lies 0.8 above the centre.
  look.FillWorldPosition =
      Vec4(bounds.Center - pose.Position + Vec3(0, height * (0.5f - glm::clamp(fill, 0.0f, 1.0f)), 0), 0);
  look.MiddleLayerRatio = _middleLayerRatio;
  look.BottomLayerRatio = _bottomLayerRatio;
  look.OverfillLayerRatio = _overfillLayerRatio;
  look.TopLayerColor = _topLayerColor;
  look.MiddleLayerColor = _middleLayerColor;
  look.BottomLayerColor = _bottomLayerColor;
  look.OverfillLayerColor = _overfillLayerColor;
  // Otherwise it stays exactly zero, so a resting glass compares equal to _shown and the material
  // is not written.
  if (glm::length(_lastWobble) > StillBelow) look.Wobble = _lastWobble;
  look.LocalGravity = _localGravity;
  if (_material && look != _shown) Show(look);

  // Also stored when no time passed, so a move made then does not become a push later.
  _lastPosition = pose.Position;
  _lastRotation = pose.Rotation;
}

void LiquidRenderer::Show(const Look& look) {
  _shown = look;
  _material->Set("_FillAmount", look.FillAmount);
  _material->Set("_Height", look.Height);
  _material->Set("_FillWorldPosition", look.FillWorldPosition);
  _material->Set("_MiddleLayerRatio", look.MiddleLayerRatio);
  _material->Set("_BottomLayerRatio", look.BottomLayerRatio);
  _material->Set("_OverfillLayerRatio", look.OverfillLayerRatio);
  _material->Set("_TopLayerColor", look.TopLayerColor);
  _material->Set("_MiddleLayerColor", look.MiddleLayerColor);
  _material->Set("_BottomLayerColor", look.BottomLayerColor);
  _material->Set("_OverfillLayerColor", look.OverfillLayerColor);
  _material->Set("_WobbleX", look.Wobble.x);
  _material->Set("_WobbleZ", look.Wobble.y);
  _material->Set("_LocalGravity", look.LocalGravity ? 1 : 0);
}
