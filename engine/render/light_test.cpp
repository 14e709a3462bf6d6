#include "render/light.h"

#include <random>

#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "canvas/canvas_fixture.h"
#include "render/by_hand_fixture.h"
#include "render/effects.h"
#include "render/frame/world.h"
#include "render/loose_model.h"
#include "render/painter.h"
#include "render/render_fixture.h"
#include "scene/scenes.h"

namespace {
struct LightTest : testing::Test, RenderFixture {
  static Light& Sun(Vec3 angles, Color tint = White) {
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    sun.Kind = LightKind::Directional;
    sun.Shadow = ShadowKind::Soft;
    sun.Tint = tint;
    sun.OwnObject().SetAngles(angles);
    return sun;
  }
  // The sun shines from the left: the shadow of what floats 0.5 before the wall falls 0.5 to its right.
  static MeshRenderer& PropBeforeWall() {
    Sun({0, 45, 0});
    Put(Quad(2), Paint(White, "surface")).CastsShadows = false;
    return Put(Quad(0.15f), Paint(Red, "surface"), {-0.5f, 0, -0.5f});
  }
  static int Brightness(int x, int y = 32) {
    Frame();
    return Pixel(x, y)[1];
  }
};
}  // namespace

TEST_F(LightTest, NothingAtRestIsDrawnIntoTheShadowAgain) {
  MeshRenderer& prop = PropBeforeWall();
  Camera &screens = Twin(1), &mirror = Twin(-1);
  screens.OwnObject().SetPosition({0, 0, -100});
  screens.Clear = ClearMode::Depth;
  screens.Mask = LayerMask::Of(8);
  mirror.SetTarget(RenderTexture::Make({.Width = 16, .Height = 16, .DepthBits = 8}));
  mirror.OwnObject().SetAngles({0, 10, 0});
  Put(Quad(0.1f), Paint(Red, "surface"), {-0.5f, 0.7f, -0.5f});
  Frame();
  Frame();
  EXPECT_EQ(Painter::Get().Frame.ShadowDraws, 0);
  for (int step = 1; step <= 3; ++step) {
    prop.OwnObject().SetPosition({-0.5f, 0.02f * float(step), -0.5f});
    Frame();
  }
  EXPECT_EQ(Painter::Get().Frame.ShadowDraws, 2);  // the prop, for the screen and the mirror
  for (int i = 0; i < 15; ++i) Frame();
  EXPECT_EQ(Painter::Get().Frame.ShadowDraws, 0);
}

TEST_F(LightTest, WhatComesAndGoesLeavesTheShadowAsIfItWereDrawnAnew) {
  if (!Gl::Has("GL_NV_read_depth")) GTEST_SKIP() << "the device does not show its depths";
  constexpr int side = 10;
  Sun({30, 45, 0});
  std::vector<MeshRenderer*> things;
  for (int i = 0; i < side * side; ++i)
    things.push_back(&Put(Quad(0.12f), Paint(Red, "surface"),
                          {float(i % side) * 0.2f - 0.9f, float(i / side) * 0.2f - 0.9f, float(i % 7) * 0.1f}));
  const auto depths = [&] {
    Frame();
    const ViewLight light =
        RenderWorld::Get().LightFor(*Eye, {Eye->View(), Eye->Projection(), Eye->OwnObject().Position()});
    return Gl::ReadDepths(light.ShadowTarget, light.ShadowSize());
  };
  for (int i = 0; i < 15; ++i) Frame();
  std::mt19937 random(7);
  for (int step = 0; step < 30; ++step) {
    MeshRenderer& thing = *things[random() % (side - 2) + 1 + side * (random() % (side - 2) + 1)];  // none at the edge
    SceneObject& object = thing.OwnObject();
    step % 3 == 0 ? object.SetPosition(object.Position() + Vec3(0.03f, -0.02f, 0)) : object.SetActive(step % 2 == 0);
    Frame();
    EXPECT_LT(Painter::Get().Frame.ShadowDraws, 30) << "all is drawn for one of them";
    for (int i = 0; i < 12; ++i) Frame();  // it comes to rest
    const std::vector<uint16_t> kept = depths();
    const int resolution = std::exchange(Quality::Shadow.Resolution, 0);
    depths();
    Quality::Shadow.Resolution = resolution;
    ASSERT_TRUE(kept == depths()) << "after step " << step;
  }
}

// Where a view glides to, the shadow map must cover other things: they are drawn over several frames, and in time.
TEST_F(LightTest, AGlidingViewMeetsItsShadowsReady) {
  constexpr int steps = 80;
  Quality::Samples = 0;
  Camera& aboveTrays =
      Twin(1);  // it shares the map, and at these distances it is the one that finds the next one ready
  aboveTrays.Clear = ClearMode::Depth;
  aboveTrays.Mask = LayerMask::Of(18);
  Sun({0, 45, 0});
  Put(Quad(20), Paint(White, "surface")).CastsShadows = false;
  for (int i = 0; i < 300; ++i)
    Put(Quad(0.06f), Paint(Red, "surface"), {float(i / 4) * 0.3f - 3, float(i % 4) * 0.3f - 0.45f, -0.5f});
  const auto look = [&](int step) {
    for (Camera* camera : {Eye.Get(), &aboveTrays}) camera->OwnObject().SetPosition({float(step) * 0.07f, 0, -5});
    Frame();
    return Screen::Read();
  };
  for (int i = 0; i < 15; ++i) look(0);
  std::vector<Picture> gliding;
  for (int step = 0; step < steps; ++step) {
    gliding.push_back(look(step));
    EXPECT_LT(Painter::Get().Frame.ShadowDraws, 60) << "at step " << step;
  }
  for (int step = 0; step < steps; ++step) {
    Quality::Shadow.Resolution = 0;
    look(step);
    Quality::Shadow.Resolution = 1;  // all is drawn anew
    const Picture exact = look(step), &seen = gliding[size_t(step)];
    int wrong = 0;
    for (size_t i = 0; i < exact.Pixels.size(); i += 4) wrong += std::abs(exact.Pixels[i] - seen.Pixels[i]) > 20;
    EXPECT_LT(wrong, 64 * 64 / 50) << "at step " << step;
  }
}

TEST_F(LightTest, ShadowsChangeInTheSameFrame) {
  MeshRenderer& prop = PropBeforeWall();
  SceneObject& object = prop.OwnObject();
  Eye->Mask = LayerMask::Of(0);
  Camera& aboveTrays = Twin(1);
  aboveTrays.Clear = ClearMode::Depth;
  aboveTrays.Mask = LayerMask::Of(18);
  Put(Quad(0.1f), Paint(Red, "surface"), {-0.5f, 0.7f, -0.5f});  // the map is never empty
  const int lit = Brightness(56);
  struct Case {
    const char* Name;
    std::function<void()> Change;
    bool IsDark;
  };
  const Case cases[] = {
      {"dragged away",
       [&] {
         object.SetPosition({-0.5f, -0.5f, -0.5f});
       },
       false},
      {"and back",
       [&] {
         object.SetPosition({-0.5f, 0, -0.5f});
       },
       true},
      {"hidden", [&] { object.SetLayer(9); }, false},
      {"lifted", [&] { object.SetLayer(18); }, true},
      {"told not to", [&] { prop.CastsShadows = false; }, false},
      {"told to", [&] { prop.CastsShadows = true; }, true},
      {"switched off", [&] { object.SetActive(false); }, false},
      {"switched on", [&] { object.SetActive(true); }, true},
      {"reshaped", [&] { prop.GetMesh()->SetVertices(Quad(0.001f)->Vertices()); }, false},
      {"another mesh", [&] { prop.SetMesh(Quad(0.15f)); }, true},
      {"destroyed", [&] { DestroyNow(object); }, false},
  };
  for (const Case& one : cases) {
    one.Change();
    const int shown = Brightness(32);
    EXPECT_TRUE(one.IsDark ? shown < lit - 12 : std::abs(shown - lit) <= 2)
        << one.Name << ": " << shown << " of " << lit;
    for (int i = 0; i < 12; ++i) Frame();  // it comes to rest
  }
}

TEST_F(LightTest, AnIconTakenInATapHasItsOwnLightAndLeavesTheRoomAlone) {
  PropBeforeWall();
  SceneObject& doll = LoadLooseModel("assets/dolls/glacia/glacia.glb");
  doll.SetPosition({0.3f, -0.9f, -0.5f});
  const Scene room = Scenes::Active(), studio = Scenes::Create("Studio");
  Scenes::SetActive(studio);
  Sun({0, 0, 0}, Red);
  SceneObject::Create("Dark").AddComponent<AmbientLight>().Intensity = 0;
  Scenes::SetActive(room);
  Camera& camera = Twin(0);
  camera.SetEnabled(false);
  camera.OwnObject().SetPosition({100, 0.5f, -5});

  SceneObject& events = SceneObject::Create("Events");
  events.AddComponent<PointerModule>();
  events.AddComponent<EventSystem>();
  SceneObject& sheet = CanvasFixture::MakeCanvas("Sheet")->OwnObject();
  SceneObject& button = CanvasFixture::Add<Image>("Done", sheet, {0, 0, 8, 8}).OwnObject();
  Picture icon;
  button.AddComponent<Button>().Clicked.Add(&button, [&] {
    const Pose pose = doll.WorldPose();
    SceneObject& root = *doll.Find("Root_skn");
    doll.SetPosition({100, 0, 0});
    const Pose rest = root.LocalPose();
    root.SetPosition(root.Position() + Vec3(0.5f, 0, 0));
    Scenes::SetActive(studio);
    icon = ByHand::CaptureIcon(camera, doll.GetAllBelow<Renderer>(), {32, 32}).Colors;
    Scenes::SetActive(room);
    root.SetLocalPose(rest);
    doll.SetWorldPose(pose);
  });
  Frame();
  auto aboveButton = [] {
    const Bytes all = Screen::Read().Pixels;
    return Bytes(all.begin() + 8 * 64 * 4, all.end());
  };
  const Bytes before = aboveButton();
  CanvasFixture::Tap({4, 4});

  ASSERT_EQ(icon.Width, 32);
  EXPECT_EQ(Pixel(icon, 16, 12)[3], 0);
  const std::array<int, 4> back = Pixel(icon, 24, 18);
  EXPECT_EQ(back[3], 255);
  EXPECT_GT(back[0], back[2] + 40);  // a blue penguin in red light
  EXPECT_EQ(aboveButton(), before);
}

// A lamp over a table: bright below, nothing beyond its range, and no more lamps on one thing than the device can
// afford.
TEST_F(LightTest, LampsReachWhatIsNear) {
  Put(Quad(0.2f), Paint(White, "surface"), {-0.5f, 0, 0});
  Put(Quad(0.2f), Paint(White, "surface"), {0.5f, 0, 0});
  SceneObject::Create("Night").AddComponent<AmbientLight>().Intensity = 0.05f;
  const int dark = Brightness(16);
  Light& lamp = SceneObject::Create("Lamp").AddComponent<Light>();
  lamp.Range = 0.6f;
  lamp.Tint = {0.5f, 1, 0.5f, 1};
  lamp.OwnObject().SetPosition({-0.5f, 0, -0.2f});
  Light& beacon = SceneObject::Create("Bright, but out of reach").AddComponent<Light>();
  beacon.Range = 1;
  beacon.Intensity = 1000;
  beacon.OwnObject().SetPosition({0, 0, -2});
  Quality::PixelLights = 1;
  EXPECT_GT(Brightness(16), dark + 15);  // worked out at the corners, which are further away than the middle
  EXPECT_GT(Pixel(16, 32)[1], Pixel(16, 32)[2] + 5);
  EXPECT_EQ(Brightness(48), dark);
  Quality::PixelLights = 0;
  EXPECT_EQ(Brightness(16), dark);
}

TEST_F(LightTest, HarmonicsKeepTheirMeasure) {
  Harmonics light;
  light.AddLight({0, 3, 0}, White, 1);
  EXPECT_NEAR(light.At({0, 1, 0}).x, 1.0625f, 1e-4f);
  EXPECT_NEAR(light.At({0, -1, 0}).x, 0.0625f, 1e-4f);
  Harmonics slanted;
  slanted.AddLight({1, 2, -2}, White, 1);
  EXPECT_NEAR(slanted.At(Vec3(1, 2, -2) / 3.0f).y, 1.0625f, 1e-4f);
  EXPECT_NEAR(slanted.At(Vec3(2, 1, 2) / 3.0f).y, 0.25f - 0.15625f, 1e-4f);  // across
}

TEST_F(LightTest, ProbesLightWhatIsNearThem) {
  MeshRenderer& thing = Put(Quad(), Paint(White, "surface"));
  const int ambient = Brightness(32);
  SceneObject &near = SceneObject::Create("Cellar"), &far = SceneObject::Create("Garden");
  near.AddComponent<LightProbe>().Around = LightAround{.Intensity = 0.1f};
  far.AddComponent<LightProbe>().Light.AddLight({0, 0, -1}, White, 3);
  far.SetPosition({3, 0, 0});
  Lighting::RebuildProbes();
  EXPECT_LT(Brightness(32), ambient - 60);
  thing.ProbeAnchor = far;
  EXPECT_GT(Brightness(32), ambient + 10);
  Lighting::SetProbes({{}, {}});
  EXPECT_EQ(Brightness(32), 0);
  thing.UsesProbes = false;
  EXPECT_EQ(Brightness(32), ambient);
}

TEST_F(LightTest, ScenesAppendTheirLightmaps) {
  Handle<Mesh> wall = Quad();
  wall->SetUvs(1, wall->Uvs(0));
  MeshRenderer& thing = Put(wall, Paint(White, "surface"));
  const int plain = Brightness(32);
  Handle<Texture> shade = Texture::Make(2, 1);
  shade->SetPicture({2, 1, 1, {60, 186}});
  shade->FilterMode = Filter::Point;
  Lighting::Lightmaps().push_back({Texture::Make(1, 1)});  // of an earlier room
  thing.Lightmap = 0;
  thing.OwnObject().SetActive(false);
  thing.OwnObject().AddComponent<SceneLightmaps>().Maps = {{shade}};
  thing.OwnObject().SetActive(true);
  EXPECT_EQ(thing.Lightmap, 1);
  EXPECT_LT(Brightness(24), plain - 60);
  EXPECT_NEAR(Brightness(40), plain, 2);
  thing.LightmapPlace = {0.5f, 1, 0, 0};
  EXPECT_LT(Brightness(40), plain - 60);
  Lighting::Lightmaps().clear();
  EXPECT_EQ(Brightness(40), plain);
}

TEST_F(LightTest, AProfileDeepensBakedShadeAndLetsBrightThingsGlow) {
  Handle<Mesh> corner = Quad(0.3f);
  corner->SetColors(std::vector<Color>(4, {1, 1, 1, 0.5f}));
  Put(corner, Paint(White, "surface"), {-0.6f, 0, 0});
  Put(Quad(0.25f), Paint(White), {0.5f, 0, 0});
  const int baked = Brightness(12);
  Handle<PostProfile> profile = MakeAsset<PostProfile>();
  Eye->OwnObject().AddComponent<PostProcess>().Profile = profile;
  profile->AmbientOcclusion.emplace();
  EXPECT_LT(Brightness(12), baked - 20);
  EXPECT_EQ(Brightness(48, 44), 0);
  profile->Bloom.emplace();
  EXPECT_GT(Brightness(48, 44), 10);
}

// Small things are lit at their vertices; nobody may see the change while the camera comes nearer.
TEST_F(LightTest, SmallThingsAreLitLikeLargeOnes) {
  Sun({38, 32, 0});
  Eye->OrthographicSize = 0.2f;
  Put(Quad(0.05f), Paint(White, "surface"), {-0.15f, 0.2f, -0.2f});  // its shadow lies on the mug
  MeshRenderer& mug = *LoadLooseModel("assets/props/mug/mug.glb").GetBelow<MeshRenderer>();
  const Handle<Mesh> formless = mug.GetMesh()->Copy();
  formless->SetForms({});
  mug.SetMesh(formless);
  Frame();
  const Picture coarse = Screen::Read();

  const Bytes file = Files::Read("assets/shaders/surface.shader").value();
  std::string text(file.begin(), file.end());
  Handle<Shader> fine = MakeAsset<Shader>();
  fine->SetText(text.erase(text.find("coarse,"), 7), "fine.shader");
  for (const Handle<Material>& material : mug.OwnMaterials()) material->SetShader(fine);
  Frame();
  const Picture exact = Screen::Read();
  int difference = 0;
  for (size_t i = 0; i < exact.Pixels.size(); ++i) difference += std::abs(exact.Pixels[i] - coarse.Pixels[i]);
  const int covered = 64 * 64 - Count(exact, {0, 0, 0, 0});
  EXPECT_GT(difference, 0);
  EXPECT_LT(difference, covered * 3 * 4);  // levels for each of red, green and blue
}

// On a weak device all that has no picture is shaded at its vertices.
TEST_F(LightTest, APlainThingLooksTheSameWithAWhitePicture) {
  Quality::MaxShaderDetail = 200;
  Sun({38, 32, 0});
  Eye->OrthographicSize = 0.12f;
  Put(Quad(0.05f), Paint(White, "surface"), {-0.15f, 0.2f, -0.2f});  // its shadow lies on the mug
  MeshRenderer& mug = *LoadLooseModel("assets/props/mug/mug.glb").GetBelow<MeshRenderer>();
  Frame();
  const Picture shaded = Screen::Read();
  const Handle<Texture> white = Texture::Make(1, 1);
  white->SetPicture({1, 1, 4, {255, 255, 255, 255}});
  for (const Handle<Material>& material : mug.OwnMaterials()) material->Set("_MainTex", white);
  Frame();
  const Picture pictured = Screen::Read();
  int difference = 0;
  for (size_t i = 0; i < shaded.Pixels.size(); ++i) difference += std::abs(shaded.Pixels[i] - pictured.Pixels[i]);
  const int covered = 64 * 64 - Count(shaded, {0, 0, 0, 0});
  EXPECT_GT(covered, 500);
  EXPECT_GT(difference, 0) << "the picture changed nothing: this compares one program with itself";
  EXPECT_LT(difference, covered * 3 * 4);
}

TEST_F(LightTest, ProbesAreReadFromData) {
  AssetFixture assets;
  assets.Add<Template>("lamp", R"({ "components": { "LightProbe": {
      "Coefficients": [0.5, 0, 0, 0, 0, 0, 0, 0, 0, 0.25],
      "Around": { "Sky": [0, 0, 1, 1], "Front": [0, 0, 1, 1], "Ground": [0, 0, 1, 1], "Intensity": 2 } } } })");
  assets.Use();
  Copy(Packaged::Find<Template>("lamp")->Root());
  Lighting::RebuildProbes();
  ASSERT_EQ(Lighting::Probes().size(), 1u);
  EXPECT_TRUE(Same(Lighting::Probes()[0].At({0, 1, 0}), Vec3(0.5f, 0.25f, 2)));
}
