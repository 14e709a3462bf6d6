#include <gmock/gmock.h>

#include "game/promotion/apps/bicubic_texture_2d_processor.h"
#include "object/error.h"

namespace {
// The red channel of a picture with these.
std::vector<int> Resized(int width, int height, const std::vector<int>& reds, Vec2 size) {
  Picture picture{width, height, 4, {}};
  for (const int red : reds) picture.Pixels.insert(picture.Pixels.end(), {uint8_t(red), 0, 0, 255});
  const Handle<Texture> texture = Texture::Make(width, height);
  texture->WrapMode = Wrap::Clamp;
  texture->SetPicture(picture);
  const Picture result = BicubicTexture2DProcessor{.Size = size}.Process(texture)->Pixels();
  std::vector<int> found;
  for (size_t i = 0; i < result.Pixels.size(); i += 4) found.push_back(result.Pixels[i]);
  return found;
}

TEST(BicubicTexture2DProcessor, IsHalfNearestPixelAndHalfSmoothed) {
  using testing::ElementsAre;
  EXPECT_THAT(Resized(1, 1, {100}, {2, 2}), ElementsAre(100, 100, 100, 100));
  // In its own size each pixel meets the corner between it and the one before.
  EXPECT_THAT(Resized(4, 1, {0, 0, 200, 200}, {4, 1}), ElementsAre(0, 0, 150, 200));
  // Not square: the row above begins after two pixels.
  EXPECT_THAT(Resized(2, 4, {0, 0, 0, 0, 200, 200, 200, 200}, {1, 2}), ElementsAre(0, 150));
}

TEST(BicubicTexture2DProcessor, WantsATextureAndASize) {
  EXPECT_THROW(BicubicTexture2DProcessor{}.Process({}), ArgumentError);
  EXPECT_FALSE(BicubicTexture2DProcessor{}.Process(Texture::Make(2, 2)));
}
}  // namespace
