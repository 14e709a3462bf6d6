#include <gmock/gmock.h>

#include "canvas/canvas_fixture.h"
#include "data/files.h"
#include "render/by_hand_fixture.h"
#include "render/counters.h"
#include "render/distance_bands.h"
#include "render/effects.h"
#include "render/gl.h"
#include "render/particles/particles.h"
#include "render/pass_times.h"
#include "render/render_fixture.h"
#include "text/world_text.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::Gt;
using testing::Lt;

namespace {
struct CameraTest : testing::Test, RenderFixture {};

// Keeps the first picture that it is given, and shows that from then on.
struct Freezer : Component, IImageEffect {
  void Apply(RenderTexture& source, const DrawTarget& destination) override {
    CommandList list;
    if (!Kept) {
      Kept = RenderTexture::Make({.Width = 100, .Height = 100});
      list.Blit(Handle<RenderTexture>(&source), Kept);
    }
    list.Blit(Kept, destination);
    list.Run();
  }
  Handle<RenderTexture> Kept;
};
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

TEST_F(CameraTest, PointsLandOnTheirPixels) {
  struct Case {
    const char* Name;
    bool IsOrthographic;
    Int2 Size;
    Rect Viewport;
    bool HasTarget;
    Vec2 Pixel;  // of the point 0.5, 0.5, 0
  };
  const Case cases[] = {
      {"orthographic", true, {160, 100}, {0, 0, 1, 1}, false, {105, 75}},
      {"perspective", false, {160, 100}, {0, 0, 1, 1}, false, {85, 55}},
      {"bars at the sides", true, {180, 90}, {1 / 18.0f, 0, 8 / 9.0f, 1}, false, {112.5f, 67.5f}},
      {"bars above and below", true, {120, 120}, {0, 0.125f, 1, 0.75f}, false, {82.5f, 82.5f}},
      {"texture", false, {200, 40}, {0, 0, 1, 1}, true, {102, 22}},
  };
  Put(Quad(0.15f), Paint(Red), {0.5f, 0.5f, 0});
  Eye->FieldOfView = 90;
  for (const Case& one : cases) {
    SCOPED_TRACE(one.Name);
    Eye->IsOrthographic = one.IsOrthographic;
    Eye->Viewport = one.Viewport;
    if (one.HasTarget) {
      Eye->SetTarget(RenderTexture::Make({.Width = one.Size.x, .Height = one.Size.y}));
    } else {
      Screen::SetSize(one.Size);
    }
    EXPECT_NEAR(glm::distance(Eye->WorldToScreen({0.5f, 0.5f, 0}), Vec3(one.Pixel, 5)), 0, 1e-3f);
    EXPECT_NEAR(glm::distance(Eye->ScreenToWorld(Vec3(one.Pixel, 5)), Vec3(0.5f, 0.5f, 0)), 0, 1e-3f);
    Frame();
    EXPECT_THAT(Pixel(one.HasTarget ? Eye->Target()->Pixels() : Screen::Read(), int(one.Pixel.x), int(one.Pixel.y)),
                ElementsAre(255, 0, 0, 255));
  }
}

TEST_F(CameraTest, ThePictureStaysWhileRoomsAreExchanged) {
  Quality::Samples = 4;
  Camera& over = Twin(1);
  over.Clear = ClearMode::Depth;
  over.Mask = LayerMask::Of(8);
  for (float scale : {1.0f, 0.5f}) {
    SCOPED_TRACE(scale);
    Quality::SetRenderScale(scale, scale);
    over.FollowsScale = false;
    MeshRenderer& room = Put(Quad(), Paint(Red));
    room.OwnObject().SetAngles({0, 0, 20});
    Frame();
    const Bytes before = Screen::Read().Pixels;

    DestroyLater(room.OwnObject());
    Eye->Clear = over.Clear = ClearMode::Nothing;
    for (int i = 0; i < 10; ++i) {  // at first they draw nothing over it, then they are off
      Eye->SetEnabled(i < 3);
      over.SetEnabled(i < 3);
      Frame();
      EXPECT_EQ(Screen::Read().Pixels, before) << i;
    }

    MeshRenderer& next = Put(Quad(0.2f), Paint(Green), {0.8f, 0.8f, 0});
    Eye->Clear = over.Clear = ClearMode::Depth;
    Eye->SetEnabled(true);
    over.SetEnabled(true);
    Frame();
    EXPECT_THAT(Pixel(32, 32), ElementsAre(255, 0, 0, 255));
    EXPECT_THAT(Pixel(57, 57), ElementsAre(0, 255, 0, 255));
    Eye->Clear = ClearMode::Color;
    Frame();
    EXPECT_THAT(Pixel(32, 32), ElementsAre(0, 0, 0, 0));
    DestroyNow(next.OwnObject());
  }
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
  Camera& over = Twin(1);
  over.Mask = LayerMask::Of(18);
  over.Clear = ClearMode::Depth;
  over.FollowsScale = false;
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

// The child's colours: the same bytes on a surface, in a mirror, an icon, a frozen picture and a file.
TEST_F(CameraTest, ColoursPassUnchanged) {
  Quality::Samples = 4;
  const auto same = ElementsAre(255, 128, 64, 255);
  MeshRenderer& thing = Put(Quad(), Paint({1, 128 / 255.0f, 64 / 255.0f, 1}), {-0.5f, 0, 0});
  Camera& camera = Twin(-1);
  Handle<Material> glass = Material::Make("mirror");
  Put(Quad(), glass, {0.5f, 0, 0});
  for (const TargetInfo& info : {TargetInfo{64, 64, 8}, {64, 64, 8, PixelFormat::HalfRgba}, {64, 64, 8, {}, 4}}) {
    camera.SetTarget(RenderTexture::Make(info));
    glass->Set("_MainTex", camera.Target());
    Frame();
    EXPECT_THAT(Pixel(8, 32), same);
    EXPECT_THAT(Pixel(56, 32), same);
    EXPECT_THAT(Pixel(camera.Target()->Pixels(), 56, 32), ElementsAre(255, 255, 255, 255));  // it cannot show itself
  }

  camera.SetEnabled(false);
  glass->Set("_MainTex", nullptr);
  const Picture icon = ByHand::CaptureIcon(camera, {thing}, {30, 30}, 2.5f).Colors;
  EXPECT_THAT(Pixel(icon, 8, 15), same);
  const std::array<int, 4> edge = Pixel(icon, 8, 7);  // half covered, and no darker for it
  EXPECT_THAT(edge, ElementsAre(Gt(252), AllOf(Gt(125), Lt(131)), AllOf(Gt(61), Lt(67)), AllOf(Gt(50), Lt(200))));

  Camera& frozen = Twin(100);
  frozen.Clear = ClearMode::Nothing;
  frozen.Mask = {0};
  frozen.OwnObject().AddComponent<Freezer>();
  Frame();
  thing.SetEnabled(false);
  Frame();
  std::optional<Picture> file = DecodePicture(EncodePicture(Screen::Read(), PictureFormat::Png));
  ASSERT_TRUE(file);
  EXPECT_THAT(Pixel(*file, 8, 32), same);
}

TEST_F(CameraTest, EffectsStayBetweenTheBars) {
  Quality::Samples = 4;
  Eye->Viewport = {0.25f, 0, 0.5f, 1};
  Eye->Background = Blue;
  Put(Quad(), Paint(Red), {0, 0.5f, 0});
  Eye->OwnObject().AddComponent<Blur>();
  for (float scale : {1.0f, 0.5f}) {
    SCOPED_TRACE(scale);
    Quality::SetRenderScale(scale, scale);
    Frame();
    EXPECT_THAT(Pixel(18, 63), ElementsAre(255, 0, 0, 255));
    EXPECT_THAT(Pixel(45, 0), ElementsAre(0, 0, 255, 255));
    EXPECT_THAT(Pixel(32, 33), ElementsAre(Gt(100), 0, Gt(30), 255));
    EXPECT_THAT(Pixel(12, 32), ElementsAre(0, 0, 0, 255));
  }
}

// Whichever is nearest lies on top, whatever it is made of; what a finger holds lies over them all.
TEST_F(CameraTest, PopupsSpritesTextsAndParticlesStackByDepth) {
  Canvas& popup = SceneObject::Create("Popup").AddComponent<Canvas>();
  popup.SetMode(CanvasMode::WorldSpace);
  CanvasFixture::Add<Image>("Card", popup.OwnObject(), {-500, -500, 1000, 1000}).SetTint(Red);
  SpriteRenderer& sprite = SceneObject::Create("Sprite").AddComponent<SpriteRenderer>();
  sprite.SetPicture(Sprite::Make(Texture::Make(100, 100)));
  sprite.Tint = Green;
  WorldText& text = SceneObject::Create("Text").AddComponent<WorldText>();
  text.SetText("I");
  text.CharacterSize = 8;
  text.Pivot = Alignment::MiddleCenter;
  text.OwnColor = Blue;
  ParticleSystem& puff = SceneObject::Create("Puff").AddComponent<ParticleSystem>();
  puff.SetMaterials({Material::Make("particle")});
  puff.InWorldSpace = false;
  puff.StartSize = 1, puff.StartSpeed = 0, puff.StartLife = 100;
  puff.Emit(1);

  const std::pair<Component*, std::array<int, 4>> all[] = {{&popup, {255, 0, 0, 255}},
                                                           {&sprite, {0, 255, 0, 255}},
                                                           {&text, {0, 0, 255, 255}},
                                                           {&puff, {255, 255, 255, 255}}};
  float z = 0;
  for (int round = 0; round < 2; ++round)
    for (const auto& [thing, color] : all) {
      thing->OwnObject().SetPosition({0, 0, z -= 0.1f});
      Frame();
      EXPECT_EQ(Pixel(32, 32), color);
    }

  Put(Quad(), Paint({1, 1, 0, 1}), {0, 0, 3}).OwnObject().SetLayer(18);
  Eye->Mask = LayerMask::AllBut(18);
  Camera& above = Twin(1);
  above.Mask = LayerMask::Of(18);
  above.Clear = ClearMode::Depth;
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(255, 255, 0, 255));
}

TEST_F(CameraTest, CountersTellOfTheLastFrameWhenFirstAsked) {
  Put(Quad(), Paint(Red));
  Frame();
  EXPECT_EQ(Counters::LastFrame("Draw Calls Count"), 1);
  EXPECT_EQ(Counters::LastFrame("Vertices Count"), 4);
  EXPECT_GE(Counters::LastFrame("Index Buffer Upload In Frame Bytes"), 12);
  Frame();
  EXPECT_EQ(Counters::LastFrame("Index Buffer Upload In Frame Bytes"), 0);
  EXPECT_FALSE(Counters::LastFrame("Mugs Count"));
}

TEST_F(CameraTest, EachPartOfTheDrawingTellsItsTime) {
  SceneObject& thing = Put(Quad(), Paint(Red)).OwnObject();
  const auto things = size_t(Pass::Things), effects = size_t(Pass::Effects);
  PassTimes::AsksDevice = true;
  for (int i = 0; i < 4; ++i) {  // by then the device has answered
    thing.SetPosition({0.1f * float(i), 0, 0});
    Frame(), Screen::Read();
  }
  PassTimes::AsksDevice = false;
  EXPECT_GT(PassTimes::Here[things], 0);
  EXPECT_GT(PassTimes::Here[effects], 0);
  EXPECT_EQ(PassTimes::OnDevice[things] > 0, Gl::Has("GL_EXT_disjoint_timer_query"));
}

TEST_F(CameraTest, AScreenshotIsTheFinishedFrameWithItsOverlays) {
  Put(Quad(), Paint(Red));
  CanvasFixture::Add<Image>("Card", CanvasFixture::MakeCanvas("Overlay")->OwnObject(), {0, 0, 8, 8}).SetTint(Green);
  Quality::SetRenderScale(0.5f, 0.5f);
  Screen::Save("shot.png");
  for (int i = 0; i < 4; ++i) Frame();
  const Picture file = DecodePicture(Files::Read(Files::Path(Folder::Persistent) + "/shot.png").value()).value();
  EXPECT_THAT(Pixel(file, 32, 32), ElementsAre(255, 0, 0, 255));
  EXPECT_THAT(Pixel(file, 7, 7), ElementsAre(0, 255, 0, 255));
  EXPECT_THAT(Pixel(file, 8, 8), ElementsAre(0, 0, 0, 255));
}

TEST_F(CameraTest, SpheresFallIntoBandsByTheirSurface) {
  std::vector<Sphere> spheres{{{0, 0, 0}, 2}, {{0, 0, 0}, 0.5f}, {{0, 0, 20}, 1}};
  DistanceBands bands;
  bands.From = Eye->OwnObject();
  bands.SetSpheres(&spheres, 3);
  bands.SetDistances({4, 12});
  std::vector<std::array<int, 3>> changes;
  bands.Changed.Add(&bands, [&](int sphere, int from, int to) { changes.push_back({sphere, from, to}); });
  Frame();
  spheres[2].Center.z = -4;
  std::array<int, 2> near{};
  EXPECT_EQ(bands.Indices(0, near), 2);
  EXPECT_THAT(near, ElementsAre(0, 2));
  Frame();
  Frame();
  EXPECT_THAT(changes, ElementsAre(ElementsAre(2, 2, 0)));
}
