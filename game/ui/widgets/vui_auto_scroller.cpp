#include "animation/tween.h"
#include "game/ui/buttons/ivui_button.h"
#include "game/ui/widgets/vui_scroll_rect.h"
#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

// Scrolls so that the button that is selected can be seen. Stands above the scroll view and its buttons.
class VUIAutoScroller : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  static bool IsRectTransformOnScreen(const Canvas& canvas, const CanvasRect& rect, float padding);
  void ScrollToPosition(const SceneObject& target);
  float GetVerticalNormalizedPosition(const SceneObject& target) const;
  void OnSelected(Ref<IVUIButton> button);

  Ease _easeType = Ease::OutQuad;
  float _animationDuration = 0.5f;
  float _edgePadding = 100;  // pixels by which a button may stand out of the screen
  std::vector<Ref<IVUIButton>> _buttons;
  Ref<VUIScrollRect> _scroller;
  Tween _scroll;
};

TYPE(VUIAutoScroller, "Vantor.UI.Components.VUIAutoScroller") {
  type.Base<Component>();
  type.Field("EaseType", &VUIAutoScroller::_easeType);
  type.Field("AnimationDuration", &VUIAutoScroller::_animationDuration);
  type.Field("EdgePadding", &VUIAutoScroller::_edgePadding);
}

void VUIAutoScroller::OnWake() {
  _scroller = GetBelow<VUIScrollRect>(Inactive::Include);
  _buttons = GetAllBelow<IVUIButton>(Inactive::Include);
}

void VUIAutoScroller::OnEnabled() {
  for (const Ref<IVUIButton>& button : _buttons)
    if (button) button->Selected.Add(this, &VUIAutoScroller::OnSelected);
}

void VUIAutoScroller::OnDisabled() {
  for (const Ref<IVUIButton>& button : _buttons)
    if (button) button->Selected.Remove(this, &VUIAutoScroller::OnSelected);
}

void VUIAutoScroller::OnSelected(Ref<IVUIButton> button) {
  const Ref<Component> component = button.As<Component>();
  const Ref<CanvasRect> rect = component ? component->GetComponent<CanvasRect>() : Ref<CanvasRect>();
  const Ref<Canvas> canvas = Canvas::Above(OwnObject());
  if (rect && canvas && !IsRectTransformOnScreen(*canvas, *rect, -_edgePadding)) ScrollToPosition(rect->OwnObject());
}

bool VUIAutoScroller::IsRectTransformOnScreen(const Canvas& canvas, const CanvasRect& rect, float padding) {
  const std::array<Vec3, 4> corners = rect.Corners();
  const Ref<Camera> camera = canvas.IsOverlay() ? Ref<Camera>() : canvas.EventCamera();
  const auto toScreen = [&](Vec3 corner) { return camera ? camera->WorldToScreen(corner) : corner; };
  const Vec3 low = toScreen(corners[0]) - padding, high = toScreen(corners[2]) + padding;
  const Int2 screen = Screen::Size();
  return low.x >= 0 && low.y >= 0 && high.x <= float(screen.x) && high.y <= float(screen.y);
}

float VUIAutoScroller::GetVerticalNormalizedPosition(const SceneObject& target) const {
  if (!_scroller || !_scroller->Content) return 0;
  const float bottom = _scroller->Content->Corners()[0].y, height = _scroller->Content->Size().y;
  return std::clamp((target.Position().y - bottom) / (height * 0.75f), 0.0f, 1.0f);
}

void VUIAutoScroller::ScrollToPosition(const SceneObject& target) {
  if (!_scroller) return;
  _scroll.Stop();
  _scroll = Tweens::Value(_scroller->Position().y, GetVerticalNormalizedPosition(target), _animationDuration,
                          {this,
                           [this](float position) {
                             if (_scroller) _scroller->SetVerticalPosition(position);
                           }})
                .With(_easeType)
                .For(this);
}
