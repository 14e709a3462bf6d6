// Vessels, what pours into them, and how it looks.
#include <gmock/gmock.h>

#include "data/crypto.h"
#include "game/alchemy/ingredients/ingredient.h"
#include "game/alchemy/liquids/liquid_dispenser.h"
#include "game/alchemy/liquids/liquid_vessel.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/props/metered_sequencer.h"
#include "game/visuals/liquid/liquid_renderer.h"
#include "render/renderer.h"

using testing::ElementsAre;
using testing::FloatNear;

namespace {
struct Flavour : Object, IIngredient {
  explicit Flavour(std::string id) : Id(std::move(id)) {}
  const std::string& ID() const override { return Id; }
  const std::vector<Tag>& IngredientTags() const override { return Tags; }
  const std::vector<Handle<IngredientDataAsset>>& IngredientDatas() const override { return Datas; }
  Color GetColor(const std::string&) const override { return {0.5f, 0.25f, 0, 1}; }
  std::string Id;
  std::vector<Tag> Tags;
  std::vector<Handle<IngredientDataAsset>> Datas;
};

struct Larder : Object, IIngredientsService {
  Ref<IIngredient> GetIngredient(const std::string& id) const override {
    for (Flavour* flavour : {&Cola, &Milk, &Tea, &Lemon})
      if (flavour->Id == id) return *flavour;
    return {};
  }
  mutable Flavour Cola{"Cola"}, Milk{"Milk"}, Tea{"Tea"}, Lemon{"Lemon"};
};

struct LiquidsTest : testing::Test {
  GameRun Game;
  Larder& Ingredients = CoreServices::Own<IIngredientsService>(std::make_unique<Larder>());
  std::shared_ptr<GenericData> Saved = std::make_shared<GenericData>();

  LiquidVessel& Put(int layers) {
    SceneObject& cup = PutObject("Cup", R"({ "active": false, "components": { "LiquidVessel": { "LiquidLayerCount": )" +
                                            std::to_string(layers) +
                                            R"(, "OpeningMarker": "Opening" } }, "children": { "Opening": {} } })");
    LiquidVessel& vessel = *cup.GetComponent<LiquidVessel>();
    vessel.SetData(Saved);
    cup.SetActive(true);
    return vessel;
  }
  static Liquid Of(const char* id, std::string vfx = {}) { return Liquid::CreateFromIngredientId(id, "Juice", vfx); }
  static std::vector<std::string> Layers(const LiquidVessel& vessel) {  // "Cola 0.50", the newest first
    std::vector<std::string> layers;
    for (const LiquidLayer& layer : vessel.Liquids()) {
      const Ref<IIngredient>& ingredient = layer.Liquid.Ingredient;
      layers.push_back((ingredient ? ingredient->ID() : "?") + " " +
                       std::to_string(int(std::lround(layer.FillAmount * 100))));
    }
    return layers;
  }
};
}  // namespace

TEST_F(LiquidsTest, ACupRisesSlowlyAndOneDrinkTakesThePlaceOfTheOther) {
  LiquidVessel& cup = Put(1);
  EXPECT_FALSE(cup.Drain(1));
  EXPECT_FALSE(cup.Fill(Liquid(), 0.5f, false));
  EXPECT_TRUE(cup.Fill(Of("Cola"), 0.6f, false));
  EXPECT_FALSE(cup.Drain(1));  // not while something flows in
  GameRun::Frames(10, 0.04f);
  EXPECT_THAT(Layers(cup), ElementsAre("Cola 30"));  // 0.75 a second
  GameRun::Frames(11, 0.04f);
  EXPECT_THAT(Layers(cup), ElementsAre("Cola 60"));

  EXPECT_TRUE(cup.Fill(Of("Milk"), 0.5f, false));
  EXPECT_FALSE(cup.Fill(Of("Tea"), 0.5f, false));  // the cola still runs out
  GameRun::Frames(10, 0.04f);
  EXPECT_THAT(Layers(cup), ElementsAre("Milk 38", "Cola 36"));
  GameRun::Frames(25, 0.04f);
  EXPECT_THAT(Layers(cup), ElementsAre("Milk 100"));
}

TEST_F(LiquidsTest, AGlassHoldsThreeLayersAndAFourthDrivesTheOldestOut) {
  LiquidVessel& glass = Put(3);
  for (const char* drink : {"Cola", "Milk", "Tea"}) EXPECT_TRUE(glass.Fill(Of(drink), 0.25f, true));
  EXPECT_THAT(Layers(glass), ElementsAre("Tea 33", "Milk 33", "Cola 25"));
  EXPECT_TRUE(glass.Fill(Of("Lemon"), 0.1f, false));  // and the share of the cola
  EXPECT_EQ(glass.Liquids().size(), 4u);

  glass.DataOutOfScope();
  LiquidVessel& again = Put(3);
  EXPECT_THAT(Layers(again), ElementsAre("Lemon 8", "Tea 33", "Milk 33"));

  GameRun::Frames(60);
  EXPECT_THAT(Layers(glass), ElementsAre("Lemon 42", "Tea 33", "Milk 25"));  // nothing runs over
}

TEST_F(LiquidsTest, TwoTapsAtOnceMakeTwoLayers) {
  LiquidVessel& glass = Put(3);
  for (int frame = 0; frame < 20; ++frame) {
    for (const char* drink : {"Cola", "Milk"}) EXPECT_TRUE(glass.Fill(Of(drink), 0.01f, false));
    GameRun::Frames(1);
  }
  GameRun::Frames(5);
  EXPECT_THAT(Layers(glass), ElementsAre("Milk 29", "Cola 19"));  // the first drop was still on its way
}

TEST_F(LiquidsTest, ADrainEndsEmptyAndNothingSteamsAfterwards) {
  LiquidVessel& cup = Put(3);
  const std::string steam = GuidOfPath("steam").Digits();
  cup.Fill(Of("Cola"), 0.3f, true);
  cup.Fill(Of("Milk", steam), 0.3f, true);
  cup.DataOutOfScope();
  EXPECT_EQ(Saved->Get<std::string>("VfxGuid"), steam);
  EXPECT_TRUE(cup.Drain(0.2f));
  EXPECT_FALSE(cup.Fill(Of("Tea"), 0.2f, false));
  GameRun::Frames(15);
  EXPECT_THAT(Layers(cup), ElementsAre());
  cup.DataOutOfScope();
  EXPECT_EQ(Saved->Get<int32_t>("LayerCount"), 0);
  EXPECT_EQ(Saved->Get<std::string>("VfxGuid"), "");
}

TEST_F(LiquidsTest, ADrinkThatHasLeftTheGameIsNoLongerInTheCup) {
  LiquidVessel& glass = Put(3);
  for (const char* drink : {"Cola", "Milk", "Tea"}) glass.Fill(Of(drink, GuidOfPath("steam").Digits()), 0.25f, true);
  glass.DataOutOfScope();
  Saved->Set("Ingredient_1", std::string("Mead"));
  EXPECT_THAT(Layers(Put(3)), ElementsAre("Tea 33", "Cola 25"));
  for (const char* key : {"Ingredient_0", "Ingredient_2"}) Saved->Set(key, std::string("Mead"));
  LiquidVessel& empty = Put(3);
  EXPECT_THAT(Layers(empty), ElementsAre());
  empty.DataOutOfScope();
  EXPECT_EQ(Saved->Get<std::string>("VfxGuid"), "");  // nothing steams
}

// A tap pours once at each start, a jug as long as it is held over the cup, but not for ever.
TEST_F(LiquidsTest, ATapPoursItsMeasureAndAJugWhileItIsHeldThere) {
  const struct {
    const char* Sequencer;
    std::vector<int> Starts;  // frames of 0.05 s
    int Stop, Ended;
    float Fill;
  } cases[] = {
      {R"("BasicLiquidDispenserSequencer": { "FillAmount": 0.2 })", {0, 20}, 30, 1, 0.2f},
      {R"("BasicLiquidDispenserSequencer": { "FillAmount": 0.2 })", {0, 45}, 50, 2, 0.4f},
      {R"("BasicDraggableLiquidDispenserSequencer": { "VisualContainer": "Model" })", {0}, 21, 1, 0.6f},
      {R"("BasicDraggableLiquidDispenserSequencer": { "VisualContainer": "Model", "MaxPourDuration": 0.52 })",
       {0},
       90,
       1,
       0.3f},
  };
  for (const auto& [kind, starts, stop, ended, fill] : cases) {
    SCOPED_TRACE(kind);
    Saved = std::make_shared<GenericData>();
    LiquidVessel& cup = Put(1);
    SceneObject& jug =
        PutObject("Jug", std::string(R"({ "components": { )") + kind + R"( }, "children": { "Model": {} } })");
    const auto sequencer = jug.GetComponent<LiquidDispenserSequencer>();
    int stopped = 0;
    sequencer->OnSequenceStopped.Add(&jug, [&] { ++stopped; });
    for (int frame = 0; frame < 100; ++frame) {
      if (std::ranges::find(starts, frame) != starts.end()) sequencer->StartDispensingSequence(Of("Cola"), cup);
      if (frame == stop) sequencer->StopDispensingSequence();
      GameRun::Frames(1, 0.05f);
    }
    EXPECT_EQ(stopped, ended);
    EXPECT_THAT(cup.FillAmount(), FloatNear(fill, 0.001f));
    EXPECT_THAT(glm::length(jug.Find("Model")->LocalPosition()), FloatNear(0, 0.001f));
  }
}

TEST_F(LiquidsTest, ACupThatIsTakenFromTheTapFillsNoFurtherAndTheNextOneGetsTheRest) {
  LiquidVessel &cup = Put(1), &next = Put(1);
  const auto tap = PutObject("Tap", R"({ "components": { "BasicLiquidDispenserSequencer": { "FillAmount": 0.5 } } })")
                       .GetComponent<LiquidDispenserSequencer>();
  tap->StartDispensingSequence(Of("Cola"), cup);
  GameRun::Frames(16, 0.05f);
  tap->ChangeTarget({});
  const float taken = cup.FillAmount();
  GameRun::Frames(4, 0.05f);
  tap->ChangeTarget(next);
  GameRun::Frames(60, 0.05f);
  EXPECT_GT(taken, 0.2f);
  EXPECT_LT(cup.FillAmount(), 0.3f);
  EXPECT_THAT(next.FillAmount(), FloatNear(0.19f, 0.02f));
}

// Houses in use have taps in which a carrot was lost: water comes again.
TEST_F(LiquidsTest, ATapForgetsWhatItNoLongerTakes) {
  Ingredients.Milk.Tags = {Tag("Vegetable")};
  const struct {
    const char* Takes;
    std::string Pours;
  } cases[] = {{R"({ "Tags": ["AntiTag"], "Mode": "Or" })", ""},
               {R"({ "Tags": ["Vegetable"], "Mode": "Or" })", "Milk"}};
  for (const auto& [takes, pours] : cases) {
    SCOPED_TRACE(takes);
    Saved->Set("TapIngredient", std::string("Milk"));
    SceneObject& tap = PutObject("Tap", std::string(R"({ "active": false, "components": { "LiquidDispenser": {
      "ReceivableIngredients": )") + takes + " } } }");
    const auto dispenser = tap.GetComponent<LiquidDispenser>();
    dispenser->SetData(Saved);
    tap.SetActive(true);
    EXPECT_EQ(dispenser->IngredientID(), pours);
    EXPECT_EQ(dispenser->CanProcessIngredient(Ingredients.Milk), !pours.empty());
  }
}

// What a machine pours while its lever is held, and until it has run out.
TEST_F(LiquidsTest, AMachineMetersWhatItPours) {
  LiquidVessel& cup = Put(1);
  SceneObject& tap = PutObject("Tap", R"({ "components": { "LiquidMachineSequencer": {} } })");
  MeteredSequencer& sequencer = *tap.GetComponent<MeteredSequencer>();
  int ended = 0;
  sequencer.OnSequenceStopped.Add(&tap, [&] { ++ended; });

  sequencer.StartDispensingSequence(Of("Cola"), cup);  // a short pull
  sequencer.StopDispensingSequence();
  GameRun::Frames(15, 0.05f);
  EXPECT_EQ(ended, 0);
  GameRun::Frames(2, 0.05f);
  EXPECT_EQ(ended, 1);
  EXPECT_THAT(cup.FillAmount(), FloatNear(0.2f, 0.001f));

  sequencer.StartDispensingSequence(Of("Cola"), cup);  // two seconds
  GameRun::Frames(40, 0.05f);
  sequencer.StopDispensingSequence();
  EXPECT_THAT(cup.FillAmount(), FloatNear(0.7f, 0.02f));
  sequencer.ChangeTarget({});  // what comes now runs past
  GameRun::Frames(12, 0.05f);
  EXPECT_THAT(cup.FillAmount(), FloatNear(0.7f, 0.02f));
  sequencer.ChangeTarget(cup);
  GameRun::Frames(30, 0.05f);
  EXPECT_EQ(ended, 2);
  EXPECT_THAT(cup.FillAmount(), FloatNear(0.85f, 0.02f));
}

TEST_F(LiquidsTest, ADrinkSlopsWhenItIsCarriedFastAndLiesCalmThreeSecondsLater) {
  SceneObject& glass = PutObject("Glass", R"({ "components": { "MeshRenderer": {}, "LiquidRenderer": {
    "FillAmount": 0.5, "FillOffset": 0, "WobbleIntensity": 0.045, "WobbleSpeed": 1.5, "WobbleRecovery": 1.6 } } })");
  MeshRenderer& shape = *glass.GetComponent<MeshRenderer>();
  Handle<Mesh> mesh = MakeAsset<Mesh>("Inside");
  mesh->SetVertices({{-1, 0, -1}, {1, 2, 1}, {1, 0, 0}});
  mesh->SetIndices(0, {0, 1, 2});
  shape.SetMesh(mesh);
  shape.SetMaterials({MakeAsset<Material>("Drink")});
  const auto slope = [&] {
    return std::hypot(shape.Materials()[0]->Get<float>("_WobbleX"), shape.Materials()[0]->Get<float>("_WobbleZ"));
  };

  float largest = 0;
  for (int i = 0; i < 40; ++i) {
    glass.SetPosition({float(i) * 0.03f, 0, 0});
    GameRun::Frames(1);
    largest = std::max(largest, slope());
  }
  EXPECT_GT(largest, 0.1f);
  GameRun::Frames(180);
  EXPECT_LT(slope(), 0.01f);
  const Vec4 surface = shape.Materials()[0]->Get<Vec4>("_FillWorldPosition");
  EXPECT_NEAR(surface.y, 1, 1e-4f);  // half way up
  EXPECT_NEAR(shape.Materials()[0]->Get<float>("_Height"), 2, 1e-4f);

  glass.GetComponent<LiquidRenderer>()->SetFillAmount(0.05f);
  GameRun::Frames(1);
  EXPECT_FALSE(shape.IsEnabled());
}
