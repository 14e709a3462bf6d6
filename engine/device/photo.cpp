#include "device/photo.h"

#include <algorithm>

#include "data/files.h"
#include "data/picture.h"

namespace {
// Each new pixel is the mean of a square of old ones.
Picture Shrink(const Picture& picture, int factor) {
  Picture small{picture.Width / factor, picture.Height / factor, picture.Channels, {}};
  small.Pixels.reserve(size_t(small.Width) * size_t(small.Height) * size_t(small.Channels));
  for (int y = 0; y < small.Height; ++y)
    for (int x = 0; x < small.Width; ++x)
      for (int channel = 0; channel < small.Channels; ++channel) {
        int sum = 0;
        for (int i = 0; i < factor * factor; ++i) {
          const int row = y * factor + i / factor, column = x * factor + i % factor;
          sum += picture.Pixels[size_t((row * picture.Width + column) * picture.Channels + channel)];
        }
        small.Pixels.push_back(uint8_t(sum / (factor * factor)));
      }
  return small;
}
}  // namespace

Bytes ReadPhoto(const std::string& path, int largestSide) {
  if (path.empty()) return {};
  Bytes file = Files::Read(path).value_or(Bytes());
  const auto picture = DecodePicture(file);
  if (!picture) return {};
  const int side = std::max(picture->Width, picture->Height);
  if (side <= largestSide) return file;
  return EncodePicture(Shrink(*picture, (side + largestSide - 1) / largestSide), PictureFormat::Jpeg);
}
