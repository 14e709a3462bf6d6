#pragma once
// BicubicTexture2DProcessor: a fetched picture in another size, half of it smoothed, half as its nearest pixels are.
//
//   const Handle<Texture> small = BicubicTexture2DProcessor{.Size = {128, 128}}.Process(icon);
#include "render/texture.h"

struct BicubicTexture2DProcessor {
  Vec2 Size{0, 0};  // of the result, in pixels

  Handle<Texture> Process(const Handle<Texture>& texture) const;  // none for a size below one pixel
};
