/*
 * Scrolls to a selected button that is out of view, bends text round a circle, and fades graphics.
 * The scroller listens to its buttons while enabled, tests a selected one against the screen, and
 * lets a tween move the scroll view. The curved text sets its width from the circle and then bends
 * the mesh that its base class has laid out flat. The fader writes one alpha to its whole list
 * through a single tween.
 */
#include "game/ui/widgets/moving_widgets.h"

#include <numbers>

#include "object/type.h"
#include "render/camera.h"
#include "render/screen.h"

TYPE(VUIAutoScroller, "Vantor.UI.Components.VUIAutoScroller") {
  type.Base<Component>();
  type.Field("EaseType", &VUIAutoScroller::_easeType);
  type.Field("AnimationDuration", &VUIAutoScroller::_animationDuration);
  type.Field("EdgePadding", &VUIAutoScroller::_edgePadding);
}
TYPE(VUICurvedText, "Vantor.UI.Components.VUICurvedText") {
  type.Base<VUIText>();
  type.Field("Radius", &VUICurvedText::_radius);
  type.Field("ScaleFactor", &VUICurvedText::_scaleFactor);
  type.Field("WrapAngle", &VUICurvedText::_wrapAngle);
}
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

// Gathered once, inactive ones included, so buttons that are added below it later are not
// followed.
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
  // The minus sign shrinks the tested rectangle: with a padding of 20, a button may hang 20 over
  // the screen's edge before the view scrolls.
  if (rect && canvas && !IsRectTransformOnScreen(*canvas, *rect, -_edgePadding)) ScrollToPosition(rect->OwnObject());
}

bool VUIAutoScroller::IsRectTransformOnScreen(const Canvas& canvas, const CanvasRect& rect, float padding) {
  const std::array<Vec3, 4> corners = rect.Corners();
  // On an overlay canvas the corners are taken as screen positions already, and so they are where
  // no camera is set.
  const Ref<Camera> camera = canvas.IsOverlay() ? Ref<Camera>() : canvas.EventCamera();
  const auto toScreen = [&](Vec3 corner) { return camera ? camera->WorldToScreen(corner) : corner; };
  const Vec3 low = toScreen(corners[0]) - padding, high = toScreen(corners[2]) + padding;
  const Int2 screen = Screen::Size();
  // The whole rectangle must fit; one side beyond the screen is enough to fail.
  return low.x >= 0 && low.y >= 0 && high.x <= float(screen.x) && high.y <= float(screen.y);
}

float VUIAutoScroller::GetVerticalNormalizedPosition(const SceneObject& target) const {
  if (!_scroller || !_scroller->Content) return 0;
  const float bottom = _scroller->Content->Corners()[0].y, height = _scroller->Content->Size().y;
  // Counts from the content's bottom, and three quarters of the height is already the top. With a
  // height of 1000, a target 300 up gives 300 / 750 = 0.4, and one at 750 or above gives 1.
  return std::clamp((target.Position().y - bottom) / (height * 0.75f), 0.0f, 1.0f);
}

void VUIAutoScroller::ScrollToPosition(const SceneObject& target) {
  if (!_scroller) return;
  // Stopped first, so that two selections in quick succession do not pull the view two ways.
  _scroll.Stop();
  _scroll = Tweens::Value(_scroller->Position().y, GetVerticalNormalizedPosition(target), _animationDuration,
                          {this,
                           [this](float position) {
                             // Checked at each step, since the scroll view may go while the tween
                             // runs.
                             if (_scroller) _scroller->SetVerticalPosition(position);
                           }})
                .With(_easeType)
                .For(this);
}

float VUICurvedText::Circumference() const { return 2 * std::numbers::pi_v<float> * _radius * _scaleFactor; }

// The width is the arc's length: a radius of 100 at scale 1 gives about 628 all round, and a wrap
// angle of 90 a quarter of it, 157. Set at each update, it follows changes of the radius.
void VUICurvedText::OnUpdate() { Rectangle().SetSize(Axis::X, Circumference() * _wrapAngle / 360); }

// Its origin touches the circle, whose middle lies below; it runs clockwise.
void VUICurvedText::BuildMesh(CanvasMesh& mesh) {
  // The bending needs the flat corners, so the base builds them first.
  VUIText::BuildMesh(mesh);
  const float radius = _radius * _scaleFactor;
  // Without a radius the text stays flat; the division below would fail.
  if (radius == 0) return;
  for (StreamVertex& corner : mesh.Corners) {
    // An arc's length divided by its radius is the angle in radians. At radius 100, x = 157 gives
    // a quarter turn, so a corner on the baseline lands near (100, -100), while x = 0 stays at the
    // origin.
    const float angle = corner.Position.x / radius;
    const Vec2 outwards(std::sin(angle), std::cos(angle));
    // Height above the baseline adds to the distance from the middle, so letters stand outwards.
    corner.Position = Vec3(outwards * (radius + corner.Position.y) - Vec2(0, radius), corner.Position.z);
  }
}

void GraphicFader::OnStart() {
  if (_isVisibleOnAwake) return;
  // Set directly, so no earlier alpha is shown while a fade runs.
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
    // Red, green and blue are read afresh at each step, so a colour changed during a fade is kept.
    graphic->SetOwnColor({color.R, color.G, color.B, alpha});
  }
}

void GraphicFader::CrossFadeAlpha(float alpha, float duration, Ease ease, Handler<> completed) {
  // Stopping does not run the old fade's handler, so a FadeOut overtaken by FadeIn does not switch
  // the targets off afterwards.
  _fade.Stop();
  _fade = Tweens::Value(GetAlpha(), alpha, duration, {this, &GraphicFader::SetAlpha}).With(ease).For(this);
  if (completed) _fade.Then(std::move(completed));
}

void GraphicFader::FadeIn() {
  CrossFadeAlpha(_maxAlpha, _easeInDuration, _easeInType,
                 _toggleRaycastTarget ? Handler<>(this, &GraphicFader::Touchable) : Handler<>());
}

void GraphicFader::FadeOut() {
  // The graphics go on catching fingers until the fade has ended.
  CrossFadeAlpha(_minAlpha, _easeOutDuration, _easeOutType,
                 _toggleRaycastTarget ? Handler<>(this, &GraphicFader::Untouchable) : Handler<>());
}
