#include <gmock/gmock.h>

#include "animation/clip_player.h"
#include "animation/clip_tracks.h"
#include "assets/template.h"
#include "canvas/canvas_fixture.h"
#include "render/camera.h"
#include "text/glyph_page.h"

using testing::ElementsAre;

namespace {
struct CanvasTest : testing::Test, CanvasFixture {};
struct DrawnCanvasTest : testing::Test, CanvasFixture {
  DrawnCanvasTest() : CanvasFixture(true) {}
};
constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};
const std::array<int, 4> RedPixel{255, 0, 0, 255}, GreenPixel{0, 255, 0, 255}, BluePixel{0, 0, 255, 255};

Handle<Texture> Plain(Bytes color) {
  Handle<Texture> texture = Texture::Make(1, 1);
  texture->SetPicture({1, 1, 4, std::move(color)});
  return texture;
}

struct SizeNotes : Component, ISizeListener {
  void OnSizeChanged() override { Log += OwnObject().Name() + " "; }
  static inline std::string Log;
};
}  // namespace

TEST_F(CanvasTest, RectanglesFollowAnchorsAndMovesAtOnce) {
  CanvasRect& panel = Add("Panel", Root(), {100, 50, 200, 100});
  CanvasRect& bar = SceneObject::Create("Bar", panel.OwnObject()).AddComponent<CanvasRect>();
  EXPECT_EQ(bar.Size(), Vec2(100, 100));
  bar.SetAnchorMin({0, 1});
  bar.SetAnchorMax({1, 1});
  bar.SetSizeDelta({-20, 30});
  bar.SetAnchoredPosition({0, -15});
  EXPECT_EQ(bar.Corners()[0], Vec3(110, 120, 0));
  EXPECT_EQ(bar.Corners()[2], Vec3(290, 150, 0));
  EXPECT_EQ(bar.OffsetMin(), Vec2(10, -30));
  EXPECT_EQ(bar.OffsetMax(), Vec2(-10, 0));

  panel.SetSize(Axis::X, 300);  // felt below, inside the call
  EXPECT_EQ(bar.OwnObject().Position(), Vec3(250, 135, 0));
  EXPECT_EQ(bar.Size().x, 280);
  bar.OwnObject().SetPosition({260, 135, -4});
  EXPECT_EQ(bar.AnchoredPosition(), Vec2(10, -15));
  bar.SetAnchoredPosition({0, 0});
  EXPECT_EQ(bar.OwnObject().Position(), Vec3(250, 150, -4));
  EXPECT_TRUE(bar.Contains({120, 140}, {}));
  EXPECT_FALSE(bar.Contains({100, 140}, {}));
}

TEST_F(CanvasTest, CopiesStandWhereTheirAnchorsSay) {
  CanvasRect& panel = Add("Panel", Root(), {100, 50, 200, 100});
  CanvasRect& mark = SceneObject::Create("Mark", panel.OwnObject()).AddComponent<CanvasRect>();
  mark.SetAnchorMin({1, 1});
  mark.SetAnchorMax({1, 1});
  mark.SetAnchoredPosition({-5, -5});
  CanvasRect& wide = Add("Wide", Root(), {0, 0, 400, 300});
  SceneObject& copy = Copy(mark.OwnObject(), {.Parent = wide.OwnObject()});
  EXPECT_EQ(copy.GetComponent<CanvasRect>()->AnchoredPosition(), Vec2(-5, -5));
  EXPECT_EQ(copy.Position(), Vec3(395, 295, 0));
  copy.SetParent(panel.OwnObject(), Keep::World);
  EXPECT_EQ(copy.Position(), Vec3(395, 295, 0));
  EXPECT_EQ(copy.GetComponent<CanvasRect>()->AnchoredPosition(), Vec2(95, 145));
}

TEST_F(CanvasTest, WhatIsNoNumberCountsAsZeroAndIsLogged) {
  int errors = 0;
  Log::Written.Add(Top.Get(), [&] { ++errors; });
  CanvasRect& panel = Add("Panel", Root(), {0, 0, 200, 100});
  panel.SetSize(Axis::X, std::nanf(""));
  EXPECT_EQ(panel.Size(), Vec2(0, 100));
  EXPECT_EQ(errors, 1);
}

TEST_F(CanvasTest, SizesAreToldOnceAndFromTheOutside) {
  CanvasRect& panel = Add("Panel", Root(), {0, 0, 200, 100});
  panel.OwnObject().AddComponent<SizeNotes>();
  CanvasRect& part = SceneObject::Create("Part", panel.OwnObject()).AddComponent<CanvasRect>();
  part.SetAnchorMin({0, 0});
  part.SetAnchorMax({1, 1});
  part.OwnObject().AddComponent<SizeNotes>();
  SizeNotes::Log.clear();
  panel.SetSizeDelta({300, 100});
  panel.SetSizeDelta({300, 100});
  panel.SetAnchoredPosition({10, 0});
  EXPECT_EQ(SizeNotes::Log, "Panel Part ");
}

TEST_F(CanvasTest, TapsGoToWhatIsInFrontAndMayBeTouched) {
  Button& view = Add<Image>("View", Root(), {0, 0, 400, 300}).OwnObject().AddComponent<Button>();
  Ref<Canvas> second = MakeCanvas("Popups");
  Button& popup = Add<Image>("Popup", second->OwnObject(), {100, 100, 100, 100}).OwnObject().AddComponent<Button>();
  CanvasGroup& group = popup.OwnObject().AddComponent<CanvasGroup>();
  std::string taps;
  view.Clicked.Add(&view, [&] { taps += "view "; });
  popup.Clicked.Add(&popup, [&] { taps += "popup "; });
  Frame();
  Tap({150, 150});
  group.SetAlpha(0);  // unseen, but there
  Tap({150, 150});
  group.SetBlocksRaycasts(false);
  Tap({150, 150});
  group.SetBlocksRaycasts(true);
  group.SetInteractable(false);
  EXPECT_EQ(popup.State(), SelectableState::Disabled);
  Tap({150, 150});
  EXPECT_EQ(taps, "popup popup view ");
}

TEST_F(CanvasTest, MasksCutOffFingers) {
  Image& window = Add<Image>("Window", Root(), {100, 100, 100, 100});
  Button& wide = Add<Image>("Wide", window.OwnObject(), {-100, 0, 300, 50}).OwnObject().AddComponent<Button>();
  int taps = 0;
  wide.Clicked.Add(&wide, [&] { ++taps; });
  Frame();
  Tap({50, 120});
  EXPECT_EQ(taps, 1);
  for (int kind = 0; kind < 2; ++kind) {
    Ref<Component> mask;
    if (kind == 0) mask = window.OwnObject().AddComponent<RectMask>();
    if (kind == 1) mask = window.OwnObject().AddComponent<ShapeMask>();
    Tap({50, 120});
    EXPECT_EQ(taps, 1 + kind);
    Tap({150, 120});
    EXPECT_EQ(taps, 2 + kind);
    mask->SetEnabled(false);
  }
  window.GetComponent<ShapeMask>()->SetEnabled(true);
  window.GetComponent<ShapeMask>()->SetShowGraphic(false);
  window.OwnObject().AddComponent<Button>().Clicked.Add(&wide, [&] { taps = -1; });
  Tap({150, 180});
  EXPECT_EQ(taps, -1) << "a window that is not shown still takes the finger that scrolls it";
}

TEST_F(DrawnCanvasTest, DrawsInOrderFadesAndCuts) {
  Image& back = Add<Image>("Back", Root(), {0, 0, 400, 300});
  back.SetOwnColor(Red);
  Image& window = Add<Image>("Window", Root(), {100, 100, 100, 100});
  window.SetOwnColor(Green);
  Image& wide = Add<Image>("Wide", window.OwnObject(), {-50, 0, 200, 50});
  wide.SetOwnColor(Blue);
  Frame();
  EXPECT_EQ(Pixel(10, 10), RedPixel);
  EXPECT_EQ(Pixel(150, 180), GreenPixel);
  EXPECT_EQ(Pixel(60, 120), BluePixel);
  window.OwnObject().AddComponent<ShapeMask>();
  Frame();
  EXPECT_EQ(Pixel(60, 120), RedPixel);
  EXPECT_EQ(Pixel(150, 120), BluePixel);
  window.OwnObject().AddComponent<CanvasGroup>().SetAlpha(0.5f);
  Frame();
  EXPECT_NEAR(Pixel(150, 180)[1], 128, 2);
  window.OwnObject().SetActive(false);
  Frame();
  EXPECT_EQ(Pixel(150, 120), RedPixel);
}

TEST_F(DrawnCanvasTest, MasksOfBothKindsNest) {
  for (int kinds = 0; kinds < 4; ++kinds) {
    const auto mask = [&](SceneObject& parent, Rect place, bool isShape) -> SceneObject& {
      SceneObject& window = Add<Image>("Window", parent, place).OwnObject();
      if (isShape) window.AddComponent<ShapeMask>();
      if (!isShape) window.AddComponent<RectMask>();
      return window;
    };
    SceneObject& outer = mask(Root(), {100, 100, 100, 100}, kinds & 1);
    SceneObject& inner = mask(outer, {50, 50, 100, 100}, kinds & 2);
    Add<Image>("Wide", inner, {-150, -150, 400, 300}).SetOwnColor(Blue);
    Add<Image>("Later", outer, {0, 0, 300, 20}).SetOwnColor(Green);
    Frame();
    EXPECT_EQ(Pixel(175, 175), BluePixel) << kinds;
    EXPECT_EQ(Pixel(110, 110), GreenPixel) << kinds;
    EXPECT_EQ(Pixel(125, 175), (std::array{255, 255, 255, 255})) << kinds;
    for (const int y : {110, 175}) EXPECT_EQ(Pixel(225, y), Pixel(5, 5)) << kinds;
    outer.SetActive(false);
  }
}

TEST_F(DrawnCanvasTest, AMaskedTileShowsARampSetLater) {
  for (const bool isShape : {false, true}) {
    SceneObject& window = Add<Image>("Window", Root(), {0, 0, 100, 100}).OwnObject();
    if (isShape) window.AddComponent<ShapeMask>();
    if (!isShape) window.AddComponent<RectMask>();
    Image& tile = Add<Image>("Tile", window, {0, 0, 150, 50});
    Handle<Material> dye = Material::Make("canvas_ramp");
    tile.SetMaterial(dye);
    Frame();
    EXPECT_EQ(Pixel(20, 20), (std::array{255, 255, 255, 255}));
    dye->Set("_ColorRampTex", Plain({0, 0, 255, 255}));
    Frame();
    EXPECT_EQ(Pixel(20, 20), BluePixel);
    EXPECT_NE(Pixel(120, 20), BluePixel);
    window.SetActive(false);
  }
}

TEST_F(DrawnCanvasTest, ADestroyedSpriteLeavesAPlainRectangle) {
  Image& image = Add<Image>("Image", Root(), {0, 0, 300, 100});
  image.SetPreserveAspect(true);
  const Handle<Texture> blue = Plain({0, 0, 255, 255});
  for (const bool isTheSprite : {true, false}) {
    const Handle<Sprite> sprite = Sprite::Make(blue);
    image.SetPicture(sprite);
    Frame();
    EXPECT_EQ(Pixel(150, 50), BluePixel);
    EXPECT_EQ(Pixel(10, 50)[0], 0);
    AssetLife::Unload(isTheSprite ? static_cast<Asset&>(*sprite) : *blue);
    Frame();
    for (const int x : {10, 150}) EXPECT_EQ(Pixel(x, 50), (std::array{255, 255, 255, 255}));
  }
}

TEST_F(DrawnCanvasTest, LettersFollowThePageTheLanguageAndTheScale) {
  const auto write = [&](std::string text, float size) -> Label& {
    Label& label = Add<Label>("Label", Root(), {0, 0, 200, 100});
    label.SetStyle({.Size = size, .Wrap = false});
    label.SetText(std::move(text));
    return label;
  };
  const auto picture = [] {
    Frame();
    return Screen::Read().Pixels;
  };
  Label* label = &write("直 Owl", 30);
  const auto isAsIfNew = [&] {
    const Bytes old = picture();
    label->OwnObject().SetActive(false);
    label = &write("直 Owl", 30);
    return old == picture();
  };
  const Bytes first = picture();
  Font::SetLanguage("ja");
  EXPECT_TRUE(picture() != first) << "Japanese writes this letter in its own way";
  Top->SetScaleFactor(2);
  EXPECT_TRUE(isAsIfNew());

  GlyphPage& page = GlyphPage::Get();
  FontFace& face = Font::Default()->FaceFor(U'直', false);
  for (uint32_t glyph = 20'000, version = page.Version(); page.Version() == version; ++glyph)
    page.Find(face, glyph, 256);  // as letters in the room do
  EXPECT_TRUE(isAsIfNew());

  std::string many;  // more than the page holds at that size
  for (int i = 0; i < 128; ++i) many += {'\xE5', char(0x80 + i / 64), char(0x80 + i % 64)};
  write(many, 128).Rectangle().SetAnchoredPosition({0, -500});
  EXPECT_TRUE(isAsIfNew());
  const uint32_t version = page.Version();
  Frame();
  EXPECT_EQ(page.Version(), version) << "it does not come to rest";
}

TEST_F(CanvasTest, AFadeMovesTheTintAtThePaceOfTheFrames) {
  Image& image = Add<Image>("Image", Root(), {0, 0, 50, 50});
  image.CrossFade({0, 0, 0, 0}, 1, true, false);
  image.SetOwnColor(Red);
  Frame(0.25f);
  Canvas::UpdateAll();
  EXPECT_EQ(image.Tint(), (Color{0.75f, 0.75f, 0.75f, 1}));
  EXPECT_EQ(image.OwnColor(), Red);
}

TEST_F(DrawnCanvasTest, ACameraDrawsCanvasesByDepthAndLayer) {
  Camera& eye = SceneObject::Create("Eye").AddComponent<Camera>();
  eye.IsOrthographic = true;
  eye.OrthographicSize = 150;  // its unit is a pixel
  eye.OwnObject().SetPosition({200, 150, -100});
  auto put = [&](Color color, float z) -> Canvas& {
    Ref<Canvas> canvas = MakeCanvas("Sheet");
    canvas->SetMode(CanvasMode::WorldSpace);
    canvas->SetWorldCamera(eye);
    canvas->OwnObject().SetPosition({200, 150, z});
    Add<Image>("Fill", canvas->OwnObject(), {0, 0, 100, 100}).SetOwnColor(color);
    return *canvas;
  };
  Canvas& near = put(Green, -4);
  put(Red, 0);  // made later, but further away
  Frame();
  EXPECT_EQ(Pixel(200, 150), GreenPixel);
  near.OwnObject().Child(0).SetLayer(9);
  eye.Mask = LayerMask::AllBut(9);
  Frame();
  EXPECT_EQ(Pixel(200, 150), RedPixel);
  near.SetMode(CanvasMode::ScreenSpaceCamera);
  near.SetPlaneDistance(50);
  EXPECT_EQ(near.GetComponent<CanvasRect>()->Size(), Vec2(400, 300));
  EXPECT_EQ(near.OwnObject().Scale(), Vec3(1));
}

TEST_F(DrawnCanvasTest, AClipMovesAndFadesAButtonAndTapsFollow) {
  Image& image = Add<Image>("Button", Root(), {0, 0, 50, 50});
  image.SetOwnColor(Red);
  int taps = 0;
  image.OwnObject().AddComponent<Button>().Clicked.Add(&image, [&] { ++taps; });
  Frame();
  image.OwnObject().AddComponent<CanvasGroup>();
  const auto track = [](const char* component, const char* field, float from, float to) {
    return KeyTrack{{"", ClipTarget::Field, component, field}, false, {0, 0.2f}, {Vec4(from), Vec4(to)}};
  };
  ClipPlayer& player = image.OwnObject().AddComponent<ClipPlayer>();
  player.Default = AnimationClip::Make(
      "Leave", 0.2f, WrapMode::Once,
      {track("CanvasRect", "AnchoredPosition.x", 0, 200), track("CanvasRect", "AnchoredPosition.y", 0, 100),
       track("Image", "OwnColor.a", 1, 0.8f), track("CanvasGroup", "Alpha", 1, 0.625f)});
  ASSERT_TRUE(player.Play());
  for (int i = 0; i < 4; ++i) Frame(0.1f);
  EXPECT_EQ(Pixel(20, 20)[0], 0);
  EXPECT_NEAR(Pixel(220, 120)[0], 128, 2);
  Tap({20, 20});
  EXPECT_EQ(taps, 0);
  Tap({220, 120});
  EXPECT_EQ(taps, 1);
}

TEST_F(DrawnCanvasTest, AListRefilledInOneFrameLooksLikeAFreshOne) {
  SceneObject& list = Add("List", Root(), {0, 0, 400, 100}).OwnObject();
  list.AddComponent<LinearLayout>().SetSpacing(10);
  auto fill = [&](int count, Color color) {
    for (int i = 0; i < count; ++i) {
      Image& tile = Add<Image>("Tile", list, {0, 0, 10, 10});
      tile.SetOwnColor(color);
      tile.OwnObject().AddComponent<LayoutElement>().SetPreferred({50, 50});
    }
  };
  fill(3, Green);
  Frame();
  Bytes fresh = Screen::Read().Pixels;
  for (const Ref<SceneObject>& tile : list.Children()) DestroyLater(tile);
  fill(3, Green);
  Frame();
  EXPECT_EQ(Screen::Read().Pixels, fresh);
}
