#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/visuals/casters/shadow_caster.h"
#include "physics/physics.h"
#include "render/renderer.h"

namespace {
// A mug with a blob of 0.2 m, and a table of 1 m that is 0.5 m high.
struct ShadowCasterTest : testing::Test {
  GameRun Game;
  SceneObject& Floor = PutObject("Floor", R"({ "layer": "Terrain", "components": {
    "BoxCollider": { "Size": [9, 1, 9], "Center": [0, -0.5, 0] } } })");
  SceneObject& Table = PutObject("Table", R"({ "layer": "Touchable", "components": {
    "BoxCollider": { "Size": [1, 0.5, 1], "Center": [0, 0.25, 0] } } })");
  SceneObject& Mug = PutObject("Mug", R"({
    "components": { "MeshRenderer": {}, "ShadowCaster": { "ShadowParent": "Blob", "ShadowVisibilityToBoundsRatio": [1, 1, 1],
      "LocalCorners": [[-0.1, 0, -0.1], [-0.1, 0, 0.1], [0.1, 0, 0.1], [0.1, 0, -0.1]] } },
    "children": { "Blob": { "children": { "Spot": { "active": false, "components": {
      "MeshRenderer": { "CastsShadows": false } } } } } } })");
  SceneObject& Blob = Mug.Child(0);
  Renderer& Spot = *Blob.GetBelow<Renderer>(Inactive::Include);

  void SetUp() override {
    const Handle<Material> dark = Material::Make(Handle<Shader>());
    dark->Set("_Color", Color{0, 0, 0, 0.6f});
    Spot.SetMaterials({dark});
  }
  // How much of the blob's own darkness is left while a finger holds the mug there.
  float Strength(Vec3 place) {
    Mug.GetComponent<ShadowCaster>()->LeaveSun();
    Mug.SetPosition(place);
    GameRun::Frames(2);
    return Spot.Block() ? Spot.Block()->Get<Color>("_Color").A / 0.6f : 1;
  }
};
}  // namespace

TEST_F(ShadowCasterTest, TheBlobLiesOnWhatIsBelowAndFadesOverAnEdge) {
  const float half = 0.54f - Physics::ContactOffset;
  const struct {
    const char* What;
    Vec3 Place;
    float Strength, Height;
  } cases[] = {{"high above the floor", {2, 1.5f, 0}, 1, 0},
               {"over the table", {0, 0.7f, 0}, 1, 0.5f},
               {"high over its edge", {0.45f, 0.9f, 0}, 1, 0.5f},
               {"above the floor, close beside it", {0.55f, 0.7f, 0}, 1, 0},
               {"coming down on its edge", {0.45f, half, 0}, 0.5f, 0.5f}};
  for (const auto& each : cases) {
    EXPECT_NEAR(Strength(each.Place), each.Strength, 0.02f) << each.What;
    EXPECT_NEAR(Blob.Position().y, each.Height, 0.031f) << each.What;
    EXPECT_TRUE(Spot.OwnObject().IsActive()) << each.What;
  }
  EXPECT_NEAR(Spot.OwnObject().LocalScale().x, 0.2f, 1e-5f);
}

TEST_F(ShadowCasterTest, TheBlobOfAHeldThingLiesWhereThatWillLand) {
  constexpr int Glide = 30;  // frames
  ShadowCaster& caster = *Mug.GetComponent<ShadowCaster>();
  const auto liesAt = [&](Vec3 place) {
    GameRun::Frames(Glide);
    return glm::distance(Blob.Position(), place) < 0.035f;
  };
  caster.LeaveSun();
  Mug.SetPosition({0, 1, 0});
  EXPECT_TRUE(liesAt({0, 0.5f, 0}));
  caster.SetLanding(Vec3(1, 0, 0.5f));
  EXPECT_TRUE(liesAt({1, 0, 0.5f}));
  caster.SetLanding({});
  EXPECT_TRUE(liesAt({0, 0.5f, 0}));
  caster.SetLanding(Vec3(1, 0, 0.5f));
  caster.ReturnToSun();
  EXPECT_TRUE(liesAt({0, 0.5f, 0})) << "nobody holds it any more";
}

TEST_F(ShadowCasterTest, WhatHangsAboveSomethingHasNoBlob) {
  const auto shows = [&](float height) {
    Mug.SetPosition({0, height, 0});
    GameRun::Frames(2);
    return Spot.OwnObject().IsActive();
  };
  EXPECT_TRUE(shows(0.5f)) << "it stands on the table";
  EXPECT_FALSE(shows(0.9f)) << "it hangs on a hook";
  EXPECT_TRUE(shows(0.5f));
}

TEST_F(ShadowCasterTest, AHeldThingHasNoOtherShadow) {
  ShadowCaster& caster = *Mug.GetComponent<ShadowCaster>();
  Renderer& model = *Mug.GetComponent<Renderer>();
  caster.LeaveSun();
  caster.LeaveSun();
  EXPECT_FALSE(model.CastsShadows);
  caster.ReturnToSun();
  EXPECT_TRUE(model.CastsShadows);
  EXPECT_FALSE(Spot.CastsShadows) << "it never did";
  caster.LeaveSun();
  caster.SetEnabled(false);
  EXPECT_TRUE(model.CastsShadows);
}
