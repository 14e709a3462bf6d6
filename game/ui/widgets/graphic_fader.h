/*
 * One tween serves the whole list, so a new fade takes the place of the running one, and the tween
 * is stopped when the component is destroyed.
 */
#pragma once
// GraphicFader: fades several graphics at once, and lets fingers through while they cannot be seen.
#include "animation/tween.h"
#include "canvas/graphic.h"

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
  // End handlers of FadeIn and FadeOut; a fade cut short does not reach them.
  void Touchable() { SetRaycastTargets(true); }
  void Untouchable() { SetRaycastTargets(false); }

  // Entries may be null and are skipped.
  std::vector<Ref<Graphic>> _targetGraphics;
  Ease _easeInType = Ease::InQuad, _easeOutType = Ease::OutQuad;
  bool _isVisibleOnAwake = true, _toggleRaycastTarget = true;
  float _easeInDuration = 0.25f, _easeOutDuration = 0.25f, _maxAlpha = 1, _minAlpha = 0;
  Tween _fade;
};
