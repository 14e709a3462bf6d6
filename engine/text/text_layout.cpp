/*
 * Turns UTF-8 text into placed glyphs and lines, and maps points to letters and back. Build first
 * has Shape decode the text, strip its tags, cut it into runs for HarfBuzz and group the glyphs
 * into pieces between possible line breaks; this is kept in ems and reused while the text and font
 * settings stay the same. PartLines then fills lines with pieces for a given width, and PlaceLines
 * scales and positions them. Parts and pieces hold indices into _shaped, whose letters index the
 * text without tags; _text.Source leads from there back to the decoded source.
 */
#include "text/text_layout.h"

#include <algorithm>
#include <cmath>
#include <map>

#include <hb-icu.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/uscript.h>
#include <unicode/utf8.h>

#include "data/text.h"
#include "object/log.h"
#include "text/font_face.h"

namespace {
// What is damaged becomes U+FFFD.
std::u32string Decode(std::string_view utf8) {
  std::u32string letters;
  letters.reserve(utf8.size());
  for (int32_t i = 0, length = int32_t(utf8.size()); i < length;) {
    UChar32 letter;
    U8_NEXT_OR_FFFD(utf8.data(), i, length, letter);
    letters += char32_t(letter);
  }
  return letters;
}

// Also where each letter ends.
std::string Encode(std::u32string_view letters, std::vector<uint32_t>& ends) {
  std::string text(letters.size() * U8_MAX_LENGTH, 0);
  uint32_t length = 0;
  ends.reserve(letters.size());
  for (char32_t letter : letters) {
    U8_APPEND_UNSAFE(text.data(), length, letter);
    ends.push_back(length);
  }
  text.resize(length);
  return text;
}

bool IsControl(char32_t c) {
  return c < 0x20 || c == 0x7F || (c >= 0x200B && c <= 0x200F) || c == 0x2028 || c == 0xFEFF;
}
bool IsLineEnd(char32_t c) { return c == '\n' || c == 0x2028 || c == 0x2029; }
bool IsBlank(char32_t c) { return IsControl(c) || c == ' ' || (c >= 0x80 && u_isUWhiteSpace(UChar32(c))); }
// A quick test by ranges that spares most texts the bidirectional algorithm. A yes for a letter
// that in fact runs left to right costs only time.
bool MayRunRightToLeft(char32_t c) {
  return (c >= 0x590 && c < 0x900) || (c >= 0xFB1D && c < 0xFF00) || (c >= 0x10800 && c < 0x11000) || c == 0x200F ||
         c == 0x202B;
}

// Marks that inherit their script and unknown letters count as common, so they never split a run
// by themselves. Setting bit 0x20 folds ASCII capitals onto small letters.
UScriptCode ScriptOf(char32_t c) {
  if (c < 0x80) return (c | 0x20) >= 'a' && (c | 0x20) <= 'z' ? USCRIPT_LATIN : USCRIPT_COMMON;
  UErrorCode error = U_ZERO_ERROR;
  UScriptCode script = uscript_getScript(UChar32(c), &error);
  return script == USCRIPT_INHERITED || script == USCRIPT_UNKNOWN ? USCRIPT_COMMON : script;
}

// One breaker is kept for each language, and map entries do not move, so the reference stays good
// when others are added.
TextBreaker& LineBreaker() {
  static std::map<std::string, TextBreaker> s_breakers;
  const std::string& language = Font::Language();
  auto known = s_breakers.find(language);
  if (known == s_breakers.end()) known = s_breakers.emplace(language, TextBreaker(BreakKind::Line, language)).first;
  return known->second;
}

// Negative values become 0; infinite ones and NaN are logged and become 0 too, so that they cannot
// spread into positions.
float Sound(float value, const char* what) {
  if (std::isfinite(value)) return std::max(value, 0.0f);
  Log::Error(std::string("A text's ") + what + " is no number");
  return 0;
}

float SpacingOf(const TextStyle& style) { return Sound(style.LineSpacing, "line spacing"); }
}  // namespace

void TextLayout::Shape(std::string_view utf8, const TextStyle& style) {
  // Size, box, alignment and spacing are absent because shaped widths are in ems and do not depend
  // on them. A new style field that changes glyphs has to be compared here, or old shaping would
  // be reused.
  bool isKnown = _shapedLanguage == Font::LanguageVersion() && _source == utf8 && _shapedStyle.Face == style.Face &&
                 _hadFace == bool(style.Face) && _shapedStyle.Bold == style.Bold &&
                 _shapedStyle.Italic == style.Italic && _shapedStyle.Rich == style.Rich &&
                 _shapedStyle.Kerning == style.Kerning;
  if (isKnown) return;
  _source = utf8;
  _shapedStyle = style;
  _hadFace = bool(style.Face);
  _shapedLanguage = Font::LanguageVersion();
  const Font& font = style.Face ? *style.Face : *Font::Default();
  FontFace& first = font.First(style.Bold);
  // Line height comes from the first face alone, even where other faces supply some of the
  // letters.
  _ascent = first.Ascent(), _descent = first.Descent(), _gap = first.Gap();

  std::u32string letters = Decode(utf8);
  TextFormat base;
  base.IsBold = style.Bold;
  base.IsItalic = style.Italic;
  // This replaces the formats that placed glyphs point to, so Build has to place them anew
  // afterwards.
  _text.Read(letters, style.Rich, base);
  _runs.clear();
  _shaped.clear();
  FindRuns(font);
  std::vector<uint32_t> ends;
  std::string plain = Encode(_text.Letters, ends);
  FindPieces(plain, ends);
}

// Which way each letter runs; empty when all go from left to right.
std::vector<uint8_t> TextLayout::Levels() const {
  const std::u32string& letters = _text.Letters;
  if (std::none_of(letters.begin(), letters.end(), MayRunRightToLeft)) return {};
  std::u16string units;
  std::vector<size_t> places;
  for (char32_t c : letters) {
    places.push_back(units.size());
    // ICU reads UTF-16, so letters above 0xFFFF become two units: U+1F989 gives 0xD83E and 0xDD89.
    // places remembers the first unit of each letter.
    if (c >= 0x10000) units += {char16_t(0xD7C0 + (c >> 10)), char16_t(0xDC00 | (c & 0x3FF))};
    if (c < 0x10000) units += char16_t(c);
  }
  UErrorCode error = U_ZERO_ERROR;
  UBiDi* bidi = ubidi_open();
  // The first letter with a direction of its own sets that of the paragraph; without one it is
  // left to right.
  ubidi_setPara(bidi, units.data(), int32_t(units.size()), UBIDI_DEFAULT_LTR, nullptr, &error);
  const UBiDiLevel* found = ubidi_getLevels(bidi, &error);
  std::vector<uint8_t> levels;
  // On failure the result stays empty, and FindRuns then takes every letter as level 0, left to
  // right.
  if (U_SUCCESS(error))
    for (size_t place : places) levels.push_back(found[place]);
  ubidi_close(bidi);
  return levels;
}

// Cuts the letters where face, format, level or script changes, since one HarfBuzz call handles
// one of each. In "Hi мир" the space is common to all scripts and stays with "Hi", and the
// Cyrillic letters start a new run even if the face is the same.
void TextLayout::FindRuns(const Font& font) {
  const std::u32string& letters = _text.Letters;
  std::vector<uint8_t> levels = Levels();
  size_t start = 0;
  Run run{};
  UScriptCode script = USCRIPT_COMMON;
  // Shapes with the run as it stands, so it must be called before run is overwritten.
  auto finish = [&](size_t end) {
    if (end > start) ShapeRun(start, end, run, _shapedStyle.Kerning);
    start = end;
  };
  for (size_t i = 0; i < letters.size(); ++i) {
    char32_t c = letters[i];
    uint16_t format = _text.Format[i];
    bool isBold = _text.Formats[format].IsBold;
    uint8_t level = levels.empty() ? 0 : levels[i];
    UScriptCode own = ScriptOf(c);
    // False for the very first letter, which keeps the null face of the initial run from being
    // used below.
    bool continues = i > start && format == run.Format && level == run.Level;
    // A face for Latin letters may have a few of another script, which would stand out among their fellows.
    bool keepsFace = own == USCRIPT_COMMON || (own == script && own != USCRIPT_LATIN);
    FontFace* face;
    // Marks and controls stay in the face of the letter before them; a change of face would part a
    // mark from its base, and the shaper could not place it.
    if (IsControl(c) || u_getCombiningClass(UChar32(c)) != 0) {
      face = continues ? run.Face : &font.First(isBold);
    } else if (keepsFace && continues && run.Face->Has(c)) {
      face = run.Face;
    } else {
      face = &font.FaceFor(c, isBold);
    }
    bool isOtherScript = own != USCRIPT_COMMON && script != USCRIPT_COMMON && own != script;
    if (!continues || face != run.Face || isOtherScript) {
      finish(i);
      run = {face, format, level};
      script = USCRIPT_COMMON;
    }
    // Common letters leave script alone, so leading digits or brackets join the first real script
    // that follows.
    if (own != USCRIPT_COMMON) script = own;
  }
  finish(letters.size());
}

void TextLayout::ShapeRun(size_t from, size_t to, const Run& run, bool kerning) {
  // The buffer and the language below are shared by all layouts, so two threads must not shape at
  // once.
  static hb_buffer_t* const s_buffer = hb_buffer_create();
  const std::u32string& letters = _text.Letters;
  hb_buffer_reset(s_buffer);
  // The whole text is handed over with a range, not just the run. HarfBuzz can then see the
  // neighbours, which matters for joined scripts, and its clusters are indices into all letters.
  hb_buffer_add_utf32(s_buffer, reinterpret_cast<const uint32_t*>(letters.data()), int(letters.size()), unsigned(from),
                      int(to - from));
  UScriptCode script = USCRIPT_COMMON;
  for (size_t i = from; i < to && script == USCRIPT_COMMON; ++i) script = ScriptOf(letters[i]);
  bool isReversed = run.Level & 1;
  hb_buffer_set_direction(s_buffer, isReversed ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
  hb_buffer_set_script(s_buffer, hb_icu_script_to_script(script));
  static std::string s_languageName;
  static hb_language_t s_language = nullptr;
  if (!s_language || s_languageName != Font::Language()) {
    s_languageName = Font::Language();
    s_language = hb_language_from_string(s_languageName.c_str(), -1);
  }
  hb_buffer_set_language(s_buffer, s_language);
  // Without kerning, ligatures are switched off as well, over the whole range of the text.
  static constexpr hb_feature_t s_plain[] = {{HB_TAG('k', 'e', 'r', 'n'), 0, 0, ~0u},
                                             {HB_TAG('l', 'i', 'g', 'a'), 0, 0, ~0u}};
  hb_shape(run.Face->Shaper(), s_buffer, kerning ? nullptr : s_plain, kerning ? 0 : 2);

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(s_buffer, &count);
  const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(s_buffer, &count);
  float em = run.Face->Em();
  _runs.push_back(run);
  for (unsigned n = 0; n < count; ++n) {
    // HarfBuzz returns runs from the right in visual order; of three glyphs the last is read
    // first. PlaceLine turns them round again.
    unsigned i = isReversed ? count - 1 - n : n;  // kept in the order of reading
    char32_t letter = letters[infos[i].cluster];
    Shaped& glyph = _shaped.emplace_back();
    glyph.Letter = int(infos[i].cluster);
    glyph.Run = int(_runs.size()) - 1;
    glyph.IsBlank = IsBlank(letter);
    glyph.Id = infos[i].codepoint;
    // Controls take no room, whatever the font says, except for the tab, which is one em wide.
    glyph.Advance = IsControl(letter) ? 0 : float(positions[i].x_advance) / em;
    if (letter == '\t') glyph.Advance = 1;
    glyph.X = float(positions[i].x_offset) / em;
    glyph.Y = float(positions[i].y_offset) / em;
  }
}

// A piece is what may not be broken, with the blanks after it. Width counts those blanks and Solid
// does not: for "owl " Solid covers only "owl", so a blank never pushes a word to the next line.
void TextLayout::FindPieces(std::string_view plain, const std::vector<uint32_t>& ends) {
  _pieces.clear();
  if (plain.empty()) return;
  int glyph = 0, letter = 0, count = int(_shaped.size());
  // Each break is a byte offset, and letter moves on to the first letter behind it. Both counters
  // only go forward, so all pieces together take a single pass.
  for (uint32_t end : LineBreaker().Find(plain)) {
    while (letter < int(ends.size()) && ends[size_t(letter)] <= end) ++letter;
    Piece piece{glyph, glyph, 0, 0, false};
    // A ligature goes to the piece of its first letter, since it has only one cluster.
    for (; glyph < count && _shaped[size_t(glyph)].Letter < letter; ++glyph) {
      const Shaped& shaped = _shaped[size_t(glyph)];
      piece.Width += shaped.Advance;
      if (!shaped.IsBlank) piece.Solid = piece.Width;
    }
    piece.End = glyph;
    piece.EndsLine = letter > 0 && IsLineEnd(_text.Letters[size_t(letter) - 1]);
    if (piece.End > piece.First) _pieces.push_back(piece);
  }
}

// Goes on with the last part; gives the width of what then stands on it. No part begins with a closing mark.
float TextLayout::PartWord(const Piece& piece, float width) {
  auto mayBegin = [&](int i) {
    // A part may not begin inside a cluster either, where several glyphs make up one letter.
    const Shaped& glyph = _shaped[size_t(i)];
    return glyph.Letter != _shaped[size_t(i) - 1].Letter && !u_ispunct(UChar32(_text.Letters[size_t(glyph.Letter)]));
  };
  float used = 0;
  for (int i = piece.First; i < piece.End; ++i) {
    Part* part = &_parts.back();
    const Shaped& glyph = _shaped[size_t(i)];
    if (!glyph.IsBlank && i > part->First && used + glyph.Advance > width) {
      int cut = i;
      while (cut > part->First && !mayBegin(cut)) --cut;
      // If no place to cut is found, the part simply grows beyond the width, so each glyph is
      // still placed and the loop goes on.
      if (cut > part->First) {
        for (int moved = cut; moved < i; ++moved) part->Width -= _shaped[size_t(moved)].Advance;
        part->End = cut;
        part = &_parts.emplace_back(Part{cut, i, 0});
        used = 0;
        for (int moved = cut; moved < i; ++moved) used += _shaped[size_t(moved)].Advance;
      }
    }
    used += glyph.Advance;
    part->End = i + 1;
    if (!glyph.IsBlank) part->Width = used;
  }
  return used;
}

// Fills lines greedily; the width is in ems, as are all parts. Gives false if a word had to be
// broken, which Fits takes as too large.
bool TextLayout::PartLines(float width) {
  // Keeps rounding from wrapping a text whose box is exactly as wide as the text.
  constexpr float tolerance = 1e-4f;
  width += tolerance;
  _parts.clear();
  bool areWordsWhole = true, isOpen = false;
  float used = 0;  // with the blanks at its end
  for (const Piece& piece : _pieces) {
    if (isOpen && used + piece.Solid > width) isOpen = false;
    if (!isOpen) {
      _parts.push_back({piece.First, piece.First, 0});
      used = 0;
    }
    isOpen = true;
    if (piece.Solid > width) {  // alone on its line, and still too long
      areWordsWhole = false;
      // The line stays open, so the next word may follow the last part of this one.
      used = PartWord(piece, width);
    } else {
      _parts.back().End = piece.End;
      if (piece.Solid > 0) _parts.back().Width = used + piece.Solid;
      used += piece.Width;
    }
    if (piece.EndsLine) isOpen = false;
  }
  // A line end at the very end of the text opens one more, empty line, where a caret can stand.
  if (!_pieces.empty() && _pieces.back().EndsLine) _parts.push_back({_pieces.back().End, _pieces.back().End, 0});
  return areWordsWhole;
}

float TextLayout::HeightOf(size_t lines, const TextStyle& style) const {
  if (lines == 0) return 0;
  return _ascent + _descent + (_ascent + _descent + _gap) * SpacingOf(style) * float(lines - 1);
}

// Overwrites _parts with the lines for the size tried.
bool TextLayout::Fits(float size, Vec2 box, const TextStyle& style) {
  constexpr float tolerance = 1e-3f;
  if (!PartLines(style.Wrap ? box.x / size : Unlimited)) return false;
  for (const Part& part : _parts)
    if (part.Width * size > box.x + tolerance) return false;
  return HeightOf(_parts.size(), style) * size <= box.y + tolerance;
}

// Halves the range of whole sizes, taking it that what fits at one size also fits at smaller ones.
// From 10 to 40 it tries 25 first, then 33 if that fits. The smallest size is returned untested
// when nothing larger fits.
float TextLayout::BestSize(Vec2 box, const TextStyle& style) {
  constexpr float largest = 10'000;
  int high = int(std::min(Sound(style.MaxSize, "largest size"), largest));
  int best = int(std::ceil(std::min(Sound(style.MinSize, "smallest size"), float(high))));
  for (int low = best + 1; low <= high;) {
    const int middle = (low + high) / 2;
    if (Fits(float(middle), box, style)) {
      best = middle;
      low = middle + 1;
    } else {
      high = middle - 1;
    }
  }
  return float(best);
}

void TextLayout::Build(std::string_view utf8, const TextStyle& style, Vec2 box) {
  Shape(utf8, style);
  _size = style.BestFit ? BestSize(box, style) : Sound(style.Size, "size");
  _lines.clear();
  _placed.clear();
  _extent = {};
  // Lines, glyphs and extent were cleared above, so an empty text or a size of 0 leaves an empty
  // layout.
  if (_size <= 0 || _pieces.empty()) return;
  // Needed even after BestSize, whose last trial may have been another size than the one chosen.
  PartLines(style.Wrap ? box.x / _size : Unlimited);
  // Drops lines from the end until the height fits, but keeps the first one in any case.
  if (style.Truncate)
    while (_parts.size() > 1 && HeightOf(_parts.size(), style) * _size > box.y + 1e-3f) _parts.pop_back();
  PlaceLines(style, box);
}

void TextLayout::PlaceLines(const TextStyle& style, Vec2 box) {
  Vec2 fraction = FractionOf(style.Align);
  float height = HeightOf(_parts.size(), style) * _size;
  // The top of the box is at 0 and y grows upwards, so lines lie below zero. A height of 40 in a
  // box of 100 with a fraction of 0.5 starts at -30; an unlimited side starts at 0.
  float top = std::isfinite(box.y) ? -(box.y - height) * (1 - fraction.y) : 0;
  float step = (_ascent + _descent + _gap) * SpacingOf(style) * _size;
  for (const Part& part : _parts) {
    TextLine& line = _lines.emplace_back();
    // The empty last line has no glyph, so it begins one behind the last letter in the source.
    line.First = part.First < int(_shaped.size()) ? _text.Source[size_t(_shaped[size_t(part.First)].Letter)]
                                                  : (_text.Source.empty() ? 0 : _text.Source.back() + 1);
    line.Width = part.Width * _size;
    line.Top = top;
    line.Height = (_ascent + _descent) * _size;
    _extent.x = std::max(_extent.x, line.Width);
    float left = std::isfinite(box.x) ? (box.x - line.Width) * fraction.x : 0;
    PlaceLine(part, {left, top - _ascent * _size});
    top -= step;
  }
  _extent.y = height;
  if (style.AlignByGeometry) CenterInk(style, box);
}

void TextLayout::PlaceLine(const Part& part, Vec2 at) {
  struct Stretch {
    int First, End;
    uint8_t Level;
  };
  std::vector<Stretch> stretches;
  uint8_t highest = 0;
  int solidEnd = part.End;
  while (solidEnd > part.First && _shaped[size_t(solidEnd) - 1].IsBlank) --solidEnd;
  for (int i = part.First; i < solidEnd; ++i) {
    int run = _shaped[size_t(i)].Run;
    if (stretches.empty() || _shaped[size_t(i) - 1].Run != run) stretches.push_back({i, i, _runs[size_t(run)].Level});
    stretches.back().End = i + 1;
    highest = std::max(highest, stretches.back().Level);
  }
  stretches.push_back({solidEnd, part.End, 0});  // the blanks at its end never push a line from the right aside
  // From the highest level down to 1, each row of stretches at or above it is turned round.
  for (int level = highest; level >= 1; --level)
    for (size_t i = 0; i < stretches.size(); ++i) {
      // Levels 0 1 2 1 0 for A B C D E: level 2 turns C alone, then level 1 turns B C D into D C
      // B, giving A D C B E.
      size_t end = i;
      while (end < stretches.size() && stretches[end].Level >= level) ++end;
      std::reverse(stretches.begin() + ptrdiff_t(i), stretches.begin() + ptrdiff_t(end));
      i = std::max(i, end);
    }
  for (const Stretch& stretch : stretches)
    for (int n = 0; n < stretch.End - stretch.First; ++n) {
      // Glyphs are stored in the order of reading, so stretches of an odd level are walked from
      // their end.
      const Shaped& shaped = _shaped[size_t(stretch.Level & 1 ? stretch.End - 1 - n : stretch.First + n)];
      const Run& run = _runs[size_t(shaped.Run)];
      TextGlyph& glyph = _placed.emplace_back();
      glyph.Face = run.Face;
      glyph.Id = shaped.Id;
      glyph.Origin = at + Vec2(shaped.X, shaped.Y) * _size;
      glyph.Advance = shaped.Advance * _size;
      glyph.Letter = _text.Source[size_t(shaped.Letter)];
      // Points into _text, so it holds only until Shape reads another text.
      glyph.Format = &_text.Formats[run.Format];
      glyph.IsBlank = shaped.IsBlank;
      at.x += glyph.Advance;
    }
}

// Aligns by the drawn shapes instead of advances and line heights. Ink 40 wide in a box of 100
// with a fraction of 0.5 gets its left edge at 30.
void TextLayout::CenterInk(const TextStyle& style, Vec2 box) {
  Vec2 low(Unlimited), high(-Unlimited);
  for (const TextGlyph& glyph : _placed) {
    hb_glyph_extents_t ink;
    if (glyph.IsBlank || !hb_font_get_glyph_extents(glyph.Face->Shaper(), glyph.Id, &ink)) continue;
    float scale = _size / glyph.Face->Em();
    Vec2 corner = glyph.Origin + Vec2(float(ink.x_bearing), float(ink.y_bearing)) * scale;
    // HarfBuzz usually gives a negative height, measured down from the top, so the corners are
    // sorted by min and max.
    Vec2 other = corner + Vec2(float(ink.width), float(ink.height)) * scale;
    low = glm::min(low, glm::min(corner, other)), high = glm::max(high, glm::max(corner, other));
  }
  // Nothing has ink, so the bounds are still at their infinite start.
  if (high.x < low.x) return;
  Vec2 room = box - (high - low), wanted = Vec2(room.x, room.y) * FractionOf(style.Align) - Vec2(0, box.y);
  Vec2 shift = wanted - low;
  // An unlimited side has no room to share out, and its shift would not be finite.
  if (!std::isfinite(box.x)) shift.x = 0;
  if (!std::isfinite(box.y)) shift.y = 0;
  for (TextGlyph& glyph : _placed) glyph.Origin += shift;
  for (TextLine& line : _lines) line.Top += shift.y;
}

// A glyph belongs to the line whose band holds its origin. The right edge is excluded, so a point
// between two glyphs hits only one.
static const TextGlyph* GlyphAt(const TextLayout& layout, Vec2 point) {
  for (const TextLine& line : layout.Lines()) {
    if (point.y > line.Top || point.y < line.Top - line.Height) continue;
    for (const TextGlyph& glyph : layout.Glyphs()) {
      bool isOnLine = glyph.Origin.y <= line.Top && glyph.Origin.y > line.Top - line.Height;
      if (isOnLine && point.x >= glyph.Origin.x && point.x < glyph.Origin.x + glyph.Advance) return &glyph;
    }
  }
  return nullptr;
}

std::optional<std::string> TextLayout::LinkAt(Vec2 point) const {
  const TextGlyph* glyph = GlyphAt(*this, point);
  if (!glyph || glyph->Format->Link < 0) return {};
  return _text.Links[size_t(glyph->Format->Link)];
}

// Takes a place in the decoded source. Letters inside a tag or later in a ligature have no glyph,
// so the caret then goes behind the last earlier glyph on the line, or before the line's first
// glyph if there is none earlier.
Vec2 TextLayout::CaretAt(int letter) const {
  if (_lines.empty()) return {};
  const TextLine* line = &_lines.front();
  for (const TextLine& other : _lines)
    if (other.First <= letter) line = &other;
  Vec2 caret(0, line->Top);
  bool isBehind = false;
  for (const TextGlyph& glyph : _placed) {
    if (glyph.Origin.y > line->Top || glyph.Origin.y < line->Top - line->Height) continue;
    if (glyph.Letter == letter) return {glyph.Origin.x, line->Top};
    if (glyph.Letter < letter) caret.x = glyph.Origin.x + glyph.Advance, isBehind = true;
    if (glyph.Letter > letter && !isBehind) caret.x = glyph.Origin.x;
  }
  return caret;
}

// Each glyph offers its two edges, so a point at 7 on a glyph from 0 to 10 gives the letter after
// it. The factor of 100 makes a row 1 unit nearer outweigh 99 units sideways. Without glyphs the
// result is 0.
int TextLayout::LetterAt(Vec2 point) const {
  int best = 0;
  float nearest = Unlimited;
  for (const TextGlyph& glyph : _placed) {
    float row = std::abs(glyph.Origin.y + _ascent * _size / 2 - point.y) * 100;  // the line counts first
    float before = row + std::abs(point.x - glyph.Origin.x);
    float behind = row + std::abs(point.x - glyph.Origin.x - glyph.Advance);
    if (before < nearest) nearest = before, best = glyph.Letter;
    if (behind < nearest) nearest = behind, best = glyph.Letter + 1;
  }
  return best;
}

// Sums the advances in a layout of its own, with kerning and ligatures off, as if all letters
// stood on one line; blanks count too.
float TextLayout::Advance(std::string_view utf8, const TextStyle& style) {
  TextLayout layout;
  TextStyle plain = style;
  plain.Kerning = plain.Wrap = plain.BestFit = false;
  layout.Shape(utf8, plain);
  float sum = 0;
  for (const Shaped& glyph : layout._shaped) sum += glyph.Advance;
  return sum * Sound(style.Size, "size");
}
