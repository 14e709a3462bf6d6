#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>

#include <glm/gtc/constants.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "assets/asset_fixture.h"
#include "object/log.h"
#include "render/command_list.h"
#include "render/enclosure.h"
#include "render/loose_model.h"
#include "render/mips.h"
#include "render/models/coarse_forms.h"
#include "render/packed_assets.h"
#include "render/painter.h"
#include "render/quality.h"
#include "render/render_fixture.h"

using testing::ElementsAre;

namespace {
struct DrawingTest : testing::Test, RenderFixture {};

struct HeardLog : Object {
  HeardLog() { Log::Written.Add(this, &HeardLog::Hear); }
  void Hear(const LogLine& line) { Lines.push_back(line.Text); }
  std::vector<std::string> Lines;
};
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
TEST_F(DrawingTest, ExtraMaterialsCoverEveryPixelOfATurningDoll) {
  Screen::SetSize({96, 96});
  Eye->IsOrthographic = false;
  Eye->OwnObject().SetPosition({0, 0.6f, -1.4f});
  SceneObject& doll = LoadLooseModel("assets/dolls/howlina/howlina.glb");
  const Handle<Material> last = Paint(Green, "clip_fade");  // here: green all over
  last->Set("_Width", 1e6f);
  for (const Ref<Renderer>& part : doll.GetAllBelow<Renderer>()) {
    part->SetEnabled(part->Materials().size() == 1);
    part->SetMaterials(
        {part->Materials()[0], Paint(Red, "garment"), Material::Make("sticker"), Paint(Blue, "glass"), last});
  }
  for (int samples : {1, 4})
    for (int turn = 0; turn < 360; turn += 30) {
      Quality::Samples = samples;
      doll.SetAngles({0, float(turn), 3});
      Frame();
      const Picture picture = Screen::Read();
      EXPECT_GT(Count(picture, {0, 255, 0, 255}), 800);
      int lost = 0;
      for (size_t i = 0; i < picture.Pixels.size(); i += 4) lost += picture.Pixels[i] || picture.Pixels[i + 2];
      EXPECT_EQ(lost, 0) << turn;
    }
}

TEST_F(DrawingTest, WhatLiesInAShutCupboardOrBehindAWallIsNotDrawn) {
  Eye->IsOrthographic = false;
  Eye->FieldOfView = 40;
  Enclosure& cupboard = SceneObject::Create("Cupboard").AddComponent<Enclosure>();
  cupboard.OwnObject().SetPosition({-1, 0, 0});
  cupboard.Size = Vec3(0.4f);
  Partition& wall = SceneObject::Create("Wall").AddComponent<Partition>();
  wall.Size = {0.2f, 2, 2}, wall.Center = {0.5f, 0, 1};
  Screen::SetSize({192, 192});
  MeshRenderer& thing = Put(Quad(0.04f), Paint(Red));
  const auto isDrawn = [&](Vec3 place) {
    thing.OwnObject().SetPosition(place);
    Frame();
    return Count(Screen::Read(), {255, 0, 0, 255}) > 0;
  };
  EXPECT_FALSE(isDrawn({-1, 0, 0}));
  EXPECT_TRUE(isDrawn({-1.18f, 0, 0})) << "it looks out";
  cupboard.IsShut = false;
  EXPECT_TRUE(isDrawn({-1, 0, 0}));

  EXPECT_FALSE(isDrawn({0.68f, 0, 1.5f}));
  EXPECT_TRUE(isDrawn({0.85f, 0, 1.5f})) << "it looks out behind the wall's end";
  EXPECT_FALSE(isDrawn({0.6f, 0, 4})) << "only the wall's near side is before it";
  EXPECT_TRUE(isDrawn({0.6f, 0, 8})) << "it is seen past the wall";
  EXPECT_TRUE(isDrawn({0.68f, 0, -0.1f})) << "it stands before the wall";
  EXPECT_TRUE(isDrawn({0.3f, 0, 1.5f})) << "it stands on this side";
  Eye->OwnObject().SetPosition({0.5f, 0, -5});
  EXPECT_TRUE(isDrawn({0.68f, 0, 1.5f})) << "the eye looks along the wall";
}

TEST_F(DrawingTest, ExtraMaterialsComeAfterASeeThroughFirstOne) {
  Put(Quad(), nullptr).SetMaterials({Paint(Red, "sprite"), Paint(Green)});
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(0, 255, 0, 255));
}

TEST_F(DrawingTest, MirroredThingsShowTheirFront) {
  Put(Quad(), Paint(Red)).OwnObject().SetLocalScale({-1, 1, 1});
  Frame();
  EXPECT_THAT(Pixel(32, 32), ElementsAre(255, 0, 0, 255));
}

TEST_F(DrawingTest, BoundsFollowEveryBone) {
  SceneObject& doll = LoadLooseModel("assets/dolls/howlina/howlina.glb");
  SkinnedMeshRenderer& body = *doll.Find("Body")->GetComponent<SkinnedMeshRenderer>();
  doll.SetActive(false);
  for (const Ref<SceneObject>& bone : body.Bones)
    if (bone->Name() == "Arm_L_skn") bone->SetPosition({1, 3, 0});
  std::vector<Vec3> places;
  body.SkinnedPositions(places);
  Bounds exact{places[0], {}}, bounds = body.WorldBounds();
  for (Vec3 place : places) exact.Include(place);
  EXPECT_GT(exact.Max().y, 2.5f);
  for (int axis = 0; axis < 3; ++axis) {
    EXPECT_NEAR(bounds.Max()[axis] - exact.Max()[axis], 0.05f, 0.051f);
    EXPECT_NEAR(exact.Min()[axis] - bounds.Min()[axis], 0.05f, 0.051f);
  }
}

// Swapped colours, a clip with its fade, paint and a sticker, one after the other; each puts back what it found.
TEST_F(DrawingTest, MaterialsSurviveEveryUseInTurn) {
  const Handle<Material> authored = Paint(Red, "surface");
  MeshRenderer& thing = Put(Quad(), authored);
  Frame();
  const Bytes start = Screen::Read().Pixels;
  const uint32_t version = authored->Version();
  auto strongest = [&](int y) {  // 0 to 2: red, green, blue; 3: nothing is there
    Frame();
    std::array<int, 4> pixel = Pixel(32, y);
    return pixel[3] == 0 ? 3 : std::max_element(pixel.begin(), pixel.end() - 1) - pixel.begin();
  };
  auto append = [&](const Handle<Material>& material) {
    std::vector<Handle<Material>> all = thing.Materials();
    all.push_back(material);
    thing.SetMaterials(all);
  };

  const Handle<Material> own = thing.OwnMaterials()[0];
  own->Set("_Color", Green);
  EXPECT_EQ(strongest(32), 1);

  own->SetKeyword("_CLIPPING_ON", true);
  own->Set("_Clipping", 1);
  append(Paint(Blue, "clip_fade"));
  EXPECT_EQ(strongest(44), 3);
  EXPECT_EQ(strongest(31), 2);
  own->Set("_ClipHeight", 1);  // the copy is still the one that is drawn
  EXPECT_EQ(strongest(44), 1);
  thing.SetMaterials({authored});

  const Handle<Material> painted = authored->Copy();
  painted->SetKeyword("_RETEXTURABLE_ON", true);
  thing.SetMaterials({painted});
  Frame();
  EXPECT_EQ(Screen::Read().Pixels, start);
  painted->Set("_TilingColor", Blue);
  EXPECT_EQ(strongest(32), 2);
  painted->SetKeyword("_PREVIEW_ON", true);
  painted->Set("_PreviewColor", Green);
  EXPECT_EQ(strongest(32), 1);

  const Handle<Material> sticker = Material::Make("sticker");
  sticker->Set("_MainTex", Texture::Make(1, 1));
  sticker->SetTiling("_MainTex", {4, 4}, {0.5f, 0.5f});
  append(sticker);
  EXPECT_EQ(strongest(44), 1);
  EXPECT_THAT(Pixel(32, 32), ElementsAre(255, 255, 255, 255));

  thing.SetMaterials({authored});
  Frame();
  EXPECT_EQ(Screen::Read().Pixels, start);
  EXPECT_EQ(authored->Version(), version);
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

TEST_F(DrawingTest, ThousandsOfPosesAreOneDrawForOneFrame) {
  std::vector<Mat4> poses(3000, glm::translate(Mat4(1), Vec3(-0.5f, 0, 0)));
  poses[7][3].x = 0.5f;
  poses[8][3].x = NAN;
  DrawThisFrame(Quad(0.05f), Paint(Red), poses);
  Frame();
  EXPECT_EQ(Painter::Get().Frame.Draws, 1);
  EXPECT_EQ(Painter::Get().Frame.Triangles, 2 * 2999);
  EXPECT_THAT(Pixel(48, 32), ElementsAre(255, 0, 0, 255));
  Frame();
  EXPECT_EQ(Painter::Get().Frame.Draws, 0);
}

TEST_F(DrawingTest, WhatIsMissingOrBrokenIsPlainAndToldOnce) {
  HeardLog log;
  Handle<Shader> broken = MakeAsset<Shader>();
  broken->SetText("void Surface(inout SurfaceData s) { wool; }", "felt.shader");
  Put(Quad(0.2f), Material::Make("velvet"), {-0.75f, 0, 0});
  Put(Quad(0.2f), Material::Make(broken), {-0.25f, 0, 0});
  Put(nullptr, Material::Make("velvet"), {0.25f, 0, 0});
  Handle<Material> empty = Material::Make("unlit");
  empty->Set("_MainTex", Texture::Make(0, 0));
  Put(Quad(0.2f), empty, {0.75f, 0, 0});
  Handle<Mesh> torn = Quad();
  torn->SetVertices({{NAN, 0, 0}, {0, 1, 0}, {1, 1, 0}});
  Put(torn, Paint(Red));
  for (int i = 0; i < 3; ++i) Frame();
  EXPECT_THAT(Pixel(8, 32), ElementsAre(153, 153, 153, 255));
  EXPECT_THAT(Pixel(24, 32), ElementsAre(153, 153, 153, 255));
  EXPECT_THAT(Pixel(40, 32), ElementsAre(0, 0, 0, 0));
  EXPECT_THAT(Pixel(56, 32), ElementsAre(255, 255, 255, 255));
  EXPECT_THAT(log.Lines, ElementsAre(testing::HasSubstr("velvet"), testing::HasSubstr("felt.shader:1")));
}

TEST_F(DrawingTest, WeakDevicesDoNotLoadTheLargestSizes) {
  const auto load = [](int skipped, bool readable) {
    Quality::SkippedMips = skipped;
    const Handle<Texture> texture = Texture::Make(64, 64);
    texture->SetPictures(MipChain({64, 64, 4, Bytes(64 * 64 * 4, 200)}), readable);
    texture->DeviceTexture();
    return texture->DeviceBytes();
  };
  const size_t whole = load(0, false);
  EXPECT_EQ(load(1, false), whole / 4);
  EXPECT_EQ(load(1, true), whole) << "what can be changed keeps all";
  EXPECT_GT(load(20, false), 0u);
}

TEST_F(DrawingTest, PackedPicturesOfImpossibleSizeAreDamaged) {
  AssetFixture assets;
  assets.AddPacked<Texture>("picture", PackTexture({-2, -2, 4, Bytes(16)}, {.Mips = false}));
  assets.Use();
  EXPECT_FALSE(Packaged::Find<Texture>("picture"));
}

TEST_F(DrawingTest, SizesThatCannotBeAreHalvedOrRefused) {
  HeardLog log;
  const int limit = Gl::MaxTextureSize();
  EXPECT_EQ(Texture::Make(2 * limit, 2)->Width(), limit);
  EXPECT_EQ(RenderTexture::Make({.Width = 2, .Height = 2 * limit})->Height(), limit);
  Handle<Texture> loaded = MakeAsset<Texture>();
  loaded->SetPictures({{2 * limit, 1, 1, Bytes(2 * size_t(limit))}}, false);
  EXPECT_EQ(loaded->Width(), limit);
  EXPECT_EQ(log.Lines.size(), 3u);

  EXPECT_THROW(loaded->Pixels(), ArgumentError);
  EXPECT_THROW(loaded->SetPicture({4, 4, 4, Bytes(3)}), ArgumentError);
  EXPECT_THAT([] { RenderTexture::Make({.Width = 1, .Height = -1}); },
              testing::ThrowsMessage<RangeError>(testing::HasSubstr("height")));
  Handle<Mesh> sent = Quad();
  sent->Upload(true);
  EXPECT_THROW(sent->Vertices(), InvalidOperationError);
}

TEST(Drawing, SmoothsTheEdgesOfShapesAndNothingElse) {
  RenderFixture fixture;
  Quality::Samples = 0;
  if (!Quality::SmoothsEdges()) GTEST_SKIP() << "This machine draws several samples";
  Handle<Texture> stripes = Texture::Make(2, 1, false);
  stripes->SetPicture({2, 1, 4, {255, 255, 255, 255, 0, 0, 0, 255}});
  stripes->FilterMode = Filter::Point;
  Handle<Material> paint = RenderFixture::Paint({1, 1, 1, 1});
  paint->Set("_MainTex", stripes);
  RenderFixture::Put(RenderFixture::Quad(), paint, {}).OwnObject().SetAngles({0, 0, 10});
  RenderFixture::Put(RenderFixture::Quad(2), RenderFixture::Paint({0, 0, 0, 1}), {0, 0, 0.05f});  // a wall close behind
  Picture seen;
  const auto greyIn = [&](int x, int y) {
    int count = 0;
    for (int i = 0; i < 12 * 12; ++i) {
      const uint8_t value = seen.Pixels[size_t((y + i / 12) * seen.Width + x + i % 12) * 4];
      count += value > 30 && value < 225;
    }
    return count;
  };
  for (const bool isOrthographic : {true, false}) {
    fixture.Eye->IsOrthographic = isOrthographic;
    fixture.Eye->FieldOfView = 22.6f;  // shows as much
    FrameLoop::RunFrame(1 / 60.0f);
    seen = Screen::Read();
    EXPECT_GT(greyIn(20, 10), 3) << isOrthographic;  // its lower edge
    EXPECT_EQ(greyIn(26, 26), 0) << isOrthographic;  // between its stripes
  }
}

TEST(Drawing, CoarseFormsShareTheVerticesAndLoseWhatTheMeshLoses) {
  Session run;
  Handle<Mesh> ball = MakeAsset<Mesh>("Ball");
  constexpr int rings = 24, corners = 32;
  std::vector<Vec3> vertices;
  std::vector<int> indices;
  for (int ring = 0; ring <= rings; ++ring)
    for (int i = 0; i < corners; ++i) {
      const float up = glm::pi<float>() * float(ring) / rings, round = glm::two_pi<float>() * float(i) / corners;
      vertices.emplace_back(std::sin(up) * std::cos(round), std::cos(up), std::sin(up) * std::sin(round));
      if (ring == rings) continue;
      const int here = ring * corners + i, next = ring * corners + (i + 1) % corners;
      indices.insert(indices.end(), {here, next, here + corners, next, next + corners, here + corners});
    }
  ball->SetVertices(vertices);
  ball->SetIndices(0, indices);
  ball->SetForms(MakeCoarseForms(*ball));
  ASSERT_GE(ball->Forms().size(), 2u);
  EXPECT_LT(ball->Forms().back().SubMeshes[0].size() * 5, indices.size());
  EXPECT_EQ(ball->FormFor(0), 0);
  EXPECT_EQ(ball->FormFor(1), int(ball->Forms().size()));

  const Handle<Mesh> half = ball->Part({indices.begin(), indices.begin() + long(indices.size() / 2)});
  EXPECT_EQ(half->Indices(0).size(), indices.size() / 2);
  for (const int index : half->Forms()[0].SubMeshes[0]) EXPECT_GT(ball->Vertices()[size_t(index)].y, -0.4f);

  const MeshPart parts[] = {{half}, {ball}};
  const Handle<Mesh> both = Mesh::Combine(parts, false);
  EXPECT_EQ(both->Forms()[0].SubMeshes[0].size(),
            half->Forms()[0].SubMeshes[0].size() + ball->Forms()[0].SubMeshes[0].size());
}

// A square of cloth or wood, with so many squares at each side.
static Handle<Mesh> Net(int side, float width) {
  std::vector<Vec3> vertices;
  std::vector<int> indices;
  for (int y = 0; y <= side; ++y)
    for (int x = 0; x <= side; ++x) {
      vertices.push_back(Vec3(x, y, 0) * width);
      if (x == side || y == side) continue;
      const int here = y * (side + 1) + x, above = here + side + 1;
      indices.insert(indices.end(), {here, above, here + 1, here + 1, above, above + 1});
    }
  Handle<Mesh> net = MakeAsset<Mesh>("Net");
  net->SetVertices(vertices);
  net->SetIndices(0, indices);
  return net;
}

TEST(Drawing, CoarseFormsKeepWhatIsPaintedOn) {
  Session run;
  const Handle<Mesh> board = Net(20, 1);
  EXPECT_FALSE(MakeCoarseForms(*board).empty());
  std::vector<Color> stripes;
  for (const Vec3& at : board->Vertices())
    stripes.push_back(int(at.x) % 4 == 0 ? Color{1, 1, 1} : Color{0.2f, 0.5f, 0.6f});
  board->SetColors(stripes);
  EXPECT_TRUE(MakeCoarseForms(*board).empty());
}

TEST(Drawing, CoarseFormsBendWhereTheMeshDoes) {
  Session run;
  const Handle<Mesh> skirt = Net(12, 0.1f);
  EXPECT_FALSE(MakeCoarseForms(*skirt).empty());
  std::vector<BoneWeights> weights;
  for (const Vec3& at : skirt->Vertices()) {
    const float upper = at.y > 0.65f ? 1.0f : 0.0f;
    weights.push_back({{0, 1}, {upper, 1 - upper}});
  }
  skirt->SetSkin(weights, {Mat4(1), Mat4(1)});
  EXPECT_TRUE(MakeCoarseForms(*skirt).empty());
}
