/*
 * Builds a black strip with a blue fill and a caption on a canvas of its own when it wakes, and
 * afterwards only moves anchors and sets text. SetPlace and Draw use the parts that OnWake made,
 * so it must have run before them. OnDestroyed takes the canvas away again.
 */
#include "game/content/downloads/progress_bar.h"

#include <algorithm>

#include "canvas/canvas.h"
#include "canvas/label.h"
#include "object/type.h"
#include "render/screen.h"

TYPE(ProgressBar, "Vantor.Downloads.ProgressBar") {
  type.Base<Component>();
  type.Field("Place", &ProgressBar::_place);
  type.Field("Width", &ProgressBar::_width);
  type.Field("Ratio", &ProgressBar::_ratio);
}

namespace {
constexpr float PaddingModifier = 0.96875f, BarsOnScreen = 25, LinesInBar = 1.6f;
}  // namespace

void ProgressBar::OnWake() {
  SceneObject& screen = SceneObject::Create("ProgressBar");
  screen.AddComponent<Canvas>();
  const auto strip = [](const char* name, SceneObject& parent, Vec2 from, Vec2 to) -> SceneObject& {
    SceneObject& object = SceneObject::Create(name, parent);
    CanvasRect& place = CanvasRect::Of(object);
    place.SetAnchorMin(from);
    place.SetAnchorMax(to);
    // With no size of its own the strip is exactly as large as its anchors say.
    place.SetSizeDelta({0, 0});
    return object;
  };
  const auto paint = [](SceneObject& object, Color colour) {
    Image& image = object.AddComponent<Image>();
    image.SetOwnColor(colour);
    // The bar lies over everything, so touches have to pass through it.
    image.RaycastTarget = false;
  };
  SceneObject& back = strip("Back", screen, _place, _place + Vec2(_width, 1 / BarsOnScreen));
  paint(back, {0, 0, 0, 1});
  _back = CanvasRect::Of(back);
  SceneObject& fill = strip("Fill", back, {0, 0}, {0, 1});
  paint(fill, {0, 0, 1, 1});
  _fill = CanvasRect::Of(fill);
  _text = strip("Text", back, {0, 0}, {1, 1}).AddComponent<Label>();
  _text->RaycastTarget = false;
}

void ProgressBar::SetPlace(Vec2 place, float width) {
  _back->SetAnchorMin(place);
  _back->SetAnchorMax(place + Vec2(width, 1 / BarsOnScreen));
}

void ProgressBar::Draw(float ratio, const std::string& text) {
  _ratio = std::clamp(ratio, 0.0f, 1.0f);
  // The fill stops a little short of the strip's end: a ratio of 1 gives 0.96875, and 0.5 gives
  // 0.484375.
  _fill->SetAnchorMax({PaddingModifier * _ratio, 1});
  // On a screen 1000 high the bar is 40 and the text 25; BestFit may shrink that to a third.
  const float size = float(Screen::Size().y) / BarsOnScreen / LinesInBar;
  _text->SetStyle({.Size = size,
                   .Wrap = false,
                   .Align = Alignment::MiddleCenter,
                   .BestFit = true,
                   .MinSize = size / 3,
                   .MaxSize = size});
  _text->SetText(text);
}

void ProgressBar::OnDestroyed() {
  // From the text this goes up to the strip and then to the canvas object, which was made without
  // a parent and would otherwise stay on the screen.
  if (_text) DestroyLater(_text->OwnObject().Parent()->Parent());
}
