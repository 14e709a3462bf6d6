#pragma once
// GlyphPage: the one picture that holds all letters in use, whatever their font and size.
//
// Letters are drawn at stepped sizes, a little larger than they are shown. When the page is full it is emptied; texts
// see another Version() and ask again, so what no text uses is gone. Where even that is too much for it, large
// letters are drawn smaller and stretched.
#include <cstdint>
#include <unordered_map>
#include <vector>

#include "object/maths.h"
#include "render/texture.h"

class FontFace;

class GlyphPage {
 public:
  static GlyphPage& Get();

  struct Glyph {
    Rect Place;    // in ems, from the origin on the base line; empty for blanks
    Rect Picture;  // on the page, 0 to 1
  };
  const Glyph& Find(FontFace& face, uint32_t glyph, int pixelsPerEm);
  int StepFor(float pixelsPerEm) const;
  static constexpr int MostAttempts = 6;  // of asking again in one frame; by then letters are as small as they get

  Handle<Texture> Picture();
  uint32_t Version() const { return _version; }

 private:
  Glyph Draw(FontFace& face, uint32_t glyph, int pixelsPerEm);
  bool Reserve(int width, int height, Int2& corner);
  void Empty();
  void MakeRoom();

  struct Shelf {
    int Low, Height, Used;
  };
  std::unordered_map<uint64_t, Glyph> _glyphs;
  std::vector<Shelf> _shelves;
  Handle<Texture> _picture;
  static constexpr int s_largest = 256, s_smallestLimit = 16;  // pixels an em
  uint32_t _version = 1;
  int _limit = s_largest;  // letters shown larger are stretched
  int _fullInFrame = -1;
};
