/*
 * Feeds arbitrary bytes through layout, hit testing and mesh building, and checks that glyphs and
 * lines point into the text and that origins are finite.
 */
#include <gtest/gtest.h>
#include <cmath>

#include "data/fuzz_fixture.h"
#include "text/text_mesh.h"

namespace {
// The first bytes choose the style and the box.
void LayOutText(ByteView data) {
  if (data.size() < 4) return;
  const auto has = [&](int bit) { return bool(data[0] >> bit & 1); };
  const TextStyle style{.Size = float(data[1] % 40),
                        .Bold = has(0),
                        .Rich = !has(1),
                        .Wrap = !has(2),
                        .Truncate = has(3),
                        .Align = Alignment(data[1] % 9),
                        .AlignByGeometry = has(4),
                        .BestFit = has(5)};
  const std::string_view text = AsText(data.subspan(4));
  // Sides run from -10 to 245, so empty and negative boxes are tried as well as unlimited ones.
  const Vec2 box(has(6) ? Unlimited : float(data[2]) - 10, has(7) ? Unlimited : float(data[3]) - 10);
  TextLayout layout;
  layout.Build(text, style, box);
  // Letter counts decoded letters, of which there are never more than bytes, so the byte length is
  // a valid bound.
  for (const TextGlyph& glyph : layout.Glyphs())
    ASSERT_TRUE(size_t(glyph.Letter) < text.size() && std::isfinite(glyph.Origin.x + glyph.Origin.y));
  for (const TextLine& line : layout.Lines()) ASSERT_LE(size_t(line.First), text.size());
  layout.LinkAt(layout.CaretAt(layout.LetterAt({data[2], -data[3]})));
  std::vector<StreamVertex> corners;
  AddLetters(layout, {}, 1, {}, corners);
}

// The first four bytes are settings: 0x01 0x14 0x50 0x50 gives bold, size 20 and a box of 70 by
// 70.
FuzzSeeds SampleTexts() {
  return {FuzzText("\x01\x14\x50\x50The <b>owl <i>fi</b></i>\t<color=#7A4B2A><link=\"a\">sleeps</link></color>.\r\n"),
          FuzzText("\x38\x15\x30\x90猫头鹰。<b>उल्लू</b> है। นกฮูกกำลัง אבג (12) <i>مرحبا</i>\u200F e\u0301\U0001F989")};
}

const FuzzSubject s_text({.Name = "Text", .Read = LayOutText, .Seeds = SampleTexts, .FreeMemory = size_t(8) << 20});
}  // namespace
