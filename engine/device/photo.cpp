#include "device/photo.h"

#include <algorithm>

#include "data/files.h"
#include "data/picture.h"
#include "object/error.h"

namespace {
// Each new pixel is the mean of a square of old ones.
Picture Shrink(const Picture& picture, int factor) {
  Picture small{std::max(picture.Width / factor, 1), std::max(picture.Height / factor, 1), picture.Channels, {}};
  small.Pixels.reserve(size_t(small.Width) * size_t(small.Height) * size_t(small.Channels));
  for (int y = 0; y < small.Height; ++y)
    for (int x = 0; x < small.Width; ++x)
      for (int channel = 0; channel < small.Channels; ++channel) {
        int64_t sum = 0;
        for (int i = 0; i < factor * factor; ++i) {
          const int row = std::min(y * factor + i / factor, picture.Height - 1);
          const int column = std::min(x * factor + i % factor, picture.Width - 1);
          sum += picture.Pixels[size_t((row * picture.Width + column) * picture.Channels + channel)];
        }
        small.Pixels.push_back(uint8_t(sum / (factor * factor)));
      }
  return small;
}
}  // namespace

Bytes ReadPhoto(const std::string& path, int largestSide) {
  if (largestSide < 1) throw RangeError("largestSide");
  if (path.empty()) return {};
  Bytes file = Files::Read(path).value_or(Bytes());
  const auto picture = DecodePicture(file);
  if (!picture) return {};
  const int side = std::max(picture->Width, picture->Height);
  if (side <= largestSide) return file;
  return EncodePicture(Shrink(*picture, (side + largestSide - 1) / largestSide), PictureFormat::Jpeg);
}
