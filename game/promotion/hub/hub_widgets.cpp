/*
 * Animates and resizes the decorations of the hub's window. The picture fade and the gleam are
 * routines that go on frame by frame, while the plate and the container change a rectangle once
 * per call. The plate measures from a value read when it wakes, whereas the container adds to the
 * present size, so repeated calls to it add up.
 */
#include "game/promotion/hub/hub_widgets.h"

#include <algorithm>
#include <cmath>

#include "canvas/graphic.h"
#include "game/ui/text/vui_text.h"
#include "loop/time.h"
#include "object/type.h"

TYPE(UIImageAlpha, "Vantor.VantorNetwork.UIImageAlpha") {
  type.Base<Component>();
  type.Field("TargetImage", &UIImageAlpha::_targetImage);
  type.Field("StartAlpha", &UIImageAlpha::_startAlpha);
  type.Field("EndAlpha", &UIImageAlpha::_endAlpha);
  type.Field("Speed", &UIImageAlpha::_speed).NonNegative();
}
TYPE(UILocalizedAdText, "Vantor.VantorNetwork.UILocalizedAdText") {
  type.Base<Component>();
  type.Field("AdText", &UILocalizedAdText::_adText);
  type.Field("AdTextColorFill", &UILocalizedAdText::_adTextColorFill);
}
TYPE(UIContentContainer, "Vantor.VantorNetwork.UIContentContainer") {
  type.Base<Component>();
  type.Field("PanelTransform", &UIContentContainer::_panelTransform);
  type.Field("BlurbTransform", &UIContentContainer::_blurbTransform);
}

void UIImageAlpha::SetAlpha(float alpha) {
  Color color = _targetImage->OwnColor();
  color.A = alpha;
  _targetImage->SetOwnColor(color);
}

void UIImageAlpha::StartFadeIn() {
  if (!_targetImage) return;
  // Taken only when no fade is running. A restart halfway would otherwise remember a half-faded
  // alpha as the authored one.
  if (!_fading) _authoredAlpha = _targetImage->OwnColor().A;
  _fading.Stop();
  _fading = StartRoutine(FadeIn());
}

// Goes a fixed share of the remaining way each frame, so it slows towards the end and would never
// quite arrive; the last 0.002 is a jump. With a Speed of 3 at 60 frames a second, a step is about
// 0.0056 of what is left, which makes 63% after 3 seconds and the end after some 19.
Routine UIImageAlpha::FadeIn() {
  constexpr float Unseen = 0.002f;  // what is left of the way then
  for (float alpha = _startAlpha; _endAlpha - alpha > Unseen;) {
    SetAlpha(alpha);
    co_await NextFrame();
    // The clamp keeps a long frame or a tiny Speed from turning the step negative, and max avoids
    // a division by zero.
    alpha += (_endAlpha - alpha) * std::clamp(std::sin(Time::Delta() / std::max(_speed, 0.001f)), 0.0f, 1.0f);
  }
  SetAlpha(_endAlpha);
}

void UIImageAlpha::OnDisabled() {
  if (!_fading) return;
  _fading.Stop();
  // A fade cut short would leave the picture half visible.
  if (_targetImage) SetAlpha(_authoredAlpha);
}

namespace {
// In UTF-8 the bytes after a letter's first have the form 10xxxxxx. Leaving them out counts "é",
// two bytes, as one.
bool BeginsLetter(char byte) { return (byte & 0xC0) != 0x80; }

void AddHeight(const Ref<CanvasRect>& rect, float height) {
  if (rect) rect->SetSizeDelta(rect->SizeDelta() + Vec2(0, height));
}
}  // namespace

void UILocalizedAdText::OnWake() {
  if (_adTextColorFill) _rectLength = _adTextColorFill->OffsetMin().x;
}

// Reckons from the authored left end, not the present one, so it may be called again after each
// change of text. Ten letters put the end 60 units to the left of where it was.
void UILocalizedAdText::UpdateAdText() {
  constexpr float Letter = 6;
  if (!_adText || !_adTextColorFill) return;
  const float letters = float(std::ranges::count_if(_adText->GetValue(), BeginsLetter));
  _adTextColorFill->SetOffsetMin({_rectLength - letters * Letter, _adTextColorFill->OffsetMin().y});
}

void UIContentContainer::Adjust(const Component& view, float offset) {
  const Ref<UIContentContainer> container = view.OwnObject().GetAbove<UIContentContainer>();
  // Views in windows without such a container keep their size.
  if (!container) return;
  container->AdjustPanelHeight(offset);
  container->AdjustBlurbPosition(offset);
}

void UIContentContainer::AdjustPanelHeight(float offset) { AddHeight(_panelTransform, offset); }
void UIContentContainer::AdjustBlurbPosition(float offset) { AddHeight(_blurbTransform, offset); }

// A gleam that passes over a picture, every few seconds. The picture's material has the shader "shine".
class UIShineEffect : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnEnabled() override { StartRoutine(Shine()); }

 private:
  Routine Shine();

  Ref<Image> _renderer;
  float _shiningTime = 0.5f, _shineWidth = 0.2f;
  Handle<Material> _look;  // its own
};

TYPE(UIShineEffect, "Vantor.VantorNetwork.UIShineEffect") {
  type.Base<Component>();
  type.Field("Renderer", &UIShineEffect::_renderer);
  type.Field("ShiningTime", &UIShineEffect::_shiningTime).NonNegative();
  type.Field("ShineWidth", &UIShineEffect::_shineWidth).NonNegative();
}

void UIShineEffect::OnWake() {
  // A copy, so that the gleam does not move over other pictures that share the material.
  _look = _renderer->GetMaterial()->Copy();
  _look->Set("_ShineWidth", _shineWidth);
  _renderer->SetMaterial(_look);
}

// Runs without end: 3 seconds at rest with the light at 0, then a pass to 1.5 within ShiningTime.
// At half of that time the light is at 0.75. It stays at 1.5 for a frame until the next round sets
// it back to 0.
Routine UIShineEffect::Shine() {
  constexpr float Rest = 3, Gone = 1.5f;  // seconds; where the light has left the picture
  for (;;) {
    _look->Set("_ShineLocation", 0.0f);
    co_await Seconds(Rest);
    for (float time = 0; time < _shiningTime;) {
      time += Time::Delta();
      _look->Set("_ShineLocation", Gone * std::min(time / std::max(_shiningTime, 0.001f), 1.0f));
      co_await NextFrame();
    }
  }
}
