// The menu of the day: what completes a step, which recipe comes when, and what boards show of it.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/ingredients/pantry_fixture.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/services/game_event_dispatcher.h"
#include "game/interaction/solvers/anchoring_solver.h"
#include "game/persistence/saves/save_manager.h"
#include "game/props/menu_board/blackboard_hint_series_handler.h"
#include "game/props/serving/serving_data.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/ui/flow/view_events.h"
#include "object/log.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
struct Menus : Object, IStepByStepService {
  Ref<IStepSeriesHandler> GetStepSeriesHandler(const std::string& id) const override {
    return Handler && id == Handler->ID() ? Handler : Ref<IStepSeriesHandler>();
  }
  Ref<IStepSeriesHandler> Handler;
};

std::string Reference(const char* path) { return '"' + GuidOfPath(path).Digits() + '"'; }

// Waits until something is hung up, or anything else that `more` asks for.
std::string Step(const std::string& name, const char* picture, const std::string& more = {},
                 const std::string& kind = "Anchoring") {
  return R"({ "type": ")" + kind + R"(BlackboardStep", "Name": ")" + name + R"(", "StepTemplateReference": )" +
         Reference(picture) + more + " }";
}
std::string Recipe(const std::string& id, const std::string& steps) {
  return R"({ "ID": ")" + id + R"(", "Steps": [)" + steps + "] }";
}

struct MenuPictures : AssetFixture {
  MenuPictures() {
    for (const char* path : {"first", "second", "done"})
      Add<Template>(path, std::string(R"({ "name": ")") + path + "\" }");
    Use();
  }
};

struct MenuBoardTest : testing::Test {
  MenuPictures Assets;
  GameRun Game;
  BlackboardHintSeriesHandler* Menu = nullptr;

  BlackboardHintSeriesHandler& Put(const std::string& fields) {
    SceneObject& object =
        PutObject("Menu", R"({ "components": { "BlackboardHintSeriesHandler": { "ID": "Menu", )" + fields + " } } }");
    Menu = object.GetComponent<BlackboardHintSeriesHandler>().Get();
    CoreServices::Own<IStepByStepService>(std::make_unique<Menus>()).Handler = Menu;
    Menu->PrepareSeries();
    return *Menu;
  }
  BlackboardHintSeriesHandler& PutOne(const std::string& step) {
    return Put(R"("StepSeriesCollection": [)" + Recipe("One", step + ", " + Step("Done", "done", "", "Payoff")) + "]");
  }
  SceneObject& PutBoard(const std::string& name) {
    return PutObject(name, R"({ "components": { "BlackboardBehaviour": { "SeriesHandlerID": "Menu",
        "HintParent": "Picture", "NewStepVFX": { "ParticleSystem": "Chalk", "TextureSwapDelay": 0.5 },
        "PayoffStepVFX": { "ParticleSystem": "Chalk", "TextureSwapDelay": 0.5 } } },
        "children": { "Picture": {}, "Chalk": { "components": { "ParticleSystem": { "PlayOnActivation": false } } } } })");
  }
  static std::string Shown(const SceneObject& board) {
    std::string shown;
    for (const Ref<SceneObject>& picture : board.Find("Picture")->Children())
      if (picture->IsActive()) shown += picture->Name();
    return shown;
  }
  std::string Now() const { return Menu->StepSeries()->CurrentStep()->Name(); }
  void Wait(float seconds) { Game.Frames(int(seconds * 60)); }

  AnchoringSolver Hook;
  void HangUp(bool hasSucceeded = true, Ref<SceneObject> thing = {}) {
    GameEventDispatcher::DispatchEvent(SolverGameEvent{.EventType = SolverEventType::ConfirmInteraction,
                                                       .Solver = &Hook,
                                                       .DraggedObject = thing,
                                                       .ConfirmSuccess = hasSucceeded});
    Game.Frames(2);
  }
};

// Says of itself what a test wants.
struct TellingSolver : ISolver, ISolverData {
  std::shared_ptr<GenericData> Bag = std::make_shared<GenericData>();
  std::shared_ptr<IGenericData> Data() const override { return Bag; }
  void Initialize(SceneObject&, Ref<VisualHandler>) override {}
  bool IsCompatible(const SolverInput&) override { return false; }
  bool ValidateInteraction(const SolverInput&) override { return false; }
  void StartPreview() override {}
  void EndPreview() override {}
  bool ConfirmInteraction() override { return false; }
  void ClearInformation() override {}
  void Tell(SolverEventType type, bool hasSucceeded = false) {
    GameEventDispatcher::DispatchEvent(
        SolverGameEvent{.EventType = type, .Solver = this, .ConfirmSuccess = hasSucceeded});
    GameRun::Frames(2);
  }
};
}  // namespace

TEST_F(MenuBoardTest, OnlyWhatItsPlaceHasTakenCompletesAStep) {
  PutOne(Step("Carrot", "first", R"(, "AttachmentComparison": { "Tags": ["Fruit"], "Mode": "Or" })"));
  SceneObject& plum = PutObject("Plum", R"({ "components": { "SceneObjectTags": { "Tags": ["Fruit"] } } })");
  SceneObject& shoe = PutObject("Shoe", R"({ "components": { "SceneObjectTags": {} } })");
  HangUp(true, shoe);
  HangUp(false, plum);
  EXPECT_EQ(Now(), "Carrot") << "the place refused it";
  HangUp(true, plum);
  EXPECT_EQ(Now(), "Done");
}

TEST_F(MenuBoardTest, AnIngredientMustReachWhatThePictureShows) {
  CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());
  PutOne(Step(
      "Strawberry", "first",
      R"(, "RequiredIngredientID": "Strawberry", "IngredientReceiverComparison": { "Tags": ["Tin"], "Mode": "Or" })",
      "Ingredient"));
  const auto put = [](const char* name, const char* components) -> SceneObject& {
    return PutObject(name, std::string(R"({ "components": { )") + components + " } }");
  };
  const auto give = [](SceneObject& food, SceneObject& into, SolverEventType type, bool hasSucceeded) {
    TellingSolver solver;
    solver.Bag->Set(IngredientSolverKeys::Provider, food.GetComponent<IIngredientProvider>());
    solver.Bag->Set(IngredientSolverKeys::Receiver, into.GetComponent<IIngredientReceiver>());
    solver.Tell(type, hasSucceeded);
  };
  SceneObject &berry = put("Berry", R"("IngredientProvider": { "ID": "Strawberry" })"),
              &egg = put("Egg", R"("IngredientProvider": { "ID": "Egg" })"),
              &tin = put("Tin", R"("IngredientReceiver": {}, "SceneObjectTags": { "Tags": ["Tin"] })"),
              &jug = put("Jug", R"("IngredientReceiver": {}, "SceneObjectTags": {})");
  give(egg, tin, SolverEventType::ConfirmInteraction, true);
  give(berry, jug, SolverEventType::ConfirmInteraction, true);
  give(berry, tin, SolverEventType::ConfirmInteraction, false);
  give(berry, tin, SolverEventType::StartPreview, true);
  EXPECT_EQ(Now(), "Strawberry");
  give(berry, tin, SolverEventType::ManualTrigger, false);
  EXPECT_EQ(Now(), "Done") << "what is held over it tells no result";
}

TEST_F(MenuBoardTest, ARecipeMustMakeWhatThePictureShowsOfWhatItShows) {
  PutOne(Step("Cheese", "first",
              R"(, "AlchemyOutputComparison": { "Tags": ["Pie"], "Mode": "Or" }, "InputIngredientID": "Cheese")",
              "Alchemy"));
  const auto cook = [this](const char* ingredient, Tag dish) {
    SceneObject& food = PutObject("Food", std::string(R"({ "components": { "CompositeObject": {}, "SceneObjectTags": {},
        "BoxCollider": {}, "CombinableBehaviour": {}, "IngredientProvider": { "ID": ")") +
                                              ingredient + "\" } } }");
    CombinationOperation operation({.Output = std::vector{dish}}, {food.GetComponent<CombinableBehaviour>()}, {});
    GameEventDispatcher::DispatchEvent(AlchemyGameEvent{operation});
    Game.Frames(2);
  };
  cook("Egg", PropTags::Pie);
  cook("Cheese", PropTags::Cake);
  EXPECT_EQ(Now(), "Cheese");
  cook("Cheese", PropTags::Pie);
  EXPECT_EQ(Now(), "Done");
}

TEST_F(MenuBoardTest, ServingCountsFromTheRightPotIntoABowl) {
  PutOne(Step("Ladle", "first", R"(, "InputComparison": { "Tags": ["Ladle"], "Mode": "Or" })", "Serving"));
  const auto tags = [](const char* tag) {
    return PutObject(tag, std::string(R"({ "components": { "SceneObjectTags": { "Tags": [")") + tag + "\"] } } }")
        .GetComponent<SceneObjectTags>();
  };
  TellingSolver solver;
  solver.Bag->Set(ServingSolverKeys::OutputTags, tags("Bowl"));
  solver.Tell(SolverEventType::ManualTrigger);
  solver.Bag->Set(ServingSolverKeys::InputTags, tags("TongsSalad"));
  solver.Tell(SolverEventType::ManualTrigger);
  EXPECT_EQ(Now(), "Ladle");
  solver.Bag->Set(ServingSolverKeys::InputTags, tags("Ladle"));
  solver.Tell(SolverEventType::ManualTrigger);
  EXPECT_EQ(Now(), "Done");
}

TEST_F(MenuBoardTest, TheFirstRecipeComesAtEachStartUntilItHasBeenCooked) {
  SaveManager::PrewarmInstance();
  const std::string first = Recipe("First", Step("Bread", "first") + ", " + Step("Done", "done", "", "Payoff")),
                    other = Recipe("Other", Step("Soup", "second") + ", " + Step("Done", "done", "", "Payoff"));
  const std::string all = R"("IntroSeries": )" + first + R"(, "StepSeriesCollection": [)" + other + "]";
  EXPECT_EQ(Put(all).StepSeries()->ID(), "First");
  EXPECT_EQ(Put(all).StepSeries()->ID(), "First") << "it was not cooked";
  HangUp();
  Menu->StartNewSeries({});
  EXPECT_EQ(Menu->StepSeries()->ID(), "Other");
  EXPECT_EQ(Put(all).StepSeries()->ID(), "Other");
  SaveManager::Instance().Remove("Menu_FirstCompleted");
}

TEST_F(MenuBoardTest, ARecipeRestsOnOtherScreens) {
  Put(R"("ViewKeys": ["ROOM"], "StepSeriesCollection": [)" +
      Recipe("One", Step("Hat", "first") + ", " + Step("Done", "done", "", "Payoff")) + "]");
  View& room = SceneObject::Create("Room").AddComponent<View>();
  room.Key = "ROOM";
  const auto tell = [&](ViewEventType type) { GameEventDispatcher::DispatchEvent(ViewGameEvent{type, room}); };
  tell(ViewEventType::ViewClosed);
  HangUp();
  tell(ViewEventType::ViewOpened);
  tell(ViewEventType::FocusGained);
  Game.Frames(2);
  EXPECT_EQ(Now(), "Hat");
  HangUp();
  EXPECT_EQ(Now(), "Done");
  tell(ViewEventType::ViewOpened);
  EXPECT_EQ(Now(), "Hat") << "nobody was there to see it end";
}

TEST_F(MenuBoardTest, AllBoardsShowTheSameAndOneRecipeFollowsAnother) {
  Put(R"("StepSeriesCollection": [)" +
      Recipe("One", Step("Hat", "first") + ", " + Step("Coat", "second") + ", " + Step("Done", "done", "", "Payoff")) +
      "]");
  int begun = 0;
  Menu->SeriesStarted.Add(Menu, [&](Ref<IStepSeries>, Ref<IStepSeriesHandler>) { ++begun; });
  SceneObject &one = PutBoard("One"), &two = PutBoard("Two");
  Wait(0.1f);
  EXPECT_EQ(Shown(one), "first");
  HangUp();
  Wait(0.2f);
  EXPECT_EQ(Shown(one), "first") << "chalk covers it";
  HangUp();  // before that has settled
  Wait(0.7f);
  EXPECT_EQ(Shown(one), "done");
  EXPECT_EQ(Shown(two), "done");
  Wait(2);
  EXPECT_EQ(begun, 0);
  Wait(1.5f);
  EXPECT_EQ(begun, 1);
  EXPECT_EQ(Shown(one), "first");
  EXPECT_EQ(Shown(two), "first");
}

TEST_F(MenuBoardTest, ARecipeThatNobodySawEndGoesOnWhenABoardShowsIt) {
  PutOne(Step("Hat", "first"));
  HangUp();
  Wait(5);
  EXPECT_EQ(Now(), "Done");
  PutBoard("Board");
  Wait(2.8f);
  EXPECT_EQ(Now(), "Done");
  Wait(0.5f);
  EXPECT_EQ(Now(), "Hat");
}

TEST_F(MenuBoardTest, AMissingPictureLosesNoStep) {
  Put(R"("StepSeriesCollection": [)" +
      Recipe("One",
             Step("Hat", "first") + ", " + Step("Coat", "lost") + ", " + Step("Done", "lost too", "", "Payoff")) +
      "]");
  std::vector<std::string> told;
  Log::Written.Add(Menu, [&](const LogLine& line) { told.push_back(line.Text); });
  SceneObject& board = PutBoard("Board");
  Wait(0.1f);
  HangUp();
  Wait(1);
  EXPECT_THAT(told, ElementsAre(HasSubstr("no picture of One/Coat")));
  EXPECT_EQ(Shown(board), "first") << "the one before it stays";
  HangUp();
  EXPECT_EQ(Now(), "Done");
  Wait(3.2f);
  EXPECT_EQ(Now(), "Hat");
}

TEST_F(MenuBoardTest, StepsOfOneNameAreAMistakeOfTheData) {
  EXPECT_THAT(
      MistakesIn("Menu", R"({ "components": { "BlackboardHintSeriesHandler": { "StepSeriesCollection": [)" +
                             Recipe("Tea", Step("Water", "first") + ", " + Step("water", "second")) + "] } } }"),
      ElementsAre(HasSubstr("Tea has two steps called water")));
}
