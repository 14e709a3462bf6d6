#include <gtest/gtest.h>

#include "animation/camera_rig.h"
#include "canvas/canvas_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/set_field_fixture.h"
#include "game/visuals/cameras/dolly_camera_drag_handler.h"
#include "game/visuals/cameras/dolly_camera_follow_handler.h"
#include "physics/collider.h"
#include "physics/physics_raycaster.h"
#include "render/camera.h"
#include "render/screen.h"

namespace {
// A floor of 8 m, seen from 6 m before its front edge; the view stands before its middle. A metre of that edge is 100
// pixels of the 400 x 300.
struct StageCameraTest : testing::Test, CanvasFixture {
  StageCameraTest() {
    SceneObject& eye = SceneObject::Create("Eye");
    Camera& camera = eye.AddComponent<Camera>();
    camera.FieldOfView = glm::degrees(2 * std::atan(1.5f / 6));
    eye.AddComponent<CameraDriver>();
    eye.AddComponent<PhysicsRaycaster>();
    SceneObject& view = SceneObject::Create("View");
    Virtual = view.AddComponent<VirtualCamera>();
    Dolly = view.AddComponent<TrackedDolly>();
    Dolly->Path = SceneObject::Create("Path").AddComponent<DollyPath>();
    Dolly->Path->Points = {{-4, 0, -6}, {4, 0, -6}};
    Dolly->Position = 4;
    Controls->SpeedCurve.Keys = {{0, 1}, {1, 1}};
    Frame();
  }
  template <class T>
  T& Add(Vec3 position, Vec3 size) {
    SceneObject& object = SceneObject::Create("Thing");
    object.SetPosition(position);
    object.AddComponent<BoxCollider>().SetSize(size);
    T& handler = object.AddComponent<T>();
    SetField(handler, "CameraControls", Controls);
    SetField(handler, "VirtualCamera", Virtual);
    return handler;
  }
  Handle<CameraControls> Controls = MakeAsset<CameraControls>();
  Ref<VirtualCamera> Virtual;
  Ref<TrackedDolly> Dolly;
};
}  // namespace

// Until there is too much to be seen above and below the rooms.
TEST_F(StageCameraTest, NarrowScreensShowTheSameWidthAndReachTheSameEnds) {
  Screen::SetSize({1600, 900});
  SceneObject& view = PutObject("View", R"({ "components": {
      "DollyPath": { "Points": [[-4, 0, -6], [4, 0, -6]] },
      "NarrowScreenReach": { "Cameras": ["Eye/Camera"], "VisibleHeight": 2.7, "MostHeight": 3 } },
    "children": { "Eye": { "components": { "Camera": { "FieldOfView": 23.3 } } } } })");
  const Camera& camera = *view.Find("Eye")->GetComponent<Camera>();
  const Ref<DollyPath> path = view.GetComponent<DollyPath>();
  const float distance = 1.35f / std::tan(glm::radians(23.3f) / 2);
  const auto height = [&] { return 2 * distance * std::tan(glm::radians(camera.FieldOfView) / 2); };
  const struct {
    Int2 Screen;
    float Height, Width;
  } shapes[] = {{{2000, 900}, 2.7f, 6}, {{1600, 900}, 2.7f, 4.8f}, {{1600, 960}, 2.88f, 4.8f}, {{1024, 768}, 3, 4}};
  for (const auto& shape : shapes) {
    Screen::SetSize(shape.Screen);
    EXPECT_NEAR(height(), shape.Height, 0.001f) << shape.Screen.x;
    EXPECT_NEAR(path->Points.back().x + shape.Width / 2, std::max(6.4f, 4 + shape.Width / 2), 0.001f) << shape.Screen.x;
    EXPECT_NEAR(path->Points.front().x, -path->Points.back().x, 0.001f) << shape.Screen.x;
  }
}

// The whole house on the map, and the garden that it stands in.
TEST_F(StageCameraTest, UprightWindowsShowAllThatLiesSideBySideAndMoreAboveIt) {
  Screen::SetSize({1024, 768});
  SceneObject& eye = PutObject("Map", R"({ "components": {
      "Camera": { "FieldOfView": 24 }, "NarrowScreenView": { "Below": 0.25 } } })");
  const Camera& camera = *eye.GetComponent<Camera>();
  const Vec3 lowerLeft = camera.ViewportToWorld({0, 0, 10}), upperRight = camera.ViewportToWorld({1, 1, 10});
  const struct {
    Int2 Screen;
    Vec2 LowerLeft, UpperRight;
  } shapes[] = {{{768, 1024}, {0, 0.1094f}, {1, 0.6719f}},
                {{900, 900}, {0, 0.0625f}, {1, 0.8125f}},
                {{2048, 768}, {0.25f, 0}, {0.75f, 1}}};
  for (const auto& shape : shapes) {
    Screen::SetSize(shape.Screen);
    const Vec2 low(camera.WorldToViewport(lowerLeft)), high(camera.WorldToViewport(upperRight));
    EXPECT_LT(glm::distance(low, shape.LowerLeft), 0.001f) << shape.Screen.x << ": " << low.x << " " << low.y;
    EXPECT_LT(glm::distance(high, shape.UpperRight), 0.001f) << shape.Screen.x << ": " << high.x << " " << high.y;
  }
}

// However often the phone is turned.
TEST_F(StageCameraTest, UprightWindowsShowWhoStandsAtTheLowerEdgeNearItToo) {
  Screen::SetSize({1024, 768});
  SceneObject& stand = PutObject("Stand", R"({ "children": { "Eye": { "position": [0, 0.7, 0], "components": {
      "Camera": { "FieldOfView": 23.3 }, "NarrowScreenView": { "Rise": 0.42 } } } } })");
  stand.SetPosition({5, 0, 0});
  const Camera& camera = *stand.Find("Eye")->GetComponent<Camera>();
  for (const Int2& screen : {Int2(768, 1024), Int2(1080, 2340), Int2(1024, 768), Int2(750, 1334)}) {
    Screen::SetSize(screen);
    const Vec3 feet = camera.WorldToViewport({5, 0, 3.8f});
    EXPECT_NEAR(feet.x, 0.5f, 0.001f) << screen.x;
    EXPECT_NEAR(feet.y, 0.12f, 0.07f) << screen.x;
  }
}

TEST_F(StageCameraTest, AFingerPullsTheRoomsAlongUpToBothEnds) {
  Add<DollyCameraDragHandler>({0, 0, 2}, {40, 20, 0.1f});
  Touch(DeviceEvent::TouchBegan, {200, 150});
  Touch(DeviceEvent::TouchMoved, {250, 180});
  for (int i = 0; i < 12; ++i) Frame();  // held still before it lifts
  Touch(DeviceEvent::TouchEnded, {250, 180});
  EXPECT_NEAR(Dolly->Position, 4 - 0.5f * 1.3f, 0.01f);
  for (int i = 0; i < 3; ++i) Drag({20, 150}, {390, 150});
  EXPECT_EQ(Dolly->Position, 0);
  for (int i = 0; i < 3; ++i) Drag({390, 150}, {20, 150});
  EXPECT_EQ(Dolly->Position, 8);
  Virtual->SetEnabled(false);
  Drag({20, 150}, {390, 150});
  EXPECT_EQ(Dolly->Position, 8) << "another view is shown";
}

// At any rate of frames: a flick of half a metre in a tenth of a second goes on, and comes to rest within half a
// second.
TEST_F(StageCameraTest, LetGoInFullSwingTheViewRunsOn) {
  Add<DollyCameraDragHandler>({0, 0, 2}, {40, 20, 0.1f});
  std::vector<float> runs;
  for (const int rate : {30, 60, 144}) {
    const float frame = 1 / float(rate);
    const auto touch = [&](DeviceEvent::Kind kind, float x) {
      Input::Feed({.Is = kind, .Position = {x, 150}, .Finger = 1});
      Frame(frame);
    };
    const auto flick = [&](float way) {
      Dolly->Position = 4;
      touch(DeviceEvent::TouchBegan, 200);
      const int steps = rate / 10;
      for (int i = 1; i <= steps; ++i) touch(DeviceEvent::TouchMoved, 200 + way * float(i) / float(steps));
      const float before = Dolly->Position;
      touch(DeviceEvent::TouchEnded, 200 + way);
      return Dolly->Position - before;
    };
    const float first = flick(-50), lifted = Dolly->Position - first;
    EXPECT_GT(first, 0.03f) << "it does not stop in the frame of the lift";
    float last = Dolly->Position, step = 1;
    for (int i = 0; i < rate / 2; ++i) {
      Frame(frame);
      const float next = Dolly->Position - last;
      EXPECT_LE(next, step) << "ever slower";
      step = next, last = Dolly->Position;
    }
    Frame(frame);
    EXPECT_EQ(Dolly->Position, last);
    runs.push_back(last - lifted);

    flick(50);
    Frame(frame);
    touch(DeviceEvent::TouchBegan, 20);
    const float stopped = Dolly->Position;
    for (int i = 0; i < 5; ++i) Frame(frame);
    EXPECT_EQ(Dolly->Position, stopped) << "the next finger stops it";
    touch(DeviceEvent::TouchEnded, 20);

    Controls->CameraDragRatio = 6;
    flick(-50);
    for (int i = 0; i < rate / 2; ++i) {
      Frame(frame);
      EXPECT_LE(Dolly->Position, 8);
    }
    EXPECT_NEAR(Dolly->Position, 8, 1e-4);
    Controls->CameraDragRatio = 1.3f;
  }
  EXPECT_NEAR(runs[0], runs[1], 0.07f);
  EXPECT_NEAR(runs[2], runs[1], 0.07f);
}

// Thirty frames a second: the finger's way ends in the middle of a frame, and it lifts in the next one.
TEST_F(StageCameraTest, OnASlowScreenAFlickKeepsItsSwingUnlessTheFingerRests) {
  Add<DollyCameraDragHandler>({0, 0, 2}, {40, 20, 0.1f});
  const auto runAfter = [&](std::initializer_list<float> steps) {
    const auto touch = [](DeviceEvent::Kind kind, float x) {
      Input::Feed({.Is = kind, .Position = {x, 150}, .Finger = 1});
      Frame(1 / 30.0f);
    };
    Dolly->Position = 4;
    float x = 200;
    touch(DeviceEvent::TouchBegan, x);
    for (const float step : steps) touch(DeviceEvent::TouchMoved, x -= step);
    const float lifted = Dolly->Position;
    touch(DeviceEvent::TouchEnded, x);
    for (int i = 0; i < 30; ++i) Frame(1 / 30.0f);
    return Dolly->Position - lifted;
  };
  const float whole = runAfter({16, 16, 16});
  EXPECT_GT(whole, 0.5f);
  EXPECT_NEAR(runAfter({16, 16, 16, 6}), whole, 0.02f);
  EXPECT_LT(runAfter({16, 16, 16, 0}), whole / 2);
}

TEST_F(StageCameraTest, WhatIsHeldAtAnEdgeTakesTheViewAlong) {
  Add<DollyCameraFollowHandler>({0, 0, 2}, {40, 20, 0.1f});
  Controls->FollowCameraInvalidZones = {{{0, 0}, {1, 0.2f}}};  // a tray
  const auto glideAt = [&](Vec2 at) {
    const float before = Dolly->Position;
    Touch(DeviceEvent::TouchMoved, at);
    for (int i = 0; i < 30; ++i) Frame();
    return std::round((Dolly->Position - before) * 10) / 10;
  };
  Touch(DeviceEvent::TouchBegan, {200, 150});
  EXPECT_FLOAT_EQ(glideAt({290, 150}), 0);
  EXPECT_FLOAT_EQ(glideAt({395, 150}), 0.5f);
  EXPECT_FLOAT_EQ(glideAt({395, 20}), 0);
  EXPECT_FLOAT_EQ(glideAt({5, 150}), -0.5f);
  Touch(DeviceEvent::TouchEnded, {5, 150});
  Touch(DeviceEvent::TouchBegan, {370, 20});  // out of the last tile, straight up
  EXPECT_FLOAT_EQ(glideAt({365, 150}), 0);
  EXPECT_GT(glideAt({395, 150}), 0);
  EventSystem::Current()->SetEnabled(false);
  EXPECT_FLOAT_EQ(glideAt({5, 150}), 0) << "nobody holds it any more";
}
