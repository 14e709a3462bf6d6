// What cakes, buns and pies keep of what went into them, and hand on.
#include <gmock/gmock.h>

#include <sstream>

#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/ingredients/pantry_fixture.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/core/services/generic_data.h"
#include "game/scene/tags/prop_tags.h"
#include "object/type.h"

namespace {
class PastryTaster : public Component {
 public:
  std::string Tasted;
  void Taste(Ref<IIngredientReceiver>, Ref<IIngredient> ingredient) { Tasted += ingredient->ID()[0]; }
};

struct Pastry {
  Pastry(const std::string& kind, const std::string& fields, std::vector<std::string> slots) : Slots(std::move(slots)) {
    const std::string transfer = kind + "IngredientTransfer";
    std::string wires;
    for (const std::string& slot : Slots)
      wires += (wires.empty() ? R"({ "on": ")" : R"(, { "on": ")") + transfer + "." + slot +
               R"(IngredientProcessed", "call": "PastryTaster.Taste" })";
    SceneObject& object = PutObject(kind, R"({ "active": false, "components": { "PastryTaster": {}, ")" + transfer +
                                              "\": " + fields + " }, \"wire\": [" + wires + "] }");
    Receiver = object.GetComponent<IIngredientReceiver>();
    object.GetComponent<IGenericDataReceiver>()->SetData(Data);
    object.SetActive(true);
  }

  // "+Apple" from a hand, "*Apple" from a piping bag, ">Apple" as what it was made with.
  void Give(const std::string& steps) {
    const auto larder = CoreServices::Get<IIngredientsService>();
    std::istringstream all(steps);
    for (std::string step; all >> step;) {
      const std::string id = step.substr(1);
      FoodFixture food(id);
      food.Tags = larder->GetIngredient(id)->IngredientTags();
      if (step[0] == '*') food.Tags.push_back(PropTags::PipingBag);
      if (step[0] == '>') {
        As<ITransferOutput>()->ProcessData(std::make_shared<IngredientTransferData>(id));
      } else if (Receiver->CanProcessIngredient(food)) {
        Receiver->ProcessIngredient(food);
      }
    }
  }
  std::string Kept() {
    As<IGenericDataReceiver>()->DataOutOfScope();
    std::string kept;
    for (const std::string& slot : Slots) kept += "/" + Data->Get<std::string>(slot + "Ingredient");
    return kept.substr(1);
  }
  template <class T>
  Ref<T> As() const {
    return Receiver.As<Component>()->GetComponent<T>();
  }

  std::vector<std::string> Slots;
  std::shared_ptr<GenericData> Data = std::make_shared<GenericData>();
  Ref<IIngredientReceiver> Receiver;
};
}  // namespace

TYPE(PastryTaster, "Test.Props.PastryTaster") {
  type.Base<Component>();
  type.Method("Taste", &PastryTaster::Taste);
}

TEST(PastryFillingsTest, EachSlotTakesWhatFitsAndAPieceInheritsAll) {
  GameRun game;
  const PantryFixture& foods = CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());
  foods["Apple"].Tags = foods["Pear"].Tags = {PropTags::Fruit};
  const std::string bag = R"({ "Tags": ["PipingBag"], "Mode": "Or" })";
  const std::string cake = R"({ "TagComparison": )" + bag + " }";
  const auto pie = [&](const char* replaces) {
    return R"({ "FillingTagComparison": { "Tags": ["Fruit"], "Mode": "Or" }, "IcingBagTagComparison": )" + bag +
           R"(, "AllowReplacingFilling": )" + replaces + " }";
  };
  const std::vector<std::string> two = {"Flavour", "Icing"}, three = {"Crust", "Filling", "Icing"};
  const struct {
    std::string Kind, Fields;
    const std::vector<std::string>& Slots;
    const char *Steps, *Kept, *Told, *Inherited;
  } cases[] = {
      {"Cake", cake, two, "*Apple *Apple +Pear", "/Apple", "A", "/Apple"},
      {"Cake", cake, two, ">Pear *Apple >Cheese", "Cheese/Apple", "PACA", "Cheese/Apple"},
      {"Bun", cake, two, "*Cheese +Apple", "/Cheese", "C", "none"},
      {"Pie", pie("false"), three, "+Cheese", "//", "", "none"},
      {"Pie", pie("false"), three, "+Apple +Pear *Cheese *Pear", "/Apple/Pear", "ACP", "/Apple/Pear"},
      {"Pie", pie("false"), three, "*Cheese *Apple", "/Cheese/Apple", "CA", "/Cheese/Apple"},
      {"Pie", pie("true"), three, "*Cheese *Apple +Pear", "/Pear/", "CAP", "/Pear/"},
  };
  for (const auto& [kind, fields, slots, steps, kept, told, inherited] : cases) {
    SCOPED_TRACE(kind + " " + steps);
    Pastry whole(kind, fields, slots), piece(kind, fields, slots);
    whole.Give(steps);
    EXPECT_EQ(whole.Kept(), kept);
    EXPECT_EQ(whole.As<PastryTaster>()->Tasted, told);
    piece.Give(">Pear");
    const auto carried = whole.As<ITransferInput>()->GetTransferData();
    if (carried) piece.As<ITransferOutput>()->ProcessData(carried);
    EXPECT_EQ(carried ? piece.Kept() : "none", inherited);
  }
}

TEST(PastryFillingsTest, APieOfARecipeHasTheFillingThatWentIntoIt) {
  GameRun game;
  CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());
  const struct {
    const char *Input, *Kept;
  } cases[] = {{"PieFillingTransferInput", "/Apple/"}, {"PieCustardTransferInput", "//"}};
  for (const auto& [input, kept] : cases) {
    SceneObject& food = PutObject(
        "Food", std::string(R"({ "components": { "IngredientProvider": { "ID": "Apple" }, ")") + input + "\": {} } }");
    Pastry pie("Pie", "{}", {"Crust", "Filling", "Icing"});
    pie.Give(">Pear");
    pie.As<ITransferOutput>()->ProcessData(food.GetComponent<ITransferInput>()->GetTransferData());
    EXPECT_EQ(pie.Kept(), kept);
  }
}

TEST(PipingBagTest, KeepsWhatIsInItUnderItsOwnName) {
  GameRun game;
  CoreServices::Own<IIngredientsService>(std::make_unique<PantryFixture>());
  const auto data = std::make_shared<GenericData>();
  for (const char* kept : {"", "Carrot"}) {
    data->Set<std::string>("PipingBagIngredient", kept);
    SceneObject& bag =
        PutObject("Bag", R"({ "active": false, "components": { "PipingBag": { "StartingIngredient": "Plum" } } })");
    const auto receiver = bag.GetComponent<IGenericDataReceiver>();
    receiver->SetData(data);
    bag.SetActive(true);
    game.Frames(1);
    receiver->DataOutOfScope();
    EXPECT_EQ(data->Get<std::string>("PipingBagIngredient"), *kept ? kept : "Plum");
  }
}
