// Recipes: which one fits, and that nothing is lost while one is carried out.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "game/alchemy/recipes/alchemy_asset_map.h"
#include "game/alchemy/recipes/alchemy_combination_service.h"
#include "game/alchemy/recipes/alchemy_configuration.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/alchemy/recipes/transfer.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachment.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/tags/prop_tags.h"
#include "object/log.h"
#include "object/type.h"

using ::testing::ElementsAre;

namespace {
struct FlavourData : TransferData {
  std::string Flavour;
};
class Flavoured : public Component, public ITransferInput, public ITransferOutput {
 public:
  std::string Flavour;
  std::shared_ptr<const TransferData> GetTransferData() override {
    auto data = std::make_shared<FlavourData>();
    data->Flavour = Flavour;
    return data;
  }
  void ProcessData(const std::shared_ptr<const TransferData>& data) override {
    Flavour += std::dynamic_pointer_cast<const FlavourData>(data)->Flavour;
  }
};

class NeverReady : public Component, public IGradualResult {
 public:
  bool IsComplete() const override { return false; }
};

// Flies aside, as the food of a recipe does, and takes half a second.
class SlowIntro : public CombinationSequenceAsset {
 public:
  Tween Activate(CombinationOperation& operation) override {
    return Tweens::Move(operation.Input()[0]->OwnObject(), {9, 9, 9}, 0.2f);
  }
};

class Larder : public AssetFixture {
 public:
  explicit Larder(const std::string& without = "") {
    const auto id = [](const std::string& path) { return '"' + GuidOfPath(path).Digits() + '"'; };
    for (const std::string kind : {"apple", "dough", "cake"}) {
      const std::string content = kind + ".content";
      Add<Template>(kind, R"({ "components": { "CompositeObjectProxy": { "AssetReference": )" + id(content) +
                              R"(, "PrefabReference": )" + id(kind) + " } } }");
      if (without != content)
        Add<Template>(content, R"({ "active": false, "components": {
            "CompositeObject": { "Components": ["Flavoured", "Top/Anchor"] }, "ProxyAssetSync": {}, "CombinableBehaviour": {}, "Flavoured": {}, "BoxCollider": {},
            "Body": {}, "Attachment": {} }, "children": { "Top": { "components": {
              "Anchor": { "Rigidbody": "..", "AttachingHandler": { "type": "AnchoringHandler" } } } } } })");
    }
    Add<Template>("slices",
                  R"({ "components": { "CompositeObject": { "Components": ["ProxyPayload"] },
                                       "ProxyPayload": { "Proxies": ["Slice"] } },
                       "children": { "Slice": { "components": { "CompositeObjectProxy": { "AssetReference": )" +
                      id("cake.content") + R"(, "PrefabReference": )" + id("cake") + " } } } } }");
    Add<Template>("endless",
                  R"({ "components": { "CompositeObject": { "Components": ["NeverReady"] }, "NeverReady": {} } })");
    Use();
  }
};

struct Kitchen : ProfileRun {
  explicit Kitchen(const std::string& profile) : ProfileRun(profile) {
    CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
    Service = SceneObject::Create("Kitchen").AddComponent<AlchemyCombinationService>();
  }

  static SceneObject& Put(const std::string& kind, const std::string& flavour, Vec3 place) {
    const Request<Ref<SceneObject>> made = Assets::Instantiate(kind);
    while (!made.IsDone()) Frames(1);
    const Ref<ObjectProxy> proxy = made.Result()->GetComponent<ObjectProxy>();
    proxy->OwnObject().SetPosition(place);
    proxy->SetName(flavour);
    proxy->LoadAssets();
    proxy->Activate();
    while (!proxy->IsActive()) Frames(1);
    proxy->AssetInstance()->GetComponent<Flavoured>()->Flavour = flavour;
    return *proxy->AssetInstance();
  }

  Ref<CombinationOperation> Bake(std::vector<SceneObject*> things, AlchemyCombinationService::Manner manner = {},
                                 const std::string& result = "cake") {
    std::vector<Ref<CombinableBehaviour>> input;
    for (SceneObject* thing : things) input.push_back(thing->GetComponent<CombinableBehaviour>());
    auto operation = std::make_unique<CombinationOperation>(
        Combination{}, input, std::vector{AssetRef<Template>(GuidOfPath(result).Digits())});
    operation->Intro = MakeAsset<SlowIntro>();
    const Ref<CombinationOperation> running = operation;
    operation->Completed.Add(Service.Get(), [this](Ref<CombinationOperation> ended) {
      Told.push_back(ended->Dish ? ended->Dish->GetComponent<Flavoured>()->Flavour : "nothing");
    });
    Service->HandleOperation(std::move(operation), manner);
    return running;
  }

  // What the next start would find, as "Apple 1 0 0".
  static std::vector<std::string> Saved() {
    RecordStore::Finish();
    std::vector<std::string> names;
    for (const std::string& file : RecordStore::List("ObjectProxyData/")) {
      const auto record = ObjectProxyData::Deserialize(*RecordStore::Read(file));
      names.push_back(*record->Name + ' ' + std::to_string(int(record->Position.x)));
    }
    std::ranges::sort(names);
    return names;
  }

  Ref<AlchemyCombinationService> Service;
  std::vector<std::string> Told;
};

struct RecipesTest : testing::Test {
  KeptProfile Profile;
};
}  // namespace

TYPE(Flavoured, "Test.Recipes.Flavoured") { type.Base<Component>(); }
TYPE(NeverReady, "Test.Recipes.NeverReady") { type.Base<Component>(); }

TEST_F(RecipesTest, TheRecipeWithMostIngredientsCountsAndOfThoseTheFirst) {
  const ProfileRun game(Profile.Folder);
  const Handle<AlchemyConfiguration> book = MakeAsset<AlchemyConfiguration>();
  const auto learn = [&](const std::string& rows) {
    const Handle<JsonFile> json = MakeAsset<JsonFile>();
    json->ParseFromString(R"({ "Combinations": [)" + rows + "] }");
    book->Reload(json);
  };
  AlchemyService service(book, MakeAsset<AlchemyAssetMapAsset>());
  const auto find = [&](std::vector<Tag> tags) {
    const Combination* found = service.TryGetCombination(tags);
    return found ? found->Output->at(0).Value() : "";
  };
  Log::Print = Log::Printing::Nothing;
  learn(R"({ "Input": ["Apple"], "Output": ["Cake"] }, { "Input": ["apple", "Dough"], "Output": ["Pie"] },
           { "Input": ["Fruit", "Dough"], "Output": ["Muffin"] }, { "Input": ["Egg", "Egg"], "Output": ["Cookie"] },
           { "Input": ["Orange", "Orange"], "Output": ["Cookie"] },
           { "Output": ["Burrito"] }, { "Input": ["NoSuchThing", "Dough"], "Output": ["Burrito"] })");
  using enum PropTags;
  const struct {
    std::vector<Tag> Tags;
    const char *Makes, *MakesOfAll;
    size_t Recipes;
  } cases[] = {{{Apple, Dough}, "Pie", "Pie", 2},
               {{Dough, Fruit, Apple}, "Pie", "", 3},
               {{Apple, Tomato}, "Cake", "", 1},
               {{Fruit, Dough}, "Muffin", "Muffin", 1},
               {{Orange, Apple}, "Cake", "", 1},
               {{Orange, Dough}, "", "", 0},
               {{Orange, Dough, Orange}, "Cookie", "", 1},
               {{Dough}, "", "", 0},
               {{}, "", "", 0}};
  for (const int again : {0, 1})
    for (const auto& [tags, makes, makesOfAll, recipes] : cases) EXPECT_EQ(find(tags), makes) << again;
  for (const auto& [tags, makes, makesOfAll, recipes] : cases) {
    const Combination* ofAll = service.TryGetExactCombination(tags);
    EXPECT_EQ(ofAll ? ofAll->Output->at(0).Value() : "", makesOfAll);
    EXPECT_EQ(service.TryGetCombinations(tags).size(), recipes);
  }

  learn(R"({ "Input": ["Dough", "Orange"], "Output": ["Pizza"] })");  // no such tag: nothing is left
  EXPECT_EQ(find({Apple, Dough}), "");
  std::string rows;
  for (int i = 0; i < 10000; ++i) rows += R"({ "Input": ["Tomato", "Knife"], "Output": ["TomatoSliced"] },)";
  learn(rows + R"({ "Input": ["Dough", "Orange"], "Output": ["Pie"] })");
  EXPECT_EQ(find({Orange, Dough}), "Pie");
  Log::Print = Log::Printing::All;
}

// Whatever frame the app dies in, the next start finds the food as it lay there, or the dish: never both, nor neither.
TEST_F(RecipesTest, FoodStaysUntilItsDishStandsThere) {
  const Larder larder;
  bool wasFood = true;
  for (int frame = 0; frame < 40; ++frame) {
    SCOPED_TRACE(frame);
    const KeptProfile profile;
    Kitchen kitchen(profile.Folder);
    Kitchen::Put("dough", "Dough", {2, 0, 0});
    SceneObject& apple = Kitchen::Put("apple", "Apple", {1, 0, 0});
    Kitchen::Saved();
    kitchen.Bake({&apple});
    Kitchen::Frames(frame);
    const bool isFood = kitchen.Told.empty();
    EXPECT_TRUE(wasFood || !isFood);
    wasFood = isFood;
    if (isFood) {
      EXPECT_THAT(Kitchen::Saved(), ElementsAre("Apple 1", "Dough 2"));
    } else {
      EXPECT_THAT(Kitchen::Saved(), ElementsAre("Dough 2", "cake 1"));
    }
  }
  EXPECT_FALSE(wasFood);
}

TEST_F(RecipesTest, WhatItemsCarryReachesTheDishAndWhatLiesOnThemIsPutDown) {
  const Larder larder;
  Kitchen kitchen(Profile.Folder);
  SceneObject &apple = Kitchen::Put("apple", "Apple", {1, 0, 0}), &dough = Kitchen::Put("dough", "Dough", {2, 0, 0});
  SceneObject& cherry = Kitchen::Put("apple", "Cherry", {2, 1, 0});
  dough.GetBelow<Anchor>()->AddAttachment(*cherry.GetComponent<Attachment>());
  kitchen.Bake({&apple, &dough});
  EXPECT_FALSE(cherry.GetComponent<Attachment>()->CurrentAnchor());
  EXPECT_FALSE(apple.GetComponent<CombinableBehaviour>()->IsOffered());
  // Another hand comes too late, and what it holds stays.
  SceneObject& other = Kitchen::Put("apple", "Other", {3, 0, 0});
  kitchen.Bake({&other, &dough});
  EXPECT_THAT(kitchen.Told, ElementsAre("nothing"));
  Kitchen::Frames(40);
  EXPECT_THAT(kitchen.Told, ElementsAre("nothing", "AppleDough"));
  EXPECT_THAT(Kitchen::Saved(), ElementsAre("Cherry 2", "Other 3", "cake 1"));
}

TEST_F(RecipesTest, FoodIsFreeAgainWhenNothingComesOfIt) {
  const Larder larder("cake.content");
  Kitchen kitchen(Profile.Folder);
  SceneObject& apple = Kitchen::Put("apple", "Apple", {1, 0, 0});
  Log::Print = Log::Printing::Nothing;
  for (const std::string result : {"cake", "slices", "endless"}) {
    kitchen.Bake({&apple}, {}, result);
    Kitchen::Frames(result == "endless" ? 700 : 40);
  }
  Log::Print = Log::Printing::All;
  EXPECT_THAT(kitchen.Told, ElementsAre("nothing", "nothing", "nothing"));
  EXPECT_TRUE(apple.GetComponent<CombinableBehaviour>()->IsOffered());
  EXPECT_EQ(apple.Position(), Vec3(1, 0, 0));
  EXPECT_THAT(Kitchen::Saved(), ElementsAre("Apple 1"));
}

TEST_F(RecipesTest, ThingsOfSomeKindsEndBesideThePlace) {
  AssetFixture assets;
  assets.AddAs("Vantor.VIX.Alchemy.TransformingIntroSequenceAsset", "intro", R"({ "Duration": 0.1,
      "TagTransformationPairings": [
        { "ObjectTag": "Apple", "PositionOffset": [0, 1, 0] },
        { "ObjectTag": "Apple", "PositionOffset": [1, 0, 0], "RequiredOtherTags": ["Dough"], "ScaleFactor": [2, 2, 2] },
        { "ObjectTag": "Apple", "PositionOffset": [0, 0, 5], "RequiredOtherTags": ["Knife"] },
        { "ObjectTag": "Dough", "RotationFactor": [0, 90, 0] }] })");
  assets.Use();
  const ProfileRun game(Profile.Folder);
  const auto put = [](const std::string& tag) {
    return PutObject(tag, R"({ "components": { "SceneObjectTags": { "Tags": [")" + tag +
                              R"("] }, "CombinableBehaviour": { "Tags": "SceneObjectTags" } } })")
        .GetComponent<CombinableBehaviour>();
  };
  const Ref<CombinableBehaviour> apple = put("Apple"), dough = put("Dough");
  apple->OwnObject().SetPosition({2, 0, 0});
  EXPECT_EQ(CombinationOperation({}, {apple, dough}, {}).Position, Vec3(1, 0, 0));
  CombinationOperation operation({}, {apple, dough}, {});
  operation.Position = {4, 0, 0};
  Packaged::Find<CombinationSequenceAsset>("intro")->Activate(operation);
  game.Frames(20);
  EXPECT_EQ(apple->OwnObject().Position(), Vec3(5, 1, 0));
  EXPECT_EQ(apple->OwnObject().LocalScale(), Vec3(2));
  EXPECT_EQ(dough->OwnObject().Position(), Vec3(4, 0, 0));
  EXPECT_NEAR(dough->OwnObject().Angles().y, 90, 0.01f);
}

TEST_F(RecipesTest, AChainOfThemLeavesNothingBehind) {
  const Larder larder;
  Kitchen kitchen(Profile.Folder);
  Ref<SceneObject> thing = Kitchen::Put("apple", "Apple", {1, 0, 0});
  for (int i = 0; i < 20; ++i) {
    const Ref<CombinationOperation> baking = kitchen.Bake({&*thing});
    baking->Completed.Add(kitchen.Service.Get(), [&](Ref<CombinationOperation> ended) { thing = ended->Dish; });
    Kitchen::Frames(40);
    ASSERT_TRUE(thing);
  }
  EXPECT_EQ(Scenes::FindAll<ObjectProxy>().size(), 1u);
  EXPECT_EQ(Scenes::FindAll<CompositeObject>().size(), 1u);
  EXPECT_THAT(Kitchen::Saved(), ElementsAre("cake 1"));
}
