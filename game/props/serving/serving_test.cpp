#include <gmock/gmock.h>

#include "assets/template.h"
#include "game/alchemy/ingredients/pantry_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/interaction/spawning/clone_spawner.h"
#include "game/props/serving/serving_bowl.h"
#include "game/props/serving/serving_data.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/registry/registry_service.h"
#include "render/particles/particles.h"
#include "scene/scenes.h"

using testing::ElementsAre;

namespace {
struct ServingTest : testing::Test {
  GameRun Game;
  PantryFixture& Foods = CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());
  std::shared_ptr<GenericData> Saved = std::make_shared<GenericData>();

  ServingBowl& Put() {
    SceneObject& thing = PutObject("Bowl", R"({ "active": false, "components": { "ServingBowl": {} }, "children": {
      "Stew": { "components": { "LiquidContent": { "ID": "StewPot" } } },
      "Salad": { "components": { "SolidContent": { "ID": "SaladBar" } } } } })");
    ServingBowl& bowl = *thing.GetComponent<ServingBowl>();
    bowl.SetData(Saved);
    thing.SetActive(true);
    return bowl;
  }
  static std::shared_ptr<ServingData> Of(std::string content, std::vector<Ref<IIngredient>> ingredients) {
    auto serving = std::make_shared<ServingData>();
    serving->BowlContentID = std::move(content);
    serving->Ingredients = std::move(ingredients);
    return serving;
  }
  static std::vector<std::string> Held(const ServingBowl& bowl) {
    std::vector<std::string> ids{bowl.ContentID()};
    for (const Ref<IIngredient>& ingredient : bowl.Ingredients()) ids.push_back(ingredient->ID());
    return ids;
  }
};
}  // namespace

TEST_F(ServingTest, ABowlTakesWhatIsNotTheSameAgainAndNoSaladOnAStew) {
  ServingBowl& bowl = Put();
  const auto stew = Of("StewPot", {Foods["Carrot"], Foods["Onion"]});
  EXPECT_FALSE(bowl.CanFill(*Of("StewPot", {})));
  EXPECT_TRUE(bowl.CanFill(*stew));
  bowl.ProcessData(stew);
  EXPECT_THAT(Held(bowl), ElementsAre("StewPot", "Carrot", "Onion"));
  EXPECT_FALSE(bowl.CanFill(*stew));
  EXPECT_FALSE(bowl.CanFill(*Of("StewPot", {})));
  EXPECT_FALSE(bowl.CanFill(*Of("SaladBar", {Foods["Onion"]})));
  EXPECT_TRUE(bowl.CanFill(*Of("StewPot", {Foods["Carrot"]})));
  EXPECT_TRUE(bowl.CanFill(*Of("StewPot", {Foods["Onion"], Foods["Carrot"]})));

  // Out of an empty pot came nothing: that must not keep the salad away.
  bowl.ProcessData(Of("StewPot", {}));
  EXPECT_FALSE(bowl.IsFilled());
  EXPECT_FALSE(bowl.CanFill(*Of("StewPot", {})));
  EXPECT_TRUE(bowl.CanFill(*Of("SaladBar", {Foods["Onion"]})));
}

TEST_F(ServingTest, ABowlIsFoundAgainAsItWasAndIsEmptyAfterTheMeal) {
  ServingBowl& bowl = Put();
  bowl.ProcessData(Of("SaladBar", {Foods["Onion"], Foods["Carrot"]}));
  bowl.DataOutOfScope();
  ServingBowl& again = Put();
  EXPECT_THAT(Held(again), ElementsAre("SaladBar", "Onion", "Carrot"));

  again.OnConsumptionStarted();
  GameRun::Frames(20, 0.1f);
  EXPECT_LT(again.OwnObject().Find("Salad")->LocalScale().x, 0.5f);
  again.OnConsumptionEnded();
  GameRun::Frames(2);
  EXPECT_THAT(Held(again), ElementsAre(""));
  EXPECT_EQ(again.OwnObject().Find("Salad")->LocalScale(), Vec3(1));
  again.DataOutOfScope();
  EXPECT_THAT(Held(Put()), ElementsAre(""));
}

TEST_F(ServingTest, OnlyThePotWhoseLadleIsOutMissesIt) {
  CoreServices::Own<IRegistryService>(std::make_unique<RegistryService>());
  const auto putPot = []() -> SceneObject& {
    return PutObject("Pot", R"({ "components": { "RestingServer": {
      "RegistryKey": "Resting", "ServerKey": "Out", "Likeness": "Ladle" } }, "children": { "Ladle": {} } })");
  };
  const auto hasLadle = [](const SceneObject& pot) { return pot.Find("Ladle")->IsActive(); };
  SceneObject& pot = putPot();
  SceneObject& ladle = PutObject("Ladle", R"({ "active": false, "components": {
    "TongsSalad": { "RegistryKey": "Out", "RestingKey": "Resting" } } })");
  ladle.GetComponent<ISpawnedItem>()->SetSpawner(pot);
  ladle.SetActive(true);
  EXPECT_FALSE(hasLadle(pot));
  EXPECT_TRUE(hasLadle(putPot()));

  DestroyNow(pot);  // its part of the floor was left, and is looked at again
  const SceneObject& again = putPot();
  EXPECT_FALSE(hasLadle(again));
  DestroyNow(ladle);
  EXPECT_TRUE(hasLadle(again));
}

TEST_F(ServingTest, NothingIsLeftOfThePuffInWhichTongsVanish) {
  DestructionService& destruction = CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  struct : TestObjectBuilder {
    Handle<Template> Puff = MakeAsset<Template>("Puff");
    Object* FindAsset(const Node&, const ReferenceKind&) override { return Puff.Get(); }
  } builder;
  builder.Puff->SetRoot(TestObjectBuilder().Make("Puff", R"({ "children": { "Cloud": { "components": {
    "ParticleSystem": { "Loops": false, "Duration": 0.2, "EmissionRate": 0 } } } } })"));
  SceneObject& tongs = ObjectTree::Plant(
      builder.Make("Tongs", R"({ "components": { "TongsSalad": { "DestructionVFX": "puff" } } })"), {});
  destruction.ObjectDestroyed(tongs, {});
  EXPECT_EQ(Scenes::FindAll<ParticleSystem>().size(), 1u);
  GameRun::Frames(10, 0.1f);
  EXPECT_TRUE(Scenes::FindAll<ParticleSystem>().empty());
}
