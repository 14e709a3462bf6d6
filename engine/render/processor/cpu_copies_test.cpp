#include "render/processor/cpu_copies.h"

#include <gtest/gtest.h>

#include "render/gl.h"
#include "render/render_fixture.h"

struct CpuCopiesTest : testing::Test, RenderFixture {};

TEST_F(CpuCopiesTest, EnlargesLikeTheDriver) {
  if (!Gl::IsOnCpu()) GTEST_SKIP() << "another driver rounds in its own way";
  const Int2 part{37, 22};
  for (const Int2& size : {Int2(74, 44), Int2(61, 31), Int2(53, 37), Int2(37, 22), Int2(30, 50)}) {
    Picture picture{part.x, part.y, 4, Bytes(size_t(part.x * part.y * 4))};
    uint32_t random = 1;
    for (uint8_t& value : picture.Pixels) value = uint8_t((random = random * 1664525 + 1013904223) >> 24);
    const auto make = [](Int2 of) { return RenderTexture::Make({.Width = of.x, .Height = of.y}); };
    const Handle<RenderTexture> from = make(part), byDriver = make(size), byHand = make(size);
    Gl::BindTextureForChange(from->DeviceTexture());
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, part.x, part.y, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    Gl::BindTarget(byDriver->DeviceTarget());
    Gl::Stretch(from->DeviceSource(), part, size);
    CpuCopies().Enlarge(from->DeviceSource(), part, byHand->DeviceTexture(), size);
    EXPECT_TRUE(byHand->Pixels().Pixels == byDriver->Pixels().Pixels) << size.x << " x " << size.y;
  }
}
