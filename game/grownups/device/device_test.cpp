#include <gmock/gmock.h>

#include "device/recording_host.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/grownups/device/permissions_service.h"
#include "game/grownups/device/rate_this_app_manager.h"
#include "game/grownups/device/ratings_monitor.h"
#include "game/grownups/device/total_playtime.h"
#include "game/grownups/settings/advertisements.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/system/platform_service.h"
#include "game/ui/flow/curtain_fixture.h"

using ::testing::Contains;

namespace {
struct GrownUpsDeviceTest : ::testing::Test {
  GrownUpsDeviceTest() {
    SaveManager::PrewarmInstance();
    TotalPlaytime = [this] { return Played; };
  }
  static int Reviews() { return int(std::ranges::count(RecordingHost::Current().Calls, "Store.AskForReview")); }
  GameRun Game;
  int Played = 0;
};
}  // namespace

TEST_F(GrownUpsDeviceTest, RatingsAreAskedForOnceARunAfterEnoughOccasions) {
  RateThisAppManager& manager = RateThisAppManager::Instance();
  EXPECT_FALSE(manager.TriggerPopup()) << "nothing is configured";
  const Handle<JsonFile> file = MakeAsset<JsonFile>();
  file->ParseFromString("{ \"MinLoopsLifetime\": 6 }");
  manager.Configuration()->Reload(file);
  for (int loop = 2; loop <= 8; ++loop) EXPECT_EQ(manager.TriggerPopup(), loop == 6) << loop;
  EXPECT_EQ(Reviews(), 1);
  EXPECT_EQ(
      manager.ToString(),
      "[RateThisAppManager:\nGameLoopsCompletedLifetime=8\nGameLoopsCompletedThisSession=8\nTriggersThisSession=1]");
  manager.HandleRateItPressed();
  EXPECT_TRUE(SaveManager::Instance().Load("IsAppRated", false));

  EXPECT_FALSE(RateThisAppManager::IsInstalled("org.other")) << "nobody knows";
  CoreServices::Own<PlatformService>(std::make_unique<PlatformService>());
  RecordingHost::Current().Packages = {{"org.other"}};
  EXPECT_TRUE(RateThisAppManager::IsInstalled("org.other"));
  EXPECT_FALSE(RateThisAppManager::IsInstalled("org.third"));
  EXPECT_THROW(RateThisAppManager::IsInstalled(""), ArgumentError);
}

TEST_F(GrownUpsDeviceTest, TheMomentForARatingFollowsTheMinutesPlayed) {
  Played = 3;
  EXPECT_FALSE(VIXRatingsHelper::TriggerRTA());
  EXPECT_EQ(VIXRatingsHelper::TimeUntilNextRTA(), 12) << "until the fifteenth minute";
  Played = 40;
  EXPECT_EQ(VIXRatingsHelper::TimeUntilNextRTA(), 0);
  EXPECT_FALSE(VIXRatingsHelper::TriggerRTA()) << "the first occasion";
  EXPECT_EQ(RateThisAppManager::Instance().GameLoopsCompletedLifetime(), 1);
  Played = 45;
  EXPECT_EQ(VIXRatingsHelper::TimeUntilNextRTA(), 5);
  VIXRatingsHelper::TriggerRTA();
  EXPECT_EQ(RateThisAppManager::Instance().GameLoopsCompletedLifetime(), 1) << "too soon";
}

TEST_F(GrownUpsDeviceTest, NobodyIsAskedForARatingBehindAShopWindow) {
  struct Window : Object, IAdvertisements {
    bool IsOpen = true;
    bool CanToggleAdvertisement() const override { return false; }
    bool IsAttemptingToShowAd() const override { return IsOpen; }
  } window;
  CoreServices::Set<IAdvertisements>(window);
  const RateThisAppManager& manager = RateThisAppManager::Instance();
  Played = 20;
  SceneObject::Create("MainMenu").AddComponent<RatingsMonitor>().Initialize();
  Played = 40;
  Game.Frames(12 * 60, 1);
  EXPECT_EQ(manager.GameLoopsCompletedLifetime(), 0);
  window.IsOpen = false;
  Game.Frames(31, 1);
  EXPECT_EQ(manager.GameLoopsCompletedLifetime(), 1);
  CoreServices::Remove<IAdvertisements>(window, false);
}

TEST_F(GrownUpsDeviceTest, NobodyIsAskedForARatingUnderALoadingScreen) {
  Curtain curtain;
  const auto loops = [] { return RateThisAppManager::Instance().GameLoopsCompletedLifetime(); };
  Played = 20;
  RatingsMonitor& monitor = SceneObject::Create("MainMenu").AddComponent<RatingsMonitor>();
  monitor.Initialize();
  EXPECT_FALSE(VIXRatingsHelper::TriggerRTA()) << "the starting point";
  Played = 40;
  monitor.Initialize();
  EXPECT_EQ(loops(), 0);
  curtain.IsActive = false;
  monitor.Initialize();
  EXPECT_EQ(loops(), 1);
}

TEST_F(GrownUpsDeviceTest, OneAnswerOfTheDeviceReportsAllThatWasAsked) {
  MakeAsset<PermissionsInitializer>()->Initialize();
  const auto service = CoreServices::Get<IPermissionsService>();
  std::vector<std::string> updated;
  service->Updated.Add(&*service.As<Object>(), [&](const auto& permission) { updated.push_back(permission.ID()); });
  RecordingHost::Current().Granted = {Permission::Microphone};
  service->Request(service->Microphone());
  Game.Frames(3);
  EXPECT_TRUE(updated.empty()) << "it was allowed already";
  RecordingHost::Current().Granted.clear();
  service->Request(service->Camera());
  service->Request(service->Microphone());
  Game.Frames(3);
  EXPECT_THAT(updated, Contains("Permission.Camera"));
  EXPECT_THAT(updated, Contains("Permission.Microphone"));
  EXPECT_TRUE(!service->IsAllowed(service->Camera()) &&
              !service->IsAllowed(Vantor::Permissions::Permission("Permission.Contacts")));
}
