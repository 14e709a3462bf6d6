#include "text/text_mesh.h"

#include <cmath>

#include "text/glyph_page.h"

void AddLetters(const TextLayout& layout, Vec2 corner, float pixels, Color color, std::vector<StreamVertex>& corners) {
  constexpr float slant = 0.2f;
  GlyphPage& page = GlyphPage::Get();
  float size = layout.SizeUsed();
  size_t start = corners.size();
  for (int attempt = 0; attempt < GlyphPage::MostAttempts; ++attempt) {
    int step = page.StepFor(size * pixels);
    corners.resize(start);
    uint32_t version = page.Version();
    for (const TextGlyph& glyph : layout.Glyphs()) {
      if (glyph.IsBlank) continue;
      const GlyphPage::Glyph& drawn = page.Find(*glyph.Face, glyph.Id, step);
      if (drawn.Picture.Width <= 0) continue;
      Color own = glyph.Format->Tint.value_or(color);
      if (glyph.Format->Tint) own.A *= color.A;  // coloured words fade with their text
      uint32_t tint = StreamVertex::Pack(own);
      // Lines stand on whole pixels, or their letters blur.
      Vec2 origin(corner.x + glyph.Origin.x, std::round((corner.y + glyph.Origin.y) * pixels) / pixels);
      Vec2 low = origin + Vec2(drawn.Place.X, drawn.Place.Y) * size;
      Vec2 high = low + Vec2(drawn.Place.Width, drawn.Place.Height) * size;
      float lean = glyph.Format->IsItalic ? slant : 0, under = lean * drawn.Place.Y * size,
            over = lean * drawn.Place.Top() * size;
      const Rect& uv = drawn.Picture;
      corners.push_back({{low.x + under, low.y, 0}, tint, {uv.X, uv.Y}});
      corners.push_back({{low.x + over, high.y, 0}, tint, {uv.X, uv.Top()}});
      corners.push_back({{high.x + over, high.y, 0}, tint, {uv.Right(), uv.Top()}});
      corners.push_back({{high.x + under, low.y, 0}, tint, {uv.Right(), uv.Y}});
    }
    if (page.Version() == version) return;  // else the page was emptied on the way
  }
}
