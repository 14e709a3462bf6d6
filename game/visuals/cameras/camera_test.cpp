#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/log.h"
#include "render/camera.h"
#include "render/screen.h"

namespace {
constexpr const char* Limits = R"("ScreenSizeTallest": [4, 3], "ScreenSizeWidest": [16, 9])";

// The shape of the screen, and what the camera then shows: aspect, half the height (0: as it was), place on the screen.
struct Fit {
  const char* FitTo;
  Int2 Screen;
  float Aspect, Size;
  Rect Place;
};
const Fit s_fits[] = {
    {"Width", {1600, 1000}, 1.6f, 240, {0, 0, 1, 1}},
    {"Width", {2000, 1000}, 16 / 9.0f, 0, {1 / 18.0f, 0, 8 / 9.0f, 1}},
    {"Width", {1000, 1000}, 4 / 3.0f, 288, {0, 0.125f, 1, 0.75f}},
    {"Height", {1600, 1000}, 1.6f, 0, {0, 0, 1, 1}},
    {"Height", {2000, 1000}, 16 / 9.0f, 0, {1 / 18.0f, 0, 8 / 9.0f, 1}},
    {"Height", {1000, 1000}, 4 / 3.0f, 288, {0, 0.125f, 1, 0.75f}},
};
}  // namespace

TEST(Cameras, FitTheScreenBetweenTheirLimits) {
  for (const Fit& fit : s_fits) {
    GameRun game;
    AssetFixture assets;
    assets.Add<CameraAspect>("Prefabs/Cameras/CameraAspect",
                             "{" + std::string(Limits) + R"(, "FitTo": ")" + fit.FitTo + "\"}");
    assets.Use();
    Screen::SetSize({300, 200});
    Camera& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    CameraManager::Instance().RegisterCamera("Stage", camera, true);
    Screen::SetSize(fit.Screen);
    const std::string about = std::string(fit.FitTo) + " " + std::to_string(fit.Screen.x);
    EXPECT_FLOAT_EQ(camera.Aspect(), fit.Aspect) << about;
    EXPECT_FLOAT_EQ(fit.Size == 0 ? 0 : camera.OrthographicSize, fit.Size) << about;
    EXPECT_NEAR(camera.Viewport.X, fit.Place.X, 1e-6f) << about;
    EXPECT_NEAR(camera.Viewport.Y, fit.Place.Y, 1e-6f) << about;
    EXPECT_NEAR(camera.Viewport.Width, fit.Place.Width, 1e-6f) << about;
    EXPECT_NEAR(camera.Viewport.Height, fit.Place.Height, 1e-6f) << about;
  }
}

TEST(Cameras, AreKnownByNameUntilTheyAreGone) {
  GameRun game;
  std::string logged;
  Object listener;
  Log::Written.Add(&listener, [&](const LogLine& line) { logged += line.Text + "|"; });
  CameraManager& cameras = CameraManager::Instance();
  Camera& first = SceneObject::Create("A").AddComponent<Camera>();
  Camera& second = SceneObject::Create("B").AddComponent<Camera>();
  cameras.RegisterCamera("Hub", first, false);
  cameras.RegisterCamera("Stage", second, false);
  cameras.RegisterCamera("Hub", second, false);
  EXPECT_EQ(cameras["Hub"], Ref<Camera>(first));
  cameras.SetAllCamerasEnabled(false, {"Hub"});
  EXPECT_TRUE(first.IsEnabled());
  EXPECT_FALSE(second.IsEnabled());
  cameras.UnregisterCamera("Hub", second);  // the refused one leaves
  EXPECT_EQ(cameras["Hub"], Ref<Camera>(first));
  DestroyNow(first);
  EXPECT_FALSE(cameras["Hub"]);
  cameras.UnregisterCamera("Hub", first);
  cameras.UnregisterCamera("Hub", first);
  EXPECT_EQ(logged, "Camera with this name already exists!|Camera is not registered|Camera already removed!|");
}
