#pragma once
// TextLayout: where each letter of a text stands in a box.
//
//   TextLayout layout;
//   layout.Build("Good <b>night</b>!", {.Size = 24}, {200, 60});
//   for (const TextGlyph& glyph : layout.Glyphs()) ...
//
// Places are counted from the upper left corner of the box, x to the right, y up: so all y are negative inside. A text
// is shaped once; other boxes and sizes only part it into other lines.
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "text/alignment.h"
#include "text/font.h"
#include "text/rich_text.h"

struct TextStyle {
  Handle<Font> Face;  // none: the font of the house
  float Size = 14;    // of the em, in units of the box; 0 shows nothing
  bool Bold = false, Italic = false;
  bool Rich = true;       // tags are obeyed
  bool Wrap = true;       // else lines end only where the text says so
  bool Truncate = false;  // lines that do not fit are left out
  float LineSpacing = 1;
  Alignment Align = Alignment::UpperLeft;
  bool AlignByGeometry = false;  // by what can be seen instead of the line's height and advance
  bool BestFit = false;          // the largest whole size from MinSize to MaxSize that fits, else the smaller of both
  float MinSize = 10, MaxSize = 40;
  bool Kerning = true;

  bool operator==(const TextStyle&) const = default;
};

struct TextLine {
  int First = 0;  // code point in the source, tags included
  float Width = 0, Top = 0, Height = 0;
};

struct TextGlyph {
  FontFace* Face = nullptr;
  uint32_t Id = 0;  // in the face; 0 with IsBlank
  Vec2 Origin;      // on the base line
  float Advance = 0;
  int Letter = 0;  // code point in the source
  const TextFormat* Format = nullptr;
  bool IsBlank = false;
};

class TextLayout {
 public:
  void Build(std::string_view utf8, const TextStyle& style, Vec2 box);

  std::span<const TextLine> Lines() const { return _lines; }
  std::span<const TextGlyph> Glyphs() const { return _placed; }
  float SizeUsed() const { return _size; }
  Vec2 Extent() const { return _extent; }  // of all lines together
  std::optional<std::string> LinkAt(Vec2 point) const;

  // For text fields: code points in the source.
  Vec2 CaretAt(int letter) const;  // at the upper end of the line, before that letter
  int LetterAt(Vec2 point) const;

  static float Advance(std::string_view utf8, const TextStyle& style);  // of one line, letter by letter

 private:
  struct Run {
    FontFace* Face;
    uint16_t Format;
    uint8_t Level;  // odd: from right to left
  };
  struct Shaped {
    uint32_t Id;
    int Letter;  // in _text
    float Advance, X, Y;
    int Run;
    bool IsBlank;
  };
  struct Piece {  // that is never parted, with the blanks behind it
    int First, End;
    float Width, Solid;  // with and without the blanks
    bool EndsLine;
  };
  struct Part {  // a line: glyphs, and its width without the blanks at its end
    int First, End;
    float Width;
  };

  void Shape(std::string_view utf8, const TextStyle& style);
  void FindRuns(const Font& font);
  std::vector<uint8_t> Levels() const;
  void ShapeRun(size_t from, size_t to, const Run& run, bool kerning);
  void FindPieces(std::string_view plain, const std::vector<uint32_t>& offsets);
  float PartWord(const Piece& piece, float width);
  bool PartLines(float width);  // in ems; false if a word had to be parted
  float BestSize(Vec2 box, const TextStyle& style);
  bool Fits(float size, Vec2 box, const TextStyle& style);
  float HeightOf(size_t lines, const TextStyle& style) const;  // in ems
  void PlaceLines(const TextStyle& style, Vec2 box);
  void PlaceLine(const Part& part, Vec2 at);
  void CenterInk(const TextStyle& style, Vec2 box);

  std::string _source;
  TextStyle _shapedStyle;
  uint32_t _shapedLanguage = 0;
  bool _hadFace = false;  // a destroyed font equals none, but its letters are other ones
  RichText _text;
  std::vector<Run> _runs;
  std::vector<Shaped> _shaped;
  std::vector<Piece> _pieces;
  std::vector<Part> _parts;
  float _ascent = 0.8f, _descent = 0.2f, _gap = 0;

  std::vector<TextLine> _lines;
  std::vector<TextGlyph> _placed;
  Vec2 _extent;
  float _size = 0;
};
