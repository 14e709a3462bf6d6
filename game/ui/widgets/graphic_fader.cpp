/*
 * Fades a list of graphics with one tween that writes the same alpha to all of them. FadeIn and
 * FadeOut go through CrossFadeAlpha and may switch the raycast targets once the tween has ended.
 */
#include "game/ui/widgets/graphic_fader.h"

#include "object/type.h"

TYPE(GraphicFader, "Vantor.UI.Components.GraphicFader") {
  type.Base<Component>();
  type.Field("TargetGraphics", &GraphicFader::_targetGraphics);
  type.Field("EaseInType", &GraphicFader::_easeInType);
  type.Field("EaseOutType", &GraphicFader::_easeOutType);
  type.Field("IsVisibleOnAwake", &GraphicFader::_isVisibleOnAwake);
  type.Field("ToggleRaycastTarget", &GraphicFader::_toggleRaycastTarget);
  type.Field("EaseInDuration", &GraphicFader::_easeInDuration);
  type.Field("EaseOutDuration", &GraphicFader::_easeOutDuration);
  type.Field("MaxAlpha", &GraphicFader::_maxAlpha);
  type.Field("MinAlpha", &GraphicFader::_minAlpha);
  type.Method("FadeIn", &GraphicFader::FadeIn);
  type.Method("FadeOut", &GraphicFader::FadeOut);
}

// Graphics marked visible keep the alpha they have; the others are hidden at once, without a fade.
void GraphicFader::OnStart() {
  if (_isVisibleOnAwake) return;
  SetAlpha(_minAlpha);
  if (_toggleRaycastTarget) SetRaycastTargets(false);
}

void GraphicFader::SetRaycastTargets(bool areTargets) {
  for (const Ref<Graphic>& graphic : _targetGraphics)
    if (graphic) graphic->RaycastTarget = areTargets;
}

// The first graphic speaks for the whole list; an empty list or a null first entry counts as 0.
float GraphicFader::GetAlpha() const {
  return _targetGraphics.empty() || !_targetGraphics[0] ? 0 : _targetGraphics[0]->OwnColor().A;
}

void GraphicFader::SetAlpha(float alpha) {
  for (const Ref<Graphic>& graphic : _targetGraphics) {
    if (!graphic) continue;
    const Color color = graphic->OwnColor();
    graphic->SetOwnColor({color.R, color.G, color.B, alpha});
  }
}

void GraphicFader::CrossFadeAlpha(float alpha, float duration, Ease ease, Handler<> completed) {
  _fade.Stop();
  // Starts from the first graphic's alpha, so one at 0.5 beside a first at 1 fades from 1 as well.
  _fade = Tweens::Value(GetAlpha(), alpha, duration, {this, &GraphicFader::SetAlpha}).With(ease).For(this);
  if (completed) _fade.Then(std::move(completed));
}

void GraphicFader::FadeIn() {
  // Fingers are caught again at the end of the fade, not at its start.
  CrossFadeAlpha(_maxAlpha, _easeInDuration, _easeInType,
                 _toggleRaycastTarget ? Handler<>(this, &GraphicFader::Touchable) : Handler<>());
}

void GraphicFader::FadeOut() {
  CrossFadeAlpha(_minAlpha, _easeOutDuration, _easeOutType,
                 _toggleRaycastTarget ? Handler<>(this, &GraphicFader::Untouchable) : Handler<>());
}
