#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/scene/registry/registry_service.h"

TEST(RotationTest, AFlowerFacesWhoeverLooksAtIt) {
  const GameRun game;
  SceneObject& eye = SceneObject::Create("Eye");
  eye.SetPosition({0, 0, -6});
  CoreServices::Own<IRegistryService>(std::make_unique<RegistryService>()).Add("StageCamera", eye);
  SceneObject& pot = PutObject("Pot", R"({ "children": { "Face": { "components": {
    "AimConstraint": { "Active": false },
    "RegistryTransformAimConstraint": { "AimConstraint": "AimConstraint", "AddWorldRotationOffset": false } } } } })");
  pot.SetPosition({6, 0, 0});
  pot.SetLocalAngles({0, 20, 0});
  const SceneObject& face = *pot.Find("Face");
  game.Frames(1);
  EXPECT_LT(glm::distance(face.Rotation() * Vec3(0, 0, 1), glm::normalize(Vec3(-1, 0, -1))), 1e-4f);

  const uint32_t version = face.PoseVersion();
  game.Frames(5);
  EXPECT_EQ(face.PoseVersion(), version) << "a room in which nothing moves is not drawn anew";
}
