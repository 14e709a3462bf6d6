#include "animation/tween.h"
#include "canvas/graphic.h"
#include "object/type.h"

// Fades several graphics at once, and lets fingers through while they cannot be seen.
class GraphicFader : public Component {
  DESCRIBED;

 public:
  void FadeIn();
  void FadeOut();
  void CrossFadeAlpha(float alpha, float duration, Ease ease, Handler<> completed = {});
  float GetAlpha() const;
  void SetAlpha(float alpha);

 protected:
  void OnStart() override;
  void OnDestroyed() override { _fade.Stop(); }

 private:
  void SetRaycastTargets(bool areTargets);
  void Touchable() { SetRaycastTargets(true); }
  void Untouchable() { SetRaycastTargets(false); }

  std::vector<Ref<Graphic>> _targetGraphics;
  Ease _easeInType = Ease::InQuad, _easeOutType = Ease::OutQuad;
  bool _isVisibleOnAwake = true, _toggleRaycastTarget = true;
  float _easeInDuration = 0.25f, _easeOutDuration = 0.25f, _maxAlpha = 1, _minAlpha = 0;
  Tween _fade;
};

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

void GraphicFader::OnStart() {
  if (_isVisibleOnAwake) return;
  SetAlpha(_minAlpha);
  if (_toggleRaycastTarget) SetRaycastTargets(false);
}

void GraphicFader::SetRaycastTargets(bool areTargets) {
  for (const Ref<Graphic>& graphic : _targetGraphics)
    if (graphic) graphic->RaycastTarget = areTargets;
}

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
  _fade = Tweens::Value(GetAlpha(), alpha, duration, {this, &GraphicFader::SetAlpha}).With(ease).For(this);
  if (completed) _fade.Then(std::move(completed));
}

void GraphicFader::FadeIn() {
  CrossFadeAlpha(_maxAlpha, _easeInDuration, _easeInType,
                 _toggleRaycastTarget ? Handler<>(this, &GraphicFader::Touchable) : Handler<>());
}

void GraphicFader::FadeOut() {
  CrossFadeAlpha(_minAlpha, _easeOutDuration, _easeOutType,
                 _toggleRaycastTarget ? Handler<>(this, &GraphicFader::Untouchable) : Handler<>());
}
