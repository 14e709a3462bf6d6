// Stations: how long food cooks, also while nobody looks, and that it is never stuck in there.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/platform/clock/timestamp.h"
#include "game/props/cooking_station.h"
#include "game/scene/destruction/destruction_service.h"
#include "object/log.h"

namespace {
constexpr const char* Dish = R"({ "components": { "CompositeObject": {}, "BoxCollider": {}, "Body": {},
    "CombinableBehaviour": { "Tags": "SceneObjectTags" }, "SceneObjectTags": {}, "Attachment": {} } })";
constexpr const char* SaveKey = "Oven.UnloadTimestamp";

// Makes a dish of whatever is called Food.
struct OneRecipe : Object, IAlchemyService {
  std::string Makes = "dish";
  const Combination* TryGetCombination(std::span<const Tag>) override { return nullptr; }
  const Combination* TryGetExactCombination(std::span<const Tag>) const override { return nullptr; }
  std::vector<const Combination*> TryGetCombinations(std::span<const Tag>) const override { return {}; }
  AssetRef<Template> TryGetAssetReference(const Tag&) const override { return {}; }
  std::unique_ptr<CombinationOperation> TryCombination(std::vector<Ref<CombinableBehaviour>> things) override {
    if (things.back()->OwnObject().Name() != "Food") return nullptr;
    const std::vector results{AssetRef<Template>(GuidOfPath(Makes).Digits())};
    return std::make_unique<CombinationOperation>(Combination{}, std::move(things), results);
  }
  std::unique_ptr<CombinationOperation> TryExactCombination(std::vector<Ref<CombinableBehaviour>>) override {
    return nullptr;
  }
};

struct CookingStationTest : testing::Test {
  AssetFixture Assets;
  GameRun Game;
  OneRecipe& Book = CoreServices::Own<IAlchemyService>(std::make_unique<OneRecipe>());
  std::shared_ptr<GenericData> Saved = std::make_shared<GenericData>();
  Ref<CookingStation> Grid;
  Ref<IAnchor> Input, Output;

  CookingStationTest() {
    Log::Print = Log::Printing::Nothing;  // food without a placeholder is complained about when it goes
    Assets.Add<Template>("dish", Dish);
    Assets.Use();
    CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
    SceneObject::Create("Kitchen").AddComponent<AlchemyCombinationService>();
    Open();
  }
  ~CookingStationTest() override { Log::Print = Log::Printing::All; }
  // The room with the oven in it; cooking takes a second.
  void Open() {
    SceneObject& oven = PutObject("Oven", R"({ "active": false, "components": { "CompositeObject": {} }, "children": {
      "Heat": { "components": { "SceneObjectTags": {}, "CombinableBehaviour": { "IsDestructable": false },
                                "OvenGrid": { "InputAnchor": "Input", "OutputAnchor": "Output" } }, "children": {
        "Input": { "components": { "Body": {}, "Anchor": { "AttachingHandler": { "type": "OvenAttachingHandler" } } } },
        "Output": { "components": { "Body": {}, "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } } } } } })");
    Grid = oven.GetBelow<CookingStation>(Inactive::Include);
    Grid->SetData(Saved);
    oven.SetActive(true);
    Input = Grid->OwnObject().Find("Input")->GetComponent<IAnchor>();
    Output = Grid->OwnObject().Find("Output")->GetComponent<IAnchor>();
  }
  Ref<IAttachment> Put(const std::string& name) {
    const Ref<IAttachment> food = PutObject(name, Dish).GetComponent<IAttachment>();
    Input->AddAttachment(*food);
    return food;
  }
  static void Seconds(float seconds) { GameRun::Frames(int(std::lround(seconds * 60))); }
  bool IsDone() const { return !Output->Attachments().empty(); }
};
}  // namespace

TEST_F(CookingStationTest, FoodCooksForItsTimeAndTheNextOnePushesTheDishOut) {
  Ref<IAttachment> food = Put("Food");
  Seconds(0.7f);
  EXPECT_TRUE(Grid->IsCooking());
  Input->RemoveAttachment(*food);  // too early: it begins anew
  EXPECT_FALSE(Grid->IsCooking());
  Input->AddAttachment(*food);
  Seconds(0.7f);
  EXPECT_FALSE(IsDone());
  Seconds(0.5f);
  EXPECT_TRUE(IsDone());
  EXPECT_FALSE(food);
  EXPECT_TRUE(Input->Attachments().empty());

  int pushedOut = 0;
  Grid->OutputReplaced.Add(Grid.Get(), [&] { ++pushedOut; });
  Put("Food");
  EXPECT_EQ(pushedOut, 1);
  EXPECT_FALSE(IsDone());
}

// Of a countdown only the time away counts; a clock that was set back takes none away.
TEST_F(CookingStationTest, ItGoesOnWhileTheRoomIsClosed) {
  const struct {
    double Away;
    float Rest;
  } cases[] = {{60, 0}, {0.6, 0.4f}, {-10000, 1}};
  for (const auto& [away, rest] : cases) {
    SCOPED_TRACE(away);
    Put("Food");
    Seconds(0.3f);
    Grid->DataOutOfScope();
    EXPECT_NE(Saved->Get<DateTime>(SaveKey), DateTime());
    Saved->Set(SaveKey, Timestamp::GetUTCDateTime() - away);
    Open();
    Put("Food");
    Seconds(std::max(rest - 0.1f, 0.0f));
    EXPECT_FALSE(IsDone());
    Seconds(0.25f);
    EXPECT_TRUE(IsDone());
    Grid->DataOutOfScope();
    EXPECT_EQ(Saved->Get<DateTime>(SaveKey), DateTime());
  }
}

TEST_F(CookingStationTest, NothingCooksBehindAnOpenDoor) {
  Put("Food");
  Seconds(0.7f);
  Grid->SetResting(true);
  Seconds(3);
  EXPECT_FALSE(IsDone());
  Grid->SetResting(false);
  Seconds(0.5f);
  EXPECT_TRUE(IsDone());
}

TEST_F(CookingStationTest, WhatHasNoRecipeOrNoDishComesBackAndTheNextFoodIsTaken) {
  const Ref<IAttachment> stone = Put("Stone");
  Seconds(1.5f);
  EXPECT_FALSE(Grid->IsCooking());
  EXPECT_TRUE(Output->IsAttached(*stone));

  Book.Makes = "nothing";
  const Ref<IAttachment> food = Put("Food");
  Seconds(1.5f);
  ASSERT_TRUE(food);
  EXPECT_TRUE(food->Root()->GetComponent<CombinableBehaviour>()->IsOffered());
  Input->RemoveAttachment(*food);

  Book.Makes = "dish";
  Put("Food");
  Seconds(1.5f);
  EXPECT_TRUE(IsDone());
}
