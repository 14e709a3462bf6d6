// Ingredients: who has which colour, who takes and keeps them, and how a pot fills.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/segments/segment_layout.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/core/services/generic_data.h"
#include "game/core/startup/initializer.h"
#include "game/interaction/solvers/interaction_handler.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/scene/destruction/destruction_service.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
// Tomato, Carrot, Apple, and a piece of each.
class Pantry : public AssetFixture {
 public:
  Pantry() {
    std::vector<std::pair<std::string, std::string>> all;
    std::string list;
    for (const std::string name : {"Tomato", "Carrot", "Apple"}) {
      Add<Template>(name + " piece", "{}");
      Add<ChunkIngredientData>(name + " data",
                               R"({ "ChunkAssetReference": ")" + GuidOfPath(name + " piece").Digits() + "\" }");
      Add<IngredientAsset>(name,
                           R"({ "ID": ")" + name + R"(", "DefaultColor": [1, 0, 0, 1],
          "ColorOverrides": { "Juice": [0, 1, 0, 1] }, "IngredientDatas": ["#0"],
          "IngredientTags": [")" +
                               (name == "Apple" ? "Fruit" : "Vegetable") + "\"] }",
                           {{name + " data", "Vantor.VIX.Ingredients.ChunkIngredientData"}});
      list += (list.empty() ? "\"#" : ", \"#") + std::to_string(all.size()) + '"';
      all.emplace_back(name, "Vantor.VIX.Ingredients.IngredientAsset");
    }
    AddAs("Vantor.VIX.Ingredients.IngredientsServiceInitializer", "ingredients", R"({ "Ingredients": [)" + list + "] }",
          all);
    Use();
  }
};

class Taster : public Component {
 public:
  std::vector<std::string> Tasted;
  void Taste(Ref<IIngredientReceiver>, Ref<IIngredient> ingredient) { Tasted.push_back(ingredient->ID()); }
};

struct IngredientsTest : testing::Test {
  Pantry Assets;
  GameRun Game;
  Ref<IIngredientsService> Service;

  IngredientsTest() {
    Packaged::Find<ScriptableInitializer>("ingredients")->Initialize();
    Service = CoreServices::Get<IIngredientsService>();
    CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  }
};
}  // namespace

TYPE(Taster, "Test.Ingredients.Taster") {
  type.Base<Component>();
  type.Method("Taste", &Taster::Taste);
}

TEST_F(IngredientsTest, AreFoundWhateverTheLetterCaseAndHaveAColourForEachPurpose) {
  const Ref<IIngredient> tomato = Service->GetIngredient("TOMATO");
  ASSERT_TRUE(tomato);
  EXPECT_EQ(tomato->GetColor("Juice"), Color(0, 1, 0, 1));
  EXPECT_EQ(tomato->GetColor("Stew"), Color(1, 0, 0, 1));
  EXPECT_EQ(tomato->GetColor(), Color(1, 0, 0, 1));
  EXPECT_FALSE(Service->GetIngredient("Stone"));
}

TEST_F(IngredientsTest, AReceiverTakesWhatFitsTellsOnceAndRemembers) {
  constexpr const char* Pie = R"({ "active": false, "components": { "Taster": {},
      "IngredientReceiver": { "ReceivableIngredients": { "Tags": ["Vegetable"], "Mode": "Or" } } },
      "wire": [{ "on": "IngredientReceiver.IngredientProcessed", "call": "Taster.Taste" }] })";
  const auto data = std::make_shared<GenericData>();
  const auto bring = [&]() -> SceneObject& {
    SceneObject& pie = PutObject("Pie", Pie);
    pie.GetComponent<IGenericDataReceiver>()->SetData(data);
    pie.SetActive(true);
    return pie;
  };
  SceneObject& pie = bring();
  const auto receiver = pie.GetComponent<IIngredientReceiver>();
  EXPECT_FALSE(receiver->CanProcessIngredient(*Service->GetIngredient("Apple")));
  for (const char* id : {"Tomato", "Tomato", "Carrot"}) {
    ASSERT_TRUE(receiver->CanProcessIngredient(*Service->GetIngredient(id)));
    receiver->ProcessIngredient(*Service->GetIngredient(id));
  }
  EXPECT_THAT(pie.GetComponent<Taster>()->Tasted, ElementsAre("Tomato", "Carrot"));
  pie.GetComponent<IGenericDataReceiver>()->DataOutOfScope();
  EXPECT_THAT(bring().GetComponent<Taster>()->Tasted, ElementsAre("Carrot"));
  data->Set("Ingredient", std::string("Stone"));  // there is no such thing any more
  SceneObject& old = bring();
  EXPECT_THAT(old.GetComponent<Taster>()->Tasted, IsEmpty());
  EXPECT_EQ(old.GetComponent<IIngredientReceiver>()->IngredientID(), "");
}

TEST_F(IngredientsTest, WhoeverHearsOfADropLearnsWhoGotWhat) {
  SceneObject& food = PutObject("Food", R"({ "components": { "CompositeObject": {},
      "IngredientProvider": { "ID": "Tomato" },
      "InteractionHandler": { "Solvers": [{ "type": "IngredientSolver", "ConsumeIngredient": false }] } } })");
  SceneObject& pie = PutObject("Pie", R"({ "components": { "BoxCollider": {}, "IngredientReceiver": {} } })");
  std::vector<std::string> heard;
  GameEventDispatcher::AddEventHandler<SolverGameEvent>(&food, [&](const SolverGameEvent& event) {
    const auto bag = dynamic_cast<ISolverData&>(*event.Solver).Data();
    const auto provider = bag->Get<Ref<IIngredientProvider>>("IngredientProvider");
    const auto receiver = bag->Get<Ref<IIngredientReceiver>>("IngredientReceiver");
    heard.push_back(provider->ID() + " in " + (receiver ? receiver->IngredientID() : "nothing"));
  });
  const auto handler = food.GetComponent<InteractionHandler>();
  handler->UpdateInteractions({.Hit = {.Hit = pie.GetComponent<Collider>()}});
  handler->ConfirmInteraction();
  EXPECT_THAT(heard, ElementsAre("Tomato in ", "Tomato in Tomato"));
}

TEST_F(IngredientsTest, APotShowsAPieceOfEachAndTheOldestGivesWay) {
  SceneObject& pot = PutObject("Pot", R"({
    "components": { "CompositeObject": {}, "SegmentLayout": { "Segments": ["A/Segment", "B/Segment"] },
      "SegmentedAnchor": { "SegmentLayout": "SegmentLayout",
        "AttachingHandler": { "type": "IngredientAttachingHandler", "SegmentLayout": "SegmentLayout" } } },
    "children": { "A": { "components": { "Segment": { "Nodes": ["1", "2"] } }, "children": { "1": {}, "2": {} } },
                  "B": { "components": { "Segment": { "Nodes": ["1"] } }, "children": { "1": {} } } } })");
  const auto put = [&](const std::string& id) {
    SceneObject& food =
        PutObject(id, R"({ "components": { "CompositeObject": {}, "SceneObjectTags": {}, "Attachment": {},
        "IngredientProvider": { "ID": ")" +
                          id + "\" } } }");
    const auto anchor = pot.GetComponent<IAnchor>();
    if (anchor->IsAttachable(*food.GetComponent<IAttachment>()))
      anchor->AddAttachment(*food.GetComponent<IAttachment>());
    Game.Frames(5);
  };
  const auto shown = [&] {
    std::string all;
    for (const char* node : {"A/1", "A/2", "B/1"}) {
      const Ref<SceneObject> place = pot.Find(node);
      all += place->ChildCount() ? place->Child(0).Name().substr(0, 1) : "-";
    }
    return all;
  };
  Log::Print = Log::Printing::Nothing;  // these foods are not saved
  put("Tomato");
  EXPECT_EQ(shown(), "TT-");
  put("Stone");
  put("Carrot");
  EXPECT_EQ(shown(), "TTC");
  put("Apple");
  EXPECT_EQ(shown(), "AAC");
  EXPECT_EQ(pot.GetComponent<IAnchor>()->Attachments().size(), 2u);
  Log::Print = Log::Printing::All;
}
