/*
 * Compares a full TextLayout::Build with its two costliest library steps done bare, shaping by
 * HarfBuzz and the search for line breaks, on a sentence of similar length.
 */
#include <hb-ot.h>

#include "data/text.h"
#include "loop/session.h"
#include "text/font_face.h"
#include "text/text_layout.h"
#include "tools/bench/bench.h"

BENCH("layout against bare shaping and line breaks") {
  Session session;
  const std::string text =
      "The little owl sleeps in the old oak tree behind the house, and nobody wakes her before noon.";
  const std::string other =
      "The small bear sleeps in the warm bed beside the stove, and nobody wakes him before lunch...";
  FontFace& face = Font::Default()->First(false);
  hb_buffer_t* buffer = hb_buffer_create();
  TextBreaker breaker(BreakKind::Line, "en");
  TextLayout layout;
  bool isOther = false;
  bench.Ratio(
      3.0,
      [&] {
        // Build keeps its shaping while the text stays the same, so two texts take turns; with one
        // alone, later rounds would measure only the placing of lines.
        isOther = !isOther;
        layout.Build(isOther ? other : text, {.Size = 20}, {300, 200});
      },
      [&] {
        hb_buffer_reset(buffer);
        hb_buffer_add_utf8(buffer, text.data(), int(text.size()), 0, int(text.size()));
        hb_buffer_guess_segment_properties(buffer);
        hb_shape(face.Shaper(), buffer, nullptr, 0);
        KeepResult(breaker.Find(text).size());
      });
  hb_buffer_destroy(buffer);
}
