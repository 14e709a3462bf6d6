#include <gmock/gmock.h>

#include <filesystem>

#include "object/log.h"
#include "render/command_list.h"
#include "render/light.h"
#include "render/loose_model.h"
#include "render/painter.h"
#include "render/particles.h"
#include "render/render_fixture.h"

using testing::ElementsAre;

namespace {
struct DrawingTest : testing::Test, RenderFixture {};
constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, White{1, 1, 1, 1};

int CountPixels(const Picture& picture, std::array<int, 4> color) {
  int count = 0;
  for (int y = 0; y < picture.Height; ++y)
    for (int x = 0; x < picture.Width; ++x) count += RenderFixture::Pixel(picture, x, y) == color;
  return count;
}
}  // namespace

TEST_F(DrawingTest, EveryShaderCompilesWithEachKeyword) {
  int count = 0;
  for (const auto& file : std::filesystem::directory_iterator("assets/shaders")) {
    if (file.path().extension() != ".shader") continue;
    Handle<Shader> shader = Shaders::Find(file.path().stem().string());
    ASSERT_TRUE(shader) << file.path();
    uint32_t all = (1u << shader->Keywords().size()) - 1;
    EXPECT_NO_THROW(shader->Compile());
    EXPECT_NO_THROW(shader->Compile(all));
    ++count;
  }
  EXPECT_GT(count, 20);
}

TEST_F(DrawingTest, MistakesInShadersAreToldWithFileAndLine) {
  auto message = [](const char* text) -> std::string {
    Handle<Shader> shader = MakeAsset<Shader>();
    try {
      shader->SetText(text, "felt.shader");
      shader->Compile();
    } catch (const FormatError& error) {
      return error.what();
    }
    return "";
  };
  EXPECT_THAT(message("state cull sideways\nvoid Surface(inout SurfaceData s) {}"),
              testing::HasSubstr("felt.shader:1"));
  EXPECT_THAT(message("property float _A = 1\n\nvoid Surface(inout SurfaceData s) {\n  s.Albedo = wool;\n}"),
              testing::HasSubstr("felt.shader:4"));
  EXPECT_THAT(message("property float _A = 1"), testing::HasSubstr("Surface"));
}

// Stickers and fades: entries beyond the sub-meshes draw sub-mesh 0 again, on exactly the same pixels.
TEST_F(DrawingTest, ExtraMaterialsCoverEveryPixel) {
  MeshRenderer& thing = Put(Quad(), Paint(Red));
  Eye->IsOrthographic = false;
  Eye->OwnObject().SetPosition({0, 0, -1.6f});
  thing.SetMaterials({Paint(Red), Paint(Green, "surface"), Paint(Blue, "unlit"), Paint(White, "sprite")});
  for (int turn = 0; turn < 70; turn += 7) {
    thing.OwnObject().SetAngles({float(turn) * 0.3f, float(turn), 3});
    Frame();
    Picture picture = Screen::Read();
    EXPECT_GT(CountPixels(picture, {255, 255, 255, 255}), 300);
    EXPECT_EQ(CountPixels(picture, {255, 0, 0, 255}) + CountPixels(picture, {0, 0, 255, 255}), 0) << turn;
  }
}

TEST_F(DrawingTest, TransparentThingsStackByLayerOrderAndDepth) {
  auto put = [&](Color color, float z, int layer, int order) -> Renderer& {
    MeshRenderer& renderer = Put(Quad(), Paint(color, "sprite"), {0, 0, z});
    renderer.SortLayer = layer;
    renderer.SortOrder = order;
    return renderer;
  };
  put(Red, -1, 0, 0);
  Renderer& far = put(Green, 1, 0, 0);
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(255, 0, 0, 255));
  far.SortOrder = 1;
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(0, 255, 0, 255));
  put(Blue, 2, 1, -5);
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(0, 0, 255, 255));
  Put(Quad(), Paint(White), {0, 0, -2});  // what is solid hides them all the same
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(255, 255, 255, 255));
}

TEST_F(DrawingTest, OwnMaterialsNeverChangeTheAuthoredOne) {
  Handle<Material> authored = Paint(Red);
  MeshRenderer &one = Put(Quad(), authored, {-0.5f, 0, 0}), &other = Put(Quad(), authored, {0.5f, 0, 0});
  Handle<Material> own = one.OwnMaterials()[0];
  own->Set("_Color", Green);
  std::vector<Handle<Material>> more = one.Materials();
  more.push_back(Paint(Blue, "sprite"));
  one.SetMaterials(more);  // appending keeps the copy
  EXPECT_EQ(one.OwnMaterials()[0], own);
  more.pop_back();
  one.SetMaterials(more);
  Frame();
  EXPECT_THAT(Pixel(16, 32), ElementsAre(0, 255, 0, 255));
  EXPECT_THAT(Pixel(48, 32), ElementsAre(255, 0, 0, 255));

  PropertyBlock block;
  block.Set("_Color", Blue);
  other.SetBlock(block);
  block.Set("_Color", White);  // was copied
  Frame();
  EXPECT_THAT(Pixel(48, 32), ElementsAre(0, 0, 255, 255));
  other.SetBlock({});
  Frame();
  EXPECT_THAT(Pixel(48, 32), ElementsAre(255, 0, 0, 255));
}

TEST_F(DrawingTest, ValuesAreFoundInTheBlockTheMaterialTheGlobalsAndTheShader) {
  Handle<Material> plain = Material::Make("unlit");
  MeshRenderer& thing = Put(Quad(), plain);
  auto shown = [&] {
    Frame();
    return Pixel(32, 32);
  };
  EXPECT_THAT(shown(), ElementsAre(255, 255, 255, 255));
  Shaders::SetGlobal("_Color", Red);
  EXPECT_THAT(shown(), ElementsAre(255, 0, 0, 255));
  plain->Set("_Color", Green);
  EXPECT_THAT(shown(), ElementsAre(0, 255, 0, 255));
  plain->Set("_Wool", 3.0f);  // kept for a shader that knows it
  EXPECT_FALSE(plain->Has("_Wool"));
  EXPECT_EQ(plain->Get<float>("_Wool"), 3);
  thing.OwnObject().SetAngles({0, 180, 0});
  EXPECT_THAT(shown(), ElementsAre(0, 0, 0, 0));
  Shaders::SetGlobal("_Cull", 0.0f);
  EXPECT_THAT(shown(), ElementsAre(0, 255, 0, 255));
}

// Around the visible part of a thing half behind another, and not over it.
TEST_F(DrawingTest, OutlinesGoAroundWhatIsVisible) {
  MeshRenderer& doll = Put(Quad(), Paint(Red));
  Put(Quad(0.5f), Paint(Green), {0.5f, 0, -1});  // a table before its right half
  Handle<Material> mask = Material::Make("outline_mask"), mark = Material::Make("outline_mark");
  Handle<Material> blur = Material::Make("blur"), outline = Paint(White, "outline");
  outline->Set("_Color1", Blue);
  outline->Set("_Color2", Blue);
  auto list = std::make_shared<CommandList>();
  list->Temporary("Mask", {.Format = PixelFormat::R8, .FollowsScale = true});
  list->SetTarget("Mask", DrawTarget());
  list->Clear(Color{1, 0, 0, 1});
  list->Draw(doll, mask);
  list->SetTarget({});
  list->Draw(doll, mark);
  list->Temporary("Soft", {.Format = PixelFormat::R8, .FollowsScale = true});
  PropertyBlock offset;
  offset.Set("_Offset", 2.0f);
  list->Blit("Mask", "Soft", blur, offset);
  list->Blit("Soft", {}, outline);
  list->Release("Soft");
  list->Release("Mask");
  Eye->Attach(CameraMoment::AfterTransparent, list);
  for (int samples : {1, 4})
    for (float scale : {1.0f, 0.5f}) {
      SCOPED_TRACE(testing::Message() << samples << " samples, scale " << scale);
      Quality::Samples = samples;
      Quality::SetRenderScale(scale, scale);
      Frame();
      Frame();                                                  // the marks of the first are gone
      EXPECT_GT(Pixel(14, 32)[2], 100);                         // beside it
      EXPECT_THAT(Pixel(24, 32), ElementsAre(255, 0, 0, 255));  // not over it
      EXPECT_THAT(Pixel(48, 32), ElementsAre(0, 255, 0, 255));  // not over the table
      EXPECT_THAT(Pixel(4, 32), ElementsAre(0, 0, 0, 0));
    }
}

// A garment laid out flat: each place where its texture coordinates say, from a command list that runs at once.
TEST_F(DrawingTest, GarmentsUnwrapIntoTheirTexture) {
  Handle<Texture> marks = Texture::Make(2, 2);
  marks->SetPicture({2, 2, 4, {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 255, 255}});
  marks->FilterMode = Filter::Point;
  Handle<Material> cloth = Material::Make("garment");
  cloth->Set("_MainTex", marks);
  MeshRenderer& garment = Put(Quad(), cloth, {7, 7, 7});
  Handle<RenderTexture> texture = RenderTexture::Make({.Width = 64, .Height = 64});
  RenderTexture::SetActive(texture);
  CommandList list;
  list.SetTarget(texture);
  list.Clear(Color{0, 0, 0, 0}, 1.0f);
  list.SetKeyword(cloth, "_UNWRAP_ENABLED", true);
  list.Draw(garment, cloth);
  list.SetKeyword(cloth, "_UNWRAP_ENABLED", false);
  list.Run();
  Handle<Texture> copy = Texture::Make(64, 64);
  RenderTexture::ReadActive(*copy);
  RenderTexture::SetActive({});
  EXPECT_THAT(Pixel(copy->Pixels(), 3, 3), ElementsAre(255, 0, 0, 255));
  EXPECT_THAT(Pixel(copy->Pixels(), 60, 3), ElementsAre(0, 255, 0, 255));
  EXPECT_THAT(Pixel(copy->Pixels(), 3, 60), ElementsAre(0, 0, 255, 255));
  EXPECT_FALSE(cloth->HasKeyword("_UNWRAP_ENABLED"));
}

TEST_F(DrawingTest, ShadowsOfRestingThingsAreDrawnOnce) {
  Eye->OwnObject().SetPosition({0, 5, 0});
  Eye->OwnObject().SetAngles({90, 0, 0});
  Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
  sun.Kind = LightKind::Directional;
  sun.Shadow = ShadowKind::Soft;
  sun.OwnObject().SetAngles({90, 0, 0});
  MeshRenderer& floor = Put(Quad(2), Paint(White, "surface"));
  floor.OwnObject().SetAngles({90, 0, 0});
  floor.CastsShadows = false;
  MeshRenderer& prop = Put(Quad(0.2f), Paint(White, "surface"), {0, 0.5f, 0});
  prop.OwnObject().SetAngles({90, 0, 0});
  prop.OwnObject().SetLayer(9);
  Eye->Mask = LayerMask::AllBut(9);
  Frame();
  int lit = Pixel(32, 32)[0];  // nothing on a hidden layer casts a shadow
  prop.OwnObject().SetLayer(0);
  auto castAt = [&](float x) {
    prop.OwnObject().SetPosition({x, 0.5f, 0});
    // Seen by the shadow alone: from beside it.
    Handle<RenderTexture> texture = RenderTexture::Temporary({.Width = 64, .Height = 64, .DepthBits = 16});
    Frame();
    Eye->Near = 4.7f;  // looks through the prop onto the floor
    Frame();
    Eye->Near = 0.3f;
    return std::pair(Pixel(32, 32)[0], Pixel(55, 32)[0]);
  };
  auto [under, beside] = castAt(0);
  EXPECT_LT(under, lit - 30);
  EXPECT_NEAR(beside, lit, 3);
  auto [left, right] = castAt(0.7f);
  EXPECT_NEAR(left, lit, 3);
  EXPECT_LT(right, lit - 30);
  for (int i = 0; i < 15; ++i) Frame();
  Frame();
  EXPECT_EQ(Painter::Get().Frame.ShadowDraws, 0);
}

// Faces change their shape each frame of a blink.
TEST_F(DrawingTest, AShapeCanChangeAfterItWasDrawn) {
  Handle<Mesh> shape = Quad(0.2f);
  Put(shape, Paint(Red));
  for (const float half : {0.2f, 0.4f, 0.6f}) {
    shape->SetVertices(Quad(half)->Vertices());
    Frame();
    EXPECT_THAT(Pixel(32 + int(half * 32) - 2, 32), ElementsAre(255, 0, 0, 255)) << half;
  }
}

// Room after room, the device holds no more than before.
TEST_F(DrawingTest, RoomsLeaveNothingBehind) {
  auto visit = [] {
    SceneObject& room = LoadLooseModel("assets/props/oven/oven.glb");
    SceneObject& doll = LoadLooseModel("assets/dolls/howlina/howlina.glb");
    Drawing::Prepare(doll);
    for (const Ref<SkinnedMeshRenderer>& face : doll.GetAllBelow<SkinnedMeshRenderer>()) face->SetMorph("smile", 1);
    Frame();
    DestroyLater(room);
    DestroyLater(doll);
    Frame();
    Frame();
    return std::tuple(Gl::Held.TextureBytes, Gl::Held.BufferBytes, Gl::Held.Textures, Gl::Held.Buffers);
  };
  auto first = visit();
  for (int i = 0; i < 5; ++i) EXPECT_EQ(visit(), first);
}

// A lamp over a table: bright below, nothing beyond its range, and no more lamps on one thing than the device can
// afford.
TEST_F(DrawingTest, LampsReachWhatIsNear) {
  Put(Quad(0.2f), Paint(White, "surface"), {-0.5f, 0, 0});
  Put(Quad(0.2f), Paint(White, "surface"), {0.5f, 0, 0});
  AmbientLight& night = SceneObject::Create("Night").AddComponent<AmbientLight>();
  night.Intensity = 0.05f;
  Frame();
  int dark = Pixel(16, 32)[0];
  Light& lamp = SceneObject::Create("Lamp").AddComponent<Light>();
  lamp.Range = 0.6f;
  lamp.Tint = {1, 0.5f, 0.5f, 1};
  lamp.OwnObject().SetPosition({-0.5f, 0, -0.2f});
  Frame();
  EXPECT_GT(Pixel(16, 32)[0], dark + 15);  // worked out at the corners, which are further away than the middle
  EXPECT_GT(Pixel(16, 32)[0], Pixel(16, 32)[2] + 5);
  EXPECT_EQ(Pixel(48, 32)[0], dark);
  Quality::PixelLights = 0;
  Frame();
  EXPECT_EQ(Pixel(16, 32)[0], dark);
}

TEST_F(DrawingTest, HarmonicsKeepTheirMeasure) {
  Harmonics light;
  light.AddLight({0, 3, 0}, White, 1);
  EXPECT_NEAR(light.At({0, 1, 0}).x, 1.0625f, 1e-4f);
  EXPECT_NEAR(light.At({0, -1, 0}).x, 0.0625f, 1e-4f);
  Harmonics slanted;
  slanted.AddLight({1, 2, -2}, White, 1);
  EXPECT_NEAR(slanted.At(Vec3(1, 2, -2) / 3.0f).y, 1.0625f, 1e-4f);
  EXPECT_NEAR(slanted.At(Vec3(2, 1, 2) / 3.0f).y, 0.25f - 0.15625f, 1e-4f);  // across
}

TEST_F(DrawingTest, EffectsTellOnceThatTheyAreOver) {
  struct Listener : Object {
    void Heard() { ++Times; }
    int Times = 0;
  } listener;
  ParticleSystem& sparks = SceneObject::Create("Sparks").AddComponent<ParticleSystem>();
  sparks.Loops = false;
  sparks.Duration = 0.2f;
  sparks.StartLife = 0.3f;
  sparks.EmissionRate = 100;
  sparks.StartColor = ParticleColor::Of({2, 0.5f, 0, 1});
  sparks.Stopped.Add(&listener, &Listener::Heard);
  for (int i = 0; i < 8; ++i) Frame();
  EXPECT_GT(sparks.Count(), 5);
  EXPECT_FALSE(sparks.IsPlaying());
  EXPECT_EQ(listener.Times, 0);
  for (int i = 0; i < 12; ++i) Frame();
  EXPECT_EQ(sparks.Count(), 0);
  EXPECT_EQ(listener.Times, 1);
  EXPECT_EQ(sparks.StartColor.A.R, 2);  // read back as it was set

  sparks.Loops = true;
  sparks.EmissionRate = 0;
  sparks.Play();
  sparks.Emit(5000);
  EXPECT_EQ(sparks.Count(), sparks.MaxCount);
  for (int i = 0; i < 20; ++i) Frame();
  EXPECT_TRUE(sparks.IsPlaying());
  EXPECT_EQ(listener.Times, 1);
  sparks.Stop();
  Frame();
  EXPECT_EQ(listener.Times, 2);
}
