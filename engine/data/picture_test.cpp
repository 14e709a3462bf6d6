#include "data/picture.h"

#include <gtest/gtest.h>

#include <cstdlib>

#include "data/files.h"
#include "loop/session.h"
#include "object/error.h"

namespace {
// A red lowest row, colours under zero alpha above it.
Picture Sample(int channels) {
  Picture picture{5, 3, channels, Bytes(size_t(15 * channels))};
  for (size_t i = 0; i < picture.Pixels.size(); ++i) picture.Pixels[i] = uint8_t(i * 7);
  if (channels == 4)
    for (size_t i = 0; i < 15; ++i) picture.Pixels[i * 4 + 3] = i < 5 ? 255 : 0;
  return picture;
}

// What an outside program finds in the picture's top left corner.
std::string OutsideTopLeft(const Bytes& file, const char* name) {
  const std::string path = Files::Path(Folder::Cache) + "/" + name, out = path + ".raw";
  Files::Write(path, file);
  if (std::system(("ffmpeg -loglevel error -i " + path + " -f rawvideo -pix_fmt rgba " + out).c_str())) return "unread";
  const Bytes raw = *Files::Read(out);
  return std::to_string(raw[0]) + " " + std::to_string(raw[1]) + " " + std::to_string(raw[2]);
}
}  // namespace

TEST(Picture, PngReturnsByteForByte) {
  for (int channels : {1, 4}) {
    const Picture picture = Sample(channels);
    const Bytes file = EncodePicture(picture, PictureFormat::Png);
    const auto read = DecodePicture(file);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Channels, channels);
    EXPECT_EQ(read->Width, 5);
    EXPECT_EQ(read->Pixels, picture.Pixels);
    for (size_t length = 0; length < file.size() - 12; ++length)  // the end mark may be missing
      EXPECT_FALSE(DecodePicture({file.data(), length})) << length;
  }
}

TEST(Picture, StandsUprightInOtherPrograms) {
  Session session;
  const Picture picture = Sample(4);
  const uint8_t* corner = &picture.Pixels[2 * 5 * 4];
  const std::string expected =
      std::to_string(corner[0]) + " " + std::to_string(corner[1]) + " " + std::to_string(corner[2]);
  EXPECT_EQ(OutsideTopLeft(EncodePicture(picture, PictureFormat::Png), "a.png"), expected);
  EXPECT_EQ(OutsideTopLeft(EncodePicture(picture, PictureFormat::Tga), "a.tga"), expected);
  EXPECT_EQ(OutsideTopLeft(EncodePicture(picture, PictureFormat::Exr), "a.exr"), expected);
}

TEST(Picture, Jpeg) {
  Picture picture{64, 32, 4, Bytes(64 * 32 * 4, 255)};
  for (size_t i = 0; i < 64 * 16; ++i) picture.Pixels[i * 4 + 1] = picture.Pixels[i * 4 + 2] = 0;  // lower half red
  const Bytes file = EncodePicture(picture, PictureFormat::Jpeg);
  const auto read = DecodePicture(file);
  ASSERT_TRUE(read);
  EXPECT_LT(read->Pixels[1], 20);
  EXPECT_GT(read->Pixels[read->Pixels.size() - 3], 235);
  EXPECT_FALSE(DecodePicture({file.data(), file.size() / 2}));
  EXPECT_EQ(DecodePicture(EncodePicture({8, 8, 1, Bytes(64, 9)}, PictureFormat::Jpeg))->Channels, 1);
}

TEST(Picture, RefusesWhatIsTooLargeOrWrong) {
  Bytes file = EncodePicture(Sample(4), PictureFormat::Png);
  EXPECT_FALSE(DecodePicture(AsBytes("GIF89a")));
  EXPECT_FALSE(DecodePicture(EncodePicture({1, 1, 1, {0}}, PictureFormat::Tga)));
  EXPECT_THROW(EncodePicture({5, 5, 4, Bytes(3)}, PictureFormat::Png), ArgumentError);
  EXPECT_THROW(EncodePicture({8193, 1, 1, Bytes(8193)}, PictureFormat::Png), ArgumentError);
}
