#include <gmock/gmock.h>

#include "render/command_list.h"
#include "render/render_fixture.h"

using testing::ElementsAre;

namespace {
struct CameraTest : testing::Test, RenderFixture {};
constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};
}  // namespace

TEST_F(CameraTest, ScreenAndWorldPointsAgree) {
  SceneObject& object = SceneObject::Create("Camera");
  object.SetPosition({1, 2, 3});
  object.SetAngles({10, 40, 5});
  Camera& camera = object.AddComponent<Camera>();
  Handle<RenderTexture> target = RenderTexture::Make({.Width = 300, .Height = 100});
  struct Case {
    const char* Name;
    std::function<void()> Prepare;
  };
  const Case cases[] = {
      {"perspective", [] {}},
      {"orthographic", [&] { camera.IsOrthographic = true; }},
      {"letterbox",
       [&] {
         camera.IsOrthographic = false, camera.Viewport = {0, 0.25f, 1, 0.5f};
       }},
      {"texture", [&] { camera.SetTarget(target); }},
      {"off centre",
       [&] {
         Mat4 projection = camera.Projection();
         projection[2][0] = 0.3f, projection[2][1] = -0.2f;
         camera.SetProjection(projection);
       }},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.Name);
    one.Prepare();
    for (Vec3 seen : {Vec3(0.2f, 0.7f, 4), Vec3(0.9f, 0.1f, 0.5f), Vec3(0.5f, 0.5f, 100)}) {
      Vec3 world = camera.ViewportToWorld(seen);
      EXPECT_NEAR(glm::distance(camera.WorldToViewport(world), seen), 0, 2e-3f * seen.z);
      Vec3 screen = camera.WorldToScreen(world);
      Rect pixels = camera.PixelRect();
      EXPECT_NEAR(screen.x, pixels.X + seen.x * pixels.Width, 0.1f);
      EXPECT_NEAR(screen.z, seen.z, 1e-3f * seen.z);
      EXPECT_NEAR(glm::distance(camera.ScreenToWorld(screen), world), 0, 2e-3f * seen.z);
      Ray ray = camera.ScreenRay(Vec2(screen));
      EXPECT_NEAR(glm::length(glm::cross(ray.Direction, world - ray.Origin)), 0, 2e-3f * seen.z);
    }
  }
  EXPECT_EQ(camera.PixelRect(), (Rect{0, 25, 300, 50}));
  EXPECT_FLOAT_EQ(camera.Aspect(), 6);
  camera.SetAspect(2);
  camera.SetTarget(nullptr);
  EXPECT_FLOAT_EQ(camera.Aspect(), 2);
}

TEST_F(CameraTest, ThePictureStaysWhileNoCameraClearsIt) {
  MeshRenderer& thing = Put(Quad(), Paint(Red));
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(255, 0, 0, 255));
  Bytes before = Screen::Read().Pixels;

  Eye->SetEnabled(false);
  thing.SetEnabled(false);
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_EQ(Screen::Read().Pixels, before);

  Eye->Clear = ClearMode::Depth;  // draws over the old picture
  Eye->SetEnabled(true);
  Put(Quad(0.2f), Paint(Green), {0.8f, 0.8f, 0});
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(255, 0, 0, 255));
  EXPECT_THAT(Pixel(57, 57), ElementsAre(0, 255, 0, 255));

  Eye->Clear = ClearMode::Color;
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(0, 0, 0, 0));
}

TEST_F(CameraTest, CamerasDrawByDepthAndBlackenTheBarsBeside) {
  Eye->Background = Red;
  Eye->Viewport = {0.25f, 0, 0.5f, 1};
  Camera& second = SceneObject::Create("Second").AddComponent<Camera>();
  second.Depth = 1;
  second.Background = Blue;
  second.Viewport = {0.5f, 0.5f, 0.25f, 0.25f};
  Frame();
  EXPECT_THAT(Pixel(2, 2), ElementsAre(0, 0, 0, 255));
  EXPECT_THAT(Pixel(20, 10), ElementsAre(255, 0, 0, 255));
  EXPECT_THAT(Pixel(40, 40), ElementsAre(0, 0, 255, 255));
  second.Depth = -1;
  Frame();
  EXPECT_THAT(Pixel(40, 40), ElementsAre(255, 0, 0, 255));
}

// Shrunken, enlarged, and drawn over by a camera that does not follow the scale.
TEST_F(CameraTest, RenderScaleKeepsThePictureInPlace) {
  Put(Quad(), Paint(Red));
  MeshRenderer& lifted = Put(Quad(0.1f), Paint(Blue), {0.7f, 0.7f, 0});
  lifted.OwnObject().SetLayer(18);
  Eye->Mask = LayerMask::AllBut(18);
  Camera& over = SceneObject::Create("Over").AddComponent<Camera>();
  over.CopyFrom(*Eye);
  over.OwnObject().SetPosition(Eye->OwnObject().Position());
  over.Mask = LayerMask::Of(18);
  over.Clear = ClearMode::Depth;
  over.FollowsScale = false;
  over.Depth = 1;
  for (float scale : {1.0f, 0.5f}) {
    Quality::SetRenderScale(scale, scale);
    Frame();
    EXPECT_THAT(Pixel(20, 44), ElementsAre(255, 0, 0, 255));
    EXPECT_THAT(Pixel(12, 12), ElementsAre(0, 0, 0, 0));
    EXPECT_THAT(Pixel(54, 54), ElementsAre(0, 0, 255, 255));
  }
  over.SetEnabled(false);
  Frame();
  EXPECT_THAT(Pixel(20, 44), ElementsAre(255, 0, 0, 255));
  EXPECT_THAT(Pixel(12, 12), ElementsAre(0, 0, 0, 0));
  EXPECT_EQ(Eye->ScaledPixelSize(), Int2(32, 32));
}

// An icon taken within a frame leaves the room's picture as it was.
TEST_F(CameraTest, RenderInsideACallSeesNow) {
  MeshRenderer& thing = Put(Quad(), Paint(Red));
  Frame();
  Bytes before = Screen::Read().Pixels;
  Camera& icon = SceneObject::Create("Icon").AddComponent<Camera>();
  icon.CopyFrom(*Eye);
  icon.OwnObject().SetPosition(Eye->OwnObject().Position());
  icon.SetEnabled(false);
  icon.SetTarget(RenderTexture::Temporary({.Width = 64, .Height = 64, .DepthBits = 24}));
  thing.OwnObject().SetPosition({-0.5f, 0, 0});
  icon.Render();
  EXPECT_THAT(Pixel(icon.Target()->Pixels(), 4, 32), ElementsAre(255, 0, 0, 255));
  EXPECT_THAT(Pixel(icon.Target()->Pixels(), 40, 32), ElementsAre(0, 0, 0, 0));
  thing.OwnObject().SetPosition({0, 0, 0});
  Frame();
  EXPECT_EQ(Screen::Read().Pixels, before);
}

// The child's colours: the same bytes on a surface, in a mirror, in a read-back and after blending.
TEST_F(CameraTest, ColoursPassUnchanged) {
  const Color orange{1, 128 / 255.0f, 64 / 255.0f, 1};
  const auto same = ElementsAre(255, 128, 64, 255);
  Put(Quad(), Paint(orange), {-0.5f, 0, 0});
  Handle<RenderTexture> mirror = RenderTexture::Make({.Width = 64, .Height = 64, .DepthBits = 8});
  Camera& camera = SceneObject::Create("Mirror").AddComponent<Camera>();
  camera.CopyFrom(*Eye);
  camera.OwnObject().SetPosition(Eye->OwnObject().Position());
  camera.SetTarget(mirror);
  camera.Depth = -1;
  Handle<Material> glass = Material::Make("unlit");
  glass->Set("_MainTex", mirror);
  Put(Quad(), glass, {0.5f, 0, 0});
  Frame();
  EXPECT_THAT(Pixel(8, 32), same);
  EXPECT_THAT(Pixel(40, 32), same);
  std::optional<Picture> file = DecodePicture(EncodePicture(Screen::Read(), PictureFormat::Png));
  ASSERT_TRUE(file);
  EXPECT_THAT(Pixel(*file, 8, 32), same);
}
