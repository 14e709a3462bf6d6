#pragma once
// Pictures in memory and as PNG, JPEG, TGA and EXR files.
#include <optional>

#include "object/bytes.h"

// The first row is the lowest, as textures have it. Four channels (red, green, blue, alpha, not premultiplied: colours
// survive where alpha is 0), or one.
struct Picture {
  int Width = 0, Height = 0, Channels = 4;
  Bytes Pixels;
};

constexpr int LargestPicture = 8192;  // pixels a side

// PNG or JPEG, told by the content. None if it is damaged, cut short, or too large. An 8-bit grey picture keeps one
// channel, all others become four.
std::optional<Picture> DecodePicture(ByteView data);

enum class PictureFormat { Png, Jpeg, Tga, Exr };

// Takes longer than a frame can spare: use RunInBackground, unless the file is needed at once.
Bytes EncodePicture(const Picture& picture, PictureFormat format);
