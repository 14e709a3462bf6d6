/*
 * Plays whole starts of the game on a recorded device and checks what the promotion code has
 * saved, reported and opened. Each Start names the device's packages, may change the saves, and
 * then lets the service load and initialize. The profile's folder lives as long as the test, so a
 * later Start finds what an earlier one saved. Time is the shared s_now, which moves only when a
 * test moves it. The Promotion tests at the end use no kept profile and check tiers, addresses,
 * weights and blocked brands directly.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "device/app.h"
#include "device/recording_host.h"
#include "game/core/services/core_services.h"
#include "game/persistence/configurations/content_fixture.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/persistence/saves/save_manager.h"
#include "game/persistence/saves/user_data_manager.h"
#include "game/telemetry/vantor_telemetry.h"

#include "game/promotion/network/creatives_configuration.h"
#include "game/promotion/network/distribution_configuration.h"
#include "game/promotion/network/player_tiers.h"
#include "game/promotion/network/reward_ads_telemetry.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/promotion/network/vantor_network_telemetry.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pair;

namespace {
// Read by the clock that Publish sets. It starts at noon, so the pauses of
// AStartIsReportedWithWhatLedToIt, together just under four hours, do not reach the next day and
// its dates hold.
DateTime s_now;

// Events are kept in order and with repeats, so back() is the latest one. Of a property only the
// last value stays.
struct Listener : Object, IEventHandler, IUserPropertyHandler {
  std::vector<std::pair<std::string, TelemetryParameters>> Events;
  TelemetryParameters Properties;
  void OnEventLogged(const std::string& name, const TelemetryParameters& parameters) override {
    Events.emplace_back(name, parameters);
  }
  void OnUserPropertyUpdated(const std::string& name, const std::string& value) override { Properties[name] = value; }
  // Properties that come as a set of parameters are dropped, as no test here looks at them.
  void OnUserPropertyUpdated(const std::string&, const TelemetryParameters&) override {}
};

// This game's assets: only its three letters.
struct NetworkTest : testing::Test, AssetFixture {
  NetworkTest() {
    constexpr const char* Project = "Vantor.ProjectSettings.ProjectSettingsAsset";
    AddAs(Project, "Initialization/ProjectSettings", R"({ "ProjectShortCode": "VIX" })");
    // "#0" stands for the first of the references passed along, the project settings added above.
    AddAs("Vantor.Initialization.FrameworkSettings", "Initialization/FrameworkSettings", R"({ "Settings": ["#0"] })",
          {{"Initialization/ProjectSettings", Project}});
    // There is no BaseURI here, so the address is built from the setting "content_server".
    // LinksLeadToStoreAndPictures depends on that.
    AddData("Configs/VantorNetwork", R"({ "ResumeLaunchInterval": 3600 })");
    Use();
    // s_now outlives a test, so each one has to set it back.
    s_now = *DateTime::FromDate(2026, 12, 18, 12);
  }
  // Takes away the clock that Publish has set, or later tests would stand still at s_now.
  ~NetworkTest() override { DateTime::SetClock({}); }
  const KeptProfile Profile;
};

// A start of the game on a device with these packages.
struct Start : ProfileRun {
  Listener Heard;
  VantorNetworkService& Service;

  // The order counts. ProfileRun opens the kept folder, then Publish prepares device, clock and
  // saves and makes the service, and only then does the body load it. The listener is added before
  // LoadProfile so that it can hear what the start itself reports.
  explicit Start(const KeptProfile& profile, std::vector<std::string> packages = {"org.dollhouse.game"},
                 const std::function<void()>& before = {})
      : ProfileRun(profile.Folder), Service(Publish(std::move(packages), before)) {
    VantorTelemetry::AddEventHandler(Heard);
    VantorTelemetry::AddUserPropertyHandler(Heard);
    Service.LoadProfile();
    // Loading makes the user, but being ready also takes Initialize.
    EXPECT_FALSE(VantorNetworkService::IsReady());
    Service.Initialize();
    EXPECT_TRUE(VantorNetworkService::IsReady());
  }
  static VantorNetworkService& Publish(std::vector<std::string> packages, const std::function<void()>& before) {
    DataServerClient::IsOffline = true;
    RecordingHost::Current().Packages = std::move(packages);
    DateTime::SetClock([] { return s_now; });  // the device has begun with one of its own
    // The run exists by now, so saves can be written, and the service that will read them has not
    // been made yet.
    if (before) before();
    return CoreServices::Own<IVantorNetworkService>(std::make_unique<VantorNetworkService>());
  }
  static VantorNetworkTracking& Record() { return VantorNetworkService::UserTelemetry(); }
};

// Removes only the mark of the first install. The record stays, and a record without the mark is
// what makes the next start count as a reinstall.
void Reinstall() { SaveManager::Instance().Remove(VantorNetworkTelemetry::FirstInstallKey); }
void Advance(int days) { s_now.Ticks += days * DateTime::TicksPerDay; }
}  // namespace

// Each round ends two days later, so the starts fall on the 18th, 20th, 22nd and 24th. At the
// third the first install is 22 - 18 = 4 days old and the new one 0; at the fourth they are 6 and
// 2. Launches grow with each start, installs only when the mark is gone.
TEST_F(NetworkTest, TheRecordCountsInstallationsAndStarts) {
  struct {
    void (*Before)();
    int Installs, Launches;
    std::string First, Again;
    int DaysSinceFirst, DaysSinceAgain;
  } const starts[] = {{nullptr, 1, 1, "2026-12-18", "", 0, 0},
                      {nullptr, 1, 2, "2026-12-18", "", 2, 0},
                      {Reinstall, 2, 3, "2026-12-18", "2026-12-22", 4, 0},  // the device's backup has kept the record
                      {nullptr, 2, 4, "2026-12-18", "2026-12-22", 6, 2}};
  for (const auto& start : starts) {
    // The braces mean a device without packages, not the default list. A null Before becomes an
    // empty function, which Publish does not call.
    const Start game(Profile, {}, start.Before);
    const VantorNetworkTracking& record = Start::Record();
    EXPECT_EQ(record.ProjectID, "VIX");
    EXPECT_EQ(record.TotalNbInstall, start.Installs);
    EXPECT_EQ(record.TotalNbLaunch, start.Launches);
    EXPECT_EQ(record.FirstTimeInstallDate, start.First);
    EXPECT_EQ(record.InitialInstallDate, start.First);
    EXPECT_EQ(record.ReInstallDate, start.Again);
    EXPECT_EQ(record.NbDaysSinceInitialInstall, start.DaysSinceFirst);
    EXPECT_EQ(record.NbDaysSinceReInstall, start.DaysSinceAgain);
    EXPECT_TRUE(record.RewardedAdsEligible);
    Advance(2);
  }
}

// The texts are cut off, a list, a bare string, a word in place of a number, and an object without
// fields. A count of 1 shows that neither the 5 in the cut text nor the launch saved in the round
// before was carried on.
TEST_F(NetworkTest, ARecordThatCannotBeReadBeginsAnew) {
  for (const char* text : {"{\"TotalNbLaunch\":5", "[]", "\"VIX\"", "{\"TotalNbLaunch\":\"many\"}", "{}"}) {
    const Start game(Profile, {}, [&] { UserDataManager::SaveString("VantorNetwork", text); });
    EXPECT_EQ(Start::Record().TotalNbLaunch, 1) << text;
    EXPECT_EQ(Start::Record().InitialInstallDate, "2026-12-18") << text;
  }
}

// An older text lacks fields, has one that is unknown and holds "Unknown" for a date. Its sums
// must survive, and the date is replaced by that of this start.
TEST_F(NetworkTest, TheRecordKeepsWhatEarlierVersionsHaveCounted) {
  const Start game(Profile, {}, [] {
    UserDataManager::SaveString("VantorNetwork", R"({"TotalRevenue": 12.5, "TotalSubRevenue": 3.14159, "Old": 1,)"
                                                 R"("InitialInstallDate": "Unknown", "TotalNbInstall": 1})");
    // This count once had a key of its own: the 4 must move into the record and the key must go.
    SaveManager::Instance().Save("TOTAL_NB_STORE_EXPOSED", 4);
    // With the mark present the start is no reinstall, which is why ReInstallDate is saved as null
    // below.
    SaveManager::Instance().Save(VantorNetworkTelemetry::FirstInstallKey, 1);
  });
  // 12.5 lies in the tier from 10 to 19.99.
  EXPECT_EQ(VantorNetworkService::User()->PlayerSpendingTier(), "P10");
  EXPECT_EQ(Start::Record().StoreExposed, 4);
  EXPECT_EQ(Start::Record().InitialInstallDate, "2026-12-18");
  // A record begun anew has this on, as the first test shows; a record read from text does not get
  // that default.
  EXPECT_FALSE(Start::Record().RewardedAdsEligible) << "what the text lacks is off";
  EXPECT_FALSE(SaveManager::Instance().ContainsKey("TOTAL_NB_STORE_EXPOSED"));
  // Amounts are written with a decimal even when they are zero, and 3.14159 is shortened to 3.14.
  const std::string saved = UserDataManager::LoadString("VantorNetwork");
  EXPECT_THAT(saved, HasSubstr(R"("ReInstallDate":null)"));
  EXPECT_THAT(saved, HasSubstr(R"("TotalEntitlementRevenue":0.0)"));
  EXPECT_THAT(saved, testing::EndsWith(R"("TotalSubRevenue":3.14})"));
}

// One start a day from the 18th on. The beetle game appears on the 19th, is missing on the 21st
// and is back on the 23rd. Each change sets only its own date: after the return the install date
// is new while the uninstall date stays at the 21st. Starts without a change leave both alone.
TEST_F(NetworkTest, SisterGamesAreFollowedAsTheyComeAndGo) {
  const std::string beetle = "org.dollhouse.beetle_garage", game = "org.dollhouse.game";
  struct {
    std::vector<std::string> Packages;
    std::string List, Install, Uninstall;
  } const starts[] = {{{game}, "VIX", "NotInstalled", "NotInstalled"},
                      {{beetle, "org.other", game, beetle}, "BEE,VIX", "2026-12-19", "Installed"},
                      {{beetle, game}, "BEE,VIX", "2026-12-19", "Installed"},
                      {{game}, "VIX", "2026-12-19", "2026-12-21"},
                      {{game}, "VIX", "2026-12-19", "2026-12-21"},
                      {{game, beetle}, "VIX,BEE", "2026-12-23", "2026-12-21"}};
  for (const auto& start : starts) {
    const Start run(Profile, start.Packages);
    // The list follows the order of the device's packages, names a game once even if its package
    // comes twice, and leaves out packages that are not in the table.
    EXPECT_EQ(Start::Record().ListOfInstalledApps, start.List);
    EXPECT_THAT(UserDataManager::LoadString("DATE_INSTALL_PROXY_UNINSTALL_PROXY"),
                HasSubstr("BEE_" + start.Install + "_" + start.Uninstall + ";"));
    // The running game keeps the date of the first start through all rounds.
    EXPECT_THAT(UserDataManager::LoadString("DATE_INSTALL_PROXY_UNINSTALL_PROXY"), HasSubstr("VIX_2026-12-18_Unknown"));
    EXPECT_EQ(AppFilter::IsAppInstalled("BEE"), start.List.find("BEE") != std::string::npos);
    EXPECT_FALSE(AppFilter::IsAppInstalled("EE")) << "only whole names";
    Advance(1);
  }
}

// The list of installed apps must follow a configuration that arrives after the start. Reload adds
// the package to the shared table, and the service, which listens to Updated, then asks for the
// list again.
TEST_F(NetworkTest, AConfigurationMayNameMorePackages) {
  const auto setStaff = [] { Host::Current().Settings.Set("staff_package", "studio"); };
  // The setting is made in Publish, before LoadProfile asks for the list the first time.
  const Start game(Profile, {"org.new", "studio"}, setStaff);
  const Handle<JsonFile> json = MakeAsset<JsonFile>();
  json->ParseFromString(R"({"PackageIdMap": {"org.new": "NEW", "org.none": "", "": "NIL", "org.five": 5}})");
  // Before the reload neither package yields letters: "org.new" is not known yet, and "studio" is
  // set as the staff package.
  EXPECT_EQ(AppsQueryService().QuerySchemeToAppAcronym(VantorStudiosAndroidPackageIds::DefaultPackageMapping()), "");
  VantorNetworkService::Configuration()->Reload(json);
  EXPECT_EQ(Start::Record().ListOfInstalledApps, "NEW");
  // Of the four entries only "org.new" counts. An empty code, an empty package and a number are
  // skipped, so the eight include just one from this JSON.
  EXPECT_EQ(VantorNetworkService::Configuration()->PackageIdMap().size(), 8);
}

// Plays a first launch and a later one on the same profile, and follows each through the reports
// at the start, the delayed "Launch" and the return from the background.
TEST_F(NetworkTest, AStartIsReportedWithWhatLedToIt) {
  for (const bool isFirst : {true, false}) {
    Start game(Profile);
    SaveManager::Instance().Save("FirstLaunch", isFirst ? 1 : 0);  // as telemetry does
    // Drops what the start itself has reported, so that the count below covers only the two calls
    // that follow.
    game.Heard.Events.clear();
    VantorNetworkService::User()->BuildUserProperties();
    VantorNetworkService::User()->LogInitEvents();
    EXPECT_EQ(game.Heard.Events.size(), isFirst ? 1 : 0);
    if (isFirst) {
      EXPECT_EQ(game.Heard.Events[0].first, "FirstInstall");
      EXPECT_THAT(game.Heard.Events[0].second, Contains(Pair("reinstall", "false")));
    }
    EXPECT_EQ(game.Heard.Properties["nb_app_current"], "1");
    // "Launch" does not come from LogInitEvents at once, or the count above would include it. It
    // follows within these frames.
    GameRun::Frames(130);
    const auto& [name, parameters] = game.Heard.Events.back();
    EXPECT_EQ(name, "Launch");
    EXPECT_THAT(parameters, Contains(Pair("launch_from_first_install", isFirst ? "true" : "false")));
    EXPECT_THAT(parameters, Contains(Pair("launch_from_reinstall", "false")));
    EXPECT_THAT(parameters, Contains(Pair("initial_launch_date", "2026-12-18")));

    // Away for one second less than an hour, and for an hour.
    for (const auto& [seconds, events] : {std::pair(3599, 0), std::pair(3600, 1)}) {
      // Cleared in each round, so that a report from one pause is not counted for the next.
      game.Heard.Events.clear();
      App::Paused(true);
      // The clock moves while the game is paused. The configured interval is 3600 seconds, and
      // reaching it exactly is enough.
      s_now = s_now + seconds;
      App::Paused(false);
      ASSERT_EQ(game.Heard.Events.size(), events) << seconds;
    }
    // The events of the longer pause are still there. Its duration is told in minutes: 3600 / 60 =
    // 60.
    EXPECT_EQ(game.Heard.Events[0].first, "ResumeLaunch");
    EXPECT_THAT(game.Heard.Events[0].second, Contains(Pair("duration_minimized", "60")));
    EXPECT_THAT(game.Heard.Events[0].second, Contains(Pair("resume_entry_point", "GameLoop")));
  }
}

// Closing names no place, so "Store", "Shelf" and 5 must come from the tap before it. 7.9 seconds
// are told as 7, and a rewarded film that could not be skipped gives "NotSkippable". The whole
// event is compared, so a parameter too many fails as well.
TEST_F(NetworkTest, RewardsRememberWhereTheyWereOffered) {
  Start game(Profile);
  game.Heard.Events.clear();
  RewardAdsTelemetry::TapRewardedAdButton("Store", "Shelf", 5);
  RewardAdsTelemetry::CloseRewardedAd(true, 7.9f, false);
  EXPECT_EQ(Start::Record().TotalRewardedAdButtonTaps, 1);
  EXPECT_EQ(game.Heard.Properties["AD_REWARDED_TOTAL_TAPS"], "1");
  EXPECT_EQ(game.Heard.Events.back(),
            (std::pair<std::string, TelemetryParameters>("CloseRewardedAd", {{"entry_point", "Store"},
                                                                             {"entry_point_details", "Shelf"},
                                                                             {"currency_given_qty", "5"},
                                                                             {"type", "ThirdParty"},
                                                                             {"skippable_result", "NotSkippable"},
                                                                             {"total_duration", "7"},
                                                                             {"exit_reason", "ReturnGame"}})));
}

// Follows a link for each kind of store and the addresses of pictures. The slash at the end of the
// server's address must not appear twice in them.
TEST_F(NetworkTest, LinksLeadToStoreAndPictures) {
  const Start game(Profile, {}, [] { Host::Current().Settings.Set("content_server", "https://a.b/"); });
  const Ref<IAppDistributor> store = VantorNetworkService::Distributor();
  store->OpenProductPage("pkg.one", {{"utm_campaign", "C&1"}, {"utm_medium", "M1"}, {"utm_source", "S1"}});
  EXPECT_EQ(
      RecordingHost::Current().Calls.back(),
      "Links.Open https://play.google.com/store/apps/details?id=pkg.one&utm_campaign=C&1&utm_medium=M1&utm_source=S1");
  App::Paused(true);
  App::Paused(false);
  EXPECT_TRUE(store->StoreViewActive()) << "whoever hears of the pause must know why";
  // Pausing and resuming leave the store view active; gaining the focus ends it.
  App::FocusChanged(true);
  EXPECT_FALSE(store->StoreViewActive());
  // This store refuses an empty package and also empty parameters. The two stores below accept a
  // link without parameters.
  EXPECT_THROW(store->OpenProductPage("", {}), ArgumentError);
  EXPECT_THROW(store->OpenProductPage("pkg.one", {}), ArgumentError);

  for (const auto& [name, link] : {std::pair("amazon", "amzn://apps/android?p=pkg.one"),
                                   {"apple", "https://apps.apple.com/app/idpkg.one?mt=8&pt="}}) {
    Host::Current().Settings.Set("store", name);
    // Make looks at the setting on each call, so each round gets the distributor of another store.
    AppDistributor::Make()->OpenProductPage("pkg.one", {});
    EXPECT_EQ(RecordingHost::Current().Calls.back(), std::string("Links.Open ") + link);
  }

  std::vector<std::string> uris;
  UriExtensions::BuildAssetUri(ConfigURIs{{{"a.png", 1}, {"no address.png", 1}, {"b.png", 1}}, ""}, uris);
  EXPECT_THAT(uris, ElementsAre("https://a.b/prod/a.png", "https://a.b/prod/b.png"));
  EXPECT_EQ(VantorNetworkConfiguration::CampaignTokenPrefix(), "VN_VIX");
}

TEST(Promotion, LinksTellWhereAndWhatInShortCodes) {
  const GameRun game;
  // "XX" is in none of the lists and so gets the tier for the rest of the world.
  for (const auto& [country, tier] : {std::pair("US", "T1US"), {"GB", "T1EN"}, {"HK", "T1ZH"}, {"XX", "TROW"}}) {
    DataServerClient::Locale().SetCountryCode(country);
    EXPECT_EQ(PlayerTiers::OfCountry(), tier) << country;
  }
  // Both ends of a tier belong to it, so 9.99 is "P01" and 10 is "P10". A sum that no tier covers,
  // such as 9.995, 29.995 or -1, gives "P00".
  for (const auto& [total, tier] : {std::pair(0.0f, "P00"),
                                    {9.99f, "P01"},
                                    {9.995f, "P00"},
                                    {10.0f, "P10"},
                                    {29.995f, "P00"},
                                    {-1.0f, "P00"},
                                    {1000.0f, "P30"}})
    EXPECT_EQ(PlayerTiers::OfSpending(total), tier) << total;
  // Upright and lying screens have the same name. 2400 by 1080 is 20:9, which has no name of its
  // own.
  for (const auto& [width, height, name] :
       {std::tuple(1920, 1080, "16:9"), {1080, 1920, "16:9"}, {2400, 1080, "Others"}, {1024, 768, "4:3"}})
    EXPECT_EQ(VantorNetworkTelemetry::AspectRatioName(width, height), name);
}

// The number before the extension is replaced wherever it occurs: both 720s become 480. In
// "_1_11.a" the number is 11, so the lone 1 stays. An address without such a number is returned
// unchanged.
TEST(Promotion, FilmsComeInTheSizeOfTheCountry) {
  for (const auto& [address, resolution, expected] : {std::tuple("clip_720.mp4", "1080", "clip_1080.mp4"),
                                                      {"clip_720_720.mp4", "480", "clip_480_480.mp4"},
                                                      {"clip_.webm", "480", "clip_.webm"},
                                                      {"clip", "480", "clip"},
                                                      {"_1_11.a", "111", "_1_111.a"},
                                                      {".a", "1", ".a"}})
    EXPECT_EQ(WithResolution(address, resolution), expected);

  const GameRun game;
  DataServerClient::Locale().SetCountryCode("CA");
  // "CA" is in both tiers, and the 360 of tier "A" must win over the 9 of "B". Malformed parts are
  // included too: a number where pictures belong, and a number for a whole app.
  const auto creatives = WithContent<VantorNetworkCreativesConfiguration>(
      R"({"Tiers": {"A": {"Resolution": "360", "Countries": ["CA", "US"]}, "B": {"Resolution": "9", "Countries": ["CA"]}},
          "Creatives": {"X": {"VideoURI": [{"URI": "X_1.webm"}], "IconURI": [{"URI": "x_1.png"}], "ImageURI": 5}, "Y": 7}})");
  const auto app = VantorNetworkCreativesConfiguration::GetAppMetadata("X");
  ASSERT_TRUE(app);
  // The tier's resolution changes films only; the icon "x_1.png" below keeps its name.
  EXPECT_EQ(AppMetadata::SetWeightSelectedURI(*app->VideoURIInfo), "X_360.webm");
  EXPECT_EQ(app->IconURIInfo->Creatives[0].URI, "x_1.png");
  EXPECT_FALSE(app->ImageURIInfo);
  // An app whose entry cannot be used is still known, unlike one that is not listed.
  EXPECT_TRUE(VantorNetworkCreativesConfiguration::GetAppMetadata("Y"));
  EXPECT_FALSE(VantorNetworkCreativesConfiguration::GetAppMetadata("Z"));
}

// The usable weights are 3 and 1, so of 4000 draws about 4000 * 3 / 4 = 3000 go to "often". The
// spread of such a count is about 27, so a margin of 150 hardly ever fails by chance. Weights of
// zero and below are never drawn.
TEST(Promotion, CreativesAreDrawnByTheirWeight) {
  const GameRun game;
  ConfigURIs uris{{{"often", 3}, {"seldom", 1}, {"never", 0}, {"wrong", -5}}, ""};
  std::map<std::string, int> drawn;
  for (int i = 0; i < 4000; ++i) ++drawn[AppMetadata::SetWeightSelectedURI(uris)];
  EXPECT_NEAR(drawn["often"], 3000, 150);
  EXPECT_EQ(drawn["often"] + drawn["seldom"], 4000);
  // With no weight to draw by, the address chosen earlier stays.
  ConfigURIs weightless{{{"a", 0}, {"b", 0}}, "before"};
  EXPECT_EQ(AppMetadata::SetWeightSelectedURI(weightless), "before");
}

// Only a brand given as text and a list of countries block an app. "DEF" has a number for a brand,
// "GHI" an empty one and "XYZ" none, and all three stay available even though the empty brand is
// listed for "JP".
TEST(Promotion, ABrandMayBeBlockedInACountry) {
  const GameRun game;
  const auto rules = WithContent<VantorNetworkDistributionConfiguration>(
      R"({"APP_BRANDS": {"ABC": "B", "DEF": 5, "GHI": ""}, "BRAND_BLOCKED": {"B": ["JP"], "C": "JP", "": ["JP"]}})");
  EXPECT_FALSE(rules->IsAppAvailable("ABC", "JP"));
  EXPECT_TRUE(rules->IsAppAvailable("ABC", "US"));
  for (const char* app : {"DEF", "GHI", "XYZ"}) EXPECT_TRUE(rules->IsAppAvailable(app, "JP")) << app;
}
