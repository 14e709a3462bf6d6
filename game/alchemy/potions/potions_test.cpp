// Potions: which one comes of what, how effects are tinted, and what a bottle keeps of what fell into it.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/ingredients/pantry_fixture.h"
#include "game/alchemy/potions/potion_alchemy.h"
#include "game/alchemy/potions/potion_data.h"
#include "game/alchemy/recipes/transfer.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/services/generic_data.h"
#include "game/scene/tags/prop_tags.h"
#include "object/log.h"

namespace {
struct PotionsTest : testing::Test {
  AssetFixture Assets;
  GameRun Game;
  PantryFixture& Foods = CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());

  PotionsTest() {
    for (const std::string name : {"Feather", "Mushroom"}) {
      Assets.Add<Template>(name + " model", "{}");
      Assets.Add<PotionIngredientData>(
          name, R"({ "MagicalIngredientData": { "Model": ")" + GuidOfPath(name + " model").Digits() + "\" } }");
    }
    Assets.Use();
    for (const char* name : {"Feather", "Mushroom"}) {
      Foods[name].Tags = {PropTags::PotionIngredient};
      Foods[name].Datas = {Packaged::Find<PotionIngredientData>(name)};
    }
  }

  struct Bottle {
    Ref<SceneObject> Object;
    std::shared_ptr<GenericData> Saved = std::make_shared<GenericData>();

    Bottle() { Open(); }
    void Open() {
      if (Object) DestroyNow(Object);
      Object = PutObject("Bottle", R"({ "active": false, "components": { "CompositeObject": {},
          "MagicalIngredientReceiver": { "ModelParent": "Charm" } }, "children": { "Charm": {} } })");
      Object->GetComponent<IGenericDataReceiver>()->SetData(Saved);
      Object->SetActive(true);
    }
    Ref<IIngredientReceiver> Receiver() const { return Object->GetComponent<IIngredientReceiver>(); }
    std::vector<std::string> Seen() const {
      std::vector<std::string> names;
      for (const Ref<SceneObject>& shown : Object->Find("Charm")->Children()) names.push_back(shown->Name());
      return names;
    }
  };
};
}  // namespace

TEST_F(PotionsTest, OfTwoThingsInOneBottleOnlyTheLastStaysAlsoTomorrow) {
  Bottle bottle;
  EXPECT_FALSE(bottle.Receiver()->CanProcessIngredient(Foods["Tomato"]));
  bottle.Receiver()->ProcessIngredient(Foods["Feather"]);  // still loading when the next one comes
  bottle.Receiver()->ProcessIngredient(Foods["Mushroom"]);
  GameRun::Frames(20);
  EXPECT_THAT(bottle.Seen(), testing::ElementsAre("Mushroom model"));
  bottle.Open();
  GameRun::Frames(20);
  EXPECT_EQ(bottle.Receiver()->IngredientID(), "Mushroom");
  EXPECT_THAT(bottle.Seen(), testing::ElementsAre("Mushroom model"));
}

TEST_F(PotionsTest, WhatNobodyKnowsAnyMoreIsToldOf) {
  struct EmptyPantry : Object, IIngredientsService {
    Ref<IIngredient> GetIngredient(const std::string&) const override { return {}; }
  };
  const auto& pantry = CoreServices::Own<IIngredientsService>(std::make_unique<EmptyPantry>());
  Bottle bottle;
  bottle.Saved->Set<std::string>("MagicalIngredient", "Unicorn");
  int told = 0;
  Log::Written.Add(&pantry, [&](const LogLine&) { ++told; });
  bottle.Open();
  EXPECT_EQ(told, 1);
  EXPECT_EQ(bottle.Receiver()->IngredientID(), "");
}

TEST_F(PotionsTest, AMixedBottleGetsWhatTheOthersHeldUnlessThatDiffers) {
  const struct {
    const char *First, *Second, *Mixed;
  } cases[] = {{"Feather", "", "Feather"},
               {"", "Mushroom", "Mushroom"},
               {"Feather", "Feather", "Feather"},
               {"Feather", "Mushroom", ""},
               {"", "", ""}};
  for (const auto& [first, second, mixed] : cases) {
    SCOPED_TRACE(std::string(first) + " and " + second);
    std::vector<std::shared_ptr<const TransferData>> carried;
    for (const std::string held : {first, second}) {
      const Bottle bottle;
      if (!held.empty()) bottle.Receiver()->ProcessIngredient(Foods[held]);
      if (auto data = bottle.Object->GetComponent<ITransferInput>()->GetTransferData()) carried.push_back(data);
    }
    const Bottle result;
    HandOver(carried, *result.Object);
    EXPECT_EQ(result.Receiver()->IngredientID(), mixed);
    EXPECT_EQ(result.Saved->Get<std::string>("MagicalIngredient"), mixed);
  }
}

TEST_F(PotionsTest, AnEffectKeepsItsTransparencyWhateverItsNewColourIs) {
  Gradient rainbow;
  rainbow.Colors = {{0, {1, 0, 0, 1}}, {1, {0, 0, 1, 1}}};
  const ParticleColor colors[] = {ParticleColor::Of({1, 0, 0, 1}),
                                  {ParticleColorMode::OneGradient, {}, {}, rainbow, {}},
                                  {ParticleColorMode::TwoColors, {1, 0, 0, 1}, {1, 0, 0, 1}},
                                  {ParticleColorMode::TwoGradients, {}, {}, rainbow, rainbow},
                                  {ParticleColorMode::RandomColor, {}, {}, rainbow, {}}};
  ParticleSystem& puff = SceneObject::Create("Puff").AddComponent<ParticleSystem>();
  for (const ParticleColor& color : colors) {
    SCOPED_TRACE(int(color.Mode));
    puff.StartColor = ParticleColor::Of({1, 1, 1, 0.2f});
    PotionAlchemyUtilities::TintParticleSystem(puff, color);
    EXPECT_EQ(puff.StartColor.Mode, color.Mode);
    EXPECT_EQ(puff.StartColor.At(0, 0), Color(1, 0, 0, 0.2f));
  }
}
