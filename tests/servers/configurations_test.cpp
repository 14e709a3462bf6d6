// The game's configurations against a real server: what is asked, what is believed, and what a child never notices.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "device/host.h"
#include "game/persistence/configurations/configurations_settings.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/network/internet_reachability.h"
#include "game/telemetry/ab_testing/ab_testing.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "loop/time.h"
#include "net/network.h"
#include "net/url.h"
#include "tests/servers/config_server.h"
#include "tests/servers/eventually.h"

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::StartsWith;

namespace {
// Records what a configuration is told. Heard gathers the title at each update, as in "packaged,
// new, ", so a test sees the order and any needless repetition; Answers also counts the replies
// that bring no update.
class TitleConfiguration : public FilterableConfiguration {
 public:
  TitleConfiguration() {
    Updated.Add(this, [this] { Heard += Title + ", "; });
    ServerResponseReceived.Add(this, [this] { ++Answers; });
  }
  std::string Key() const override { return File; }
  std::string File = "Flow", Title, Heard;
  bool Throws = false;
  int Answers = 0;  // with content or without
  DataServerRequestError LastError = DataServerRequestError::Ok;

 protected:
  void OnServerResponseError(DataServerRequest& request) override {
    LastError = request.ErrorType();
    ++Answers;
  }
  void LoadFromJsonFile(const JsonFile& json) override {
    // The packaged content always loads, so with Throws set only content from elsewhere fails.
    if (Throws && json.GetStringValue("Title") != "packaged") throw FormatError("Not what I expected");
    Title = json.GetStringValue("Title");
  }
};

struct Packages : AssetFixture {
  Packages() {
    // The last two names are no plain file names: they would lead out of a folder or into another
    // one.
    for (const char* key : {"Flow", "Other", "AgeGate", "VantorUI", "..", "a/b"})
      AddData("Configs/" + std::string(key), R"({"Title": "packaged"})");
    AddData("Configs/ABTest", R"({"UserGroups": []})");
    AddData("Configs/DataServerClient", R"({"Metadata": {"Version": "1.0"}})");
    Use();
  }
};

// One run of the game, whose profile outlives it.
struct Life : ProfileRun {
  // Address, key, version and network are set before the services start, because these look at
  // them. The profile's folder is left in place, so a later Life on the same path finds what this
  // one kept.
  Life(const ConfigServer& server, const std::string& profile, const std::string& version = "1.0.0",
       Network::Quality network = Network::Quality::On)
      : ProfileRun(profile) {
    BuildSettings& settings = Host::Current().Settings;
    settings.Set("configuration_server", server.Url());
    settings.Set("configuration_key", server.PublicKeyXml());
    Host::Current().Device->AppVersion.Fix(version);
    Network::Pretend(network);
    SaveManager::PrewarmInstance();
    VantorInternetReachability::PrewarmInstance();
    Frames(2);  // it has reported: each report that the network is there sends at once what waits
    MakeAsset<HardwareInitializer>()->Initialize();
    Flow = DynamicConfiguration::Create<TitleConfiguration>();
    Other = DynamicConfiguration::Create<TitleConfiguration>();
    Other->File = "Other";
    // Notes each address as it is sent, whether or not an answer comes. It is unescaped so that
    // tests can look for quotes and brackets.
    Network::Sent.Add(Flow.Get(), [this](Traffic, const std::string& url) { Sent.push_back(Url::Unescape(url)); });
  }
  // Loads first and starts the client afterwards, so the keys are already waiting when it begins.
  // Without ABTest::Initialize() they stay waiting, which one test below needs.
  void StartClient() {
    Other->Load();
    Flow->Load();
    DataServerClient::Instance().Initialize(*MakeAsset<ConfigurationsSettings>(), {}, DataServerCallbackMode::Single);
  }
  void Start() {
    StartClient();
    ABTest::Initialize();
  }
  // Game time passes faster than the server's.
  static void Wait(float seconds) {
    Time::Scale = 100;
    // Wait(0.9f) makes 9 frames of 0.001 s, each 0.1 s for the game. The product is rounded, since
    // a float just below a whole number would otherwise lose a frame.
    Frames(int(std::lround(seconds * 10)), 0.001f);
    Time::Scale = 1;
  }
  // The question leaves, and the answer comes before any more time has passed.
  static void Exchange(const TitleConfiguration& asking) {
    // Counted before the frame runs, since an answer that came during it would be missed
    // otherwise. One frame a little longer than BatchTime makes the batch leave.
    const int before = asking.Answers;
    Frames(1, DataServerClient::BatchTime + 0.01f);
    ASSERT_TRUE(Eventually([&] { return asking.Answers > before; }));
  }
  void Exchange() const { Exchange(*Flow); }

  Handle<TitleConfiguration> Flow, Other;
  std::vector<std::string> Sent;  // addresses
};

struct ConfigurationsOnlineTest : testing::Test {
  Packages Packaged;
  ConfigServer Server;
  // Lies in the fixture's folder, so all lives of one test can share it and the next test starts
  // afresh.
  std::string Profile = Packaged.Folder + "/profile";

  ConfigurationsOnlineTest() {
    Server.Set("Flow", R"({"Title": "new"})");
    Server.Set("Other", R"({"Title": "other"})");
    Server.Set("ABTest", R"({"UserGroups": []})");
    Server.Set("DataServerClient", R"({"Metadata": {"Version": "1.1"}})");
  }
  // The latest request that names Flow, as the server saw it and unescaped; empty if there was
  // none.
  std::string LastRequest() const {  // for Flow
    std::string last;
    for (const std::string& request : Server.Requests())
      if (request.find("Flow") != request.npos) last = Url::Unescape(request);
    return last;
  }
};
}  // namespace

TEST_F(ConfigurationsOnlineTest, NewContentArrivesOnceAndIsRemembered) {
  {
    Life first(Server, Profile);
    first.Start();
    EXPECT_EQ(first.Flow->Heard, "packaged, ");
    // Just short of the time after which a batch leaves.
    Life::Wait(0.9f);
    EXPECT_THAT(first.Sent, ElementsAre()) << "all keys of the first second go together";
    first.Exchange();
    EXPECT_EQ(first.Flow->Heard, "packaged, new, ");
    ASSERT_EQ(Server.Requests().size(), 1u);
    EXPECT_THAT(LastRequest(), StartsWith("GET /query?v=1.0.0&b=&a=&p=GooglePlay&s=["));
    EXPECT_THAT(LastRequest(), HasSubstr("\"Flow\""));
    EXPECT_THAT(LastRequest(), HasSubstr("]&ab={\"StoreLocation\""));
    EXPECT_EQ(DataServerClient::ClientRegionCode(), "Quebec");
  }
  {
    Life second(Server, Profile);
    second.Start();
    EXPECT_EQ(second.Flow->Heard, "new, ") << "at once, and still the same after the server's answer";
    second.Exchange();
    EXPECT_EQ(second.Flow->Heard, "new, ");
    // The colon shows that the hash of the kept copy goes along, to which the server may answer
    // that nothing has changed.
    EXPECT_THAT(LastRequest(), HasSubstr("\"Flow:"));
  }
  {
    Life updated(Server, Profile, "1.1.0");
    updated.Start();
    // A copy kept by another version of the game is not used. The packaged content comes first
    // again, and the question below carries no hash.
    EXPECT_EQ(updated.Flow->Heard, "packaged, ");
    updated.Exchange();
    EXPECT_THAT(LastRequest(), HasSubstr("\"Flow\""));
  }
}

TEST_F(ConfigurationsOnlineTest, AChangedCopyIsNotBelieved) {
  std::string copy;
  {
    Life first(Server, Profile);
    first.Start();
    first.Exchange();
    // The path is taken while the first life still runs, and the file is changed only after its
    // end.
    copy = *DataServerClient::Cache().GetFilePath("Flow");
  }
  std::string text = *Files::ReadText(copy);
  // The new word is as long as the old and the text stays valid JSON, so only the signature can
  // give the change away.
  Files::WriteText(copy, text.replace(text.find("new"), 3, "bad"));
  Life second(Server, Profile);
  second.Start();
  EXPECT_EQ(second.Flow->Heard, "packaged, ");
}

TEST_F(ConfigurationsOnlineTest, ManyKeysLeaveInBatches) {
  Life life(Server, Profile);
  life.Start();
  life.Exchange();
  // The first exchange is over, so these 450 keys wait for a batch of their own.
  for (int i = 0; i < 450; ++i)
    DataServerClient::Instance().GetJsonFileForKey("Key" + std::to_string(i), {life.Flow.Get(), [] {}});
  const auto keys = [&] {
    std::vector<long> counts;
    for (const std::string& request : life.Sent) {
      // Counts the keys in each address and passes over requests without any, such as the one of
      // the first exchange.
      long count = 0;
      for (size_t at = 0; (at = request.find("Key", at)) != request.npos; ++at) ++count;
      if (count > 0) counts.push_back(count);
    }
    return counts;
  };
  Life::Wait(0.9f);
  EXPECT_THAT(keys(), ElementsAre());
  // 0.9 s and 0.11 s make 1.01 s, just past the batch time. All 450 then leave in the same frame,
  // at most 200 to a request.
  Life::Frames(1, 0.11f);
  EXPECT_THAT(keys(), ElementsAre(200, 200, 50));
}

TEST_F(ConfigurationsOnlineTest, NothingLeavesBeforeTheTestGroupIsKnown) {
  Life life(Server, Profile);
  life.StartClient();
  Life::Wait(5);
  EXPECT_THAT(life.Sent, ElementsAre());
  // The first question has not left yet, so a second one for the same key is turned away at once
  // as a duplicate.
  life.Flow->Load();
  EXPECT_EQ(life.Flow->LastError, DataServerRequestError::Duplicate);
  ABTest::Initialize();
  life.Exchange();
  EXPECT_EQ(life.Flow->Title, "new") << "the first question still counts";
}

TEST_F(ConfigurationsOnlineTest, AGameThatBeginsWithoutANetworkWaitsForIt) {
  Life life(Server, Profile, "1.0.0", Network::Quality::Off);
  life.Start();
  Life::Wait(3.5f);
  EXPECT_EQ(life.Flow->LastError, DataServerRequestError::NoInternet);
  EXPECT_EQ(life.Flow->Answers, 3) << "one each second";
  // Eligibility needs an answer from the server. Even an empty one will do, if it is signed, as a
  // test further down shows.
  EXPECT_FALSE(ABTest::Configuration()->IsUserEligible());
  Network::Pretend(Network::Quality::On);
  EXPECT_TRUE(Eventually([&] { return life.Flow->Title == "new"; })) << "at once";
}

// Whatever the server does, the game starts with what it has. What could be asked again is, once the network returns;
// the rest at the next start.
TEST_F(ConfigurationsOnlineTest, TroublesOfTheServerStayTheServers) {
  using enum DataServerRequestError;
  // When the new title gets there: in the same run without help, in the same run after the network
  // was gone and came back, or only in another run.
  enum Arrival { ByItself, WithTheNetwork, AtTheNextStart };
  const struct {
    const char* Name;
    Trouble Problem;
    void (*Spoil)(ConfigServer& server, Life& life);
    Arrival NewContent;
    DataServerRequestError Error = Ok;
  } cases[] = {
      {"silent", {.IsSilent = true}, nullptr, WithTheNetwork, Unknown},
      {"slow", {.Delay = 0.3}, nullptr, ByItself},
      {"refuses", {.Status = 500}, nullptr, WithTheNetwork, ServerError},
      {"breaks off", {.CutAt = 20}, nullptr, WithTheNetwork, ServerError},
      {"sends garbage", {.Status = 200}, nullptr, WithTheNetwork, ServerError},
      {"signs wrongly",
       {},
       [](ConfigServer& server, Life&) { server.SignWrongly(); },
       AtTheNextStart,
       VerificationError},
      {"leaves a key out", {}, [](ConfigServer& server, Life&) { server.LeaveOut("Flow"); }, AtTheNextStart},
      {"a configuration throws", {}, [](ConfigServer&, Life& life) { life.Other->Throws = true; }, ByItself},
  };
  for (const auto& trouble : cases) {
    SCOPED_TRACE(trouble.Name);
    // A profile for each case, so that no copy kept in one can help the next.
    const std::string profile = Packaged.Folder + "/" + trouble.Name;
    {
      Life life(Server, profile);
      Server.Misbehave(trouble.Problem);
      // Comes after the life was made but before it starts, since one case changes the life's own
      // Other and not the server.
      if (trouble.Spoil) trouble.Spoil(Server, life);
      life.Start();
      EXPECT_EQ(life.Flow->Heard, "packaged, ");
      const size_t asked = Server.Requests().size();
      Life::Wait(1.1f);
      ASSERT_TRUE(Eventually([&] { return Server.Requests().size() > asked; }));
      // A silent server never ends the request, so only the client's own time limit does. The game
      // has to pass it before any error is reported.
      if (trouble.Problem.IsSilent) Life::Wait(DataServerClient::RequestTimeout + 0.2f);
      // The test groups travel in the same request as Flow, so their callback tells that it is
      // over. Flow itself could not tell: when its key is left out, it hears nothing and its
      // LastError stays Ok.
      ASSERT_TRUE(Eventually([] { return ABTest::Configuration()->DidReceiveDataServerCallback(); }));
      EXPECT_EQ(life.Flow->LastError, trouble.Error);
      EXPECT_EQ(life.Flow->Title, trouble.NewContent == ByItself ? "new" : "packaged");
      // A copy is kept only of content that was believed, so a failure cannot spoil the next
      // start.
      EXPECT_EQ(Files::Exists(*DataServerClient::Cache().GetFilePath("Flow")), trouble.NewContent == ByItself);
      // Content that its own configuration could not load must not be kept either, or each later
      // start would meet it again.
      EXPECT_FALSE(life.Other->Throws && Files::Exists(*DataServerClient::Cache().GetFilePath("Other")));

      Server.Misbehave({});
      Server.SignWrongly(false);
      Server.LeaveOut("");
      Network::Pretend(Network::Quality::Off);
      // One frame, in which the game can notice that the network is gone. Without it there would
      // be no return to report.
      Life::Wait(0.1f);
      Network::Pretend(Network::Quality::On);
      // These frames take no game time, so a second request here is due to the network's return
      // and not to a batch that had run its time.
      Life::Frames(2, 0);
      EXPECT_EQ(life.Sent.size(), trouble.NewContent == WithTheNetwork ? 2u : 1u);
      const char* title = trouble.NewContent == AtTheNextStart ? "packaged" : "new";
      EXPECT_TRUE(Eventually([&] { return life.Flow->Title == title; }));
    }
    // Whatever went wrong before, a start on a healthy server brings the new content.
    Life next(Server, profile);
    next.Start();
    next.Exchange();
    EXPECT_EQ(next.Flow->Title, "new");
  }
}

TEST_F(ConfigurationsOnlineTest, NamesThatLeadElsewhereAreServedWithoutACopy) {
  Life life(Server, Profile);
  for (const char* key : {"..", "a/b"}) {
    Server.Set(key, R"({"Title": "served"})");
    life.Other->File = key;
    // Such a name gets no path for a copy, yet its content is still asked for and used.
    EXPECT_FALSE(DataServerClient::Cache().GetFilePath(key));
    life.Start();
    life.Exchange(*life.Other);
    EXPECT_EQ(life.Other->Title, "served");
  }
  Server.SetLocation("../x", "");
  Server.Set("Late", R"({"Title": "served"})");
  // Asked for after the location was changed, so that its answer is the one that brings the odd
  // country.
  const auto late = DynamicConfiguration::Create<TitleConfiguration>();
  late->File = "Late";
  late->Load();
  life.Exchange(*late);
  EXPECT_EQ(late->Title, "served");
  EXPECT_EQ(DataServerClient::ClientCountryCode(), "XX");  // no country: it stands in names of files
}

TEST_F(ConfigurationsOnlineTest, ACountrySelectsTheValuesOfTheReplyThatNamesIt) {
  Server.Set("Flow", R"({"Title": "new", "Filters": {"RegionFilter": [
      {"Countries": ["JP"], "Overrides": {"Title": "for Japan"}}]}})");
  Server.SetLocation("JP", "Kyoto");
  Life life(Server, Profile);
  life.Start();
  life.Exchange();
  // "new" is never heard, so the country in a reply must be known before the contents of that same
  // reply are loaded.
  EXPECT_EQ(life.Flow->Heard, "packaged, for Japan, ");
}

TEST_F(ConfigurationsOnlineTest, KeptCopiesSayWhereTheGameWas) {
  const struct { const char *Country, *Region; } places[] = {{"DE", "Berlin"}, {"CA", "Quebec"}, {"CA", "Ontario"}};
  for (const auto& place : places) {
    Server.SetLocation(place.Country, place.Region);
    // The pieces join to {"Title": "Berlin"}, so each title tells which place its copy comes from.
    Server.Set("Flow", R"({"Title": ")" + std::string(place.Region) + R"("})");
    Life life(Server, Profile);
    // A file lying directly in the cache's folder, where earlier versions of the game kept it. It
    // has to be gone at the end.
    Files::WriteText(Files::Path(Folder::Persistent) + "/DataServerClient/Flow", "of the first versions");
    life.Start();
    life.Exchange();
  }
  // This life never starts its client, so all that follows comes from the copies on disk.
  const Life life(Server, Profile);
  DataServerClientCache& cache = DataServerClient::Cache();
  // Canada was visited twice, with two regions, and is named once; the files below are still
  // three.
  EXPECT_THAT(cache.GetUsedCountryCodes("Flow"), ElementsAre("CA", "DE"));
  const std::vector<std::string> files = cache.GetAllFilePaths("Flow");
  ASSERT_EQ(files.size(), 3u);
  EXPECT_THAT(*Files::ReadText(files.back()), HasSubstr("Berlin"));
  EXPECT_THAT(cache.GetAllFilePaths(".."), ElementsAre());
  EXPECT_FALSE(Files::Exists(Files::Path(Folder::Persistent) + "/DataServerClient/Flow"));

  EXPECT_EQ(DataServerClient::ClientCountryCode(), "CA");
  EXPECT_TRUE(DataServerClient::IsGdprComplianceRequired("Flow")) << "it was fetched in Germany, too";
  EXPECT_FALSE(DataServerClient::IsGdprComplianceRequired("AgeGate"));
  // Of the three copies the one fetched last counts. A key without a copy falls back to the
  // packaged content, and one with neither gives nothing.
  EXPECT_EQ(DataServerClient::CachedJsonFileForKey("Flow")->GetStringValue("Title"), "Ontario");
  EXPECT_EQ(DataServerClient::CachedJsonFileForKey("AgeGate")->GetStringValue("Title"), "packaged");
  EXPECT_FALSE(DataServerClient::CachedJsonFileForKey("Nothing"));
}

TEST_F(ConfigurationsOnlineTest, ASignedAnswerWithoutValuesIsOne) {
  Server.Set("ABTest", "{}");  // no tests now
  Server.Set("Flow", "{}");
  Life life(Server, Profile);
  life.Start();
  life.Exchange();
  EXPECT_TRUE(life.Flow->DidReceiveDataFromServer());
  // The empty answer counts as received but changes no value, so no update is told and the
  // packaged title stays.
  EXPECT_EQ(life.Flow->Heard, "packaged, ");
  EXPECT_TRUE(ABTest::Configuration()->DidReceiveDataFromServer());
  EXPECT_TRUE(ABTest::Configuration()->IsUserEligible());
}

TEST_F(ConfigurationsOnlineTest, ATestGroupIsReportedAndToldAtTheNextStart) {
  Server.Set("ABTest", R"({"UserGroups": [{"Name": "Rain", "Variant": "B", "Configs": ["Flow"]}]})");
  // The first start learns its group only from the answer, so its question cannot name it yet. The
  // second start knows the group from the profile and reports it.
  for (const bool isFirst : {true, false}) {
    Life life(Server, Profile);
    life.Start();
    life.Exchange();
    EXPECT_EQ(LastRequest().find(R"("Name":"Rain")") == std::string::npos, isFirst);
    EXPECT_EQ(ABTest::Configuration()->DetailsUpdatedEventRequired(), isFirst);
    EXPECT_TRUE(ABTest::Configuration()->IsUserEligible());
    EXPECT_EQ(TelemetryServiceManager::GetUserProperty("ABTEST_VARIANT"), "B");
    EXPECT_EQ(TelemetryServiceManager::GetUserProperty("CONFIG_FLOW"), "abTest");
    // Writes the group to disk, so that the second round begins with it.
    SaveManager::Instance().Save();
  }
}
