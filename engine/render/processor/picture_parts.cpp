#include "render/processor/picture_parts.h"

#include <algorithm>
#include <cmath>

PixelBox PixelBox::Around(const Rect& pixels) {
  return {Int2(glm::floor(Vec2(pixels.X, pixels.Y))), Int2(glm::ceil(Vec2(pixels.Right(), pixels.Top())))};
}

void PixelBox::Include(const PixelBox& other) {
  if (other.IsEmpty()) return;
  *this = IsEmpty() ? other : PixelBox{glm::min(Low, other.Low), glm::max(High, other.High)};
}

PictureParts::PictureParts(Int2 size)
    : _size(size), _tiles((size + s_tile - 1) / s_tile), _marked(size_t(_tiles.x) * size_t(_tiles.y)) {}

void PictureParts::Mark(const PixelBox& pixels) {
  const PixelBox inside = pixels.Within({Int2(0), _size});
  if (inside.IsEmpty()) return;
  const Int2 from = inside.Low / s_tile, to = (inside.High + s_tile - 1) / s_tile;
  for (int y = from.y; y < to.y; ++y) std::fill_n(&_marked[size_t(y * _tiles.x + from.x)], to.x - from.x, uint8_t(1));
}

void PictureParts::Mark(const PictureParts& other) {
  for (size_t i = 0; i < _marked.size(); ++i) _marked[i] |= other._marked[i];
}

void PictureParts::MarkAll() { std::fill(_marked.begin(), _marked.end(), uint8_t(1)); }

bool PictureParts::IsEmpty() const { return std::find(_marked.begin(), _marked.end(), 1) == _marked.end(); }

float PictureParts::Share() const {
  return _marked.empty() ? 1 : float(std::count(_marked.begin(), _marked.end(), 1)) / float(_marked.size());
}

std::vector<PixelBox> PictureParts::Boxes() const {
  std::vector<PixelBox> boxes;
  Split(Shrunk({Int2(0), _tiles}), boxes);
  for (PixelBox& box : boxes) box = {box.Low * s_tile, glm::min(box.High * s_tile, _size)};
  return boxes;
}

PixelBox PictureParts::Shrunk(const PixelBox& tiles) const {
  PixelBox all;
  for (int y = tiles.Low.y; y < tiles.High.y; ++y)
    for (int x = tiles.Low.x; x < tiles.High.x; ++x)
      if (IsMarked(x, y)) all.Include({{x, y}, {x + 1, y + 1}});
  return all;
}

// Cuts it in two where that saves most, as long as it saves anything.
void PictureParts::Split(const PixelBox& tiles, std::vector<PixelBox>& into) const {
  constexpr int64_t eachBox = 15000 / (s_tile * s_tile);  // costs as much as so many tiles
  if (tiles.IsEmpty()) return;
  int64_t least = tiles.Pixels() - eachBox;
  PixelBox first, second;
  for (int axis = 0; axis < 2; ++axis) {
    const int low = tiles.Low[axis], count = tiles.High[axis] - low;
    const auto slice = [&](int i) {
      PixelBox one = tiles;
      one.Low[axis] = low + i, one.High[axis] = low + i + 1;
      return Shrunk(one);
    };
    std::vector<PixelBox> after(size_t(count) + 1);  // what is marked from there on
    for (int i = count - 1; i >= 0; --i) {
      after[size_t(i)] = after[size_t(i) + 1];
      after[size_t(i)].Include(slice(i));
    }
    PixelBox before;
    for (int i = 1; i < count; ++i) {
      before.Include(slice(i - 1));
      const int64_t cost = before.Pixels() + after[size_t(i)].Pixels();
      if (cost >= least) continue;
      least = cost, first = before, second = after[size_t(i)];
    }
  }
  if (first.IsEmpty()) return into.push_back(tiles);
  Split(first, into);
  Split(second, into);
}
