#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "render/camera.h"
#include "render/shader.h"

TEST(Mirrors, HaveAPictureEachAndRestWhileNobodySeesThem) {
  GameRun game;
  SceneObject::Create("Viewer").AddComponent<Camera>().IsMain = true;
  const auto put = [](float x) -> SceneObject& {
    return PutObject("Mirror", R"({
      "components": { "RenderTextureMirror": { "Camera": "Eye", "Renderers": ["Glass"], "Resolution": [64, 32] } },
      "children": { "Eye": { "components": { "Camera": {} } }, "Glass": { "components": { "MeshRenderer": {} } } } })",
                     {.Position = Vec3(x, 0, 5)});
  };
  SceneObject &left = put(-1), &right = put(1);
  const Ref<Camera> eye = left.GetBelow<Camera>(), other = right.GetBelow<Camera>();
  game.Frames(2);
  ASSERT_TRUE(eye->Target() && other->Target());
  EXPECT_NE(eye->Target(), other->Target());
  EXPECT_EQ(eye->Target()->Info().Width, 64);
  EXPECT_TRUE(eye->IsEnabled());
  left.SetPosition({-50, 0, 5});
  game.Frames(2);
  EXPECT_FALSE(eye->IsEnabled());
  EXPECT_TRUE(other->IsEnabled());
}

TEST(LightDirOverriders, TurnTheLightForTheirCameraAlone) {
  GameRun game;
  const Ref<ICameraListener> lit = PutObject("Eye", R"({
    "components": { "LightDirOverrider": { "LightDir": "Lamp" } }, "children": { "Lamp": { "rotation": [90, 0, 0] } } })")
                                       .GetComponent<ICameraListener>();
  const auto direction = [] { return Shaders::Global("_LightDirOverride")->Get<Vec4>(); };
  lit->OnBeforeRender();
  EXPECT_NEAR(direction().y, 1, 1e-5f) << "towards a lamp that shines down";
  lit->OnAfterRender();
  EXPECT_EQ(direction(), Vec4(0));
}
