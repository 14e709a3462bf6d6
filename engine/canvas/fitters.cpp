#include "canvas/fitters.h"

#include <algorithm>
#include <cmath>

#include "canvas/canvas.h"
#include "object/type.h"
#include "render/screen.h"

TYPE(Fit, "Vantor.Engine.Fit") {
  type.Member("Free", Fit::Free);
  type.Member("Minimum", Fit::Minimum);
  type.Member("Preferred", Fit::Preferred);
}
TYPE(SizeFitter, "Vantor.Engine.SizeFitter") {
  type.Base<Component>();
  type.Field("Horizontal", &SizeFitter::Horizontal, &SizeFitter::SetHorizontal);
  type.Field("Vertical", &SizeFitter::Vertical, &SizeFitter::SetVertical);
  type.Method("SetHorizontal", &SizeFitter::SetHorizontal);
  type.Method("SetVertical", &SizeFitter::SetVertical);
}
TYPE(AspectRule, "Vantor.Engine.AspectRule") {
  type.Member("WidthRules", AspectRule::WidthRules);
  type.Member("HeightRules", AspectRule::HeightRules);
  type.Member("InsideParent", AspectRule::InsideParent);
  type.Member("AroundParent", AspectRule::AroundParent);
}
TYPE(AspectFitter, "Vantor.Engine.AspectFitter") {
  type.Base<Component>();
  type.Field("Rule", &AspectFitter::Rule, &AspectFitter::SetRule);
  type.Field("Ratio", &AspectFitter::Ratio, &AspectFitter::SetRatio);
  type.Method("SetRule", &AspectFitter::SetRule);
  type.Method("SetRatio", &AspectFitter::SetRatio);
}
TYPE(ScreenScaler, "Vantor.Engine.ScreenScaler") {
  type.Base<Component>();
  type.Field("ReferenceSize", &ScreenScaler::ReferenceSize);
  type.Field("UprightSize", &ScreenScaler::UprightSize);
  type.Field("Match", &ScreenScaler::Match);
  type.Field("ShowsAll", &ScreenScaler::ShowsAll);
}

void SizeFitter::Arrange(Axis axis) {
  Fit fit = _fit[int(axis)];
  if (fit == Fit::Free) return;
  CanvasRect& rect = CanvasRect::Of(OwnObject());
  LayoutSize size = Layout::SizeOf(rect, axis);
  rect.SetSize(axis, fit == Fit::Minimum ? size.Minimum : size.Preferred);
}

void AspectFitter::Arrange(Axis axis) {
  if (!(_ratio > 0)) return;
  CanvasRect& rect = CanvasRect::Of(OwnObject());
  if (_rule == AspectRule::WidthRules || _rule == AspectRule::HeightRules) {
    bool isHeight = _rule == AspectRule::WidthRules;
    if ((axis == Axis::Y) != isHeight) return;
    return rect.SetSize(axis, isHeight ? rect.Size().x / _ratio : rect.Size().y * _ratio);
  }
  Ref<CanvasRect> above = rect.Above();
  if (!above) return;
  Vec2 room = above->Size();
  bool isWider = room.x > room.y * _ratio;
  bool fillsHeight = isWider == (_rule == AspectRule::InsideParent);
  Vec2 size = fillsHeight ? Vec2(room.y * _ratio, room.y) : Vec2(room.x, room.x / _ratio);
  rect.SetSize(axis, size[int(axis)]);
}

void ScreenScaler::Apply() {
  Ref<Canvas> canvas = GetComponent<Canvas>();
  if (!canvas || ReferenceSize.x <= 0 || ReferenceSize.y <= 0) return;
  Rect area = canvas->PixelArea();
  const Vec2 size = UprightSize.x > 0 && UprightSize.y > 0 && area.Height > area.Width ? UprightSize : ReferenceSize;
  float width = std::max(area.Width, 1.0f) / size.x, height = std::max(area.Height, 1.0f) / size.y;
  if (ShowsAll) return canvas->SetScaleFactor(std::min(width, height));
  canvas->SetScaleFactor(std::exp2(std::lerp(std::log2(width), std::log2(height), std::clamp(Match, 0.0f, 1.0f))));
}

void ScreenScaler::OnEnabled() {
  Screen::Resized.Add(this, &ScreenScaler::Apply);
  Apply();
}
void ScreenScaler::OnDisabled() { Screen::Resized.Remove(this, &ScreenScaler::Apply); }
