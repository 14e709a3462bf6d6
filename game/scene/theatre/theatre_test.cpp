// A floor of the house: it opens whatever happens, holds what was left there, and what later versions bring.
#include <gmock/gmock.h>

#include <thread>

#include "assets/asset_fixture.h"
#include "assets/scene_source.h"
#include "assets/template.h"
#include "data/archive.h"
#include "data/crypto.h"
#include "data/preferences.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_generic_data.h"
#include "game/scene/spawning/proxy_spawn_operation.h"
#include "game/scene/spawning/stage_warp_operation.h"
#include "game/scene/theatre/layer_list.h"
#include "game/scene/theatre/stage.h"
#include "game/scene/theatre/stage_probe_toggle.h"
#include "object/log.h"

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace {
const std::string LayerGuid = "2f7a5d3e-0000-4000-8000-000000000001";

SerializableGuid IdOf(const std::string& name) { return SerializableGuid(GuidOfPath(name)); }

ProxyDescriptorList ListOf(const std::vector<std::string>& names) {
  ProxyDescriptorList list;
  for (const std::string& name : names) list.Add({IdOf(name), AssetRef<>(GuidOfPath("cup"))});
  return list;
}

// Things stand a metre apart.
Bytes RecordOf(const std::string& name) {
  ProxyGenericData record;
  record.ID = IdOf(name);
  record.Name = name;
  record.AssetReference = AssetRef<>(GuidOfPath("cup.content"));
  record.Position = {float(name.back() - '0'), 0, 0};
  return ObjectProxyData::Serialize(record);
}

// What a version brings: its own list, or one to be added, and the records of its things.
std::string Archive(const std::string& listName, const std::vector<std::string>& names) {
  TarWriter archive;
  archive.Add(ProxyDescriptorList::GetFilePath(listName), ToBytes(ListOf(names)));
  for (const std::string& name : names) archive.Add(ObjectProxyData::GetFilePath(IdOf(name)), RecordOf(name));
  const Bytes bytes = archive.Finish();
  return {bytes.begin(), bytes.end()};
}

class House : public AssetFixture {
 public:
  explicit House(const std::string& without = "", const std::string& damaged = "", bool hasDrum = false) {
    const auto id = [](const std::string& path) { return '"' + GuidOfPath(path).Digits() + '"'; };
    Add<Template>("cup", R"({ "components": { "CompositeObjectProxy": { "AssetReference": )" + id("cup.content") +
                             R"(, "PrefabReference": )" + id("cup") + " } } }");
    Add<Template>("cup.content", R"({ "active": false, "components": { "CompositeObject": {} } })");
    const std::map<std::string, std::string> archives = {{"1.0.0", Archive(LayerGuid, {"Cup1", "Cup2"})},
                                                         {"1.2.3", Archive(LayerGuid + "_1.2.3", {"Cup3"})},
                                                         {"1.2.4", Archive(LayerGuid + "_1.2.4", {"Cup4"})},
                                                         {"1.3.0", Archive(LayerGuid + "_1.3.0", {"Cup5"})},
                                                         {"1.3.0 too", Archive(LayerGuid + "_1.3.0", {"Cup6"})}};
    std::string saves;
    for (const auto& [name, archive] : archives) {
      AddData("saves/" + name, name == damaged ? archive.substr(0, 700) : archive);
      saves = R"({ "AssetReference": )" + id("saves/" + name) + R"(, "Version": ")" + name.substr(0, 5) + "\" }" +
              (saves.empty() ? "" : ", " + saves);  // the newest first
    }
    const std::string drum = R"("Drum": { "position": [3, 0, 0], "components": { "CompositeObjectProxy": { "ID": )" +
                             id("Drum") + R"(, "AssetReference": )" + id("cup.content") + R"(, "PrefabReference": )" +
                             id("cup") + " } } }, ";
    if (without != "Props")
      Add<SceneSource>("Props",
                       R"({ "objects": [ { "name": "Things", "components": { "ProxyCullingGroup": { "Proxies": [)" +
                           std::string(hasDrum ? R"("Drum/CompositeObjectProxy")" : "") + R"(] } },
          "children": { )" +
                           (hasDrum ? drum : "") + R"("Probe": { "components": { "ProxyCullingGroupProbe":
            { "enabled": false, "ProxyGroup": "..", "ActiveDistance": 10, "LoadedDistance": 20 } } } } } ] })");
    Add<SceneSource>("Scenery", R"({ "objects": [ { "name": "Wall" } ] })");
    Add<SceneSource>("Floor", R"({ "objects": [ { "name": "Floor", "components": { "Stage": { "Guid": "floor",
        "Layers": [ { "ID": "Scenery", "Guid": "2f7a5d3e-0000-4000-8000-000000000002", "AssetReference": )" +
                                  id("Scenery") + R"( }, { "ID": "Props", "Guid": ")" + LayerGuid +
                                  R"(", "AssetReference": )" + id("Props") + R"( } ], "DefaultSaveFiles": [)" + saves +
                                  R"(] } }, "children": { "Start": { "position": [1, 0, 0], "components":
                                     { "StageSpawnPoint": { "ID": "Default" } } } } } ] })");
    Use({"Floor"});
  }
};

// One run of the game on that floor.
class Visit : public Object {
 public:
  Visit(const std::string& profile, const std::string& version) : _life(profile) {
    Log::Print = Log::Printing::Nothing;
    Log::Written.Add(this, [this](const LogLine& line) {
      if (line.Kind == LogKind::Error || line.Kind == LogKind::Exception) Errors.push_back(line.Text);
    });
    Host::Current().Device->AppVersion.Fix(version);
    Enter();
  }
  ~Visit() override { Log::Print = Log::Printing::All; }

  void Enter() {
    const Request<Scene> scene = Scenes::Load("Floor", SceneMode::Add);
    while (!scene.IsDone()) GameRun::Frames(1);
    _stage = scene.Result().Roots()[0]->GetComponent<Stage>();
    CoreServices::Get<ITheatreService>()->SetActiveStage(_stage);
    Until(_stage->Loaded, &Stage::Load);
  }
  void Leave() {
    Until(_stage->Unloaded, &Stage::Unload);
    Scenes::Unload("Floor");
    GameRun::Frames(3);
  }
  void Save() {
    Until(_stage->Saved, [](Stage& stage) { stage.Save(true); });
  }

  template <class Ask>
  void Until(Event<Ref<IStage>>& event, Ask ask) {
    bool hasEnded = false;
    event.Add(this, [&] { hasEnded = true; });
    std::invoke(ask, *_stage);
    for (int frame = 0; frame < 900 && !hasEnded; ++frame) GameRun::Frames(1);
    event.RemoveAll(Ref<const Object>(this));
    ASSERT_TRUE(hasEnded);
  }

  static Ref<ObjectProxy> Find(const std::string& name) { return ObjectProxy::TryGetInstance(IdOf(name)); }
  static std::vector<std::string> Things() {
    std::vector<std::string> names;
    for (const Ref<ObjectProxy>& thing : Scenes::FindAll<ObjectProxy>())
      names.push_back(thing->Name() + (thing->IsActive() ? "" : thing->IsLoaded() ? " hidden" : " away"));
    std::sort(names.begin(), names.end());
    return names;
  }
  Stage& Floor() { return *_stage; }
  std::vector<std::string> Errors;

 private:
  ProfileRun _life;
  Ref<Stage> _stage;
};

struct TheatreTest : testing::Test {
  KeptProfile Kept;
  std::string Profile = Kept.Folder + "/profile";
};
}  // namespace

TEST_F(TheatreTest, LaterVersionsAddTheirThingsAndTheChildsChangesStay) {
  const House house;
  {
    Visit first(Profile, "1.1.0");
    EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2"));
    Visit::Find("Cup1")->AssetInstance()->SetPosition({0, 5, 0});
    Visit::Find("Cup2")->Destroy();
    GameRun::Frames(10);
    first.Leave();
    first.Enter();
    EXPECT_THAT(Visit::Things(), ElementsAre("Cup1"));
    first.Save();
  }
  for (int run = 0; run < 2; ++run) {
    Visit later(Profile, "1.3.0");
    EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup3", "Cup4", "Cup5", "Cup6")) << run;
    EXPECT_EQ(Visit::Find("Cup1")->AssetInstance()->Position(), Vec3(0, 5, 0));
    EXPECT_EQ(Preferences::Get("floor.LastImportedVersion", ""), "1.3.0");
    EXPECT_THAT(later.Errors, IsEmpty());
  }
}

TEST_F(TheatreTest, ADamagedArchiveIsTriedAgainAndWhatCameBeforeItIsNotRepeated) {
  {
    const House house("", "1.2.4");
    Visit visit(Profile, "1.3.0");
    EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2", "Cup3"));
    EXPECT_THAT(visit.Errors, ElementsAre(HasSubstr("1.2.4")));
    EXPECT_EQ(Preferences::Get("floor.LastImportedVersion", ""), "1.2.3");
    Visit::Find("Cup3")->Destroy();
    GameRun::Frames(10);
    visit.Save();
  }
  const House house;
  const Visit visit(Profile, "1.3.0");
  EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2", "Cup4", "Cup5", "Cup6"));
}

TEST_F(TheatreTest, WhatOneVersionBringsInSeveralArchivesComesTogether) {
  {
    const House house("", "1.3.0 too");
    const Visit visit(Profile, "1.3.0");
    EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2", "Cup3", "Cup4"));
    EXPECT_THAT(visit.Errors, ElementsAre(HasSubstr("1.3.0")));
  }
  const House house;
  const Visit visit(Profile, "1.3.0");
  EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2", "Cup3", "Cup4", "Cup5", "Cup6"));
}

TEST_F(TheatreTest, ALostListGivesWayToAllThatVersionsBroughtAndWhatWasThrownAwayStaysAway) {
  const House house;
  {
    Visit visit(Profile, "1.3.0");
    Visit::Find("Cup2")->DeleteData();
    Visit::Find("Cup2")->Destroy();
    visit.Leave();
    RecordStore::Remove(ProxyDescriptorList::GetFilePath(LayerGuid));
    RecordStore::Finish();
  }
  const Visit visit(Profile, "1.3.0");
  EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup3", "Cup4", "Cup5", "Cup6"));
  EXPECT_THAT(visit.Errors, IsEmpty());
}

TEST_F(TheatreTest, AListThatIsDamagedWithItsCopyStillNamesWhatTheChildHasBrought) {
  const House house;
  const std::string list = ProxyDescriptorList::GetFilePath(LayerGuid);
  {
    Visit visit(Profile, "1.0.0");
    visit.Leave();
    RecordStore::Put(ObjectProxyData::GetFilePath(IdOf("Cup9")), RecordOf("Cup9"));
    RecordStore::Put(list, ToBytes(ListOf({"Cup1", "Cup2", "Cup9"})));
    RecordStore::Finish();
  }
  for (const std::string folder : {"/persistent/", "/persistent/Copies/"}) {
    Bytes file = Files::Read(Profile + folder + list).value();
    *std::ranges::find(file, '-') = 'x';  // in the first one's ID
    Files::Write(Profile + folder + list, file);
  }
  for (const bool isFirst : {true, false}) {
    const Visit visit(Profile, "1.0.0");
    EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2", "Cup9"));
    EXPECT_EQ(visit.Errors.size(), size_t(isFirst));
    RecordStore::Finish();
  }
}

TEST_F(TheatreTest, AnEmptiedFloorOpensAndSoDoesOneThatLacksALayer) {
  {
    const House house;
    Visit visit(Profile, "1.0.0");
    for (const char* name : {"Cup1", "Cup2"}) Visit::Find(name)->Destroy();
    GameRun::Frames(10);
    visit.Leave();
    visit.Enter();
    EXPECT_THAT(Visit::Things(), IsEmpty());
    EXPECT_THAT(visit.Errors, IsEmpty());
    ProxySpawnOperation spawning({IdOf("Cup9"), AssetRef<>(GuidOfPath("cup"))}, "PROPS");
    spawning.Execute();
    GameRun::Frames(10);
    visit.Save();
  }
  {
    const House house("Props");
    Visit visit(Profile, "1.0.0");
    EXPECT_THAT(visit.Errors, testing::Contains(HasSubstr("Props")));
    visit.Leave();
  }
  const House house;
  const Visit visit(Profile, "1.0.0");
  EXPECT_THAT(Visit::Things(), ElementsAre("cup"));
}

TEST_F(TheatreTest, AThingThatIsCalledTwiceAtOnceComesOnce) {
  const House house;
  Visit visit(Profile, "0.9.0");
  const AssetRef<> cup(GuidOfPath("cup"));
  const struct {
    const char* What;
    ProxyDescriptor Called;
    int Comes;
  } calls[] = {{"first", {IdOf("Cup9"), cup}, 1}, {"again", {IdOf("Cup9"), cup}, 1}, {"no placeholder", {}, 0}};
  std::vector<std::unique_ptr<ProxySpawnOperation>> spawnings;
  std::map<std::string, std::vector<Ref<ObjectProxy>>> come;
  for (const auto& call : calls) {
    ProxySpawnOperation& spawning =
        *spawnings.emplace_back(std::make_unique<ProxySpawnOperation>(call.Called, "Props"));
    spawning.Position = {float(spawnings.size()), 0, 0};
    spawning.Completed.Add(
        &visit, [&](Ref<IProxySpawnOperation>, Ref<ObjectProxy> proxy) { come[call.What].push_back(proxy); });
    spawning.Execute();
  }
  ProxySpawnOperation({IdOf("Cup8"), cup}, "Props").Execute();  // nobody waits for it
  GameRun::Frames(10);
  for (const auto& call : calls)
    EXPECT_THAT(come[call.What], ElementsAre(call.Comes ? Visit::Find("Cup9") : Ref<ObjectProxy>())) << call.What;
  EXPECT_THAT(Visit::Things(), ElementsAre("cup"));
  EXPECT_EQ(Visit::Find("Cup9")->GetPose().Position, Vec3(2, 0, 0)) << "where it was called last";
}

namespace {
constexpr int ToyCount = 3;  // the latest ones stay
Vec3 PlaceOf(int toy) { return {1, float(toy % 7), 0}; }

// A dispenser hands out one cup after the other, and the oldest is thrown away; saved in the middle of both.
void DispenseForEver(Visit& visit, int round) {
  for (;; ++round) {
    const std::string name = "Toy" + std::to_string(round);
    ProxySpawnOperation spawning({IdOf(name), AssetRef<>(GuidOfPath("cup"))}, "Props");
    spawning.Position = PlaceOf(round);
    Ref<ObjectProxy> made;
    spawning.Completed.Add(&visit, [&](Ref<IProxySpawnOperation>, Ref<ObjectProxy> proxy) { made = proxy; });
    spawning.Execute();
    while (!made) GameRun::Frames(1);
    made->SetName(name);
    GameRun::Frames(round % 4);
    if (const Ref<ObjectProxy> oldest = Visit::Find("Toy" + std::to_string(round - ToyCount))) {
      oldest->DeleteData();
      oldest->Destroy();
    }
    const Request<> safe = RecordStore::Commit();
    while (!safe.IsDone()) GameRun::Frames(1);
    ASSERT_TRUE(OtherProcess::Report(round));
  }
}
}  // namespace

TEST(TheatreElsewhere, DISABLED_DispensesForEver) {
  const House house;
  Visit visit(OtherProcess::Profile(), "0.9.0");
  int last = 0;
  for (const std::string& name : Visit::Things()) last = std::max(last, std::atoi(name.c_str() + 3));
  DispenseForEver(visit, last + 1);
}

TEST_F(TheatreTest, AKillWhileThingsComeAndGoLeavesWhatOneSaveSaw) {
  const House house;
  const char* wish = std::getenv("KILLS");
  for (int kill = 0; kill < (wish ? std::atoi(wish) : 5); ++kill) {
    OtherProcess other("TheatreElsewhere.*", Profile);
    int finished = other.Hear().value_or(0);
    ASSERT_GT(finished, 0) << "the other process does not play";
    std::this_thread::sleep_for(std::chrono::microseconds(kill * 7'919 % 100'000));
    other.End(SIGKILL);
    while (const std::optional<int> next = other.Hear()) finished = *next;
    const Visit visit(Profile, "0.9.0");
    const int last = Visit::Find("Toy" + std::to_string(finished + 1)) ? finished + 1 : finished;
    ASSERT_EQ(int(Visit::Things().size()), std::min(last, ToyCount)) << testing::PrintToString(Visit::Things());
    for (int toy = std::max(last - ToyCount, 0) + 1; toy <= last; ++toy) {
      const Ref<ObjectProxy> found = Visit::Find("Toy" + std::to_string(toy));
      ASSERT_TRUE(found && found->IsActive()) << toy;
      ASSERT_EQ(found->GetPose().Position, PlaceOf(toy));
    }
    ASSERT_THAT(visit.Errors, IsEmpty());
  }
}

TEST_F(TheatreTest, AThingOfTheSceneItselfIsFoundWhereTheChildLeftIt) {
  const House house("", "", true);
  Visit visit(Profile, "1.0.0");
  const auto comeBack = [&] {
    visit.Leave();
    visit.Enter();
    return RecordStore::List("ObjectProxyData").size();
  };
  EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2", "Drum"));
  Visit::Find("Drum")->AssetInstance()->SetPosition({0, 5, 0});
  const size_t files = comeBack();
  EXPECT_EQ(Visit::Find("Drum")->AssetInstance()->Position(), Vec3(0, 5, 0));

  const auto layer = [&] { return CoreServices::Get<ITheatreService>()->TryGetLayerByID("Props"); };
  layer()->Remove(*Visit::Find("Drum"));
  Visit::Find("Drum")->SetParent(Visit::Find("Cup1"));
  for (int times = 0; times < 2; ++times) {
    EXPECT_EQ(comeBack(), files);
    EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2", "Drum"));
    EXPECT_EQ(Visit::Find("Drum")->Parent(), Visit::Find("Cup1"));
  }
  Visit::Find("Drum")->SetParent({});
  layer()->Add(*Visit::Find("Drum"));
  comeBack();
  EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2", "Drum"));

  Visit::Find("Drum")->DeleteData();
  Visit::Find("Drum")->Destroy();
  GameRun::Frames(10);
  EXPECT_EQ(comeBack(), files);
  EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2"));
  EXPECT_THAT(visit.Errors, IsEmpty());
}

TEST_F(TheatreTest, ThingsComeAndGoWithTheProbe) {
  const House house;
  Visit visit(Profile, "1.0.0");
  IStageProbe& probe = *visit.Floor().Probe();
  EXPECT_EQ(probe.Position(), Vec3(1, 0, 0));
  const struct {
    float At;
    std::vector<std::string> Found;
  } places[] = {{15, {"Cup1 hidden", "Cup2 hidden"}}, {40, {"Cup1 away", "Cup2 away"}}, {0, {"Cup1", "Cup2"}}};
  for (const auto& place : places) {
    probe.SetPosition({place.At, 0, 0});
    GameRun::Frames(20);
    EXPECT_EQ(Visit::Things(), place.Found) << place.At;
  }
  StageProbeToggle toggle({"Props", "Nowhere"});
  toggle.DeactivateProbes();
  GameRun::Frames(20);
  EXPECT_THAT(Visit::Things(), ElementsAre("Cup1 away", "Cup2 away"));
  toggle.ActivateProbes();
  EXPECT_FALSE(toggle.ProbesActivated());
  GameRun::Frames(20);
  EXPECT_TRUE(toggle.ProbesActivated());
}

TEST_F(TheatreTest, WhoeverWarpsArrivesWhereAllStandsReady) {
  const House house;
  Visit visit(Profile, "1.0.0");
  visit.Floor().Probe()->SetPosition({40, 0, 0});
  GameRun::Frames(20);
  ASSERT_THAT(Visit::Things(), ElementsAre("Cup1 away", "Cup2 away"));
  const Ref<IStageLayer> props = visit.Floor().TryGetLayerByID("Props");
  SceneObject& traveller = SceneObject::Create("Traveller");
  StageWarpOperation warp;
  warp.Add(props->Probes()[0]);
  std::vector<std::string> found;
  warp.Completed.Add(&visit, [&] { found = Visit::Things(); });
  warp.Warp(traveller, {{}, {2, 0, 0}, Quat(1, 0, 0, 0)});
  EXPECT_THROW(warp.Warp(traveller, {}), InvalidOperationError);
  GameRun::Frames(1);
  EXPECT_EQ(traveller.Position(), Vec3(0));
  GameRun::Frames(20);
  EXPECT_THAT(found, ElementsAre("Cup1", "Cup2"));
  EXPECT_EQ(traveller.Position(), Vec3(2, 0, 0));
  EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2")) << "the probe has come along";
}

TEST_F(TheatreTest, AWarpToAPlaceThatNeverLoadsFailsAndTheTravellerStays) {
  const House house;
  Visit visit(Profile, "1.0.0");
  const Ref<IProxyProbe> probe = visit.Floor().TryGetLayerByID("Props")->Probes()[0];
  probe->SetIsEnabled(false);
  SceneObject& traveller = SceneObject::Create("Traveller");
  StageWarpOperation warp;
  int completed = 0, failed = 0;
  warp.Completed.Add(&visit, [&] { ++completed; });
  warp.Failed.Add(&visit, [&] { ++failed; });
  for (int journey = 1; journey <= 2; ++journey) {  // the next one is free to begin
    warp.Add(probe);
    warp.Warp(traveller, {{}, {2, 0, 0}, Quat(1, 0, 0, 0)});
    GameRun::Frames(900);
    EXPECT_EQ(failed, journey);
  }
  EXPECT_EQ(completed, 0);
  EXPECT_EQ(traveller.Position(), Vec3(0));
}

TEST_F(TheatreTest, ALayerOfSomebodyElseKeepsWhatStandsInIt) {
  const House house;
  Visit visit(Profile, "1.0.0");
  for (const size_t before : {0, 1}) {
    StageLayer winter({.ID = "Winter",
                       .Guid = "2f7a5d3e-0000-4000-8000-000000000003",
                       .AssetReference = AssetRef<SceneSource>(GuidOfPath("Props"))});
    visit.Floor().Add(winter);
    const auto until = [&](Event<Ref<IStageLayer>>& event, auto ask) {
      bool hasEnded = false;
      event.Add(&visit, [&] { hasEnded = true; });
      ask();
      for (int frame = 0; frame < 900 && !hasEnded; ++frame) GameRun::Frames(1);
      event.RemoveAll(Ref<const Object>(visit));
      EXPECT_TRUE(hasEnded);
    };
    until(winter.Loaded, [&] { winter.Load(); });
    EXPECT_EQ(winter.Proxies().size(), before);
    if (before == 0) {
      ProxySpawnOperation spawning({IdOf("Sledge"), AssetRef<>(GuidOfPath("cup"))}, "Winter");
      spawning.Execute();
      GameRun::Frames(20);
    }
    until(winter.Saved, [&] { winter.SaveData(true); });
    until(winter.Unloaded, [&] { winter.Unload(); });
    visit.Floor().Remove(winter);
    GameRun::Frames(3);
    EXPECT_THAT(Visit::Things(), ElementsAre("Cup1", "Cup2"));
  }
  EXPECT_THAT(visit.Errors, IsEmpty());
}
