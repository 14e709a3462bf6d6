// The cauldron: what goes in is a potion afterwards, or free again.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "game/alchemy/ingredients/pantry_fixture.h"
#include "game/alchemy/potions/potion_data.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/composites/state_toggle.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/tags/prop_tags.h"
#include "object/log.h"

namespace {
// One recipe for whatever there is, or none.
struct PotionBook : Object, IAlchemyService {
  std::optional<Combination> Recipe = Combination{{}, std::vector<Tag>{PropTags::PotionRed}};
  std::string Makes = "potion";
  const Combination* TryGetCombination(std::span<const Tag>) override { return Recipe ? &*Recipe : nullptr; }
  const Combination* TryGetExactCombination(std::span<const Tag>) const override { return nullptr; }
  std::vector<const Combination*> TryGetCombinations(std::span<const Tag>) const override { return {}; }
  AssetRef<Template> TryGetAssetReference(const Tag&) const override {
    return AssetRef<Template>(GuidOfPath(Makes).Digits());
  }
  std::unique_ptr<CombinationOperation> TryCombination(std::vector<Ref<CombinableBehaviour>>) override { return {}; }
  std::unique_ptr<CombinationOperation> TryExactCombination(std::vector<Ref<CombinableBehaviour>>) override {
    return {};
  }
};

constexpr const char* Thing = R"({ "components": { "CompositeObject": {}, "BoxCollider": {}, "Body": {},
    "CombinableBehaviour": { "Tags": "SceneObjectTags" }, "SceneObjectTags": {}, "Attachment": {},
    "IngredientProvider": { "ID": "Feather" } } })";

struct CauldronTest : testing::Test {
  AssetFixture Assets;
  GameRun Game;
  PantryFixture& Foods = CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());
  PotionBook& Book = CoreServices::Own<IAlchemyService>(std::make_unique<PotionBook>());
  Ref<SceneObject> Cauldron;
  Ref<IAnchor> Inside, Hovering;
  int Errors = 0;

  CauldronTest() {
    Log::Print = Log::Printing::Nothing;
    Assets.Add<Template>("potion", Thing);
    Assets.Add<Template>("piece", "{}");
    Assets.Add<ChunkIngredientData>("pieces", R"({ "ChunkAssetReference": ")" + GuidOfPath("piece").Digits() + "\" }");
    Assets.Add<PotionIngredientData>("feather", R"({ "MagicalIngredientData": { "Tag": "FeatherPotionIngredient" } })");
    Assets.Use();
    Foods["Feather"].Tags = {PropTags::PotionIngredient};
    Foods["Feather"].Datas = {Packaged::Find<ChunkIngredientData>("pieces"),
                              Packaged::Find<PotionIngredientData>("feather")};
    CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
    SceneObject::Create("Kitchen").AddComponent<AlchemyCombinationService>();
    Hang();
    Log::Written.Add(&Foods, [this](const LogLine&) { ++Errors; });
    GameRun::Frames(2);
  }
  ~CauldronTest() override { Log::Print = Log::Printing::All; }

  // A new one, which has not begun yet.
  void Hang() {
    if (Cauldron) DestroyNow(*Cauldron);
    Cauldron = PutObject("Cauldron", R"({
      "components": { "CompositeObject": {}, "StateToggle": {}, "CauldronState": { "Name": "Waits" },
        "CauldronMagicReactionState": { "Name": "Brews", "StateToggle": ".", "SegmentedAnchor": "Inside",
                                        "PotionAnchor": "Above" } },
      "children": {
        "Inside": {
          "components": { "SegmentLayout": {}, "SegmentedAnchor": { "SegmentLayout": ".",
              "AttachingHandler": { "type": "IngredientAttachingHandler", "SegmentLayout": "." } } },
          "children": { "A": { "components": { "Segment": {} } }, "B": { "components": { "Segment": {} } } },
          "wire": [{ "on": "SegmentedAnchor.AttachmentAdded", "call": "/CauldronMagicReactionState.BrewIfFull" }]
        },
        "Above": { "components": { "Body": {}, "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } }
      } })");
    Inside = Cauldron->Find("Inside")->GetComponent<IAnchor>();
    Hovering = Cauldron->Find("Above")->GetComponent<IAnchor>();
  }

  Ref<IAttachment> Put() {
    const Ref<IAttachment> thing = PutObject("Feather", Thing).GetComponent<IAttachment>();
    Inside->AddAttachment(*thing);
    return thing;
  }
  std::string State() const { return Cauldron->GetComponent<StateToggle>()->CurrentState()->Name(); }
};
}  // namespace

TEST_F(CauldronTest, TwoThingsBecomeAPotionAndTheLastOneMakesRoomForIt) {
  const Ref<IAttachment> first = Put();
  GameRun::Frames(30);
  EXPECT_EQ(State(), "Waits");
  const Ref<IAttachment> second = Put();
  EXPECT_EQ(State(), "Brews");
  EXPECT_FALSE(Inside->IsAttachable(*PutObject("Feather", Thing).GetComponent<IAttachment>()));  // not now
  GameRun::Frames(30);
  EXPECT_EQ(State(), "Waits");
  EXPECT_FALSE(first || second);
  ASSERT_EQ(Hovering->Attachments().size(), 1u);
  const Ref<IAttachment> older = Hovering->Attachments().front();
  Put();
  Put();
  GameRun::Frames(30);
  ASSERT_EQ(Hovering->Attachments().size(), 1u);
  EXPECT_NE(Hovering->Attachments().front(), older);
  ASSERT_TRUE(older);
  EXPECT_FALSE(older->CurrentAnchor());
}

TEST_F(CauldronTest, WhatIsFoundInItBrewsWhenItIsAwake) {
  Hang();
  const Ref<IAttachment> found[] = {Put(), Put()};
  for (const Ref<IAttachment>& thing : found) thing->Root()->SetActive(false);
  GameRun::Frames(5);
  EXPECT_EQ(State(), "Waits");
  for (const Ref<IAttachment>& thing : found) thing->Root()->SetActive(true);
  GameRun::Frames(30);
  EXPECT_FALSE(found[0] || found[1]);
  EXPECT_EQ(Hovering->Attachments().size(), 1u);
}

TEST_F(CauldronTest, WhatComesToNothingIsFreeAgainAndTheNextBrewWorks) {
  const std::function<void()> faults[] = {[&] { Book.Recipe.reset(); }, [&] { Book.Makes = "nothing"; }};
  for (const auto& fault : faults) {
    const std::optional<Combination> recipe = Book.Recipe;
    fault();
    Errors = 0;
    const Ref<IAttachment> first = Put(), second = Put();
    GameRun::Frames(30);
    EXPECT_EQ(Errors, 1);
    EXPECT_EQ(State(), "Waits");
    ASSERT_TRUE(first && second);
    EXPECT_FALSE(first->CurrentAnchor() || second->CurrentAnchor());
    Book.Recipe = recipe;
    Book.Makes = "potion";
    Put();
    Put();
    GameRun::Frames(30);
    EXPECT_EQ(Hovering->Attachments().size(), 1u);
  }
}
