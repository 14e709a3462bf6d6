#include <gtest/gtest.h>

#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/dollhouse/dollhouse.h"

TEST(Dollhouse, BringsServicesThatGoWithIt) {
  GameRun game;
  constexpr const char* Floor = R"({
    "components": { "Dollhouse": {} },
    "children": { "Camera": { "components": {
      "RegistryEntryBehaviour": { "Entries": [{ "Key": "StageCamera", "Value": "." }] } } } } })";
  const auto camera = [] { return CoreServices::Get<IRegistryService>()->Get<SceneObject>("StageCamera"); };
  SceneObject& first = PutObject("First", Floor);
  CoreServices::Get<IStageContextService>()->PushContext({"Loading"});
  SceneObject& second = PutObject("Second", Floor);  // the next floor wakes before the last one has gone
  EXPECT_EQ(camera()->Parent(), Ref<SceneObject>(second));
  EXPECT_TRUE(CoreServices::Get<IStageContextService>()->Contexts().empty());
  DestroyNow(first);
  GameRun::Frames(1);
  EXPECT_EQ(camera()->Parent(), Ref<SceneObject>(second));
  DestroyNow(second);
  GameRun::Frames(1);
  EXPECT_FALSE(CoreServices::Get<IRegistryService>());
}
