#include "render/mips.h"

#include <algorithm>

Picture HalfSize(const Picture& picture) {
  int width = std::max(1, picture.Width / 2), height = std::max(1, picture.Height / 2), channels = picture.Channels;
  Picture half{width, height, channels, Bytes(size_t(width) * height * channels)};
  size_t row = size_t(picture.Width) * channels;
  size_t right = picture.Width > 1 ? channels : 0, up = picture.Height > 1 ? row : 0;
  uint8_t* to = half.Pixels.data();
  for (int y = 0; y < height; ++y) {
    const uint8_t* from = picture.Pixels.data() + (picture.Height > 1 ? 2 * y : 0) * row;
    for (int x = 0; x < width; ++x, from += 2 * right, to += channels) {
      const uint8_t *a = from, *b = from + right, *c = from + up, *d = from + up + right;
      if (channels == 1) {
        to[0] = uint8_t((a[0] + b[0] + c[0] + d[0] + 2) / 4);
        continue;
      }
      int alpha = a[3] + b[3] + c[3] + d[3];
      to[3] = uint8_t((alpha + 2) / 4);
      if (alpha == 4 * 255 || alpha == 0) {
        for (int i = 0; i < 3; ++i) to[i] = uint8_t((a[i] + b[i] + c[i] + d[i] + 2) / 4);
      } else {
        for (int i = 0; i < 3; ++i)
          to[i] = uint8_t((a[i] * a[3] + b[i] * b[3] + c[i] * c[3] + d[i] * d[3] + alpha / 2) / alpha);
      }
    }
  }
  return half;
}

std::vector<Picture> MipChain(Picture picture) {
  std::vector<Picture> mips;
  mips.push_back(std::move(picture));
  while (mips.back().Width > 1 || mips.back().Height > 1) mips.push_back(HalfSize(mips.back()));
  return mips;
}

void SpreadColours(Picture& picture) {
  if (picture.Channels != 4) return;
  const auto pixel = [&](int x, int y) { return picture.Pixels.data() + (size_t(y) * picture.Width + x) * 4; };
  for (int y = 0; y < picture.Height; ++y) {
    for (int x = 0; x < picture.Width; ++x) {
      uint8_t* to = pixel(x, y);
      if (to[3] != 0) continue;
      int sum[3] = {}, weight = 0;
      for (int v = std::max(y - 1, 0); v <= std::min(y + 1, picture.Height - 1); ++v) {
        for (int u = std::max(x - 1, 0); u <= std::min(x + 1, picture.Width - 1); ++u) {
          const uint8_t* from = pixel(u, v);
          for (int i = 0; i < 3; ++i) sum[i] += from[i] * from[3];
          weight += from[3];
        }
      }
      for (int i = 0; i < 3 && weight > 0; ++i) to[i] = uint8_t((sum[i] + weight / 2) / weight);
    }
  }
}
