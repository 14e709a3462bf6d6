// What fits to the screen, and to what it holds.
#include <gtest/gtest.h>

#include "device/host.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/touch/touch_manager.h"
#include "game/touch/widgets/reposition_to_resize_cam.h"
#include "game/touch/widgets/ui_button.h"
#include "game/touch/widgets/widgets_fixture.h"
#include "game/ui/elements/ui_service.h"
#include "game/visuals/cameras/camera_manager.h"
#include "loop/time.h"
#include "render/camera.h"
#include "render/screen.h"

namespace {
// A screen of this size, and the camera before which widgets stand.
struct ScreenOf : private GameRun {
  // An orthographic size of 384 shows 768 units from top to bottom, so on a screen 768 pixels high
  // one unit is one pixel, counted from the centre.
  explicit ScreenOf(Int2 size) {
    Screen::SetSize(size);
    Camera& camera = SceneObject::Create("Eye").AddComponent<Camera>();
    camera.OwnObject().SetPosition({0, 0, -10});
    camera.IsOrthographic = true;
    camera.OrthographicSize = 384;
    CameraManager::Instance().RegisterCamera("GUICamera", camera, false);
    Eye = camera;
  }
  static void Frames(int count) { GameRun::Frames(count); }
  Ref<Camera> Eye;
};
}  // namespace

// A screen of 16:9 is 4/3 as wide for its height as one of 4:3, hence the scale. An anchored
// object moves as well, by the scale beyond 1 in halves of the height: 384 / 3 = 128 units to the
// right for Left, 128 down for Top.
TEST(FittingTest, ThingsAreScaledByTheShapeOfTheScreen) {
  const struct {
    Int2 Screen;
    const char* Component;
    Vec2 Scale, Shift;  // the latter in halves of the screen's height
  } cases[] = {
      {{2048, 1536}, R"("ScaleToResolution": {})", {1, 1}, {}},
      {{2560, 1440}, R"("ScaleToResolution": {})", {4 / 3.0f, 4 / 3.0f}, {}},
      {{2560, 1440},
       R"("ScaleToResolution": { "ScaleType": "WidthOnly", "Anchor": "Left" })",
       {4 / 3.0f, 1},
       {1 / 3.0f, 0}},
      {{2560, 1440},
       R"("ScaleToResolution": { "ScaleType": "HeightOnly", "Anchor": "Top" })",
       {1, 4 / 3.0f},
       {0, -1 / 3.0f}},
      {{1024, 768}, R"("ScaleToAspectRatio": {})", {1, 1}, {}},
      {{1280, 720}, R"("ScaleToAspectRatio": {})", {13 / 9.0f, 13 / 9.0f}, {}},
  };
  for (const auto& [size, component, scale, shift] : cases) {
    const ScreenOf screen(size);
    const SceneObject& object = PutObject("Frame", std::string(R"({ "components": { )") + component + " } }");
    EXPECT_LT(glm::distance(Vec2(object.LocalScale()), scale), 1e-3f) << component << size.x;
    EXPECT_LT(glm::distance(Vec2(object.LocalPosition()), shift * screen.Eye->OrthographicSize), 0.1f) << component;
  }
}

TEST(FittingTest, ThingsKeepTheirPlaceOnTheScreenButLeaveReservedAreasFree) {
  const struct {
    const char* What;
    int Width;
    Vec2 Authored, Placed;
  } cases[] = {{"a wider screen", 1280, {400, 0}, {500, 0}},
               {"the nearer edge", 1024, {110, 80}, {100, 80}},
               {"the nearer edge, below", 1024, {190, 55}, {190, 50}},
               {"beside it", 1024, {90, 80}, {90, 80}}};
  for (const auto& [what, width, authored, placed] : cases) {
    const ScreenOf screen({width, 768});
    CoreServices::Own<IUIService>(std::make_unique<UIService>());
    // The box covers x from 100 to 300 and y from 50 to 250. The sign at (110, 80) is 10 from its
    // left edge and 30 from its lower one, so it goes left to 100; at (190, 55) the lower edge is
    // only 5 away, so it goes down to 50.
    PutObject("Corner", R"({ "position": [200, 150, 0], "components": {
      "BoxCollider": { "Size": [200, 200, 1] }, "SafeAreaScreenSpaceReservation": { "ID": "corner" } } })");
    SceneObject& object = SceneObject::Create("Sign");
    // Set before the component is added, since this is the authored place. No frame runs before
    // the check.
    object.SetLocalPosition({authored, 0});
    object.AddComponent<RepositionToResizeCam>();
    EXPECT_LT(glm::distance(Vec2(object.LocalPosition()), placed), 0.1f) << what;
  }
}

TEST(FittingTest, ANotchIsLeftFreeAlsoAfterTheTabletWasTurnedOver) {
  const ScreenOf screen({1024, 768});
  MakeAsset<HardwareInitializer>()->Initialize();
  const SceneObject& sign = PutObject("Sign", R"({ "position": [500, 0, 0], "components": {
      "RepositionToResizeCam": { "RespectSafeArea": true } } })");
  // The right edge of the screen lies at 512, so a margin of 100 there leaves room up to 412. With
  // the margin on the other side the sign must be back at 500, which works only if the authored
  // place is remembered and not the last one.
  for (const auto& [margins, place] : {std::pair("0 0 0 0", 500.0f), {"0 0 100 0", 412}, {"100 0 0 0", 500}}) {
    Host::Current().Device->Fix("safe_area", margins);
    EXPECT_NEAR(sign.LocalPosition().x, place, 0.1f) << margins;
  }
}

TEST(FittingTest, ABoxIsAsLongAsWhatItHolds) {
  const struct {
    const char* Fields;
    float Scale;
  } cases[] = {{R"("DefaultSize": 100)", 8},
               {R"("DefaultSize": 104)", 9},  // whole pictures, side by side
               {R"("DefaultSize": 104, "StretchTexture": true)", 8.48f},
               {R"("DefaultSize": 33)", 0}};
  // Middle/End stands at 10 within the middle piece, so a scale of 8 carries it to 80, where the
  // right piece has to stand. Without StretchTexture the scale is a whole number, 9 where
  // stretching gives 8.48. At 33 the middle has shrunk to nothing and the right piece is at 0.
  for (const auto& [fields, scale] : cases) {
    const ScreenOf screen({1024, 768});
    const SceneObject& box = PutObject("Box", std::string(R"({ "components": { "ScalableBox": {
        "LeftPiece": "Left", "MiddlePiece": "Middle", "RightPiece": "Right", "ExpendAnchor": "Middle/End", )") +
                                                  fields + R"( } }, "children": {
        "Left": { "components": { "VantorSprite": { "CurrentSprite": "20" } } },
        "Middle": { "components": { "VantorSprite": { "CurrentSprite": "10" } }, "children": { "End": { "position": [10, 0, 0] } } },
        "Right": { "components": { "VantorSprite": { "CurrentSprite": "20" } } } } })");
    const Handle<Template> atlas = AtlasOf({{"10", 10}, {"20", 20}});
    for (const Ref<VantorSprite>& piece : box.GetAllBelow<VantorSprite>()) {
      const std::string sprite = piece->CurrentSprite();
      piece->SwitchCollection(atlas);
      piece->SwitchSprite(sprite);
    }
    screen.Frames(2);
    EXPECT_NEAR(box.Find("Middle")->LocalScale().x, scale, 0.01f) << fields;
    EXPECT_NEAR(box.Find("Right")->Position().x, 10 * scale, 0.1f) << fields;
  }
}

TEST(ScrollableViewTest, BeginsAtItsTopAndEndsAtItsBottom) {
  const ScreenOf screen({1024, 768});
  TouchManager::Instance().AddCamera(*screen.Eye);
  const SceneObject& window = PutObject("Window", R"({ "layer": "GUI", "components": {
      "BoxCollider": { "Size": [300, 200, 1] }, "ScrollableView": { "ScrollingObject": "Sheet" } },
      "children": { "Sheet": { "components": { "BoxCollider": { "Size": [300, 500, 1] } } } } })");
  const auto top = [&] { return window.Find("Sheet")->LocalPosition().y + 250; };
  screen.Frames(2);
  EXPECT_NEAR(top(), 100, 0.1f);
  const auto feed = [&](DeviceEvent::Kind kind, float y) {
    Input::Feed({.Is = kind, .Position = {512, 384 + y}, .Finger = 1});
    screen.Frames(1);
  };
  feed(DeviceEvent::TouchBegan, 0);
  // The window reaches from 100 down to -100. At 8 the finger does nothing yet; the point at 12
  // counts as the start, so 32 gives 100 + 20. At 380 the top would be at 468, but it stops at
  // 400, where the bottom of the sheet, 400 - 500, meets the window's lower edge. Going back by 10
  // gives 390 at once, without first making up the 68 that were cut off.
  for (const auto& [finger, place] : {std::pair(8.0f, 100.0f), {12, 100}, {32, 120}, {380, 400}, {370, 390}}) {
    feed(DeviceEvent::TouchMoved, finger);
    EXPECT_NEAR(top(), place, 0.1f) << finger;
  }
  feed(DeviceEvent::TouchEnded, 370);
}

TEST(ScrollableViewTest, GlidesAsFarAfterWeeksOfPlay) {
  const auto glide = [](float scale) {
    const ScreenOf screen({1024, 768});
    // One frame at a huge scale puts the game's time far ahead. In a float past 1048576 seconds
    // neighbouring values lie 0.125 seconds apart, longer than a usual frame, and a speed worked
    // out from such times would be wrong.
    Time::Scale = scale;
    screen.Frames(1);
    Time::Scale = 1;
    TouchManager::Instance().AddCamera(*screen.Eye);
    const SceneObject& window = PutObject("Window", R"({ "layer": "GUI", "components": {
        "BoxCollider": { "Size": [300, 200, 1] }, "ScrollableView": { "ScrollingObject": "Sheet" } },
        "children": { "Sheet": { "components": { "BoxCollider": { "Size": [300, 2000, 1] } } } } })");
    screen.Frames(2);
    const float from = window.Find("Sheet")->LocalPosition().y;
    // The finger goes up by 60 in four moves and lifts where it stopped. The sheet can travel 2000
    // - 200 = 1800, so its end does not cut the glide short.
    for (int i = 0; i <= 5; ++i) {
      const auto kind = i == 0 ? DeviceEvent::TouchBegan : i == 5 ? DeviceEvent::TouchEnded : DeviceEvent::TouchMoved;
      Input::Feed({.Is = kind, .Position = {512, 384 + float(std::min(i, 4)) * 15}, .Finger = 1});
      screen.Frames(1);
    }
    screen.Frames(30);
    return window.Find("Sheet")->LocalPosition().y - from;
  };
  const float atFirst = glide(1);
  EXPECT_GT(atFirst, 100) << "further than the finger went";
  EXPECT_NEAR(glide(1e8f), atFirst, 1);
}

TEST(DirectionalButtonTest, PressesTheSideUnderTheFingerAndNeverFires) {
  const ScreenOf screen({1024, 768});
  TouchManager::Instance().AddCamera(*screen.Eye);
  const SceneObject& turner = PutObject("Turner", R"({ "layer": "GUI", "components": {
      "BoxCollider": { "Size": [200, 100, 1] },
      "UIDirectionalButton": { "ButtonLeft": "Left/UIButton", "ButtonRight": "Right/UIButton" } },
      "children": { "Left": { "components": { "UIButton": {} } }, "Right": { "components": { "UIButton": {} } } } })",
                                        {.Position = screen.Eye->OwnObject().Position() + Vec3(0, 0, 10)});
  std::string told;
  for (const Ref<UIButton>& button : turner.GetAllBelow<UIButton>())
    button->StateChanged.Add(button.Get(), [&](Ref<UIButton> pressed, ButtonComponentState state) {
      // Each change adds two characters, the first letter of the button's name and one picked by
      // the state's number: state 1 on Left gives Ld.
      told += pressed->OwnObject().Name()[0];
      told += "-duxF"[int(state)];
    });
  screen.Frames(1);
  const auto feed = [&](DeviceEvent::Kind kind, float x) {
    const Vec3 at = screen.Eye->WorldToScreen(turner.Position() + Vec3(x, 0, 0));
    Input::Feed({.Is = kind, .Position = Vec2(at), .Finger = 1});
    screen.Frames(1);
  };
  // The box is 200 wide, its left side from -100 to 0. Going from -50 to -20 stays there and tells
  // nothing; at 50 the left button is let go before the right one is pressed; 150 is outside and
  // lets go of the right one. Lifting on Left ends in x, not in F.
  feed(DeviceEvent::TouchBegan, -50);
  feed(DeviceEvent::TouchMoved, -20);
  EXPECT_EQ(told, "Ld");
  feed(DeviceEvent::TouchMoved, 50);
  EXPECT_EQ(told, "LdLxRd");
  feed(DeviceEvent::TouchMoved, 150);
  EXPECT_EQ(told, "LdLxRdRx");
  feed(DeviceEvent::TouchMoved, -50);
  feed(DeviceEvent::TouchEnded, -50);
  EXPECT_EQ(told, "LdLxRdRxLdLx");
}
