/*
 * Turns a text and its style into letters on the canvas and into wishes for the layout. Arranging,
 * measuring and drawing share one mutable _layout, and each builds it again for the box it needs.
 * The wished sizes are kept apart from it, until text or style changes.
 */
#include "canvas/label.h"

#include "object/type.h"
#include "text/glyph_page.h"
#include "text/text_mesh.h"

TYPE(TextStyle, "Vantor.Engine.TextStyle") {
  type.Field("Face", &TextStyle::Face);
  type.Field("Size", &TextStyle::Size);
  type.Field("Bold", &TextStyle::Bold);
  type.Field("Italic", &TextStyle::Italic);
  type.Field("Rich", &TextStyle::Rich);
  type.Field("Wrap", &TextStyle::Wrap);
  type.Field("Truncate", &TextStyle::Truncate);
  type.Field("LineSpacing", &TextStyle::LineSpacing);
  type.Field("Align", &TextStyle::Align);
  type.Field("AlignByGeometry", &TextStyle::AlignByGeometry);
  type.Field("BestFit", &TextStyle::BestFit);
  type.Field("MinSize", &TextStyle::MinSize);
  type.Field("MaxSize", &TextStyle::MaxSize);
}
TYPE(Label, "Vantor.Engine.Label") {
  type.Base<Graphic>();
  type.Field("Style", &Label::Style, &Label::SetStyle);
  type.Field("Text", &Label::Text, &Label::SetText);
  type.Method("SetText", &Label::SetText);
  type.Method("SetStyle", &Label::SetStyle);
}

void Label::Changed() {
  _wishedWidth.reset();
  _wishedHeight.reset();
  MeshChanged();
  Layout::Changed(*this);
}

void Label::SetText(std::string text) {
  if (_text == text) return;
  _text = std::move(text);
  Changed();
}

void Label::SetStyle(TextStyle style) {
  if (_style == style) return;
  _style = std::move(style);
  Changed();
}

// The result refers to the shared _layout, so a later call of Size can fill it for another box.
// Read it before asking for sizes.
const TextLayout& Label::Arranged() const {
  _layout.Build(_text, _style, Rectangle().Size());
  return _layout;
}

LayoutSize Label::Size(Axis axis) const {
  if (axis == Axis::X) {
    if (!_wishedWidth) {
      _layout.Build(_text, _style, Vec2(Unlimited));
      _wishedWidth = _layout.Extent().x;
    }
    return {0, *_wishedWidth, -1};
  }
  // The height counts for the present width only, so widths must be arranged before this is asked.
  // One width is remembered; another one measures again.
  float width = Rectangle().Size().x;
  if (!_wishedHeight || _wishedHeight->first != width) {
    _layout.Build(_text, _style, {width, Unlimited});
    _wishedHeight = {width, _layout.Extent().y};
  }
  return {0, _wishedHeight->second, -1};
}

std::optional<std::string> Label::LinkAt(Vec2 screen, Ref<Camera> camera) const {
  std::optional<Vec2> at = Rectangle().ToLocal(screen, camera);
  if (!at) return {};
  Rect area = Rectangle().Local();
  // From the rectangle's space to the text's: with the left edge at -50 and the top at 20, the
  // point (-40, 10) becomes (10, -10).
  return Arranged().LinkAt(*at - Vec2(area.X, area.Top()));
}

Handle<Texture> Label::GetTexture() const { return GlyphPage::Get().Picture(); }

void Label::BuildMesh(CanvasMesh& mesh) {
  Rect area = Rectangle().Local();
  // Its own scale is left out: what is shown small for a moment, like a window that opens, is drawn for its full size.
  AddLetters(Arranged(), {area.X, area.Top()}, PixelsPerUnit(), OwnColor(), mesh.Corners);
}
