#include "assets/assets.h"

#include <gmock/gmock.h>

#include <fstream>
#include <thread>

#include "assets/arrival.h"
#include "assets/asset_fixture.h"
#include "assets/provider.h"
#include "assets/scene_source.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "object/log.h"
#include "object/type.h"
#include "scene/component.h"
#include "scene/scenes.h"

using testing::ElementsAre;

namespace {
std::string s_told;

struct ICover {
  virtual ~ICover() = default;
};
class Cloth : public Asset, public ICover {
 public:
  std::string Colour = "white";
  Handle<Cloth> Lining;
  std::vector<Handle<Cloth>> Patches;
  AssetRef<Cloth> Spare;

 private:
  void OnLoaded() override { s_told += Name() + (Lining ? "(" + Lining->Colour + ") " : " "); }
  void OnDestroyed() override { s_told += "-" + Name() + " "; }
};

class Hanger : public Component {
 public:
  Handle<Cloth> Coat;
  int Woken = 0;
  void OnWake() override { ++Woken; }
};

constexpr const char* ClothType = "Test.Assets.Cloth";

class AssetsTest : public testing::Test, protected AssetFixture {
 protected:
  AssetsTest() { s_told.clear(); }
  Session _session;

  void AddCoat() {
    Add<Cloth>("coats/red", R"({ "Colour": "red", "Lining": "#0" })", {{"coats/silk", ClothType}});
    Add<Cloth>("coats/silk", R"({ "Colour": "gold" })");
  }
};

struct Listener : Object {};

struct LogListener : Object {
  std::vector<std::string> Lines;
  LogListener() {
    Log::Print = Log::Printing::Nothing;
    Log::Written.Add(this, [this](const LogLine& line) { Lines.push_back(line.Text); });
  }
  ~LogListener() override { Log::Print = Log::Printing::All; }
};
}  // namespace

TYPE(Cloth, ClothType) {
  type.Field("Colour", &Cloth::Colour);
  type.Field("Lining", &Cloth::Lining);
  type.Field("Patches", &Cloth::Patches);
  type.Field("Spare", &Cloth::Spare);
}
TYPE(Hanger, "Test.Assets.Hanger") {
  type.Base<Component>();
  type.Field("Coat", &Hanger::Coat);
}

TEST_F(AssetsTest, LoadsCompleteInTheNextFrameAlsoWhenTheAssetIsThere) {
  AddCoat();
  Use();
  for (int round = 0; round < 2; ++round) {
    Listener listener;
    int completed = 0;
    const Request<Handle<Cloth>> load = Assets::Load<Cloth>("coats/red");
    const Request<Handle<Cloth>> released = Assets::Load<Cloth>("coats/red");
    load.Completed().Add(&listener, [&] { ++completed; });
    released.Completed().Add(&listener, [&] { completed += 100; });
    released.Release();
    EXPECT_FALSE(load.IsDone());
    Frame();
    EXPECT_EQ(completed, 1);
    EXPECT_EQ(load.Result()->Lining->Colour, "gold");
    if (round == 0) {
      EXPECT_EQ(s_told, "silk red(gold) ");  // what is held is ready before its holder
    }
    Frame();
    EXPECT_EQ(completed, 1);
  }
  Frame();  // nobody holds them any more
  EXPECT_TRUE(Assets::Report().empty());
  EXPECT_EQ(s_told, "silk red(gold) -red -silk ");
}

TEST_F(AssetsTest, KeysFindByPathGuidClassAndInterface) {
  AddCoat();
  Add<Template>("coats/red", R"({ "components": { "Hanger": { "Coat": "#0" } } })", {{"coats/red", ClothType}});
  Use();
  const std::string id = GuidOfPath("coats/red").Text();
  EXPECT_EQ(Packaged::Find<Cloth>("coats/red")->Colour, "red");
  EXPECT_EQ(Packaged::Find<Asset>(id), Packaged::Find<Cloth>("coats/red"));  // the main one
  EXPECT_EQ(Packaged::Find<Template>(id)->Name(), "red");
  EXPECT_TRUE(Packaged::Find<ICover>("coats/silk"));
  EXPECT_FALSE(Packaged::Find<Template>("coats/silk"));
  EXPECT_FALSE(Packaged::Find("coats/re"));
  EXPECT_EQ(Packaged::FindAll<Cloth>("coats").size(), 2u);
  EXPECT_EQ(Packaged::FindAll<Cloth>("coat").size(), 0u);
}

TEST_F(AssetsTest, WhatCannotBeLoadedFailsAndAnEmptyKeyIsNoRequest) {
  AddCoat();
  Add<Template>("room", "{}");
  Use();
  EXPECT_FALSE(Assets::Load<Cloth>("").IsValid());
  EXPECT_FALSE(AssetRef<Cloth>("no guid").Load().IsValid());
  const AssetRef<Cloth> unknown(Guid::Make());
  EXPECT_TRUE(unknown.HasKey());
  for (const Request<Handle<Cloth>>& load :
       {Assets::Load<Cloth>("coats/green"), Assets::Load<Cloth>("room"), unknown.Load()}) {
    EXPECT_TRUE(load.IsValid());
    Frame();
    EXPECT_EQ(load.State(), RequestState::Failed);
  }
}

TEST_F(AssetsTest, AHolderStandsWithoutWhatCannotBeHad) {
  Add<Cloth>("coats/red", R"({ "Colour": "red", "Lining": "#0", "Patches": ["#1"] })",
             {{"coats/silk", ClothType}, {"coats/felt", ClothType}});
  Add<Cloth>("coats/felt", R"({ "Colour": ["no", "colour"] })");
  Use();
  const Request<Handle<Cloth>> load = Assets::Load<Cloth>("coats/red");
  Frame();
  ASSERT_TRUE(load.Result());
  EXPECT_EQ(load.Result()->Colour, "red");
  EXPECT_FALSE(load.Result()->Lining);
}

TEST_F(AssetsTest, CopiesOfAReferenceShareOneLoadAndOthersCountForThemselves) {
  AddCoat();
  Use();
  const AssetRef<Cloth> first(GuidOfPath("coats/silk"));
  const AssetRef<Cloth> copy = first, second(GuidOfPath("coats/silk"));
  const auto load = first.Load();
  EXPECT_EQ(copy.Load(), load);
  EXPECT_NE(second.Load(), load);
  Frame();
  const Ref<Cloth> seen = first.Loaded();
  copy.Release();
  EXPECT_FALSE(first.Held().IsValid());
  Frame();
  EXPECT_TRUE(seen);
  second.Release();
  Frame();
  EXPECT_FALSE(seen);
}

TEST_F(AssetsTest, APictureGoesWithItsLastHolderInAnyOrder) {
  AddCoat();
  Use();
  std::array order{0, 1, 2, 3};  // three references, and a coat that is lined with it
  do {
    std::vector<AssetRef<Cloth>> holders;
    for (const char* path : {"coats/silk", "coats/silk", "coats/silk", "coats/red"})
      holders.emplace_back(GuidOfPath(path)).Load();
    Frame();
    const Ref<Cloth> silk = holders[0].Loaded();
    for (const int next : order) {
      ASSERT_TRUE(silk);
      holders[size_t(next)].Release();
      Frame();
    }
    ASSERT_FALSE(silk);
  } while (std::next_permutation(order.begin(), order.end()));
}

TEST_F(AssetsTest, GroupsKeepTheirOrderAndEndAfterTheirMembers) {
  AddCoat();
  Add<Template>("mug", "{}");
  Use();
  const auto all =
      Assets::LoadAll<Cloth>({AssetRef<Cloth>(GuidOfPath("coats/red")), {}, AssetRef<Cloth>(GuidOfPath("coats/silk"))});
  const Ref<SceneObject> rug = SceneObject::Create("Rug");
  const auto existing = Assets::Existing(rug);
  const auto places = Assets::Locate("mug");
  const Request<> group = Assets::WhenAll({existing, all, places});
  Listener listener;
  std::string order;
  group.Completed().Add(&listener, [&] { order += "group"; });
  existing.Completed().Add(&listener, [&] { order += "existing "; });
  all.Completed().Add(&listener, [&] { order += "all "; });
  Frame();
  EXPECT_EQ(order, "all existing group");
  EXPECT_THAT(all.Result(), ElementsAre(Packaged::Find<Cloth>("coats/red"), Handle<Cloth>(), all.Result()[0]->Lining));
  const auto mug = Assets::Instantiate(places.Result().at(0).PrimaryKey);
  existing.Release();
  Frame();
  EXPECT_TRUE(rug && mug.Result());
}

TEST_F(AssetsTest, ACatalogueForOtherTypesIsRefusedAndSaysWhatToDo) {
  AddCoat();
  Use();
  const std::string path = Folder + "/" + Catalogue::FileName;
  Node catalogue = Node::Unpack(*Files::Read(path));
  catalogue.Find("types")->Set(ClothType, "another");
  Files::Write(path, catalogue.Pack());
  const LogListener log;
  EXPECT_FALSE(Packaged::Find<Cloth>("coats/red"));
  EXPECT_THAT(log.Lines, ElementsAre(testing::HasSubstr("build the target \"data\"")));
}

TEST_F(AssetsTest, ACopySharesHandlesAndRenewsReferences) {
  const Handle<Cloth> coat = MakeAsset<Cloth>("coat");
  coat->Lining = MakeAsset<Cloth>("silk");
  coat->Spare = AssetRef<Cloth>(Guid::Make());
  const Handle<Cloth> copy = CopyAsset(*coat);
  EXPECT_EQ(copy->Name(), "coat");
  EXPECT_EQ(copy->Lining, coat->Lining);
  EXPECT_EQ(copy->Spare.Id(), coat->Spare.Id());
  EXPECT_FALSE(copy->Spare.IsSame(coat->Spare));
  EXPECT_EQ(s_told, "coat silk coat(white) ");
}

TEST_F(AssetsTest, AssetsThatHoldEachOtherLoadTogetherAndGoWhenNobodyElseHoldsThem) {
  Add<Cloth>("a", R"({ "Colour": "a", "Lining": "#0" })", {{"b", ClothType}});
  Add<Cloth>("b", R"({ "Colour": "b", "Patches": ["#0"] })", {{"a", ClothType}});
  Use();
  Handle<Cloth> a = Packaged::Find<Cloth>("a");
  EXPECT_EQ(a->Lining->Patches[0], a);
  Assets::ReleaseUnused();
  Frame();
  EXPECT_EQ(Assets::Report().size(), 2u);
  a = nullptr;
  Assets::ReleaseUnused();
  Frame();
  EXPECT_TRUE(Assets::Report().empty());
}

TEST_F(AssetsTest, InstancesLeaveNothingBehind) {
  AddCoat();
  Add<Template>("hanger", R"({ "components": { "Hanger": { "Coat": "#0" } } })", {{"coats/red", ClothType}});
  Use();
  for (int round = 0; round < 50; ++round) {
    const Ref<SceneObject> parent = SceneObject::Create("Rail");
    const auto made = Assets::Instantiate("hanger", {.Parent = parent});
    const auto orphan = Assets::Instantiate("hanger", {.Parent = SceneObject::Create("Gone")});
    DestroyNow(Scenes::FindActive("Gone"));
    Frame();
    ASSERT_EQ(made.Result()->GetComponent<Hanger>()->Woken, 1);
    EXPECT_EQ(made.Result()->Name(), "hanger");
    EXPECT_EQ(orphan.State(), RequestState::Failed);
    if (round % 2) {
      made.Release();
    } else {
      DestroyLater(parent);
    }
    Frame();
    EXPECT_FALSE(made.IsValid());
    made.Release();
    DestroyLater(parent);
    Frame();
  }
  EXPECT_TRUE(Assets::Report().empty());
}

TEST_F(AssetsTest, ScenesComeWholeAndGoOnce) {
  AddCoat();
  Add<SceneSource>("scenes/Hall", R"({ "objects": [ { "name": "Rail", "components": { "Hanger": { "Coat": "#0" } } },
                                                     { "name": "Rug" } ] })",
                   {{"coats/red", ClothType}});
  Use({"scenes/Hall"});
  const Scene before = Scenes::Active();
  const Request<Scene> added = Scenes::Load("Hall", SceneMode::Add);
  EXPECT_THROW(added.Wait(), InvalidOperationError);
  Frame();
  ASSERT_EQ(added.Result().Roots().size(), 2u);
  EXPECT_EQ(added.Result().Roots()[1]->Name(), "Rug");
  EXPECT_EQ(Scenes::Active(), before);

  const Request<> first = Scenes::Unload("Hall"), second = Scenes::Unload("Hall");
  added.Release();
  EXPECT_TRUE(Scenes::FindActive("Rail"));
  EXPECT_TRUE(second.IsDone() && !first.IsDone());
  Frame(2);
  EXPECT_EQ(first.State(), RequestState::Succeeded);
  EXPECT_EQ(second.State(), RequestState::Succeeded);
  EXPECT_FALSE(Scenes::FindActive("Rail"));
  EXPECT_TRUE(Assets::Report().empty());

  Scenes::KeepAcrossLoads(SceneObject::Create("Kept"));
  SceneObject::Create("Dropped");
  Scenes::LoadNow(0, SceneMode::Replace);
  EXPECT_FALSE(Scenes::FindActive("Rail"));
  Frame();
  EXPECT_TRUE(Scenes::FindActive("Rail") && Scenes::FindActive("Kept") && !Scenes::FindActive("Dropped"));
  EXPECT_EQ(Scenes::Active().Name(), "Hall");
  EXPECT_EQ(Scenes::Active().BuildIndex(), 0);
}

TEST_F(AssetsTest, APropAskedForInARoomsLastFrameAppearsNowhere) {
  Add<Template>("mug", "{}");
  Add<SceneSource>("Hall", R"({ "objects": [{ "name": "Rug" }] })");
  Use({"Hall"});
  const LogListener log;
  const Request<Scene> hall = Scenes::Load("Hall", SceneMode::Add);
  Frame();
  Scenes::SetActive(hall.Result());
  struct Leaver : Component {
    std::function<void()> Leave;
    void OnUpdate() override {
      std::exchange(Leave, [] {})();
    }
  };
  std::vector<Request<Ref<SceneObject>>> mugs;
  SceneObject::Create("Door").AddComponent<Leaver>().Leave = [&] {
    mugs = {Assets::Instantiate("mug"), Assets::Instantiate("mug", {.Parent = Scenes::FindActive("Rug")})};
    Scenes::Unload("Hall");
    Scenes::Unload("Hall");
    hall.Release();
  };
  Frame(3);
  ASSERT_EQ(mugs.size(), 2u);
  for (const auto& mug : mugs) EXPECT_EQ(mug.State(), RequestState::Failed);
  EXPECT_TRUE(Scenes::Roots().empty());
  EXPECT_TRUE(Assets::Report().empty());
  EXPECT_THAT(log.Lines, testing::IsEmpty());
}

TEST_F(AssetsTest, ScenesAndFirstInstancesAreToldBeforeTheirFirstFrame) {
  AddCoat();
  Add<Template>("mug", "{}");
  Add<SceneSource>("Hall", R"({ "objects": [{ "name": "Rug" }] })", {{"coats/red", ClothType}});
  Use({"Hall"});
  Assets::SetTiming({.Paced = false, .Latency = 3});
  Listener listener;
  std::vector<std::string> told;
  Arrival::Told.Add(&listener, [&](const Arrival& arrival) {
    told.push_back(arrival.Roots.at(0)->Name() + (arrival.Held.empty() ? "" : " " + arrival.Held[0]->Name()));
  });
  Scenes::LoadNow("Hall", SceneMode::Add);  // no latency delays it
  Assets::Instantiate("mug");
  Assets::Instantiate("mug");
  Frame();
  EXPECT_THAT(told, ElementsAre("Rug red"));
  Frame(2);
  EXPECT_THAT(told, ElementsAre("Rug red", "mug"));
}

TEST_F(AssetsTest, ShuffledLoadsArriveInAnyOrderAndAllTheSame) {
  AddCoat();
  Use();
  std::set<std::string> orders;
  for (uint32_t seed = 1; seed <= 20; ++seed) {
    Assets::SetTiming({.Paced = false, .Shuffle = seed});
    const auto a = Assets::Load<Cloth>("coats/red"), b = Assets::Load<Cloth>("coats/silk");
    std::string order;
    for (int frame = 0; frame < 4; ++frame) {
      Frame();
      order += std::to_string(a.IsDone()) + std::to_string(b.IsDone());
    }
    EXPECT_TRUE(a.Result() && b.Result());
    orders.insert(order);
  }
  EXPECT_GT(orders.size(), 3u);
}

TEST_F(AssetsTest, PacedLoadsArriveWhenTheirDataHasAndWaitEndsThemAtOnce) {
  AddCoat();
  Use();
  Assets::SetTiming({.Paced = true});
  const auto load = Assets::Load<Cloth>("coats/red");
  for (int i = 0; i < 30'000 && !load.IsDone(); ++i) {
    Frame();
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_EQ(load.Result()->Lining->Colour, "gold");
  load.Release();
  Frame();
  const auto awaited = Assets::Load<Cloth>("coats/red");
  awaited.Wait();
  EXPECT_EQ(awaited.Result()->Colour, "red");
}

TEST_F(AssetsTest, ScenesThatAreLoadedNowAllStandInTheNextFrameHoweverLongTheyTake) {
  constexpr size_t Rooms = 20, Things = 1000;
  std::string things;
  for (size_t i = 0; i < Things; ++i) things += R"(, { "name": "Toy" })";
  std::vector<std::string> rooms;
  for (size_t i = 0; i < Rooms; ++i) rooms.push_back("Room" + std::to_string(i));
  for (const std::string& room : rooms)
    Add<SceneSource>(room, R"({ "objects": [{ "name": ")" + room + "\" }" + things + "] }");
  Use(rooms);
  Assets::SetTiming({.Paced = true});
  for (const std::string& room : rooms) Scenes::LoadNow(room, SceneMode::Add);
  Frame();
  for (const std::string& room : rooms) EXPECT_TRUE(Scenes::FindActive(room)) << room;
}

TEST_F(AssetsTest, DamagedContainersGiveNoBundleAndOneLogLine) {
  AddCoat();
  Use();
  const std::string path = Folder + "/test_assets_all.bundle", copy = Folder + "/damaged.bundle";
  const Bytes whole = *Files::Read(path);
  ContainerIndex index = AssetContainer::Open(path)->Index();
  const size_t indexEnd = 46 + index.Pack().size();
  std::vector<Bytes> damaged{whole, whole};
  damaged[0].push_back(0);
  std::copy_n("ASSETRAW", 8, damaged[1].begin());
  for (size_t length = 0; length < whole.size(); length += 5) damaged.emplace_back(&whole[0], &whole[length]);
  for (size_t at = 0; at < indexEnd; ++at) damaged.emplace_back(whole)[at] ^= uint8_t(1 << at % 8);
  index.Assets.resize(1);
  index.Assets[0].Size = uint64_t(1) << 40;  // a lie with the right check sum
  ContainerWriter::Write(copy, index, {whole});
  damaged.push_back(*Files::Read(copy));

  const LogListener log;
  for (size_t i = 0; i < damaged.size(); ++i) {
    std::ofstream(copy, std::ios::binary) << AsText(damaged[i]);
    ASSERT_FALSE(AssetBundle::Open(copy)) << i;
    ASSERT_EQ(log.Lines.size(), i + 1);
  }
  EXPECT_THAT(log.Lines[1], testing::HasSubstr("deprecated raw layout"));

  Bytes rotten = whole;  // behind the index: only that asset is lost
  rotten[rotten.size() - 6] ^= 1;
  Files::Write(copy, rotten);
  EXPECT_FALSE(AssetBundle::Open(copy)->Load<Cloth>("silk"));
  EXPECT_EQ(log.Lines.size(), damaged.size() + 1);

  const auto sound = AssetContainer::Open(path);
  PackedAsset shorter = sound->Index().Assets[0], longer = shorter;  // than what lies there
  --shorter.Size;
  ++longer.Size;
  EXPECT_THROW(sound->Read(shorter), FormatError);
  EXPECT_THROW(sound->Read(longer), FormatError);
}

TEST_F(AssetsTest, ABundleOfAnotherBuildIsNotReadByThisCatalogue) {
  AddCoat();
  Use();
  const auto own = AssetContainer::Open(Folder + "/test_assets_all.bundle");
  ContainerIndex other = own->Index();
  other.Stamp = "newer";
  ContainerWriter::Write(own->Path(), other, {own->ReadStored(other.Assets[0]), own->ReadStored(other.Assets[1])});
  const auto load = Assets::Load<Cloth>("coats/silk");
  Frame();
  EXPECT_THAT(ErrorText(load.Error()), testing::HasSubstr("not the one of the catalogue"));
}

namespace {
struct OpenedBundle : BundleResource {
  Ref<AssetBundle> Bundle;
  Ref<AssetBundle> GetAssetBundle() override { return Bundle; }
};
struct SlowProvider : IAssetProvider {
  static inline std::optional<ProvideRequest> s_asked;
  static inline std::string s_released;
  void Provide(const ProvideRequest& request) override { s_asked = request; }
  void Release(const AssetLocation* location, Ref<Object> result) override {
    s_released += location->PrimaryKey;
    if (result) result.As<BundleResource>()->GetAssetBundle()->Unload(true);
  }
};
}  // namespace
TYPE(SlowProvider, "Test.Assets.SlowProvider") {}

TEST_F(AssetsTest, AProviderOpensItsBundleWhenItLikesAndHearsWhenNobodyNeedsIt) {
  AddCoat();
  Provider = "Test.Assets.SlowProvider";
  Use();
  const auto load = Assets::Load<Cloth>("coats/red"), gone = Assets::Load<Cloth>("coats/silk");
  gone.Release();
  Frame(2);
  EXPECT_FALSE(load.IsDone());
  ASSERT_TRUE(SlowProvider::s_asked);
  OpenedBundle resource;
  resource.Bundle = AssetBundle::Open(SlowProvider::s_asked->Location().InternalId);
  EXPECT_EQ(resource.Bundle->Name(), "test_assets_all.bundle");
  SlowProvider::s_asked->Complete(resource, true);
  Frame();
  EXPECT_EQ(load.Result()->Colour, "red");
  EXPECT_EQ(SlowProvider::s_released, "");
  load.Release();
  Frame(2);
  EXPECT_EQ(SlowProvider::s_released, "test_assets_all.bundle");
  EXPECT_FALSE(resource.Bundle);
  SlowProvider::s_released.clear();
  SlowProvider::s_asked.reset();
}

TEST_F(AssetsTest, AProviderThatFailsLeavesNobodyWaitingAndIsAskedAgain) {
  AddCoat();
  Provider = "Test.Assets.SlowProvider";
  Use();
  const auto first = Assets::Load<Cloth>("coats/silk");
  std::exchange(SlowProvider::s_asked, {})->Complete(nullptr, false);
  const auto second = Assets::Load<Cloth>("coats/red");
  const LogListener log;
  Frame(2);
  EXPECT_EQ(first.State(), RequestState::Failed);
  EXPECT_EQ(second.State(), RequestState::Failed);
  Assets::Load<Cloth>("coats/red");
  EXPECT_TRUE(std::exchange(SlowProvider::s_asked, {}));
  SlowProvider::s_released.clear();
}

TEST_F(AssetsTest, ALoadWhoseBundleIsUnloadedMeanwhileEnds) {
  AddCoat();
  Use();
  const Ref<AssetBundle> bundle = AssetBundle::Open(Folder + "/test_assets_all.bundle");
  const Handle<Cloth> silk = bundle->Load<Cloth>("silk");
  const auto again = Assets::Load<Cloth>("coats/silk"), coat = Assets::Load<Cloth>("coats/red");
  bundle->Unload(true);
  Frame();
  EXPECT_EQ(again.State(), RequestState::Failed);
  EXPECT_EQ(coat.Result()->Colour, "red");
}

TEST_F(AssetsTest, UnloadingABundleWithItsObjectsEmptiesHandles) {
  AddCoat();
  Use();
  const std::string path = Folder + "/test_assets_all.bundle", copy = Folder + "/voiceovers.en.bundle";
  std::filesystem::copy_file(path, copy);
  const Ref<AssetBundle> bundle = AssetBundle::Open(copy);
  EXPECT_EQ(AssetBundle::Open(copy), bundle);
  EXPECT_THAT(AssetBundle::OpenBundles(), ElementsAre(bundle));
  Handle<Cloth> coat = bundle->Load<Cloth>("red");
  EXPECT_EQ(coat->Lining->Colour, "gold");
  EXPECT_FALSE(bundle->Load<Template>("red"));
  bundle->Unload(true);
  EXPECT_FALSE(coat);
  EXPECT_FALSE(bundle);
  EXPECT_FALSE(AssetBundle::Open(Folder + "/nothing"));
}
