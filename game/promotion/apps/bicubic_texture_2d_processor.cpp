/*
 * Resizes a picture pixel by pixel as the average of two versions: the nearest source pixel, and a
 * smooth colour from four texture samples. TapsAt reduces the four cubic weights along one side to
 * two places and two weights; Process does this for rows and columns and mixes the samples. The
 * result has four channels whatever the source has.
 */
#include "game/promotion/apps/bicubic_texture_2d_processor.h"

#include <algorithm>
#include <cmath>

#include "object/error.h"

namespace {
// Along one side: where to look, in parts of it, and how much each look counts.
struct Taps {
  float First, Second, FirstWeight, SecondWeight;
};

// Position and size are in pixels of the result, the places returned in parts of the side. For
// position 2 of 4, centre is 1.5 and t is 0.5; the weights are -0.0625, 0.5625, 0.5625 and
// -0.0625. Each pair sums to 0.5, and the places are 1.625 / 4 and 2.375 / 4.
Taps TapsAt(float position, float size) {
  const float centre = std::floor(position - 0.5f) + 0.5f, t = position - centre;
  // w2 is what the others leave of 1, so the two returned weights also sum to 1 and an even colour
  // keeps its brightness.
  const float w0 = ((-0.5f * t + 1) * t - 0.5f) * t, w1 = (1.5f * t - 2.5f) * t * t + 1, w3 = (0.5f * t - 0.5f) * t * t,
              w2 = 1 - w0 - w1 - w3;
  const float first = w0 + w1, second = w2 + w3;
  return {(w1 / first + centre - 1) / size, (w3 / second + centre + 1) / size, first, second};
}

Color Mix(Color a, float aWeight, Color b, float bWeight) {
  return {a.R * aWeight + b.R * bWeight, a.G * aWeight + b.G * bWeight, a.B * aWeight + b.B * bWeight,
          a.A * aWeight + b.A * bWeight};
}
}  // namespace

Handle<Texture> BicubicTexture2DProcessor::Process(const Handle<Texture>& texture) const {
  if (!texture) throw ArgumentError("texture");
  // Fractions are cut off: 2.5 makes two pixels, 0.9 makes none.
  const int width = int(Size.x), height = int(Size.y);
  if (width < 1 || height < 1) return {};
  const Picture source = texture->Pixels();
  Picture result{width, height, 4, Bytes(size_t(width) * size_t(height) * 4)};
  auto to = result.Pixels.begin();
  for (int y = 0; y < height; ++y) {
    const Taps rows = TapsAt(Size.y * float(y) / float(height), Size.y);
    for (int x = 0; x < width; ++x) {
      const Taps columns = TapsAt(Size.x * float(x) / float(width), Size.x);
      const auto row = [&](float v) {
        return Mix(texture->Sample({columns.First, v}), columns.FirstWeight, texture->Sample({columns.Second, v}),
                   columns.SecondWeight);
      };
      const Color smooth = Mix(row(rows.First), rows.FirstWeight, row(rows.Second), rows.SecondWeight);
      // Whole-number steps, multiplied before divided: from 4 pixels to 2, x = 1 gives 1 * 4 / 2 =
      // 2, where dividing first would give 0. The row is rounded down before it is multiplied by
      // the source's width, so that it begins at a whole row.
      const size_t nearest = (size_t(y) * size_t(source.Height) / size_t(height) * size_t(source.Width) +
                              size_t(x) * size_t(source.Width) / size_t(width)) *
                             size_t(source.Channels);
      const float channels[] = {smooth.R, smooth.G, smooth.B, smooth.A};
      for (size_t i = 0; i < 4; ++i) {
        const bool isOpaque = source.Channels == 1 && i == 3;  // a grey picture
        // A grey source has one byte for each pixel, so red, green and blue all read that one. A
        // pixel of 200 and a smoothed 100 give 150.
        const float pixel = isOpaque ? 1 : float(source.Pixels[nearest + (source.Channels == 1 ? 0 : i)]) / 255;
        *to++ = uint8_t(std::nearbyint(std::clamp((pixel + channels[i]) / 2, 0.0f, 1.0f) * 255));
      }
    }
  }
  const Handle<Texture> made = Texture::Make(width, height);
  made->SetPicture(result);
  return made;
}
