#pragma once
// Parts of a picture, in tiles of 16 pixels: those that are drawn anew.
#include <cstdint>
#include <vector>

#include "object/maths.h"

struct PixelBox {
  Int2 Low{0}, High{0};  // its last pixels lie just before High

  static PixelBox Around(const Rect& pixels);
  bool IsEmpty() const { return High.x <= Low.x || High.y <= Low.y; }
  int64_t Pixels() const { return IsEmpty() ? 0 : int64_t(High.x - Low.x) * (High.y - Low.y); }
  PixelBox Within(const PixelBox& other) const { return {glm::max(Low, other.Low), glm::min(High, other.High)}; }
  Rect AsRect() const { return {float(Low.x), float(Low.y), float(High.x - Low.x), float(High.y - Low.y)}; }
  PixelBox Grown(int pixels) const { return {Low - pixels, High + pixels}; }
  void Include(const PixelBox& other);
  bool operator==(const PixelBox&) const = default;
};

class PictureParts {
 public:
  PictureParts() = default;
  explicit PictureParts(Int2 size);
  Int2 Size() const { return _size; }
  void Mark(const PixelBox& pixels);  // all tiles that it touches; it may reach beyond the picture
  void Mark(const PictureParts& other);
  void MarkAll();
  bool IsEmpty() const;
  float Share() const;  // 1: everything

  // Boxes that cover them and do not overlap. Each costs something by itself, so near ones become one.
  std::vector<PixelBox> Boxes() const;

 private:
  static constexpr int s_tile = 16;
  bool IsMarked(int x, int y) const { return _marked[size_t(y * _tiles.x + x)]; }
  PixelBox Shrunk(const PixelBox& tiles) const;
  void Split(const PixelBox& tiles, std::vector<PixelBox>& into) const;

  Int2 _size{0}, _tiles{0};
  std::vector<uint8_t> _marked;  // row by row
};
