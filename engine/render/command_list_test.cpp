#include <gmock/gmock.h>

#include "render/by_hand_fixture.h"
#include "render/render_fixture.h"

using testing::ElementsAre;

namespace {
struct CommandListTest : testing::Test, RenderFixture {};

// Asks after a render whether the camera's depth serves another target.
struct DepthTester : Component, ICameraListener {
  void OnAfterRender() override {
    const Rect pixels = OwnObject().GetComponent<Camera>()->PixelRect();
    Handle<RenderTexture> answer =
        RenderTexture::Temporary({.Width = int(pixels.Width), .Height = int(pixels.Height), .Format = PixelFormat::R8});
    CommandList list;
    list.SetTarget(answer, DrawTarget());
    list.Clear(Color{0, 0, 0, 0});
    list.Draw(FullScreenQuad(), Mat4(1), Material::Make("depth_test"));
    list.Run();
    Red = answer->Pixels().Pixels[0];
  }
  int Red = -1;
};
}  // namespace

TEST_F(CommandListTest, OutlinesGoAroundWhatIsVisible) {
  struct Case {
    const char* Name;
    Int2 Size;
    int Samples;
    float Scale;
    Rect Viewport{0, 0, 1, 1};
  };
  const Case cases[] = {
      {"plain", {256, 256}, 1, 1},
      {"samples", {256, 256}, 4, 1},
      {"scaled", {256, 256}, 4, 0.5f},
      {"resized", {320, 300}, 4, 1},
      {"and back", {256, 256}, 4, 1},
      {"between bars", {384, 256}, 4, 1, {0.125f, 0, 0.75f, 1}},
      {"scaled between bars", {256, 512}, 4, 0.5f, {0, 0.25f, 1, 0.5f}},
  };
  Eye->Background = {0, 0, 0, 1};
  MeshRenderer& doll = Put(Quad(), Paint(Red));
  Put(Quad(0.7f), Paint(Green), {0.7f, 0, -1});  // a table before its right half
  DepthTester& tester = Eye->OwnObject().AddComponent<DepthTester>();
  for (const Case& one : cases) {
    SCOPED_TRACE(one.Name);
    Screen::SetSize(one.Size);
    Quality::Samples = one.Samples;
    Quality::SetRenderScale(one.Scale, one.Scale);
    Eye->Viewport = one.Viewport;
    const std::shared_ptr<CommandList> list = ByHand::Outline(*Eye, {doll}, Blue, Blue);
    Eye->Attach(CameraMoment::AfterTransparent, list);
    Frame();
    Frame();
    Eye->Detach(CameraMoment::AfterTransparent, list);
    const Picture picture = Screen::Read();
    auto at = [&](float x, float y) {
      Vec3 pixel = Eye->WorldToScreen({x, y, 0});
      return Pixel(picture, int(pixel.x), int(pixel.y));
    };
    EXPECT_GT(at(-0.51f, 0)[2], 200);                         // beside it
    EXPECT_GT(at(-0.25f, 0.51f)[2], 200);                     // above it
    EXPECT_THAT(at(-0.48f, 0), ElementsAre(255, 0, 0, 255));  // not over it
    EXPECT_THAT(at(-0.6f, 0), ElementsAre(0, 0, 0, 255));
    for (Vec2 hidden : {Vec2(0.25f, 0), Vec2(0.25f, 0.51f), Vec2(0.51f, 0), Vec2(0.98f, 0.6f)})
      EXPECT_THAT(at(hidden.x, hidden.y), ElementsAre(0, 255, 0, 255)) << hidden.x;
    EXPECT_THAT(at(0, 0.995f), ElementsAre(0, 0, 0, 255));
    int soft = 0;
    for (float x = -0.6f; x < -0.5f; x += 0.008f) soft += at(x, 0)[2] > 10 && at(x, 0)[2] < 245;
    EXPECT_GE(soft, 2);
    EXPECT_EQ(tester.Red, 255);
  }
}

TEST_F(CommandListTest, GarmentsUnwrapIntoTheirTexture) {
  Quality::SkippedMips = 1;
  Handle<Texture> marks = Texture::Make(2, 2), dot = Texture::Make(1, 1);
  marks->SetPicture({2, 2, 4, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255}});
  marks->FilterMode = Filter::Point;
  dot->SetPicture({1, 1, 4, {255, 255, 0, 255}});
  Handle<Material> cloth = Material::Make("garment"), sticker = Material::Make("sticker");
  cloth->Set("_MainTex", marks);
  sticker->Set("_MainTex", dot);
  sticker->SetTiling("_MainTex", {8, 8}, {0.75f, 0.25f});
  Handle<Mesh> back = Quad();  // it lies mirrored in the middle of its texture, and has baked shade
  back->SetUvs(0, {{0.875f, 0.125f}, {0.875f, 0.875f}, {0.125f, 0.875f}, {0.125f, 0.125f}});
  back->SetColors(std::vector<Color>(4, {0.5f, 0.5f, 0.5f, 0.5f}));
  Handle<RenderTexture> texture = RenderTexture::Make({.Width = 64, .Height = 64, .Mips = true});
  ByHand::Unwrap(texture, back, {cloth, sticker});

  Handle<Texture> copy = Texture::Make(64, 64);
  RenderTexture::SetActive(texture);
  RenderTexture::ReadActive(*copy);
  RenderTexture::SetActive({});
  const Picture file = DecodePicture(EncodePicture(copy->Pixels(), PictureFormat::Png)).value();
  EXPECT_THAT(Pixel(file, 12, 12), ElementsAre(255, 0, 0, 255));
  EXPECT_THAT(Pixel(file, 38, 12), ElementsAre(0, 255, 0, 255));
  EXPECT_THAT(Pixel(file, 12, 52), ElementsAre(0, 0, 255, 255));
  EXPECT_THAT(Pixel(file, 48, 16), ElementsAre(255, 255, 0, 255));
  EXPECT_THAT(Pixel(file, 2, 2), ElementsAre(255, 0, 0, 0));  // beside the piece: no dark seam
  EXPECT_FALSE(cloth->HasKeyword("_UNWRAP_ENABLED"));
  EXPECT_EQ(Shaders::Global("_Cull")->Get<float>(), 2);

  Handle<Material> worn = Material::Make("unlit");
  worn->Set("_MainTex", texture);
  Put(Quad(0.25f), worn);
  Frame();
  EXPECT_THAT(Pixel(28, 36), ElementsAre(0, 0, 255, 255));  // from its mips
}

TEST_F(CommandListTest, ListsSkipTheDeadAndClearOnlyTheirCamerasPart) {
  Eye->Viewport = {0.25f, 0, 0.5f, 1};
  Eye->Mask = {0};
  MeshRenderer &dead = Put(Quad(), Paint(Red)), &bare = Put(Quad(0.2f), nullptr);
  const Handle<Material> paint = Paint(Red);
  auto list = std::make_shared<CommandList>();
  list->Clear(Blue);
  list->Draw(dead, paint);
  list->Draw(bare, paint);
  Eye->Attach(CameraMoment::First, list);
  DestroyNow(dead.OwnObject());
  paint->Set("_Color", Green);
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(0, 255, 0, 255));
  EXPECT_THAT(Pixel(32, 44), ElementsAre(0, 0, 255, 255));
  EXPECT_THAT(Pixel(4, 32), ElementsAre(0, 0, 0, 255));
}
