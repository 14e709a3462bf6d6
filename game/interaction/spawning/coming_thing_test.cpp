// Things that come into a room: whatever moment it is left in, nothing is lost, and nothing is there twice.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "data/crypto.h"
#include "game/core/services/core_services.h"
#include "game/interaction/dragdrop/drag_and_droppable.h"
#include "game/interaction/spawning/coming_thing.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/scene/destruction/destruction_service.h"
#include "game/scene/proxies/proxy_generic_data.h"
#include "game/scene/proxies/scene_object_proxy.h"
#include "game/scene/spawning/proxy_spawn_operation.h"
#include "game/scene/theatre/stage.h"
#include "game/scene/things.h"
#include "input/roles.h"
#include "object/log.h"
#include "object/type.h"

using ::testing::ElementsAre;

namespace {
AssetRef<> Placeholder(const std::string& kind) { return AssetRef<>(GuidOfPath(kind)); }

// Its content never arrives.
class EndlessProxy : public SceneObjectProxy {
  bool IsContentLoading() override { return true; }
};

// Makes a cake out of dough.
class Cook : public Component {
 public:
  int Ended = 0;
  bool HasBaked = false;
  std::optional<ComingThing> Cake;

  void Bake(const std::string& kind, Ref<SceneObject> dough = {}) {
    Cake.emplace(Placeholder(kind), SpawnSettings{.Position = {1, 0, 0}});
    StartRoutine(Bake(dough));
  }

 private:
  Routine Bake(Ref<SceneObject> dough) {
    co_await Cake->Ready();
    ++Ended;
    if (!dough || !Cake->Join("Props")) co_return;
    UseUpThing(*dough);
    HasBaked = true;
  }
};

struct Bakery : AssetFixture {
  Bakery() {
    const auto id = [](const std::string& path) { return '"' + GuidOfPath(path).Digits() + '"'; };
    for (const std::string kind : {"dough", "cake", "hollow"})
      Add<Template>(kind, R"({ "components": { "CompositeObjectProxy": { "AssetReference": )" + id(kind + ".content") +
                              R"(, "PrefabReference": )" + id(kind) + " } } }");
    for (const std::string kind : {"dough", "cake"})
      Add<Template>(kind + ".content",
                    R"({ "active": false, "components": { "CompositeObject": {}, "ProxyAssetSync": {},
          "PointerTrigger": { "EventMask": ["DragStarted", "DragEnded"] }, "DragAndDroppable": { "Trigger": "PointerTrigger" } } })");
    Add<Template>("endless",
                  R"({ "components": { "EndlessProxy": { "AssetReference": )" + id("cake.content") + " } } }");
    Add<SceneSource>("Props", R"({ "objects": [ { "name": "Things", "components": { "ProxyCullingGroup": {} },
        "children": { "Probe": { "components": { "ProxyCullingGroupProbe":
          { "enabled": false, "ProxyGroup": "..", "ActiveDistance": 10, "LoadedDistance": 20 } } } } } ] })");
    Add<SceneSource>("Floor", R"({ "objects": [ { "name": "Floor", "components": { "Cook": {}, "Stage": {
        "Guid": "floor", "Layers": [ { "ID": "Props", "Guid": "2f7a5d3e-0000-4000-8000-000000000001",
                                       "AssetReference": )" +
                                  id("Props") + R"( } ] } } } ] })");
    Use({"Floor"});
  }
};

// One run of the game, in that room.
struct Visit : ProfileRun {
  explicit Visit(const KeptProfile& profile) : ProfileRun(profile.Folder) {
    const Request<Scene> scene = Scenes::Load("Floor", SceneMode::Add);
    while (!scene.IsDone()) Frames(1);
    Room = scene.Result().Roots()[0]->GetComponent<Stage>();
    Baker = Room->GetComponent<Cook>();
    CoreServices::Own<IDestructionService>(std::make_unique<DestructionService>());
    CoreServices::Get<ITheatreService>()->SetActiveStage(Room);
    Room->Load();
    Frames(30);
  }
  static Ref<SceneObject> PutDough() {
    ProxySpawnOperation spawning({{}, Placeholder("dough")}, "Props");
    spawning.Execute();
    Frames(30);
    return Scenes::FindAll<ObjectProxy>().front()->AssetInstance();
  }
  static std::vector<std::string> Things() {
    std::vector<std::string> names;
    for (const Ref<ObjectProxy>& thing : Scenes::FindAll<ObjectProxy>())
      names.push_back(thing->Name() + (thing->IsActive() ? "" : " away"));
    return names;
  }
  Ref<Stage> Room;
  Ref<Cook> Baker;
};

struct ComingThingTest : testing::Test {
  const Bakery Assets;
  const KeptProfile Profile;
};
}  // namespace

TYPE(EndlessProxy, "Test.Spawning.EndlessProxy") { type.Base<SceneObjectProxy>(); }
TYPE(Cook, "Test.Spawning.Cook") { type.Base<Component>(); }

TEST_F(ComingThingTest, TakesThePlaceOfAnotherWheneverTheRoomIsLeft) {
  for (const bool isClosed : {false, true}) {
    bool wasBaked = false, wasNot = false;
    for (int frames = 0; frames < 12; ++frames) {
      SCOPED_TRACE(std::to_string(frames) + (isClosed ? " frames, closed" : " frames, killed"));
      const KeptProfile profile;
      bool hasBaked = false;
      {
        Visit visit(profile);
        visit.Baker->Bake("cake", Visit::PutDough());
        Visit::Frames(frames);
        if (isClosed) {
          visit.Room->Unload();
          Visit::Frames(20);
        }
        hasBaked = visit.Baker->HasBaked;
        RecordStore::Finish();
      }
      (hasBaked ? wasBaked : wasNot) = true;
      const Visit next(profile);
      EXPECT_THAT(Visit::Things(), ElementsAre(hasBaked ? "cake" : "dough"));
    }
    EXPECT_TRUE(wasBaked && wasNot);
  }
}

TEST_F(ComingThingTest, NobodyWaitsForEverAndNothingIsLeftOfWhatFails) {
  Visit visit(Profile);
  const Ref<SceneObject> dough = Visit::PutDough();
  Log::Print = Log::Printing::Nothing;
  for (const std::string kind : {"unknown", "hollow", "endless"}) {
    visit.Baker->Ended = 0;
    visit.Baker->Bake(kind, dough);
    Visit::Frames(kind == "endless" ? 620 : 30);
    EXPECT_EQ(visit.Baker->Ended, 1) << kind;
    visit.Baker->Cake.reset();
    Visit::Frames(2);
    EXPECT_THAT(Visit::Things(), ElementsAre("dough")) << kind;
  }
  Log::Print = Log::Printing::All;
}

TEST_F(ComingThingTest, NoFingerTakesItBeforeItHasJoined) {
  Visit visit(Profile);
  visit.Baker->Bake("cake");
  Visit::Frames(30);
  const Ref<SceneObject> cake = visit.Baker->Cake->Thing();
  ASSERT_TRUE(cake);
  for (const bool hasJoined : {false, true}) {
    EXPECT_TRUE(!hasJoined || visit.Baker->Cake->Join("Props"));
    Send<IBeginDrag>(cake, std::make_shared<PointerEvent>());
    EXPECT_EQ(cake->GetComponent<DragAndDroppable>()->IsDragging(), hasJoined);
  }
  visit.Baker->Cake.reset();
  Visit::Frames(2);
  EXPECT_THAT(Visit::Things(), ElementsAre("cake"));
}

// A doll that is called stays in the room, whoever called it; and if it can't come, it is as it was the next time.
TEST_F(ComingThingTest, WhatTheRoomKnowsKeepsItsRecord) {
  Log::Print = Log::Printing::Nothing;
  for (const std::string kind : {"dough", "hollow"}) {
    const KeptProfile profile;
    Visit visit(profile);
    const SerializableGuid id(GuidOfPath("doll"));
    const std::string file = ObjectProxyData::GetFilePath(id);
    ProxyGenericData doll;
    doll.ID = id;
    doll.Name = "Doll";
    doll.AssetReference = Placeholder(kind + ".content");
    RecordStore::Put(file, ObjectProxyData::Serialize(doll));
    visit.Baker->Cake.emplace(std::make_unique<ProxySpawnOperation>(ProxyDescriptor{id, Placeholder(kind)}, "Props"));
    Visit::Frames(30);
    visit.Baker->Cake.reset();
    Visit::Frames(30);
    EXPECT_TRUE(RecordStore::Exists(file));
    EXPECT_EQ(bool(ObjectProxy::TryGetInstance(id)), kind == "dough");
  }
  Log::Print = Log::Printing::All;
}
