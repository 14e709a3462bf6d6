#include <gtest/gtest.h>

#include "game/designer/rendering/decal_detector.h"
#include "game/designer/rendering/garment_builder.h"
#include "game/designer/rendering/unwrap_renderer.h"
#include "object/error.h"
#include "render/render_fixture.h"

namespace {
constexpr Color Linen{0.9f, 0.85f, 0.75f}, White, Red{1, 0, 0}, Green{0, 1, 0}, Blue{0, 0, 1};

Picture Black(int width, int height) {
  Picture picture{width, height, 4, Bytes(size_t(width * height * 4))};
  return picture;
}
void Fill(Picture& picture, Int2 low, Int2 high, Color color) {
  for (int y = low.y; y <= high.y; ++y)
    for (int x = low.x; x <= high.x; ++x) {
      uint8_t* pixel = &picture.Pixels[size_t(y * picture.Width + x) * 4];
      pixel[0] = uint8_t(color.R * 255), pixel[1] = uint8_t(color.G * 255), pixel[2] = uint8_t(color.B * 255);
    }
}
Handle<Texture> Plain(Color color, int size = 4) {
  Picture picture = Black(size, size);
  Fill(picture, {0, 0}, {size - 1, size - 1}, color);
  for (size_t i = 3; i < picture.Pixels.size(); i += 4) picture.Pixels[i] = 255;
  Handle<Texture> texture = MakeAsset<Texture>("Plain");
  texture->SetPicture(picture);
  return texture;
}

// A towel that hangs before the camera, half a metre wide: its left half takes the first dye, the right one the second.
// There is a place for a sticker on each, 25 cm apart.
struct GarmentTest : testing::Test, RenderFixture {
  Handle<ClothingDesignerTemplate> Towel = MakeAsset<ClothingDesignerTemplate>("Towel");
  ClothingDesignerClothingBuilder& Builder =
      SceneObject::Create("Builder").AddComponent<ClothingDesignerClothingBuilder>();
  std::string Heard;

  GarmentTest() {
    Picture dyes = Black(64, 64);
    Fill(dyes, {32, 0}, {63, 63}, Red);
    Towel->SplatMap = MakeAsset<Texture>("Dyes");
    Towel->SplatMap->SetPicture(dyes);
    Towel->Colors = {Linen, White};
    Towel->DecalSettings = {{{0.25f, 0.5f}, 0, {8, 8}}, {{0.75f, 0.5f}, 45, {8, 8}}};
    Towel->PatternSettings = {{}};
    Builder.SetTemplate(Towel);
    Builder.ColorChanged.Add(&Builder, [this](Ref<ClothingDesignerClothingBuilder>, int slot) { Hear('c', slot); });
    Builder.DecalChanged.Add(&Builder, [this](Ref<ClothingDesignerClothingBuilder>, int slot) { Hear('s', slot); });
    Builder.PatternChanged.Add(&Builder, [this](Ref<ClothingDesignerClothingBuilder>, int slot) { Hear('p', slot); });
  }
  void Hear(char what, int slot) { Heard += what + std::to_string(slot) + ' '; }

  Color At(float x, float y) {
    const Handle<Texture> cloth = MakeAsset<Texture>("Cloth");
    cloth->SetPicture(Builder.ExportDiffuseMap());
    return cloth->Sample({x, y});
  }
};

bool IsNear(Color a, Color b) { return std::abs(a.R - b.R) + std::abs(a.G - b.G) + std::abs(a.B - b.B) < 0.03f; }
}  // namespace

TEST(DecalDetector, FindsWholePlaces) {
  const std::vector<DecalDetectionSetting> keys{{Red}, {Green}, {{1, 0.05f, 0}}};
  Picture picture = Black(1024, 1024);
  Fill(picture, {100, 50}, {109, 53}, {0.95f, 0.05f, 0.08f});
  Fill(picture, {300, 10}, {303, 10}, Red);  // too few
  Fill(picture, {400, 10}, {409, 10}, {0.85f, 0, 0});
  // A ring hangs together only by way of its far side.
  Fill(picture, {500, 500}, {599, 504}, Green);
  Fill(picture, {500, 595}, {599, 599}, Green);
  Fill(picture, {500, 500}, {504, 599}, Green);
  Fill(picture, {595, 500}, {599, 599}, Green);
  Fill(picture, {700, 900}, {709, 904}, Red);
  const std::vector<DetectedDecal> found = DecalDetector::Detect(picture, keys);
  ASSERT_EQ(found.size(), 3u);
  EXPECT_EQ(found[0].Region, 0);
  EXPECT_LT(glm::distance(found[0].Position(picture), Vec2(0.1020508f, 0.0502930f)), 1e-6f);
  EXPECT_LT(glm::distance(found[0].TextureScale(picture), Vec2(113.7778f, 341.3333f)), 1e-3f);
  EXPECT_EQ(found[1].Low, Int2(700, 900));
  EXPECT_EQ(found[2].Region, 1);
  EXPECT_EQ(found[2].High, Int2(599, 599));
}

TEST_F(GarmentTest, KnowsWhatWasChanged) {
  EXPECT_FALSE(Builder.HasNonDefaultColor());
  Builder.SetColor(1, {1, 1 - 9e-6f, 1});  // no eye sees that
  EXPECT_TRUE(Builder.IsDefaultColor(1));
  Builder.SetColor(1, Blue);
  EXPECT_TRUE(Builder.HasNonDefaultColor() && Builder.IsDefaultColor(0) && !Builder.IsDefaultColor(1));
  Builder.SetDefaultColor(1);
  EXPECT_EQ(Builder.GetColor(1), White);
  EXPECT_FALSE(Builder.IsDefaultColor(7));

  Builder.SetDecal(0, ClothingDesignerDecal{.ID = "TextileDecal_Empty"});
  EXPECT_TRUE(Builder.TryGetDecal(0) && Builder.IsDefaultDecal(0));
  Builder.SetDecal(0, ClothingDesignerDecal{.ID = "Rocket"});
  EXPECT_FALSE(Builder.IsDefaultDecal(0));
  Builder.SetDecal(0, {});
  EXPECT_FALSE(Builder.TryGetDecal(0));
  Builder.SetPattern(0, {});
  EXPECT_EQ(Builder.TryGetPattern(0)->ID, "TextilePattern_Empty");
  EXPECT_EQ(Heard, "c1 c1 c1 s0 s0 s0 p0 ");
  for (const int slot : {-1, 2}) {
    EXPECT_THROW(Builder.SetColor(slot, Red), RangeError);
    EXPECT_THROW(Builder.GetColor(slot), RangeError);
    EXPECT_THROW(Builder.SetDecal(slot, {}), RangeError);
  }
  Builder.SetTemplate({});
  EXPECT_TRUE(Builder.Colors().empty());
  EXPECT_EQ(Builder.DecalCapacity(), 0);
  EXPECT_EQ(Builder.ExportDiffuseMap().Width, ClothingDesignerClothingBuilder::ExportedSize);
}

TEST_F(GarmentTest, IsDrawnAsTheChildHasIt) {
  const Handle<RenderTexture> worn = Builder.GetRenderTexture();
  Builder.SetColor(0, Blue);
  Builder.SetDecal(0, ClothingDesignerDecal{.ID = "Dot", .Texture = Plain(Green)});
  Builder.SetDecal(1, ClothingDesignerDecal{.ID = "Dot", .Texture = Plain(Green)});
  Frame();  // whoever wears it need not ask
  const Picture seen = worn->Pixels();
  EXPECT_EQ(Pixel(seen, seen.Width / 16, seen.Height / 16), (std::array{0, 0, 255, 255}));
  EXPECT_TRUE(IsNear(At(0.25f, 0.5f), Green));
  EXPECT_TRUE(IsNear(At(0.25f + 0.057f, 0.5f + 0.057f), Green));
  EXPECT_TRUE(IsNear(At(0.25f + 0.08f, 0.5f), Blue));
  EXPECT_TRUE(IsNear(At(0.75f + 0.08f, 0.5f), Green));  // it stands on its corner
  EXPECT_TRUE(IsNear(At(0.75f + 0.057f, 0.5f + 0.057f), White));

  ClothingDesignerPattern print{.ID = "Red", .Texture = Plain(White)};
  print.Colors[0] = Red;
  Builder.SetPattern(0, print);
  EXPECT_TRUE(IsNear(At(0.1f, 0.1f), Red));
  EXPECT_TRUE(IsNear(At(0.25f, 0.5f), Green));  // stickers lie over it
  Builder.SetPattern(0, {});
  Builder.SetDecal(0, {});
  EXPECT_TRUE(IsNear(At(0.25f, 0.5f), Blue));
}

TEST_F(GarmentTest, UnwrapsWithAllThatItBears) {
  const Handle<RenderTexture> texture = RenderTexture::Make({.Width = 64, .Height = 64});
  const Handle<Material> cloth = Material::Make("garment");
  cloth->Set("_Color0", Blue);
  cloth->Set("_Pattern", 1);
  cloth->Set("_PatternTex", Plain(White));
  cloth->Set("_PatternColor0", Red);
  cloth->SetKeyword("_PATTERN_ENABLED", true);
  Handle<Mesh> half = Quad();
  half->SetUvs(0, {{0, 0}, {0, 1}, {0.5f, 1}, {0.5f, 0}});
  MeshRenderer& worn = Put(half, cloth, {3, 2, 1});
  worn.OwnObject().SetRotation(AxisAngle({0, 1, 0}, 130));
  MeshRenderer& notThere = Put(Quad(), Paint(White, "garment"));
  notThere.SetEnabled(false);
  const ClothingDesignerDecal dot{.ID = "Dot", .Texture = Plain(Green)};
  worn.SetMaterials({cloth, dot.MaterialAt({{0.25f, 0.5f}, 0, {8, 8}})});
  const auto at = [&](int x, int y) { return Pixel(texture->Pixels(), x, y); };

  ClothingDesignerUnwrapRenderer::Render(texture, {worn, notThere}, worn.OwnObject());
  EXPECT_EQ(at(4, 60), (std::array{255, 0, 0, 255}));
  EXPECT_EQ(at(16, 32), (std::array{0, 255, 0, 255}));
  EXPECT_EQ(at(60, 4), (std::array{0, 0, 255, 0})) << "no dark seam, and no print";
  EXPECT_TRUE(cloth->HasKeyword("_PATTERN_ENABLED") && !cloth->HasKeyword("_UNWRAP_ENABLED"));
  EXPECT_EQ(cloth->Get<Color>("_Color"), White);

  ClothingDesignerUnwrapRenderer::Render(texture, {}, worn.OwnObject());
  EXPECT_EQ(at(4, 60), (std::array{0, 0, 0, 0}));
}

// A sticker may be of another stuff than the others.
TEST_F(GarmentTest, SewsOnStickersWithALookOfTheirOwn) {
  const Handle<Material> look = Material::Make("sticker");
  look->Set("_MainTex", Plain(Red));
  Builder.SetDecal(0, ClothingDesignerDecal{.ID = "Own", .Material = look});
  EXPECT_TRUE(IsNear(At(0.25f, 0.5f), Red));
  EXPECT_EQ(look->Tiling("_MainTex"), Vec4(1, 1, 0, 0)) << "others may bear the same";
}

TEST_F(GarmentTest, AnswersToFingersWhereItIsWorn) {
  SceneObject &doll = SceneObject::Create("Doll"), &shoulder = SceneObject::Create("Shoulder", doll);
  SkinnedMeshRenderer& garment = SceneObject::Create("Towel", doll).AddComponent<SkinnedMeshRenderer>();
  const Handle<Mesh> cloth = Quad(0.25f);
  cloth->SetIndices(0, {0, 2, 1, 0, 3, 2});  // dolls front +z
  cloth->SetSkin(std::vector<BoneWeights>(4, {{}, {1}}), {Mat4(1)});
  garment.SetMesh(cloth);
  garment.Bones = {shoulder};
  Builder.Follow(garment);
  shoulder.SetLocalPosition({2, 1, 0});
  shoulder.SetLocalAngles({0, 0, 90});  // what was at the right is above

  const auto touch = [&](float x, float y) { return Builder.Touch({{x, y, -5}, {0, 0, 1}}); };
  EXPECT_FALSE(touch(0, 0));
  const RayHit below = touch(2, 0.95f), above = touch(2, 1.1f);
  ASSERT_TRUE(below && above);
  EXPECT_EQ(Builder.ColorSlotAt(below.Uv), 0);
  EXPECT_EQ(Builder.ColorSlotAt(above.Uv), 1);
  EXPECT_EQ(Builder.DecalSlotAt(below.Uv), 0);
  EXPECT_EQ(Builder.DecalSlotAt(above.Uv), 1);
  EXPECT_EQ(Builder.DecalSlotAt(touch(2.24f, 1.24f).Uv), -1);  // too far from both
  EXPECT_LT(glm::distance(Builder.WhereIsDecal(1).value(), Vec3(2, 1.125f, 0)), 1e-4f);
  EXPECT_GT(Builder.WhereIsColor(1).value_or(Vec3()).y, 1);
  EXPECT_FALSE(Builder.WhereIsDecal(2));
}
