/*
 * Turns a doll by way of a slider, whether a finger or the game moves it. SetRotation only sets
 * the slider; its ValueChanged has to be wired to OnSliderValueChanged, which turns the anchor.
 * _isGameRotation is up while SetRotation writes, and so tells the game's own steps from a
 * finger's. Rotate runs the tween behind Spin, ResetRotation and TurnTowards.
 */
#include "game/characters/editor/preview_rotator.h"

#include <algorithm>
#include <cmath>

#include "game/characters/editor/drag_handler.h"
#include "object/type.h"

TYPE(CharacterPreviewRotator, "Vantor.VIX.CharacterEditor.CharacterPreviewRotator") {
  type.Base<Component>();
  type.Field("CharacterAnchor", &CharacterPreviewRotator::_characterAnchor);
  type.Field("Slider", &CharacterPreviewRotator::_slider);
  type.Field("RotationDuration", &CharacterPreviewRotator::_rotationDuration).NonNegative();
  type.Field("SpinDuration", &CharacterPreviewRotator::_spinDuration).NonNegative();
  type.Event("PlayerRotationStarted", &CharacterPreviewRotator::_playerRotationStarted);
  type.Event("RotationStopped", &CharacterPreviewRotator::_rotationStopped);
  type.Method("OnSliderValueChanged", &CharacterPreviewRotator::OnSliderValueChanged);
  type.Method("ResetRotation", &CharacterPreviewRotator::ResetRotation);
  type.Method("Spin", &CharacterPreviewRotator::Spin);
}

namespace {
// The ends lie 4 degrees apart, not on the same angle, so wrapping from 1 to 0 leaps over that
// gap.
constexpr float Max = 178, Min = -178;
}

CharacterPreviewRotator::CharacterPreviewRotator() : _rotationRelease(this, 0.2f) {
  _rotationRelease.Completed.Add(this, &CharacterPreviewRotator::OnPlayerRotationStopped);
}

void CharacterPreviewRotator::OnDestroyed() {
  _rotationRelease.Dispose();
  _gameRotation.Stop();
}

void CharacterPreviewRotator::OnSliderValueChanged(float value) {
  if (_hasQuit) return;
  if (_characterAnchor) _characterAnchor->SetLocalAngles({0, Max - (Max - Min) * std::clamp(value, 0.0f, 1.0f), 0});
  if (_isGameRotation) return;
  // Told by hand, and before Stop, after which the tween no longer counts as playing.
  if (_gameRotation.IsPlaying()) GameRotationDone(*this);
  _gameRotation.Stop();
  // A timer that is still running means the same turn goes on, so the start is told once. Each
  // change then restarts the 0.2 seconds after which the stop is told.
  if (_rotationRelease.IsCompleted() || !_rotationRelease.IsStarted()) _playerRotationStarted();
  _rotationRelease.Reset();
  _rotationRelease.Start();
}

float CharacterPreviewRotator::GetRotation() const { return _slider ? _slider->Value() : 0; }

void CharacterPreviewRotator::SetRotation(float value) {
  if (!_slider) return;
  _isGameRotation = true;
  _slider->SetValue(CharacterEditorDragHandler::Wrap(*_slider, value));
  _isGameRotation = false;
}

void CharacterPreviewRotator::Rotate(float to, float seconds, Ease ease) {
  _gameRotation.Stop();
  // The goal may lie outside the slider's range, since SetRotation wraps each step: a spin from
  // 0.3 runs to 1.3 and ends at 0.3.
  _gameRotation = Tweens::Value(GetRotation(), to, seconds, {this, &CharacterPreviewRotator::SetRotation})
                      .With(ease)
                      .Then({this, &CharacterPreviewRotator::OnGameRotationCompleted});
}

// 0.5 is the middle, where the angle is 178 - 356 * 0.5 = 0.
void CharacterPreviewRotator::ResetRotation() { Rotate(0.5f, _rotationDuration, Ease::InOutQuint); }
void CharacterPreviewRotator::Spin() {
  if (_slider) Rotate(GetRotation() + _slider->Maximum(), _spinDuration, Ease::InOutSine);
}

// The child looks along +z.
void CharacterPreviewRotator::TurnTowards(Vec3 place) {
  constexpr float Seen = 50;  // degrees to either side: beyond, an arm may hide it
  if (!_slider || !_characterAnchor) return;
  const Vec3 way = place - _characterAnchor->Position();
  // Straight ahead of the doll is -z, which gives 0. A place at +x gives 90, so the slider goes
  // down by 90 / 356, about 0.25, and the angle up by 90.
  const float aside = glm::degrees(std::atan2(way.x, -way.z));
  if (std::abs(aside) > Seen) Rotate(GetRotation() - aside / (Max - Min), _rotationDuration, Ease::InOutQuint);
}

void CharacterPreviewRotator::ToggleStatus(bool active) {
  if (_slider) _slider->SetEnabled(active);
}

void CharacterPreviewRotator::OnQuit() {
  // From here on slider values are ignored, or they would disturb the turn back, which moves the
  // anchor without the slider.
  _hasQuit = true;
  _gameRotation.Stop();
  if (_characterAnchor) Tweens::TurnLocal(_characterAnchor, {}, 0.2f);
}
