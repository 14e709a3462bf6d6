// What a vegan doll refuses, and what it has instead.
#include <gmock/gmock.h>

#include "game/alchemy/ingredients/pantry_fixture.h"
#include "game/alchemy/liquids/liquid_vessel.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachment.h"
#include "game/props/serving/serving_bowl.h"
#include "game/scene/tags/prop_tags.h"
#include "game/stage_characters/company/conversation_bubble.h"
#include "game/stage_characters/refusing/vegan_diet.h"

using testing::ElementsAre;

namespace {
struct RefusingTest : testing::Test {
  GameRun Game;
  PantryFixture& Foods = CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());
  VeganDiet& Diet = *PutObject("Doll", R"({ "components": { "VeganDiet": {} }, "children": { "Hand": {
    "components": { "Anchor": { "MaxAttachmentCount": 9, "AttachingHandler": { "type": "AnchoringHandler" } } } } } })")
                         .GetComponent<VeganDiet>();

  RefusingTest() { Foods["Cheese"].Tags = {PropTags::NotVegan}; }

  // With an anchor for something on it.
  Attachment& Put(const std::string& name, const std::string& tags, const std::string& parts) {
    return *PutObject(name,
                      R"({ "components": { "CompositeObject": {}, "Attachment": {}, "SceneObjectTags": { "Tags": [)" +
                          tags + "] }" + parts +
                          R"( }, "children": { "Top": { "components": { "Anchor": {
                                  "AttachingHandler": { "type": "AnchoringHandler" } } } } } })")
                .GetComponent<Attachment>();
  }
  Attachment& PutCheese() { return Put("Cheese", R"("Food")", R"(, "IngredientProvider": { "ID": "Cheese" })"); }
  Attachment& PutCup(const char* name, const char* drink) {
    Attachment& cup =
        Put(name, R"("DrinkingVessel")", R"(, "LiquidVessel": { "LiquidLayerCount": 3, "OpeningMarker": "Top" })");
    cup.GetComponent<LiquidVessel>()->Fill(Liquid::CreateFromIngredientId(drink, "Juice", {}), 0.5f, true);
    return cup;
  }
  Attachment& PutBowl(const char* content, const char* food) {
    Attachment& bowl =
        *PutObject("Bowl", R"({ "components": { "CompositeObject": {}, "Attachment": {}, "ServingBowl": {},
      "SceneObjectTags": { "Tags": ["ServingBowl"] } }, "children": {
      "Stew": { "components": { "LiquidContent": { "ID": "StewPot" } } },
      "Salad": { "components": { "SolidContent": { "ID": "SaladBar" } } } } })")
             .GetComponent<Attachment>();
    bowl.GetComponent<ServingBowl>()->Serve(content, std::array{Foods.GetIngredient(food)});
    return bowl;
  }
  Attachment& PutCake(const char* flavour) {
    Attachment& cake = Put("Cake", R"("Food")", R"(, "CakeIngredientTransfer": {})");
    const auto data = std::make_shared<GenericData>();
    data->Set("FlavourIngredient", std::string(flavour));
    cake.GetComponent<IGenericDataReceiver>()->SetData(data);
    return cake;
  }
  static std::vector<std::string> Drinks(const Attachment& cup) {
    std::vector<std::string> ids;
    for (const LiquidLayer& layer : cup.GetComponent<LiquidVessel>()->Liquids())
      ids.push_back(layer.Liquid.Ingredient->ID());
    return ids;
  }
  static std::vector<std::string> Served(const Attachment& bowl) {
    std::vector<std::string> ids{bowl.GetComponent<ServingBowl>()->ContentID()};
    for (const auto& ingredient : bowl.GetComponent<ServingBowl>()->Ingredients()) ids.push_back(ingredient->ID());
    return ids;
  }
  void Offer(Attachment& thing) {
    EXPECT_TRUE(Diet.Refuses(thing));
    Diet.OwnObject().Find("Hand")->GetComponent<Anchor>()->AddAttachment(thing);
    Diet.Prepare(thing);
    ASSERT_TRUE(Diet.IsPrepared());
    Diet.Substitute();
  }
};
}  // namespace

TEST_F(RefusingTest, FindsWhatComesFromAnimalsWhereverItIs) {
  Attachment &plate = Put("Plate", R"("ContainerConsumable")", ""), &cheese = PutCheese();
  EXPECT_FALSE(Diet.Refuses(plate));
  plate.OwnObject().Find("Top")->GetComponent<Anchor>()->AddAttachment(cheese);
  EXPECT_TRUE(Diet.Refuses(plate));
  EXPECT_TRUE(Diet.Refuses(cheese));
  EXPECT_FALSE(Diet.Refuses(Put("Apple", R"("Food")", R"(, "IngredientProvider": { "ID": "Apple" })")));
  EXPECT_TRUE(Diet.Refuses(Put("Pizza", R"("Food", "NotVegan")", "")));
  EXPECT_FALSE(Diet.Refuses(Put("PipingBag", R"("Prop")", R"(, "IngredientProvider": { "ID": "Cheese" })")))
      << "nobody eats that";
  EXPECT_FALSE(Diet.Refuses(PutCup("Mug", "Apple")));
  EXPECT_FALSE(Diet.Refuses(PutBowl("StewPot", "Carrot")));
  EXPECT_FALSE(Diet.Refuses(PutCake("Apple")));
}

TEST_F(RefusingTest, FillsBowlsCupsAndPastryAnew) {
  Attachment &stew = PutBowl("StewPot", "Cheese"), &salad = PutBowl("SaladBar", "Cheese");
  Attachment &soda = PutCup("SodaCup", "Cheese"), &mug = PutCup("Mug", "Cheese"), &cake = PutCake("Cheese");
  for (Attachment* thing : {&stew, &salad, &soda, &mug, &cake}) {
    Offer(*thing);
    EXPECT_FALSE(Diet.Refuses(*thing)) << thing->ID();
  }
  EXPECT_THAT(Served(stew), ElementsAre("StewPot", "Tomato", "MandrakeRoot", "RedOnion"));
  EXPECT_THAT(Served(salad), ElementsAre("SaladBar", "Mushroom", "Apple", "Artichoke"));
  EXPECT_THAT(Drinks(soda), ElementsAre("Cola"));
  EXPECT_FLOAT_EQ(soda.GetComponent<LiquidVessel>()->FillAmount(), 1);
  EXPECT_THAT(Drinks(mug), ElementsAre("Lettuce", "Apple"));
  const auto data = cake.GetComponent<IGenericDataReceiver>()->Data();
  EXPECT_EQ(data->Get<std::string>("FlavourIngredient"), "Chocolate");
  EXPECT_EQ(data->Get<std::string>("IcingIngredient"), "Vanilla");
}

TEST_F(RefusingTest, KeepsWhatNobodyKnowsASubstituteFor) {
  Attachment& cheese = PutCheese();
  Offer(cheese);
  GameRun::Frames(2);
  EXPECT_TRUE(cheese.OwnObject().IsActive());
}

TEST_F(RefusingTest, ABubbleShowsTheNearestPictureThatItHas) {
  SceneObject& object = PutObject("Bubble", R"({ "components": { "ConversationBubble": {
    "ButtonRoot": "Cloud", "ButtonRootShownPosition": [0, 1, 0], "TopicSprites": ["Cloud/Leaf", "Cloud/Cake"] } },
    "children": { "Cloud": { "children": { "Leaf": {}, "Cake": {} } } } })");
  ConversationBubble& bubble = *object.GetComponent<ConversationBubble>();
  const Ref<SceneObject> cloud = object.Find("Cloud");
  bubble.SetTopic(12);
  EXPECT_FALSE(cloud->Find("Leaf")->IsActive());
  EXPECT_TRUE(cloud->Find("Cake")->IsActive());
  EXPECT_EQ(cloud->LocalScale(), Vec3());
  bubble.Show();
  GameRun::Frames(30);
  EXPECT_EQ(cloud->LocalScale(), Vec3(1));
  object.SetActive(false);
  object.SetActive(true);
  GameRun::Frames(30);
  EXPECT_EQ(cloud->LocalScale(), Vec3());
}
