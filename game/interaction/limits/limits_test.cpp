// How things leave a room: with all that stands on them, or because there are too many.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "game/core/authored_object_fixture.h"
#include "game/core/services/core_services.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachment.h"
#include "game/interaction/limits/holding_character.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/registry/scene_object_tracking.h"
#include "game/scene/tags/scene_object_tags.h"
#include "input/event_system.h"
#include "object/type.h"
#include "scene/scenes.h"

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {
struct Doll : Component, IHoldingCharacter {};

std::string Id(const std::string& path) { return '"' + GuidOfPath(path).Digits() + '"'; }

// Dishes that stack, each with a placeholder and a file of its own.
struct DestructionTest : testing::Test {
  AssetFixture Assets;
  KeptProfile Kept;
  std::optional<ProfileRun> Life;
  DestructionService* Service = nullptr;
  std::vector<std::string> Destroyed;

  DestructionTest() {
    Assets.Add<Template>("dish", R"({ "components": { "CompositeObjectProxy": { "AssetReference": )" + Id("content") +
                                     R"(, "PrefabReference": )" + Id("dish") + " } } }");
    Assets.Add<Template>("content", R"({ "active": false,
        "components": { "CompositeObject": { "Components": ["Attachment", "Top/Anchor"] }, "Attachment": {},
                        "SceneObjectTags": {}, "ProxyAssetSync": {}, "Body": {} },
        "children": { "Top": { "components": { "Anchor": { "Rigidbody": "..", "MaxAttachmentCount": 2,
            "AttachingHandler": { "type": "AnchoringHandler" } } } } } })");
    Assets.Use();
    Life.emplace(Kept.Folder + "/profile");
    SceneObject::Create("Events").AddComponent<EventSystem>();
    Service = &CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
    Service->ObjectDestroyed.Add(Service, [this](Ref<SceneObject> object, auto) {
      Destroyed.push_back(object->GetAbove<ObjectProxy>()->Name());
    });
  }

  SceneObject& Put(const std::string& name, Ref<SceneObject> onto = {}) {
    const Request<Ref<SceneObject>> made = Assets::Instantiate("dish");
    while (!made.IsDone()) Life->Frames(1);
    const Ref<ObjectProxy> thing = made.Result()->GetComponent<ObjectProxy>();
    thing->SetName(name);
    thing->LoadAssets();
    thing->Activate();
    Life->Frames(10);
    SceneObject& content = *thing->AssetInstance();
    if (onto) onto->Find("Top")->GetComponent<Anchor>()->AddAttachment(*content.GetComponent<Attachment>());
    Life->Frames(2);
    return content;
  }
  // What the next start finds.
  std::vector<std::string> Files() const {
    const Request<> safe = RecordStore::Commit();
    Life->Frames(20);
    return RecordStore::List("ObjectProxyData/");
  }
};

struct Zone : Object, IDestructionZone {
  Ref<SceneObject> Refused;
  bool IsDestructible(const SceneObject& object) const override { return &object != Refused.Get(); }
  ObjectBehaviourInZoneFlags ObjectBehaviour() const override { return ObjectBehaviourInZoneFlags::None; }
  std::string ID() const override { return "Bin"; }
  void EnterZone(SceneObject&) override {}
  void ExitZone(SceneObject&) override {}
  void ObjectDroppedInZone(SceneObject&) override {}
};
}  // namespace

TYPE(Doll, "Test.Limits.Doll") { type.Base<Component>(); }

TEST_F(DestructionTest, AStackGoesFromTheTopDownWithAllItsFiles) {
  SceneObject& tray = Put("Tray");
  SceneObject& a = Put("A", tray);
  Put("B", tray);
  Put("Cake", a);
  EXPECT_EQ(Files().size(), 1u);
  Service->HandleStackDestruction(tray, {});
  Life->Frames(10);
  EXPECT_THAT(Destroyed, ElementsAre("B", "Cake", "A", "Tray"));
  EXPECT_TRUE(Scenes::FindAll<ObjectProxy>().empty());
  EXPECT_TRUE(Files().empty());
}

TEST_F(DestructionTest, WhatABinRefusesStaysAndWhatIsKeptComesBackWhole) {
  SceneObject& tray = Put("Tray");
  Zone bin;
  bin.Refused = Put("A", tray);
  Put("Cake", bin.Refused);
  Service->MarkObjectToBeDestroyed(tray);
  EXPECT_TRUE(Service->IsSceneObjectMarkedToBeDestroyed(tray));
  Service->HandleStackDestruction(tray, &bin);
  EXPECT_FALSE(Service->IsSceneObjectMarkedToBeDestroyed(tray));
  EXPECT_THAT(Destroyed, ElementsAre("Tray"));
  Life->Frames(10);
  EXPECT_EQ(Scenes::FindAll<ObjectProxy>().size(), 2u);
  EXPECT_EQ(Files().size(), 1u);

  const SerializableGuid id = bin.Refused->GetAbove<ObjectProxy>()->ID();
  Service->HandleDestruction(*bin.Refused, true, {});
  Life->Frames(10);
  EXPECT_FALSE(ObjectProxy::TryGetInstance(id));
  EXPECT_EQ(Files().size(), 1u);
}

TEST_F(DestructionTest, AStackGoesFromItsLowestTaggedSupport) {
  SceneObject& table = Put("Table");
  SceneObject& tray = Put("Tray", table);
  SceneObject& plate = Put("Plate", tray);
  for (SceneObject* support : {&tray, &plate}) support->GetComponent<SceneObjectTags>()->Add(TheatreTags::Prop);
  Service->HandleTaggedBottomStackDestruction(Put("Cake", plate), TheatreTags::Prop, {});
  EXPECT_THAT(Destroyed, ElementsAre("Cake", "Plate", "Tray"));
}

TEST(ReactableEvents, MayTellOfWhatAnAnchorTakes) {
  EXPECT_THAT(MistakesIn("Shelf", R"({ "components": { "Anchor": {}, "AnchoringEventTriggerBehaviour": {} },
      "wire": [{ "on": "Anchor.AttachmentAdded", "call": "AnchoringEventTriggerBehaviour.SendEvent" }] })"),
              IsEmpty());
}

// Two apples or artichokes may be there. They came 3 s ago, and now there is one apple more.
TEST(SceneObjectLimiter, LetsAnOldThingGoForANewOne) {
  struct Thing {
    const char* Tag;
    float Height = 0;
    const char* HeldBy = "";
  };
  const char *loose = R"({ "type": "UnattachedAnalyzer" })", *floor = R"({ "type": "FloorAnalyzer" })",
             *held = R"({ "type": "AttachedAnalyzer" })", *chairs = R"({ "type": "FurnitureAnalyzer" })";
  const char *chair = R"(Apple", "FloorBound)", *doll = R"(Apple", "Character)", *bin = R"(Apple", "Indestructible)";
  const struct {
    const char* Name;
    std::string Analyzers;
    Thing Old, Younger;
    const char* Gone;
    float Age = 3;
    int Newcomers = 1;  // in one frame
  } cases[] = {
      {"the older apple", loose, {"Apple"}, {"Apple"}, "Old"},
      {"rather an apple", loose, {"Artichoke"}, {"Apple"}, "Younger"},
      {"nothing that has just come", loose, {"Apple"}, {"Apple"}, "", 1.9f},
      {"what lies on the floor", floor, {"Apple", 0.11f}, {"Artichoke", 0.1f}, "Younger"},
      {"nothing that is held", floor, {"Apple", 0, "Hook"}, {"Artichoke"}, "Younger"},
      {"what is held", held, {"Apple"}, {"Artichoke", 0, "Hook"}, "Younger"},
      {"but not by a doll", held, {"Apple"}, {"Apple", 0, "Paw"}, ""},
      {"nor there",
       R"({ "type": "AttachedAnalyzer", "AnchorIdIgnoreList": ["Hook"] })",
       {"Apple"},
       {"Apple", 0, "Hook"},
       ""},
      {"only on surfaces",
       R"({ "type": "AttachedAnalyzer", "SurfacesOnly": true })",
       {"Apple"},
       {"Apple", 0, "Hook"},
       ""},
      {"the second one is asked too", held + std::string(", ") + loose, {"Apple"}, {"Apple"}, "Old"},
      {"other things do not count", loose, {"Brain"}, {"Apple"}, ""},
      {"rather a toy than a chair", loose, {chair}, {"Artichoke"}, "Younger"},
      {"a chair when there is no toy", loose + std::string(", ") + chairs, {chair}, {chair}, "Old"},
      {"no doll", loose, {doll}, {doll}, ""},
      {"no bin", loose, {bin}, {"Artichoke"}, "Younger"},
      {"one for each that comes", loose, {"Apple"}, {"Apple"}, "OldYounger", 3, 2},
      {"nothing that carries something", loose, {"Apple"}, {"Artichoke", 0, "Top"}, ""},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.Name);
    GameRun game;
    std::string gone;
    IDestructionService& destruction = CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
    destruction.ObjectDestroyed.Add(&destruction, [&](Ref<SceneObject> object, auto) { gone += object->Name(); });
    auto& tracking = CoreServices::Own<ISceneObjectTrackingService>(std::make_unique<SceneObjectTrackingService>());
    PutObject("Room", R"({ "components": { "SceneObjectLimiter": { "Limits": { "Low": 2 },
        "TagComparison": { "Tags": ["Apple", "Artichoke"], "Mode": "Or" },
        "AnalyzerDataGenerator": { "type": "VIXSceneObjectLimitAnalyzerDataGenerator" }, "Analyzers": [)" +
                          one.Analyzers + "] } } }");
    PutObject("Places", R"({
      "children": { "Hook": { "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } },
                    "Doll": { "components": { "Doll": {} }, "children": {
                      "Paw": { "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } } } } }
    })");
    const auto put = [&](const std::string& name, const Thing& thing) {
      const std::vector<Ref<Anchor>> anchors = Scenes::FindAll<Anchor>();
      SceneObject& object = PutObject(name, R"({
          "children": { "Top": { "components": { "Anchor": { "AttachingHandler": { "type": "AnchoringHandler" } } } } },
          "components": { "Attachment": {}, "Body": {}, "SceneObjectTags": { "Tags": [")" +
                                                std::string(thing.Tag) + "\"] } } }");
      object.SetPosition({0, thing.Height, 0});
      for (const Ref<Anchor>& anchor : anchors)
        if (anchor->ID() == thing.HeldBy) anchor->AddAttachment(*object.GetComponent<Attachment>());
      tracking.Register(object);
    };
    put("Old", one.Old);
    put("Younger", one.Younger);
    game.Frames(1, one.Age);
    EXPECT_EQ(gone, "");
    for (int i = 0; i < one.Newcomers; ++i) put("New", {"Apple"});
    EXPECT_EQ(gone, one.Gone);
  }
}

TEST(SceneObjectLimiter, TakesFromAHeapBeforeTheOnlyFlower) {
  const GameRun game;
  std::string gone;
  IDestructionService& destruction = CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
  destruction.ObjectDestroyed.Add(&destruction, [&](Ref<SceneObject> object, auto) { gone += object->Name(); });
  auto& tracking = CoreServices::Own<ISceneObjectTrackingService>(std::make_unique<SceneObjectTrackingService>());
  PutObject("Room", R"({ "components": { "SceneObjectLimiter": { "Limits": { "Low": 11 },
      "TagComparison": { "Tags": ["Apple", "Artichoke"], "Mode": "Or" },
      "AnalyzerDataGenerator": { "type": "VIXSceneObjectLimitAnalyzerDataGenerator" },
      "Analyzers": [{ "type": "UnattachedAnalyzer" }] } } })");
  const auto put = [&](const char* name, const char* tag) {
    tracking.Register(PutObject(name, R"({ "components": { "Attachment": {}, "Body": {},
        "SceneObjectTags": { "Tags": [")" +
                                          std::string(tag) + "\"] } } }"));
  };
  put("Flower", "Apple");
  for (int i = 0; i < 10; ++i) put("Apple", "Artichoke");
  game.Frames(1, 3);
  put("Chair", "Apple");
  EXPECT_EQ(gone, "Apple");
}
