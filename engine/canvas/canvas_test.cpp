#include <gmock/gmock.h>

#include "canvas/canvas_fixture.h"
#include "object/field_path.h"
#include "object/type.h"
#include "render/camera.h"
#include "scene/template.h"

using testing::ElementsAre;

namespace {
struct CanvasTest : testing::Test, CanvasFixture {};
struct DrawnCanvasTest : testing::Test, CanvasFixture {
  DrawnCanvasTest() : CanvasFixture(true) {}
};
constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1};
const std::array<int, 4> RedPixel{255, 0, 0, 255}, GreenPixel{0, 255, 0, 255}, BluePixel{0, 0, 255, 255};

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

TEST_F(DrawnCanvasTest, AMaskedTileShowsARampSetLater) {
  Image& window = Add<Image>("Window", Root(), {0, 0, 100, 100});
  window.OwnObject().AddComponent<RectMask>();
  Image& tile = Add<Image>("Tile", window.OwnObject(), {0, 0, 50, 50});
  Handle<Material> dye = Material::Make("canvas_ramp");
  tile.SetMaterial(dye);
  Frame();
  EXPECT_EQ(Pixel(20, 20), (std::array{255, 255, 255, 255}));
  Handle<Texture> ramp = Texture::Make(1, 1);
  ramp->SetPicture({1, 1, 4, {0, 0, 255, 255}});
  dye->Set("_ColorRampTex", ramp);
  Frame();
  EXPECT_EQ(Pixel(20, 20), BluePixel);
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

// As clips write them: by field path.
TEST_F(DrawnCanvasTest, AClipMovesAndFadesAButtonAndTapsFollow) {
  Image& image = Add<Image>("Button", Root(), {0, 0, 50, 50});
  image.SetOwnColor(Red);
  int taps = 0;
  image.OwnObject().AddComponent<Button>().Clicked.Add(&image, [&] { ++taps; });
  Frame();
  auto write = [](Component& component, const char* path, std::vector<float> numbers) {
    FieldPath::Find(Types::Of(component), path)->Write(dynamic_cast<void*>(&component), numbers);
  };
  write(image.Rectangle(), "AnchoredPosition", {200, 100});
  write(image, "OwnColor.a", {0.5f});
  Frame();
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
