#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/data_asset.h"
#include "assets/template.h"
#include "data/crypto.h"
#include "game/content/delivery/asset_bundle_providers.h"
#include "game/content/delivery/asset_delivery_service.h"
#include "game/content/loading/cancelable_handle.h"
#include "game/content/loading/sync_asset_loader.h"
#include "game/core/game_run_fixture.h"
#include "object/log.h"

using testing::Contains;
using testing::HasSubstr;

namespace {
// A folder as the asset compiler leaves it: the lists of packs and groups in bundles of their own, one text in a pack.
struct PackedFolder {
  std::string Folder;

  PackedFolder(const std::string& provider, const std::string& plan) {
    std::string folder = testing::TempDir() + "delivery-XXXXXX";
    Folder = mkdtemp(folder.data());
    const ContainerIndex base = WriteBundle("base", "Configs/PlayAssetPackConfig", plan);
    const ContainerIndex groups = WriteBundle("groups", "Configs/AddressedGroups", R"(["Later", "Menus"])");
    const ContainerIndex menus = WriteBundle("packs/menus/menus", "menus/greeting", "Hello");
    const Bytes bundle = *Files::Read(Folder + "/packs/menus/" + menus.Name);
    for (const char* pack : {"menus", "on_demand/later", "broken"}) {
      ContainerIndex index{.Assets = {{.Path = menus.Name, .IsRaw = true}}};
      ContainerWriter::Write(Folder + "/packs/" + pack + ".pack", index, {bundle});
    }
    Catalogue::Write(Folder, {{base, "", ""}, {groups, "", ""}, {menus, "menus", provider}}, {});
    Files::UsePackaged(Folder);
  }
  ~PackedFolder() { std::filesystem::remove_all(Folder); }

 private:
  ContainerIndex WriteBundle(const std::string& group, const std::string& path, const std::string& text) const {
    const std::string name = group + "_assets_all.bundle";
    ContainerIndex index{.Name = name.substr(name.rfind('/') + 1), .Stamp = text};
    index.Assets.push_back(
        {.Path = path, .Identity = {GuidOfPath(path), "Vantor.Engine.DataAsset"}, .Size = text.size()});
    const Bytes content = ContainerWriter::Deflate(AsBytes(text));
    ContainerWriter::Write(Folder + "/" + name, index, {content});
    return index;
  }
};

constexpr auto Plan = R"({"assetBundles": [{"name": "broken", "deliveryMode": "InstallTime"}],
                          "assetPacks": [{"name": "later", "deliveryMode": "OnDemand"}, 5,
                                         {"name": "menus", "deliveryMode": "FastFollow"},
                                         {"name": "never", "deliveryMode": "DoNotPackage"}]})";

AssetDeliveryService& Deliver() { return SceneObject::Create("Delivery").AddComponent<AssetDeliveryService>(); }

struct LogListener : Object {
  std::vector<std::string> Lines;
  LogListener() {
    Log::Written.Add(this, [this](const LogLine& line) { Lines.push_back(line.Text); });
  }
};
}  // namespace

TEST(AssetDeliveryLocation, IsReadFromPathAndKey) {
  const struct {
    const char *Id, *Key, *Group, *Pack, *File;
  } cases[] = {
      {"/data/packs/menus/menus_assets_all.bundle", "menus_assets_all.bundle", "menus", "menus",
       "menus_assets_all.bundle"},
      {"/menus/packs/shared/menus_scenes_all.bundle", "menus_scenes_all.bundle", "menus", "shared",
       "menus_scenes_all.bundle"},
      {"packs\\shared\\old_assets_scenes_all.bundle", "x\\old_assets_scenes_all.bundle", "old_assets", "shared",
       "old_assets_scenes_all.bundle"},
      {"/data/voices.bundle", "voices.bundle", "", "", ""},
      {"menus_assets_all.bundle", "menus_assets_all.bundle", "", "", ""},
  };
  for (const auto& one : cases) {
    const AssetDeliveryLocation location(one.Id, one.Key);
    EXPECT_EQ(location.AddressedGroupName, one.Group) << one.Id;
    EXPECT_EQ(location.AssetPackFolderName, one.Pack) << one.Id;
    EXPECT_EQ(location.BundleLocationInAssetPack, one.File) << one.Id;
  }
}

TEST(AssetDelivery, EndsWhateverThePacksDo) {
  GameRun game;
  const PackedFolder folder("", Plan);
  auto store = std::make_unique<FolderPackStore>();
  store->Behaviours = {{"broken", {.Error = PackError::NetworkError}}, {"menus", {.Delay = 1}}};
  Packs::SetStore(std::move(store));
  LogListener log;
  AssetDeliveryService& service = Deliver();
  const RunningRoutine running = service.StartRoutine(service.DownloadAssetPacks());
  game.Frames(30);
  EXPECT_TRUE(running) << "one pack takes a second";
  game.Frames(60);
  EXPECT_FALSE(running);
  EXPECT_THAT(log.Lines, Contains("Error Downloading Pack \"broken\".\nError: NetworkError"));
  EXPECT_THAT(log.Lines, testing::Not(Contains(HasSubstr("never"))));

  for (const char* path : {"menus", "packs/menus.pack", "never"}) EXPECT_TRUE(service.IsNamedAssetPack(path)) << path;
  for (const char* path : {"Menus", "menus/other.pack", ""}) EXPECT_FALSE(service.IsNamedAssetPack(path)) << path;
  constexpr const char* File = "menus_assets_all.bundle";
  EXPECT_EQ(service.GetAssetBundle("menus", File)->Load<DataAsset>("greeting")->Text(), "Hello");
  EXPECT_TRUE(service.GetAssetBundle("later", File)) << "it came on demand";
  EXPECT_FALSE(service.GetAssetBundle("broken", File));
  EXPECT_FALSE(service.GetAssetBundle("menus", "nothing"));
  EXPECT_FALSE(service.GetAssetBundle("absent", File));
  EXPECT_THAT(log.Lines, Contains("Error Getting Asset Location for Pack: absent"));
  std::vector<bool> loaded;
  for (const char* pack : {"menus", "absent"})
    service.GetAssetBundleAsync(pack, File, [&](Ref<AssetBundle> bundle) { loaded.push_back(bool(bundle)); });
  game.Frames(90);
  EXPECT_THAT(loaded, testing::UnorderedElementsAre(true, false));
}

TEST(BundleProviders, OpenPacksAndFilesAndComeBackAfterAnUnload) {
  for (const char* provider :
       {"Vantor.AssetDelivery.VantorAsyncAssetBundleProvider", "Vantor.AssetDelivery.VantorSyncAssetBundleProvider",
        "Vantor.Loading.SyncBundleProvider"})
    for (const bool isPack : {true, false}) {
      SCOPED_TRACE(std::string(provider) + (isPack ? " pack" : " file"));
      GameRun game;
      const PackedFolder folder(provider, Plan);
      if (isPack) Deliver();
      // What is not meant to be read is not there.
      if (isPack && provider != std::string("Vantor.Loading.SyncBundleProvider")) {
        std::filesystem::remove_all(folder.Folder + "/packs/menus");
      } else {
        std::filesystem::remove(folder.Folder + "/packs/menus.pack");
      }
      for (int round = 0; round < 3; ++round) {
        const auto load = Assets::Load<DataAsset>("menus/greeting");
        game.Frames(8);
        ASSERT_TRUE(load.Result()) << round;
        EXPECT_EQ(load.Result()->Text(), "Hello");
        load.Release();
        game.Frames(1);  // its bundle is let go at the end of this one
      }
    }
}

TEST(BundleProviders, TakeAnAssetOutOfTheFirstBundle) {
  GameRun game;
  const PackedFolder folder("", Plan);
  struct Opened : BundleResource {
    Ref<AssetBundle> Bundle;
    Ref<AssetBundle> GetAssetBundle() override { return Bundle; }
  } opened, other;
  opened.Bundle = AssetBundle::Open(folder.Folder + "/packs/menus/menus_assets_all.bundle");
  Object noBundle;
  for (const bool hasBundle : {true, false}) {
    std::vector<Ref<Object>> dependencies{noBundle};
    if (hasBundle) dependencies.insert(dependencies.end(), {opened, other});
    SyncBundledAssetProvider provider;
    std::optional<bool> answer;
    provider.Provide(ProvideRequest({.InternalId = "menus/greeting"}, Types::Of(typeid(DataAsset)), dependencies,
                                    [&](Ref<Object> result, bool succeeded, std::exception_ptr error) {
                                      answer = succeeded;
                                      EXPECT_EQ(bool(result.As<DataAsset>()), hasBundle);
                                      EXPECT_EQ(error == nullptr, hasBundle);
                                    }));
    EXPECT_EQ(answer, hasBundle);
  }
}

TEST(SyncAssetLoader, KeepsAKeyUntilItIsReleased) {
  GameRun game;
  const PackedFolder folder("", Plan);
  EXPECT_THROW(SyncAssetLoader::LoadAsset<DataAsset>("menus/greeting"), InvalidOperationError);
  SyncAssetLoader::Initialize();
  game.Frames(2);
  ASSERT_TRUE(SyncAssetLoader::Ready());
  EXPECT_THROW(SyncAssetLoader::LoadAsset<DataAsset>(""), ArgumentError);

  Ref<DataAsset> greeting = SyncAssetLoader::LoadAsset<DataAsset>("menus/greeting");
  ASSERT_TRUE(greeting);
  game.Frames(2);
  EXPECT_EQ(SyncAssetLoader::LoadAsset<DataAsset>("menus/greeting").Get(), greeting.Get());
  SyncAssetLoader::Release("menus/greeting");
  game.Frames(2);
  EXPECT_FALSE(greeting);
  EXPECT_TRUE(SyncAssetLoader::LoadAsset<DataAsset>("menus/greeting"));

  LogListener log;
  for (int i = 0; i < 2; ++i) EXPECT_FALSE(SyncAssetLoader::LoadAsset<DataAsset>("menus/nothing"));
  EXPECT_EQ(log.Lines.size(), 1) << "a known failure is silent";
  SyncAssetLoader::Release("menus/nothing");
  SyncAssetLoader::Release("never loaded");
  EXPECT_FALSE(SyncAssetLoader::LoadAsset<DataAsset>("menus/nothing"));
  EXPECT_EQ(log.Lines.size(), 2);
}

TEST(SyncAssetLoader, MakesOneCopyOfAKey) {
  GameRun game;
  AssetFixture assets;
  assets.Add<Template>("toy", R"({ "position": [1, 0, 0] })");
  assets.Use();
  SyncAssetLoader::Initialize();
  game.Frames(2);
  SceneObject& shelf = SceneObject::Create("Shelf");
  shelf.SetPosition({0, 5, 0});
  for (const bool inWorld : {false, true}) {
    const Ref<SceneObject> toy = SyncAssetLoader::Instantiate("toy", shelf, inWorld);
    ASSERT_TRUE(toy);
    EXPECT_EQ(toy->Position(), (inWorld ? Vec3(1, 0, 0) : Vec3(1, 5, 0)));
    EXPECT_THROW(SyncAssetLoader::Instantiate("toy"), ArgumentError);
    EXPECT_EQ(shelf.ChildCount(), 1);
    SyncAssetLoader::Release("toy");
    game.Frames(2);
    EXPECT_FALSE(toy);
  }
}

TEST(CancelableAsyncOperationHandle, EndsOnceAndLeavesNothing) {
  GameRun game;
  AssetFixture assets;
  assets.Add<Template>("toy", "{}");
  assets.Use();
  SceneObject& shelf = SceneObject::Create("Shelf");
  for (const int framesBefore : {0, 5}) {
    CancelableAsyncOperationHandle<Ref<SceneObject>> load(Assets::Instantiate("toy", {.Parent = shelf}));
    int completed = 0, cancelled = 0;
    load.Completed.Add(&load, [&] { ++completed; });
    load.Cancelled.Add(&load, [&] { ++cancelled; });
    game.Frames(framesBefore);
    load.Cancel(true);
    load.Cancel();
    game.Frames(5);
    EXPECT_EQ(completed, framesBefore > 0 ? 1 : 0);
    EXPECT_EQ(cancelled, 1);
    EXPECT_EQ(shelf.ChildCount(), 0);
  }
}
