// A room full of things, as the child meets it: it comes back, and everything is where it was left.
#include <gmock/gmock.h>

#include <thread>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "game/core/services/generic_data.h"
#include "game/persistence/records/record_store.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/scene/composites/composite_object.h"
#include "game/scene/proxies/composite_object_proxy.h"
#include "game/scene/proxies/object_proxy_data_upgrade.h"
#include "game/scene/proxies/proxy_data_utility.h"
#include "game/scene/proxies/proxy_generic_data.h"
#include "game/scene/proxies/proxy_group_instantiation.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/serialization/serializer.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/scenes.h"

using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

namespace {
// What a thing keeps about itself.
class Filling : public Component, public IGenericDataReceiver {
 public:
  int32_t Level = 0;
  std::shared_ptr<IGenericData> Data() const override { return _data; }
  void SetData(std::shared_ptr<IGenericData> data) override { _data = std::move(data); }
  void DataOutOfScope() override { _data->Set("Level", Level); }

 protected:
  void OnWake() override { Level = _data->Get<int32_t>("Level"); }

 private:
  std::shared_ptr<IGenericData> _data;
};

const std::string ListName = ProxyDescriptorList::GetFilePath("layer");

struct LogListener : Object {
  std::vector<std::string> Troubles;
  LogListener() {
    Log::Print = Log::Printing::Nothing;
    Log::Written.Add(this, [this](const LogLine& line) {
      if (line.Kind != LogKind::Message) Troubles.push_back(line.Text);
    });
  }
  ~LogListener() override { Log::Print = Log::Printing::All; }
};

// The least that a stage does: makes the things of its list, shows them, and saves the list with them.
class Room : public Object {
 public:
  explicit Room(const std::string& profile, std::optional<Bytes> original = {}) : _life(profile) {
    RecordStore::SetOriginals([original = std::move(original)](const std::string&) { return original; });
    RecordStore::Committing.Add(this, &Room::PutList);
    Enter();
  }

  void Enter() {
    if (const auto file = RecordStore::Read(ListName))
      _list = MessagePackSerializer().FromBytes<ProxyDescriptorList>(*file).value();
    const ProxyGroupInstantiationOperation things(_list.Items.value());
    while (!things.IsDone()) Frames(1);
    _isOpen = true;
    for (const Ref<ObjectProxy>& thing : things.Output()) {
      if (!thing) continue;
      if (thing->IsValid()) {
        Show(*thing);
      } else {
        _list.Remove(thing->ToDescriptor());
        thing->Dispose();
      }
    }
    Frames(30);
  }

  void Leave() {
    for (const Ref<ObjectProxy>& thing : Roots()) thing->UnloadAssets();
    Frames(30);
    Save();
    _isOpen = false;
    for (const Ref<ObjectProxy>& thing : Roots()) thing->Dispose();
    Frames(2);
  }

  void Save() {
    const Request<> safe = RecordStore::Commit();
    Frames(20);
    ASSERT_EQ(safe.State(), RequestState::Succeeded);
  }

  Ref<ObjectProxy> Add(const std::string& kind, const std::string& name, Vec3 place) {
    const Request<Ref<SceneObject>> made = Assets::Instantiate(kind);
    while (!made.IsDone()) Frames(1);
    const Ref<ObjectProxy> thing = made.Result()->GetComponent<ObjectProxy>();
    thing->SetName(name);
    thing->OwnObject().SetPosition(place);
    Show(*thing);
    Frames(10);
    return thing;
  }

  void Bin(ObjectProxy& thing) {
    _list.Remove(thing.ToDescriptor());
    thing.DeleteData();
    thing.Destroy();
  }

  static Ref<ObjectProxy> Find(const std::string& name) {
    const Ref<SceneObject> placeholder = Scenes::FindActive(name);
    return placeholder ? placeholder->GetComponent<ObjectProxy>() : nullptr;
  }
  static SceneObject& Content(const std::string& name) { return *Find(name)->AssetInstance(); }
  static Filling& FillingOf(const std::string& name) { return *Content(name).GetComponent<Filling>(); }

  // "Tray(Cup 3, Spoon 0), Cup 1": what stands on what, and how full it is.
  static std::string Describe(const std::vector<Ref<ObjectProxy>>& things = Roots()) {
    std::vector<std::string> texts;
    for (const Ref<ObjectProxy>& thing : things) {
      std::string text = thing->Name();
      if (thing->AssetInstance()) text += ' ' + std::to_string(FillingOf(thing->Name()).Level);
      if (!thing->IsActive()) text += " asleep";
      if (!thing->Children().empty()) text += '(' + Describe(thing->Children()) + ')';
      texts.push_back(text);
    }
    std::sort(texts.begin(), texts.end());
    std::string all;
    for (const std::string& text : texts) all += (all.empty() ? "" : ", ") + text;
    return all;
  }

  static std::vector<Ref<ObjectProxy>> Roots() {
    std::vector<Ref<ObjectProxy>> roots;
    for (const Ref<ObjectProxy>& thing : Scenes::FindAll<ObjectProxy>())
      if (!thing->Parent()) roots.push_back(thing);
    return roots;
  }
  static void Frames(int count) { GameRun::Frames(count); }

 private:
  static void Show(ObjectProxy& thing) {
    thing.LoadAssets();
    thing.Activate();
  }
  void PutList() {
    if (!_isOpen) return;
    for (const Ref<ObjectProxy>& thing : Scenes::FindAll<ObjectProxy>()) {
      if (thing->IsDestroyed()) continue;
      thing->Parent() ? void(_list.Remove(thing->ToDescriptor())) : _list.Add(thing->ToDescriptor());
    }
    RecordStore::Put(ListName, MessagePackSerializer().ToBytes(_list));
  }

  ProfileRun _life;
  ProxyDescriptorList _list;
  bool _isOpen = false;
};

class Toys : public AssetFixture {
 public:
  explicit Toys(const std::string& without = "") {
    const auto id = [](const std::string& path) { return '"' + GuidOfPath(path).Digits() + '"'; };
    for (const std::string kind : {"tray", "cup", "spoon"}) {
      const std::string content = kind + ".content";
      if (without != kind)
        Add<Template>(kind, R"({ "components": { "CompositeObjectProxy": { "AssetReference": )" + id(content) +
                                R"(, "PrefabReference": )" + id(kind) + " } } }");
      if (without != content)
        Add<Template>(content, R"({ "active": false, "children": { "Top": { "position": [0, 0.1, 0] } },
            "components": { "CompositeObject": { "Components": ["Filling"] }, "Filling": {} } })");
    }
    Use();
  }
};

// The class of the first thing on a tray.
void MakeUnknown(Bytes& tray) {
  constexpr std::string_view Class = "ProxyGenericData,";
  const auto own = std::ranges::search(tray, Class).end();
  *std::search(own, tray.end(), Class.begin(), Class.end()) = 'X';
}

struct ProxiesTest : testing::Test {
  Toys AllToys;
  KeptProfile Kept;
  std::string Profile = Kept.Folder + "/profile";
};
}  // namespace

TYPE(Filling, "Test.Proxies.Filling") { type.Base<Component>(); }

TEST_F(ProxiesTest, ACupThatIsCarriedAboutIsThereOnceAndWhereItWasPut) {
  std::optional<Room> room(std::in_place, Profile);
  room->Add("tray", "Tray", {1, 1, 0});
  room->Add("tray", "Other tray", {-1, 1, 0});
  room->Add("cup", "Cup", {0, 0, 2});
  const struct {
    const char* Onto;
    Vec3 Place;
    const char* Found;
  } steps[] = {{"Tray", {1.1f, 1.1f, 0}, "Other tray 0, Tray 0(Cup "},
               {"Other tray", {-0.9f, 1.1f, 0.1f}, "Other tray 0(Cup "},
               {"", {0.3f, 0, 2}, "Cup "}};
  int32_t level = 0;
  for (int round = 0; round < 2; ++round)
    for (const auto& step : steps) {
      SCOPED_TRACE(step.Found);
      SceneObject& cup = Room::Content("Cup");
      cup.SetParent(*step.Onto ? Room::Content(step.Onto).Find("Top") : nullptr, Keep::World);
      cup.SetPosition(step.Place);
      Room::FillingOf("Cup").Level = ++level;
      const std::string wanted = Room::Describe();
      EXPECT_THAT(wanted, HasSubstr(step.Found + std::to_string(level)));
      for (const bool isRestart : {false, true}) {
        if (isRestart) {
          room->Save();
          room.reset();
          room.emplace(Profile);
        } else {
          room->Leave();
          room->Enter();
        }
        EXPECT_EQ(Room::Describe(), wanted);
        EXPECT_TRUE(Same(Room::Content("Cup").Position(), step.Place));
      }
    }
}

TEST_F(ProxiesTest, AVisitWithoutATouchChangesNoFileAndNoPose) {
  std::optional<Room> room(std::in_place, Profile);
  for (int i = 0; i < 5; ++i) {
    const std::string number = std::to_string(i);
    const Ref<ObjectProxy> tray = room->Add("tray", "Tray" + number, {0.1f * float(i), 1.0f / 3, 0.7f});
    const Ref<ObjectProxy> cup = room->Add("cup", "Cup" + number, {0.1f * float(i), 0.4f, 0.7f});
    tray->AssetInstance()->SetAngles({float(i) * 11, float(i) * 37, 3});
    cup->AssetInstance()->SetAngles({1, float(i) * 53, 7});
    cup->AssetInstance()->SetParent(tray->AssetInstance()->Find("Top"), Keep::World);
  }
  room->Save();
  room.reset();
  room.emplace(Profile);
  const auto poses = [] {
    std::vector<Pose> all;
    for (int i = 0; i < 5; ++i)
      for (const char* name : {"Tray", "Cup"}) all.push_back(Room::Content(name + std::to_string(i)).WorldPose());
    return all;
  };
  const auto versions = [] {
    std::vector<uint64_t> all;
    for (const std::string& name : RecordStore::List("ObjectProxyData/")) all.push_back(RecordStore::Version(name));
    return all;
  };
  const std::vector<Pose> first = poses();
  const std::vector<uint64_t> files = versions();
  EXPECT_EQ(files.size(), 5u);  // a cup is in its tray's file
  for (int visit = 0; visit < 20; ++visit) {
    room->Leave();
    room->Enter();
    ASSERT_TRUE(poses() == first) << visit;
  }
  EXPECT_EQ(versions(), files);
}

TEST_F(ProxiesTest, ADollThatBreathesWritesNothing) {
  std::optional<Room> room(std::in_place, Profile);
  SceneObject& doll = *room->Add("tray", "Doll", {1, 0, 0})->AssetInstance();
  doll.AddComponent<SceneObjectTags>().Add(CharacterTags::Character);
  SceneObject &hand = *doll.Find("Top"), &plate = *room->Add("tray", "Plate", {1, 0.1f, 0})->AssetInstance(),
              &cookie = *room->Add("cup", "Cookie", {1, 0.2f, 0})->AssetInstance();
  plate.SetParent(hand, Keep::World);
  cookie.SetParent(plate.Find("Top"), Keep::World);
  room->Save();
  const std::string file = RecordStore::List("ObjectProxyData/").at(0);
  const uint64_t first = RecordStore::Version(file);
  hand.SetLocalPose({{0.1f, 0.2f, 0.3f}, FromAngles({20, 30, 40})});
  room->Save();
  EXPECT_EQ(RecordStore::Version(file), first);

  cookie.SetLocalPosition({0.05f, 0.1f, 0});  // that a child does
  room->Save();
  EXPECT_NE(RecordStore::Version(file), first);
  doll.SetPosition({3, 0, 0});
  room->Save();
  room.reset();
  room.emplace(Profile);
  EXPECT_LT(glm::distance(Room::Content("Cookie").Position(), Vec3(3.05f, 0.3f, 0)), 1e-4f);
}

namespace {
constexpr int CupCount = 4;
std::string CupOf(int cup) { return "Cup" + std::to_string(cup); }
Ref<SceneObject> PlaceOf(int cup, int round) {  // one of two trays, or the floor
  const int place = (cup + round) % 3;
  return place < 2 ? Ref(Room::Content("Tray" + std::to_string(place))) : nullptr;
}

// All cups go round and are filled anew; of the spoons one is new, or all are thrown away.
void PlayRound(Room& room, int round) {
  for (int cup = 0; cup < CupCount; ++cup) {
    Room::Content(CupOf(cup)).SetParent(PlaceOf(cup, round), Keep::World);
    Room::FillingOf(CupOf(cup)).Level = round;
  }
  if (round % 4) return void(room.Add("spoon", "Spoon" + std::to_string(round), {float(round), 0, 0}));
  for (int spoon = round - 3; spoon < round; ++spoon) room.Bin(*Room::Find("Spoon" + std::to_string(spoon)));
}

void ExpectRound(int round) {
  for (int cup = 0; cup < CupCount; ++cup) {
    const Ref<SceneObject> place = PlaceOf(cup, round);
    ASSERT_EQ(Room::FillingOf(CupOf(cup)).Level, round) << Room::Describe();
    ASSERT_EQ(Room::Find(CupOf(cup))->Parent(), place ? place->GetAbove<ObjectProxy>() : nullptr) << Room::Describe();
  }
  for (int spoon = round - round % 4 + 1; spoon <= round; ++spoon)
    ASSERT_TRUE(Room::Find("Spoon" + std::to_string(spoon))) << Room::Describe();
  ASSERT_EQ(Scenes::FindAll<ObjectProxy>().size(), size_t(2 + CupCount + round % 4)) << Room::Describe();
  ASSERT_EQ(RecordStore::List("ObjectProxyData/").size(), Room::Roots().size());
}
}  // namespace

TEST(ProxiesElsewhere, DISABLED_PlaysForEver) {
  const Toys toys;
  Room room(OtherProcess::Profile());
  if (!Room::Find("Tray0")) {
    for (const char* tray : {"Tray0", "Tray1"}) room.Add("tray", tray, {});
    for (int cup = 0; cup < CupCount; ++cup) room.Add("cup", CupOf(cup), {});
  }
  for (int round = Room::FillingOf("Cup0").Level + 1;; ++round) {
    PlayRound(room, round);
    const Request<> safe = RecordStore::Commit();
    while (!safe.IsDone()) Room::Frames(1);
    ASSERT_TRUE(OtherProcess::Report(round));
  }
}

TEST_F(ProxiesTest, AKillAtAnyMomentLosesNothingAndDoublesNothing) {
  const char* wish = std::getenv("KILLS");
  for (int kill = 0; kill < (wish ? std::atoi(wish) : 5); ++kill) {
    OtherProcess other("ProxiesElsewhere.*", Profile);
    int finished = other.Hear().value_or(0);
    ASSERT_GT(finished, 0) << "the other process does not play";
    std::this_thread::sleep_for(std::chrono::microseconds(kill * 7'919 % 100'000));
    other.End(SIGKILL);
    while (const std::optional<int> next = other.Hear()) finished = *next;
    const Room room(Profile);
    const int found = Room::FillingOf("Cup0").Level;
    ASSERT_TRUE(found == finished || found == finished + 1) << found << " after " << finished;
    ExpectRound(found);
    if (HasFatalFailure()) return;
  }
}

// An asset that the build lacks for one visit, or another file in the place of the tray's.
struct Trouble {
  const char* Without;
  Bytes (*Damage)(Bytes tray, const Bytes& spoon);
  bool HasOriginal;  // the room came with that tray
  const char *Found, *Culprit, *Later;
};

TEST_F(ProxiesTest, WhateverIsMissingOrDamagedAllElseStandsAndOneLineNamesIt) {
  constexpr const char *Everything = "Spoon 0, Tray 0(Cup 3)", *NoCup = "Spoon 0, Tray 0", *NoTray = "Spoon 0";
  const auto cut = [](Bytes tray, const Bytes&) { return tray.resize(tray.size() - 9), tray; };
  const auto flip = [](Bytes tray, const Bytes&) { return tray[0] ^= 0x40, tray; };
  const auto swap = [](Bytes, const Bytes& spoon) { return spoon; };
  const auto twice = [](Bytes tray, const Bytes&) {
    const std::shared_ptr<ObjectProxyData> data = ObjectProxyData::Deserialize(tray);
    data->Children->push_back(data->Children->front());
    data->ChildrenData.push_back(data->ChildrenData.front());
    return ObjectProxyData::Serialize(*data);
  };
  const std::string cup = GuidOfPath("cup").Digits(), tray = GuidOfPath("tray").Digits();
  const Trouble troubles[] = {{"cup.content", nullptr, false, "Spoon 0, Tray 0(Cup)", "Cup (", Everything},
                              {"tray.content", nullptr, false, "Spoon 0, Tray", "Tray (", Everything},
                              {"cup", nullptr, false, NoCup, cup.c_str(), Everything},
                              {"tray", nullptr, false, NoTray, tray.c_str(), Everything},
                              {"", cut, false, NoCup, "cannot be read", NoCup},
                              {"", flip, false, NoTray, "is damaged", NoTray},
                              {"", swap, false, NoTray, "something else", NoTray},
                              {"", twice, false, Everything, "IsDuplicate: True, Instances: 2", Everything},
                              {"", cut, true, Everything, "cannot be read", Everything},
                              {"", swap, true, Everything, "something else", Everything}};
  for (const Trouble& trouble : troubles) {
    SCOPED_TRACE(std::string(trouble.Without) + " " + trouble.Culprit);
    const KeptProfile kept;
    const Toys all;
    std::string file;
    std::optional<Bytes> original;
    {
      Room room(kept.Folder);
      room.Add("spoon", "Spoon", {2, 0, 0});
      file = ObjectProxyData::GetFilePath(room.Add("tray", "Tray", {1, 1, 0})->ID());
      room.Add("cup", "Cup", {1, 1.1f, 0});
      Room::FillingOf("Cup").Level = 3;
      Room::Content("Cup").SetParent(Room::Content("Tray"), Keep::World);
      ASSERT_EQ(Room::Describe(), Everything);
      room.Save();
    }
    {
      const ProfileRun life(kept.Folder);
      const Bytes whole = *RecordStore::Read(file);
      for (const std::string& name : RecordStore::List("ObjectProxyData/"))
        if (trouble.Damage && name != file) RecordStore::Put(file, trouble.Damage(whole, *RecordStore::Read(name)));
      if (trouble.HasOriginal) original = whole;
      RecordStore::Commit().Wait();
    }
    {
      const Toys fewer(trouble.Without);
      const LogListener log;
      Room room(kept.Folder, original);
      EXPECT_EQ(Room::Describe(), trouble.Found);
      EXPECT_THAT(log.Troubles, Contains(HasSubstr(trouble.Culprit)));
      Room::Content("Spoon").SetPosition({3, 0, 0});
      room.Save();
    }
    Files::UsePackaged(all.Folder);
    const Room room(kept.Folder);
    EXPECT_EQ(Room::Describe(), trouble.Later);
    EXPECT_EQ(Room::Content("Spoon").Position(), Vec3(3, 0, 0));
  }
}

TEST_F(ProxiesTest, WhatIsLeftOfADamagedTrayIsNotGivenUpForTheOneThatTheRoomCameWith) {
  const auto withoutEnd = [](Bytes& tray) { tray.resize(tray.size() - 9); };
  const std::pair<void (*)(Bytes&), const char*> damages[] = {{withoutEnd, "Tray 0(Full 3, Last 0)"},
                                                              {MakeUnknown, "Tray 0(Last 5)"}};
  for (const auto& [damage, left] : damages) {
    SCOPED_TRACE(left);
    const KeptProfile kept;
    Bytes original;
    {
      Room room(kept.Folder);
      const std::string file = ObjectProxyData::GetFilePath(room.Add("tray", "Tray", {1, 1, 0})->ID());
      for (const char* cup : {"Last", "Full"}) room.Add("cup", cup, {1, 1.1f, 0});
      Room::Content("Last").SetParent(Room::Content("Tray"), Keep::World);
      room.Save();
      original = *RecordStore::Read(file);
      Room::Content("Last").SetParent(nullptr, Keep::World);
      for (const char* cup : {"Full", "Last"}) Room::Content(cup).SetParent(Room::Content("Tray"), Keep::World);
      Room::FillingOf("Full").Level = 3;
      Room::FillingOf("Last").Level = 5;
      Room::Content("Tray").SetPosition({4, 1, 0});
      ASSERT_EQ(Room::Describe(), "Tray 0(Full 3, Last 5)");
      room.Save();
      Bytes tray = *RecordStore::Read(file);
      damage(tray);
      RecordStore::Put(file, tray);
      RecordStore::Commit().Wait();
    }
    const LogListener log;
    for (const char* visit : {"first", "second"}) {
      SCOPED_TRACE(visit);
      const Room room(kept.Folder, original);
      EXPECT_EQ(Room::Describe(), left);
      EXPECT_NEAR(Room::Content("Last").Position().x, 4, 0.01f);
    }
  }
}

TEST_F(ProxiesTest, WhatComesBackToADamagedTrayLeavesAllElseWhereTheChildHasPutIt) {
  const KeptProfile kept;
  Bytes original;
  {
    Room room(kept.Folder);
    const std::string file = ObjectProxyData::GetFilePath(room.Add("tray", "Tray", {1, 1, 0})->ID());
    for (const char* cup : {"Lower", "Upper"}) room.Add("cup", cup, {1, 1.1f, 0});
    room.Add("spoon", "Spoon", {1, 1.2f, 0});
    Room::Content("Lower").SetParent(Room::Content("Tray"), Keep::World);
    Room::Content("Upper").SetParent(Room::Content("Lower"), Keep::World);
    room.Save();
    original = *RecordStore::Read(file);
    Room::Content("Upper").SetParent(Room::Content("Tray"), Keep::World);
    Room::Content("Spoon").SetParent(Room::Content("Upper"), Keep::World);
    Room::FillingOf("Upper").Level = 5;
    ASSERT_EQ(Room::Describe(), "Tray 0(Lower 0, Upper 5(Spoon 0))");
    room.Save();
    Bytes tray = *RecordStore::Read(file);
    MakeUnknown(tray);
    RecordStore::Put(file, tray);
    RecordStore::Commit().Wait();
  }
  const LogListener log;
  const Room room(kept.Folder, original);
  EXPECT_EQ(Room::Describe(), "Tray 0(Lower 0, Upper 5(Spoon 0))");
}

TEST_F(ProxiesTest, WhoLeavesADamagedTrayTakesNobodyElseOutOfItsList) {
  const SerializableGuid cup = SerializableGuid::NewGuid(), doll = SerializableGuid::NewGuid();
  ObjectProxyData tray;
  tray.Children = {{cup, {}}, {doll, {}}};
  tray.ChildrenData = {std::make_shared<ObjectProxyData>()};  // nobody understands that of the cup
  tray.ChildrenData[0]->ID = doll;
  EXPECT_TRUE(ProxyDataUtility::RemoveDescendant(tray, doll));
  EXPECT_EQ(tray.Children, std::vector({ProxyDescriptor{cup, {}}}));
}

TEST_F(ProxiesTest, AThingOfNoSizeOrPlaceIsBackInItsRoomWithAllOnIt) {
  constexpr float Nowhere = 1e30f, NoNumber = std::numeric_limits<float>::quiet_NaN();
  using Damage = std::tuple<float, float, float>;
  for (const auto& [place, size, turn] :
       {Damage(Nowhere, 1, 0), Damage(1, NoNumber, 0), Damage(1, Nowhere, 0), Damage(1, 1, NoNumber)}) {
    const KeptProfile kept;
    {
      Room room(kept.Folder);
      const SerializableGuid id = room.Add("tray", "Tray", {1, 1, 0})->ID();
      room.Add("cup", "Cup", {1, 1.1f, 0});
      Room::Content("Cup").SetParent(Room::Content("Tray"), Keep::World);
      room.Save();
      const std::shared_ptr<ObjectProxyData> record = ProxyDataUtility::ReadData(id);
      record->Position.x = place;
      record->Bounds.Extents.y = size;
      record->Rotation.y = turn;
      ProxyDataUtility::WriteData(id, *record);
      RecordStore::Finish();
    }
    const LogListener log;
    const Room room(kept.Folder);
    EXPECT_THAT(log.Troubles, ElementsAre(HasSubstr("Tray")));
    const BoundingSphere reach = Room::Find("Tray")->CreateBoundingSphere();
    EXPECT_LT(glm::length(reach.Center) + reach.Radius, 10) << place << ' ' << size;
    EXPECT_LT(glm::distance(Room::Content("Cup").Position(), {1, 1.1f, 0}), 0.01f) << turn;
    EXPECT_EQ(Room::Describe(), "Tray 0(Cup 0)");
  }
}

TEST_F(ProxiesTest, WhatWasOnAPartThatIsGoneStandsOnTheWholeAndOneLineSaysSo) {
  std::optional<Room> room(std::in_place, Profile);
  room->Add("tray", "Doll", {1, 1, 0});
  room->Add("cup", "Mug", {1, 1.1f, 0});
  Room::Content("Mug").SetParent(SceneObject::Create("Third_hand", Room::Content("Doll")), Keep::World);
  room->Save();
  room.reset();
  const LogListener log;
  room.emplace(Profile);
  EXPECT_EQ(Room::Describe(), "Doll 0(Mug 0)");
  EXPECT_THAT(log.Troubles, Contains(HasSubstr("Third_hand")).Times(1));
}

TEST_F(ProxiesTest, WhatIsPiledUpStaysTogetherAlsoWhilePartOfItIsMissing) {
  constexpr const char* Pile = "Tray 0(Cup 0(Spoon 0))";
  const Vec3 step(1, 0, 2);
  const auto turn = [](const char* name) { Room::Content(name).SetAngles({0, 90, 0}); };
  std::optional<Room> room(std::in_place, Profile);
  room->Add("tray", "Tray", {1, 1, 0});
  room->Add("cup", "Cup", {1.5f, 1.1f, 0});
  room->Add("spoon", "Spoon", {1.5f, 1.2f, 0});
  Room::Content("Spoon").SetParent(Room::Content("Cup"), Keep::World);
  Room::Content("Cup").SetParent(Room::Content("Tray").Find("Top"), Keep::World);
  ASSERT_EQ(Room::Describe(), Pile);

  const Ref<ObjectProxy> cup = Room::Find("Cup");
  cup->UnloadAssets();
  Room::Frames(10);
  EXPECT_EQ(Room::Describe(), "Tray 0(Cup asleep)");
  cup->LoadAssets();
  cup->Activate();
  Room::Frames(10);
  EXPECT_EQ(Room::Describe(), Pile);

  for (const char* without : {"cup", "cup.content"}) {
    const Vec3 spoon = Room::Content("Spoon").Position() - Room::Content("Tray").Position();
    room->Save();
    room.reset();
    {
      const Toys fewer(without);
      const LogListener silence;
      room.emplace(Profile);
      Room::Content("Tray").SetPosition(Room::Content("Tray").Position() + step);
      turn("Tray");
      room->Save();
      room.reset();
    }
    Files::UsePackaged(AllToys.Folder);
    room.emplace(Profile);
    EXPECT_EQ(Room::Describe(), Pile);
    const Vec3 now = Room::Content("Spoon").Position() - Room::Content("Tray").Position();
    const bool hasTurned = std::string(without) == "cup";  // the second time it stands so already
    EXPECT_TRUE(Same(now, hasTurned ? FromAngles({0, 90, 0}) * spoon : spoon)) << without;
  }
}

TEST_F(ProxiesTest, ATowerAsHighAsTheRoomComesBack) {
  constexpr int Height = 100;
  std::string tower;
  {
    Room room(Profile);
    for (int i = 0; i < Height; ++i) {
      room.Add("cup", std::to_string(i), {0, 0.02f * float(i), 0});
      if (i > 0) Room::Content(std::to_string(i)).SetParent(Room::Content(std::to_string(i - 1)), Keep::World);
    }
    tower = Room::Describe();
    room.Save();
  }
  const Room room(Profile);
  EXPECT_EQ(Room::Describe(), tower);
}

// A lamp glides out of view, is switched off, put away, and comes back.
TEST_F(ProxiesTest, WhatWasChangedBetweenPuttingAwayAndComingBackIsKept) {
  Room room(Profile);
  const Ref<ObjectProxy> cup = room.Add("cup", "Cup", {0, 1, 0});
  for (int32_t round = 1; round < 4; ++round) {
    const Vec3 place(0.1f * float(round), 1, 0);
    Room::Content("Cup").SetPosition(place);
    Room::FillingOf("Cup").Level = round;
    room.Save();
    cup->Deactivate();
    if (round > 1) cup->UnloadAssets();
    Room::Frames(10);
    EXPECT_EQ(bool(cup->AssetInstance()), round == 1);
    cup->LoadAssets();
    Room::Frames(10);
    room.Save();  // there, but never shown
    cup->Activate();
    Room::Frames(10);
    EXPECT_EQ(Room::Describe(), "Cup " + std::to_string(round));
    EXPECT_TRUE(Same(Room::Content("Cup").Position(), place));
  }
  // Only what somebody else writes is read, and only while it is away.
  const auto record = ProxyDataUtility::ReadData<ProxyGenericData>(cup->ID());
  record->Position = {5, 0, 0};
  record->Set("Level", 9);
  for (const bool isAway : {false, true}) {
    if (isAway) cup->UnloadAssets(), Room::Frames(10);
    ProxyDataUtility::WriteData(cup->ID(), *record);
    cup->LoadAssets();
    cup->Activate();
    Room::Frames(10);
    EXPECT_EQ(Room::Describe(), isAway ? "Cup 9" : "Cup 3");
  }
  EXPECT_EQ(Room::Content("Cup").Position(), Vec3(5, 0, 0));
}

TEST_F(ProxiesTest, RequestsAreServedInOrderAndOppositesTakeOneAnotherBack) {
  Room room(Profile);
  const Ref<ObjectProxy> cup = room.Add("cup", "Cup", {});
  cup->Deactivate();
  cup->UnloadAssets();
  Room::Frames(10);
  std::string told;
  const std::pair<const char*, ObjectProxy::ProxyEvent ObjectProxy::*> events[] = {
      {"shown ", &ObjectProxy::Activated},     {"loaded ", &ObjectProxy::AssetsLoaded},
      {"away ", &ObjectProxy::AssetsUnloaded}, {"read ", &ObjectProxy::DataLoaded},
      {"saved ", &ObjectProxy::DataSaved},     {"hidden ", &ObjectProxy::Deactivated},
      {"deleted ", &ObjectProxy::DataDeleted}, {"gone ", &ObjectProxy::Destroyed}};
  for (const auto& [name, event] : events) (*cup.*event).Add(&room, [&told, name = name] { told += name; });
  const auto ask = [&](std::initializer_list<void (ObjectProxy::*)()> requests) {
    told.clear();
    for (const auto request : requests) (*cup.*request)();
    Room::Frames(20);
    return told;
  };
  using Proxy = ObjectProxy;
  EXPECT_EQ(ask({&Proxy::Activate}), "");  // there is nothing to show
  EXPECT_EQ(ask({&Proxy::LoadAssets, &Proxy::Activate, &Proxy::Activate}), "read loaded shown ");
  EXPECT_EQ(ask({&Proxy::LoadData, &Proxy::Deactivate, &Proxy::Activate}), "read ");
  EXPECT_EQ(ask({&Proxy::UnloadAssets, &Proxy::LoadAssets}), "saved read ");
  EXPECT_EQ(ask({&Proxy::DeleteData, &Proxy::Destroy, &Proxy::Activate}), "deleted away gone ");
  EXPECT_FALSE(cup);
}

namespace {
std::string s_upgraded;
class PropUpgrade : public ObjectProxyDataUpgrade {
  const TypeInfo& Record() const override { return Types::Of<ProxyGenericData>(); }
  bool Upgrade(const std::string& name, const Version& written) override {
    s_upgraded += name + ' ' + written.Text();
    return false;
  }
};
}  // namespace

TEST_F(ProxiesTest, AnUpgradeMeetsTheThingsOfItsClassAndTheVersionThatWroteThem) {
  const ProfileRun life(Profile);
  RecordStore::Put("ObjectProxyData/damaged.bytes", {0x93});
  RecordStore::Put("ObjectProxyData/plain.bytes", ObjectProxyData::Serialize(ObjectProxyData()));
  EXPECT_TRUE(PropUpgrade().TryUpgrade());
  RecordStore::Put("ObjectProxyData/prop.bytes", ObjectProxyData::Serialize(ProxyGenericData()));
  EXPECT_FALSE(PropUpgrade().TryUpgrade());
  EXPECT_EQ(s_upgraded, "ObjectProxyData/prop.bytes 0.0.0.0");
}
