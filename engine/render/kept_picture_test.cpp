#include "render/kept_picture.h"

#include <gtest/gtest.h>

#include "object/log.h"
#include "render/by_hand_fixture.h"
#include "render/light.h"
#include "render/loose_model.h"
#include "render/painter.h"
#include "render/render_fixture.h"

namespace {
// A small room where everything stands still: a doll and some props before a wall, in the sun.
struct KeptPictureTest : testing::Test, RenderFixture {
  KeptPictureTest() {
    Screen::SetSize({480, 320});
    Quality::Samples = 0;
    Eye->IsOrthographic = false;
    Eye->FieldOfView = 30;
    Sun->Kind = LightKind::Directional;
    Sun->Shadow = ShadowKind::Soft;
    Sun->OwnObject().SetAngles({35, 30, 0});
    Lamp->Range = 0.5f;
    Lamp->OwnObject().SetPosition({-1, 0.8f, 0.2f});
    Put(Quad(3), Paint(White, "surface"), {0, 0, 1}).CastsShadows = false;
    Doll->SetPosition({0.9f, -0.9f, 0.2f});
    for (int i = 0; i < 3; ++i) {
      Mugs.emplace_back(LoadLooseModel("assets/props/mug/mug.glb"));
      Mugs.back()->SetPosition({-1 + 0.4f * float(i), 0.4f, 0});
    }
    for (int i = 0; i < 15; ++i) Frame();  // until what has just come counts as resting
  }

  // What was drawn anew; and the picture is the same as if all of it had been.
  static float DrawAndCompare() {
    Frame();
    const float share = Screen::DrawnShare();
    const Bytes kept = Screen::Read().Pixels;
    Screen::Image()->DeviceTarget();  // as if somebody else had drawn there
    Frame();
    EXPECT_EQ(Screen::DrawnShare(), 1);
    EXPECT_TRUE(Screen::Read().Pixels == kept);
    return share;
  }

  Ref<Light> Sun = SceneObject::Create("Sun").AddComponent<Light>();
  Ref<Light> Lamp = SceneObject::Create("Lamp").AddComponent<Light>();
  Ref<SceneObject> Doll = LoadLooseModel("assets/dolls/glacia/glacia.glb");
  std::vector<Ref<SceneObject>> Mugs;
  Ref<MeshRenderer> Glass = Put(Quad(0.2f), Paint({0, 0, 1, 0.5f}, "sprite"), {-0.5f, -0.3f, -0.2f});
  Ref<MeshRenderer> Paper = Put(Quad(0.2f), Paint({1, 0, 0, 0.5f}, "sprite"), {-0.4f, -0.4f, -0.2f});
};

struct LastLine : Object {
  LastLine() { Log::Written.Add(this, &LastLine::Hear); }
  void Hear(const LogLine& line) { Text = line.Text; }
  std::string Text;
};
}  // namespace

TEST_F(KeptPictureTest, OnlyWhatHasChangedIsDrawnAnew) {
  if (Quality::HasGraphicsChip()) GTEST_SKIP() << "everything is drawn";
  const Handle<Texture> picture = Texture::Make(4, 4);
  Glass->Materials()[0]->Set("_MainTex", picture);
  const auto outline = ByHand::Outline(*Eye, {Mugs[0]->GetBelow<Renderer>()}, Green, Blue);
  Frame();
  struct Case {
    const char* Name;
    float Most;
    std::function<void()> Change;
  };
  const Case cases[] = {
      {"nothing", 0, [] {}},
      {"a thing moves, and its shadow with it", 0.4f,
       [&] {
         Mugs[0]->SetPosition({-0.9f, 0.5f, 0});
       }},
      {"a doll lifts a wing, and its shadow", 0.6f,
       [&] {
         Doll->Find("Root_skn")->SetAngles({0, 10, 0});
       }},
      {"a material", 0.3f, [&] { Mugs[1]->GetBelow<Renderer>()->OwnMaterials()[0]->Set("_Color", Red); }},
      {"a texture's contents", 0.3f,
       [&] {
         picture->SetPart({1, 1}, {1, 1, 4, {0, 255, 0, 255}});
       }},
      {"how a texture is read", 0.3f, [&] { picture->FilterMode = Filter::Point; }},
      {"values of one renderer", 0.3f,
       [&] {
         PropertyBlock block;
         block.Set("_Color", Green);
         Paper->SetBlock(block);
       }},
      {"the order of transparent things", 0.3f, [&] { Glass->SortOrder = 1; }},
      {"a lamp", 0.99f, [&] { Lamp->Intensity = 3; }},
      {"a thing goes", 0.4f, [&] { Mugs[2]->SetActive(false); }},
      {"a thing comes", 0.4f, [&] { Mugs[2]->SetActive(true); }},
      {"an outline comes", 1,
       [&] {
         outline->Reach = 48;
         Eye->Attach(CameraMoment::AfterTransparent, outline);
       }},
      {"what has an outline moves", 0.8f,
       [&] {
         Frame(), Frame();  // the list has set values for all shaders
         Mugs[0]->SetPosition({-0.9f, 0.45f, 0});
       }},
      {"something before it moves", 0.8f,
       [&] {
         Paper->OwnObject().SetPosition({-0.8f, 0.4f, -0.4f});
       }},
      {"the outline goes", 1, [&] { Eye->Detach(CameraMoment::AfterTransparent, outline); }},
      {"the sun", 1,
       [&] {
         Sun->OwnObject().SetAngles({40, 30, 0});
       }},
      {"the view", 1,
       [&] {
         Eye->OwnObject().SetPosition({0.1f, 0, -5});
       }},
      {"a value for all shaders", 1, [] { Shaders::SetGlobal("_Gloss", 1.0f); }},
      {"the size", 1,
       [] {
         Screen::SetSize({500, 300});
       }},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.Name);
    one.Change();
    const float share = DrawAndCompare();
    EXPECT_LE(share, one.Most);
    EXPECT_EQ(share > 0, one.Most > 0);
  }
}

TEST_F(KeptPictureTest, WhatStandsStillBehindATrayIsNotDrawnAnewWhileThatScrolls) {
  if (Quality::HasGraphicsChip()) GTEST_SKIP() << "everything is drawn";
  constexpr int trays = 18;
  Eye->Mask = LayerMask::AllBut(trays);
  Camera& above = Twin(1);
  above.Clear = ClearMode::Depth;
  above.Mask = LayerMask::Of(trays);
  SceneObject& tile = Put(Quad(0.6f), Paint({1, 0, 0, 0.5f}, "sprite"), {-0.6f, 0.4f, 0}).OwnObject();
  tile.SetLayer(trays);
  for (int i = 0; i < 3; ++i) Frame();
  tile.SetPosition({-0.5f, 0.4f, 0});
  Frame();
  EXPECT_EQ(Painter::Get().Frame.Triangles, 2) << "the tile's own";
  tile.SetPosition({-0.4f, 0.4f, 0});
  EXPECT_LT(DrawAndCompare(), 0.8f);
  Mugs[1]->SetPosition({-0.6f, 0.3f, 0});
  EXPECT_LT(DrawAndCompare(), 0.8f);
  tile.SetActive(false);
  EXPECT_LT(DrawAndCompare(), 0.8f);
  tile.SetActive(true);
  Frame();
  above.SetEnabled(false);
  DrawAndCompare();  // nothing is left of what only that camera saw
}

// Something that is larger than it says is cut off at the edge of what is drawn anew.
TEST_F(KeptPictureTest, TheCheckTellsWhatIsMissing) {
  if (Quality::HasGraphicsChip()) GTEST_SKIP() << "everything is drawn";
  const Handle<Mesh> liar = MakeAsset<Mesh>("Liar");
  const auto corner = [](float x, float y) { return StreamVertex{{x, y, 0}, ~0u, {0, 0}}; };
  const StreamVertex corners[] = {corner(-1, -1), corner(-1, 1), corner(1, 1), corner(1, -1)};
  liar->StreamQuads(corners, {{}, {0.1f, 0.1f, 0}});
  MeshRenderer& thing = Put(liar, Paint(Red, "sprite"), {0, 0, -0.5f});
  for (int i = 0; i < 3; ++i) Frame();
  LastLine heard;
  KeptPicture::CheckedEvery = 1;
  thing.OwnObject().SetPosition({0.05f, 0, -0.5f});
  Frame();
  KeptPicture::CheckedEvery = 0;
  EXPECT_TRUE(heard.Text.starts_with("A picture that was drawn in parts differs from the whole one in ")) << heard.Text;
}
