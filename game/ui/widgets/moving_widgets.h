#pragma once
// Widgets that move or bend what they show.
#include "animation/tween.h"
#include "game/ui/text/vui_text.h"
#include "game/ui/widgets/basic_widgets.h"

// Scrolls so that the button that is selected can be seen. Stands above the scroll view and its buttons.
class VUIAutoScroller : public Component {
  DESCRIBED;

 public:
  static bool IsRectTransformOnScreen(const Canvas& canvas, const CanvasRect& rect, float padding);
  void ScrollToPosition(const SceneObject& target);

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  float GetVerticalNormalizedPosition(const SceneObject& target) const;
  void OnSelected(Ref<IVUIButton> button);

  Ease _easeType = Ease::OutQuad;
  float _animationDuration = 0.5f;
  float _edgePadding = 100;  // pixels by which a button may stand out of the screen
  std::vector<Ref<IVUIButton>> _buttons;
  Ref<VUIScrollRect> _scroller;
  Tween _scroll;
};

// A text along a circle, for titles and round signs.
class VUICurvedText : public VUIText {
  DESCRIBED;

 public:
  float Circumference() const;

 protected:
  void OnUpdate() override;
  void BuildMesh(CanvasMesh& mesh) override;

 private:
  float _radius = 0.5f, _scaleFactor = 100;  // their product is that of the circle
  float _wrapAngle = 360;                    // degrees of it that the text may take
};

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
