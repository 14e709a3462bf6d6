/*
 * Packs letter bitmaps of many faces and sizes into one 2048 by 2048 mask texture and tells where
 * each landed. Find answers from a table; on a miss Draw renders the letter, Reserve gives it a
 * place on a shelf and the pixels are copied in. When nothing fits, the page is emptied and the
 * version rises, which makes the rectangles handed out before stale.
 */
#include "text/glyph_page.h"

#include <algorithm>
#include <cmath>

#include "loop/session.h"
#include "loop/time.h"
#include "text/font_face.h"

namespace {
constexpr int s_size = 2048;
GlyphPage s_page;
}  // namespace

GlyphPage& GlyphPage::Get() { return s_page; }

static const EnginePart s_glyphPagePart(
    PartOrder::Graphics, [] {}, [] { s_page = GlyphPage(); });

// Rounds up in coarser steps as letters grow, so that near sizes share one drawing: 33.2 becomes
// 34, then 36. The limit is 256 halved to no less than 16, itself a multiple of its step, so
// rounding never passes it.
int GlyphPage::StepFor(float pixels) const {
  int whole = int(std::ceil(std::clamp(pixels, 6.0f, float(_limit))));
  int step = whole <= 32 ? 2 : whole <= 64 ? 4 : whole <= 128 ? 8 : 32;
  return (whole + step - 1) / step * step;
}

void GlyphPage::Empty() {
  _glyphs.clear();
  _shelves.clear();
  ++_version;
  if (_picture) return;  // each letter brings its own empty border, so old pixels do no harm
  _picture = MakeAsset<Texture>("Letters");
  _picture->SetMask(true);
  _picture->WrapMode = Wrap::Clamp;
  _picture->FilterMode = Filter::Bilinear;
  std::vector<::Picture> page;
  page.push_back({s_size, s_size, 1, Bytes(size_t(s_size) * s_size, 0)});
  _picture->SetPictures(std::move(page), true);
}

// Full twice in one frame: it cannot hold what is shown at once.
void GlyphPage::MakeRoom() {
  const bool isTooSmall = std::exchange(_fullInFrame, Time::Frame()) == Time::Frame();
  _limit = isTooSmall ? std::max(_limit / 2, s_smallestLimit) : s_largest;
  Empty();
}

Handle<Texture> GlyphPage::Picture() {
  if (!_picture) Empty();
  return _picture;
}

// The reference holds only until the page is next emptied, which a later Find may cause.
const GlyphPage::Glyph& GlyphPage::Find(FontFace& face, uint32_t glyph, int pixelsPerEm) {
  if (!_picture) Empty();
  uint64_t key = uint64_t(face.Id()) << 48 | uint64_t(pixelsPerEm) << 32 | glyph;
  auto known = _glyphs.find(key);
  if (known != _glyphs.end()) return known->second;
  // Draw may clear _glyphs, so the letter is stored only after it returns.
  Glyph drawn = Draw(face, glyph, pixelsPerEm);
  return _glyphs[key] = drawn;
}

GlyphPage::Glyph GlyphPage::Draw(FontFace& face, uint32_t glyph, int pixelsPerEm) {
  FontFace::Bitmap bitmap = face.Draw(glyph, pixelsPerEm);
  if (bitmap.Width <= 0 || bitmap.Height <= 0) return {};
  // With an empty pixel around it, so that neighbours never shine through.
  int width = bitmap.Width + 2, height = bitmap.Height + 2;
  if (width > s_size || height > s_size) return {};
  Int2 corner;
  if (!Reserve(width, height, corner)) {
    MakeRoom();
    // The shelves are gone now and the size was checked above, so this finds room.
    Reserve(width, height, corner);
  }
  ::Picture part{width, height, 1, Bytes(size_t(width) * size_t(height), 0)};
  // The last row of the bitmap is written first; the added ones step over the empty border.
  for (int row = 0; row < bitmap.Height; ++row)
    std::copy_n(bitmap.Pixels + ptrdiff_t(bitmap.Height - 1 - row) * bitmap.Pitch, bitmap.Width,
                part.Pixels.data() + size_t(row + 1) * size_t(width) + 1);
  _picture->SetPart(corner, part);
  float em = float(pixelsPerEm), page = float(s_size);
  return {
      {float(bitmap.Left - 1) / em, float(bitmap.Top - bitmap.Height - 1) / em, float(width) / em, float(height) / em},
      {float(corner.x) / page, float(corner.y) / page, float(width) / page, float(height) / page}};
}

// Takes the lowest shelf that is at most a quarter too high, else opens a new one: a height of 22
// is rounded to 24 and may go on a shelf of 24 or 28.
bool GlyphPage::Reserve(int width, int height, Int2& corner) {
  constexpr int step = 4;
  int wanted = (height + step - 1) / step * step;
  Shelf* best = nullptr;
  for (Shelf& shelf : _shelves)
    if (shelf.Height >= wanted && shelf.Height <= wanted + wanted / 4 && shelf.Used + width <= s_size &&
        (!best || shelf.Height < best->Height))
      best = &shelf;
  if (!best) {
    int low = _shelves.empty() ? 0 : _shelves.back().Low + _shelves.back().Height;
    if (low + wanted > s_size) return false;
    best = &_shelves.emplace_back(Shelf{low, wanted, 0});
  }
  corner = {best->Used, best->Low};
  best->Used += width;
  return true;
}
