// What machines do with everything that can be eaten, drunk or filled.
#include <gmock/gmock.h>

#include <span>

#include "assets/catalogue.h"
#include "assets/template.h"
#include "data/files.h"
#include "game/alchemy/ingredients/ingredient_parts.h"
#include "game/alchemy/liquids/liquid_dispenser.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/props/cooking_station.h"
#include "scene/scenes.h"
#include "tests/screens/empty_hall.h"
#include "tests/screens/packed_game.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;
using ::testing::SizeIs;

namespace {
struct Machine {
  const char *Name, *Thing, *Spot;  // the part that a finger points at; none: all of it
  std::vector<const char*> Food;
  const char* Dish;      // that it makes of this; what it is a drink of
  int QuietFrames = 15;  // after which it is surely done
};
const Machine Machines[] = {
    {"Oven", "oven/oven", "Front", {"dough/dough"}, "bread"},
    {"Pan", "pans/frying_pan", "Catch", {"larder/egg"}, "egg_cooked"},
    {"Toaster", "tools/toaster", "Catch", {"breads/bread_slice"}, "toast"},
    {"Pot", "pans/pot", "Catch", {"vegetables/carrot"}, "carrot"},
    {"Cauldron", "cauldron/cauldron", "Catch", {"potions/crystal", "potions/crystal"}, "blue_potion", 100},
    {"Slushie", "slushie_machine/slushie_machine", "TubLeft", {"fruit/apple"}, "Apple"},
    {"SaladBar", "salad_bar/salad_bar", "Catch", {"vegetables/lettuce"}, "lettuce"},
    {"Soda", "soda_machine/soda_machine", "Tap1", {"crockery/glass"}, "glass"},
    {"Cocoa", "cocoa_machine/cocoa_machine", "Tap", {"mug/mug"}, "mug"},
    {"Sink", "kitchen_cupboard/kitchen_sink", "Faucet", {"crockery/juice"}, "juice"},
    {"Teapot", "crockery/teapot", "", {"fruit/pear"}, "Pear"},
};

bool IsFood(const SceneObject& thing) {
  return thing.GetComponent<Thing>() &&
         (thing.GetComponent<IIngredientProvider>() || thing.GetComponent<ILiquidVessel>() ||
          thing.GetComponent<CombinableBehaviour>());
}

std::string NameOf(const std::string& part) { return part.substr(0, part.find(".content")); }

std::vector<std::string> AllFood() {
  const std::string folder = "props/";
  std::vector<std::string> found;
  for (const StoredAsset* asset : Catalogue::Get()->FindAll(folder, WantedAsset::Of<Template>())) {
    const std::string& path = asset->Packed->Path;
    if (!path.ends_with(".content")) continue;
    const Request<Handle<Template>> load = Assets::Load<Template>(path);
    load.Wait();
    if (IsFood(load.Result()->Root())) found.push_back(NameOf(path.substr(folder.size())));
  }
  return found;
}

void LetGoOver(const SceneObject& machine, const char* spot, const SceneObject& thing) {
  LetGoAt((*spot ? *machine.Find(spot) : machine).GetComponent<Collider>()->WorldBounds().Center, thing);
}

bool IsAtWork() {
  for (const Ref<CookingStation>& station : Scenes::FindAll<CookingStation>())
    if (station->IsCooking()) return true;
  for (const Ref<Thing>& thing : Scenes::FindAll<Thing>()) {
    const auto food = thing->GetComponent<CombinableBehaviour>();
    if (thing->IsDropping()) return true;
    if (food && food->IsActiveAndEnabled() && !food->IsOffered() && !HolderOf(thing->OwnObject())) return true;
  }
  return false;
}

void Settle(int quietFrames) {
  constexpr int Longest = 400;
  int frames = 0;
  for (int quiet = 0; quiet < quietFrames && frames < Longest; ++frames) {
    PackedGame::Frames(1, HallFrame);
    quiet = IsAtWork() ? 0 : quiet + 1;
  }
  EXPECT_LT(frames, Longest) << "it never ends";
}

std::vector<Ref<SceneObject>> FoodInHall() {
  std::vector<Ref<SceneObject>> food = ThingsInHall();
  std::erase_if(food, [](const auto& thing) { return !IsFood(*thing); });
  return food;
}

// What is in it, or else the drink that it pours.
std::vector<std::string> ContentsOf(const SceneObject& machine) {
  std::vector<std::string> names;
  for (const Ref<SceneObject>& food : FoodInHall()) {
    const Ref<IAnchor> holder = HolderOf(*food);
    if (holder && holder->Root()->IsBelow(machine)) names.push_back(NameOf(food->Name()));
  }
  const auto tap = machine.GetBelow<LiquidDispenser>();
  return names.empty() && tap ? std::vector{tap->IngredientID()} : names;
}
}  // namespace

struct Stations : testing::TestWithParam<size_t> {};
INSTANTIATE_TEST_SUITE_P(Kitchen, Stations, testing::Range(size_t(0), std::size(Machines)),
                         [](const auto& number) { return Machines[number.param].Name; });

// Some of it for each machine. With EVERYTHING=1 all of it: two minutes for each.
TEST_P(Stations, TakeFoodOrLeaveItBesideThemAndGoOn) {
  PackedGame game({.StartScene = "MainFloor"});
  EnterHall();
  TakeAway(ThingsInHall());
  const Machine& kind = Machines[GetParam()];
  SceneObject& machine = PutInHall(kind.Thing, {0.3f, 0, 1.2f});

  const std::vector<std::string> all = AllFood();
  const bool isEverything = std::getenv("EVERYTHING");
  for (size_t i = isEverything ? 0 : GetParam(); i < all.size(); i += isEverything ? 1 : std::size(Machines)) {
    SCOPED_TRACE(all[i]);
    SceneObject& food = PutInHall(all[i], {-1.2f, 0, 0.5f});
    const auto provider = food.GetComponent<IIngredientProvider>();
    const std::string drink = provider && provider->GetIngredient() ? provider->GetIngredient()->ID() : "";
    LetGoOver(machine, kind.Spot, food);
    Settle(kind.QuietFrames);
    const std::vector<Ref<SceneObject>> left = FoodInHall();
    EXPECT_TRUE(!left.empty() || ContentsOf(machine) == std::vector{drink}) << "it is lost";
    for (const Ref<SceneObject>& thing : left)
      EXPECT_EQ(HolderOf(*thing) ? "" : FaultOf(*thing->GetComponent<Thing>(), 0), "") << thing->Name();
    TakeAway(left);
  }

  for (const char* food : kind.Food) LetGoOver(machine, kind.Spot, PutInHall(food, {-1.2f, 0, 0.5f}));
  Settle(kind.QuietFrames);
  EXPECT_THAT(ContentsOf(machine), ElementsAre(kind.Dish));
  EXPECT_THAT(game.Errors, IsEmpty());
}

// The game ends while all of them are at work, each time a little later.
TEST(StationsAgain, FinishTomorrowWhatTheyHaveBegun) {
  const std::span all(Machines, 6);  // as many as stand side by side
  const auto placeOf = [&](const Machine& kind) { return -1.5f + 0.6f * float(&kind - all.data()); };
  const auto find = [](const Machine& kind) {
    for (const Ref<SceneObject>& thing : ThingsInHall())
      if (std::string_view(kind.Thing).ends_with('/' + NameOf(thing->Name()))) return thing;
    throw ArgumentError("kind", std::string("There is no ") + kind.Name);
  };
  const int step = std::getenv("EVERYTHING") ? 5 : 45, latest = 180;
  const KeptProfile profile;
  for (int moment = 0; moment <= latest; moment += step) {
    SCOPED_TRACE(moment);
    Files::UseProfile(profile.Folder);
    const PackedGame game({.StartScene = "MainFloor"});
    EnterHall();
    if (moment == 0) {
      TakeAway(ThingsInHall());
      for (const Machine& kind : all) PutInHall(kind.Thing, {placeOf(kind), 0, 1.3f});
    } else {
      Settle(100);
      for (const Machine& kind : all) EXPECT_THAT(ContentsOf(*find(kind)), ElementsAre(kind.Dish)) << kind.Name;
      EXPECT_THAT(FoodInHall(), SizeIs(all.size() - 1)) << "one of them makes slush";
    }
    TakeAway(FoodInHall());
    for (const Machine& kind : all)
      for (const char* food : kind.Food) LetGoOver(*find(kind), kind.Spot, PutInHall(food, {placeOf(kind), 0, 0.4f}));
    game.Frames(moment, HallFrame);
    game.Close();
    EXPECT_THAT(game.Errors, IsEmpty());
  }
}
