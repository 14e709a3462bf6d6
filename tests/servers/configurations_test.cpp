// The game's configurations against a real server: what is asked, what is believed, and what a child never notices.
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "device/host.h"
#include "game/core/game_run.h"
#include "game/persistence/ab_testing/ab_testing.h"
#include "game/persistence/configurations/configurations_settings.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/network/internet_reachability.h"
#include "loop/time.h"
#include "net/network.h"
#include "net/url.h"
#include "tests/servers/config_server.h"

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::StartsWith;

namespace {
class TitleConfiguration : public FilterableConfiguration {
 public:
  TitleConfiguration() {
    Updated.Add(this, [this] { Heard += Title + ", "; });
  }
  std::string Key() const override { return File; }
  std::string File = "Flow", Title, Heard;
  bool Throws = false;

 protected:
  void LoadFromJsonFile(const JsonFile& json) override {
    if (Throws && json.GetStringValue("Title") != "packaged") throw FormatError("Not what I expected");
    Title = json.GetStringValue("Title");
  }
};

struct Packages : AssetFixture {
  Packages() {
    for (const char* key : {"Flow", "Other", "..", "a/b"})
      AddData("Configs/" + std::string(key), R"({"Title": "packaged"})");
    AddData("Configs/ABTest", R"({"UserGroups": []})");
    AddData("Configs/DataServerClient", R"({"Metadata": {"Version": "1.0"}})");
    Use();
  }
};

struct UsedProfile {
  explicit UsedProfile(const std::string& profile) { Files::UseProfile(profile); }
};

// One run of the game, whose profile outlives it.
struct Life : UsedProfile, GameRun {
  Life(const ConfigServer& server, const std::string& profile, const std::string& version = "1.0.0")
      : UsedProfile(profile) {
    BuildSettings& settings = Host::Current().Settings;
    settings.Set("configuration_server", server.Url());
    settings.Set("configuration_key", server.PublicKeyXml());
    Host::Current().Device->AppVersion.Fix(version);
    Network::Pretend(Network::Quality::On);
    SaveManager::PrewarmInstance();
    VantorInternetReachability::PrewarmInstance();
    Frames(2);  // it has reported: each report that the network is there sends at once what waits
    MakeAsset<HardwareInitializer>()->Initialize();
    Flow = DynamicConfiguration::Create<TitleConfiguration>();
    Other = DynamicConfiguration::Create<TitleConfiguration>();
    Other->File = "Other";
  }
  void Start() {
    Other->Load();
    Flow->Load();
    DataServerClient::Instance().Initialize(*MakeAsset<ConfigurationsSettings>(), {}, DataServerCallbackMode::Single);
    ABTest::Initialize();
  }
  // Game time passes faster than the server's.
  static void Wait(float seconds, float scale = 1) {
    Time::Scale = scale;
    for (const double end = Time::ExactNow() + double(seconds); Time::ExactNow() < end;) Frames(1);
    Time::Scale = 1;
  }
  Handle<TitleConfiguration> Flow, Other;
};

struct ConfigurationsOnlineTest : testing::Test {
  Packages Packaged;
  ConfigServer Server;
  std::string Profile = Packaged.Folder + "/profile";

  ConfigurationsOnlineTest() {
    Server.Set("Flow", R"({"Title": "new"})");
    Server.Set("Other", R"({"Title": "other"})");
    Server.Set("ABTest", R"({"UserGroups": []})");
    Server.Set("DataServerClient", R"({"Metadata": {"Version": "1.1"}})");
  }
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
    Life::Wait(0.9f);
    EXPECT_THAT(Server.Requests(), ElementsAre()) << "all keys of the first second go together";
    Life::Wait(1);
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
    Life::Wait(2);
    EXPECT_EQ(second.Flow->Heard, "new, ");
    EXPECT_THAT(LastRequest(), HasSubstr("\"Flow:"));
  }
  {
    Life updated(Server, Profile, "1.1.0");
    updated.Start();
    EXPECT_EQ(updated.Flow->Heard, "packaged, ");
    Life::Wait(2);
    EXPECT_THAT(LastRequest(), HasSubstr("\"Flow\""));
  }
}

TEST_F(ConfigurationsOnlineTest, AChangedCopyIsNotBelieved) {
  std::string copy;
  {
    Life first(Server, Profile);
    first.Start();
    Life::Wait(2);
    copy = *DataServerClient::Cache().GetFilePath("Flow");
  }
  std::string text = *Files::ReadText(copy);
  Files::WriteText(copy, text.replace(text.find("new"), 3, "bad"));
  Life second(Server, Profile);
  second.Start();
  EXPECT_EQ(second.Flow->Heard, "packaged, ");
}

TEST_F(ConfigurationsOnlineTest, ManyKeysLeaveInBatches) {
  Life life(Server, Profile);
  life.Start();
  Life::Wait(2);
  for (int i = 0; i < 450; ++i)
    DataServerClient::Instance().GetJsonFileForKey("Key" + std::to_string(i), {life.Flow.Get(), [] {}});
  const auto keys = [&] {
    std::vector<long> counts;
    for (const std::string& request : Server.Requests()) {
      long count = 0;
      for (size_t at = 0; (at = request.find("Key", at)) != request.npos; ++at) ++count;
      if (count > 0) counts.push_back(count);
    }
    std::sort(counts.begin(), counts.end());  // they are under way together
    return counts;
  };
  Life::Wait(0.9f);
  EXPECT_THAT(keys(), ElementsAre());
  Life::Wait(0.5f);
  EXPECT_THAT(keys(), ElementsAre(50, 200, 200));
}

// Whatever the server does, the game starts with what it has. What could be asked again is, once the network returns;
// the rest at the next start.
TEST_F(ConfigurationsOnlineTest, TroublesOfTheServerStayTheServers) {
  enum Arrival { ByItself, WithTheNetwork, AtTheNextStart };
  const struct {
    const char* Name;
    Trouble Problem;
    void (*Spoil)(ConfigServer& server, Life& life);
    Arrival NewContent;
  } cases[] = {
      {"silent", {.IsSilent = true}, nullptr, WithTheNetwork},
      {"slow", {.Delay = 0.3}, nullptr, ByItself},
      {"refuses", {.Status = 500}, nullptr, WithTheNetwork},
      {"breaks off", {.CutAt = 20}, nullptr, WithTheNetwork},
      {"sends garbage", {.Status = 200}, nullptr, WithTheNetwork},
      {"signs wrongly", {}, [](ConfigServer& server, Life&) { server.SignWrongly(); }, AtTheNextStart},
      {"leaves a key out", {}, [](ConfigServer& server, Life&) { server.LeaveOut("Flow"); }, AtTheNextStart},
      {"a configuration throws", {}, [](ConfigServer&, Life& life) { life.Other->Throws = true; }, ByItself},
  };
  for (const auto& trouble : cases) {
    SCOPED_TRACE(trouble.Name);
    const std::string profile = Packaged.Folder + "/" + trouble.Name;
    {
      Life life(Server, profile);
      Server.Misbehave(trouble.Problem);
      if (trouble.Spoil) trouble.Spoil(Server, life);
      life.Start();
      EXPECT_EQ(life.Flow->Heard, "packaged, ");
      Life::Wait(1.1f);
      Life::Wait(60, 60);  // beyond the client's patience
      EXPECT_EQ(life.Flow->Title, trouble.NewContent == ByItself ? "new" : "packaged");
      EXPECT_EQ(Files::Exists(*DataServerClient::Cache().GetFilePath("Flow")), trouble.NewContent == ByItself);
      EXPECT_FALSE(life.Other->Throws && Files::Exists(*DataServerClient::Cache().GetFilePath("Other")));

      Server.Misbehave({});
      Server.SignWrongly(false);
      Server.LeaveOut("");
      Network::Pretend(Network::Quality::Off);
      Life::Wait(0.1f);
      Network::Pretend(Network::Quality::On);
      Life::Wait(0.5f);
      EXPECT_EQ(life.Flow->Title, trouble.NewContent == AtTheNextStart ? "packaged" : "new");
    }
    Life next(Server, profile);
    next.Start();
    Life::Wait(2);
    EXPECT_EQ(next.Flow->Title, "new");
  }
}

TEST_F(ConfigurationsOnlineTest, NamesThatLeadElsewhereAreServedWithoutACopy) {
  Life life(Server, Profile);
  for (const char* key : {"..", "a/b"}) {
    Server.Set(key, R"({"Title": "served"})");
    life.Other->File = key;
    EXPECT_FALSE(DataServerClient::Cache().GetFilePath(key));
    life.Start();
    Life::Wait(2);
    EXPECT_EQ(life.Other->Title, "served");
  }
  Server.SetLocation("../x", "");
  Server.Set("Late", R"({"Title": "served"})");
  const auto late = DynamicConfiguration::Create<TitleConfiguration>();
  late->File = "Late";
  late->Load();
  Life::Wait(2);
  EXPECT_EQ(late->Title, "served");
  EXPECT_EQ(DataServerClient::ClientCountryCode(), "../x");
  EXPECT_FALSE(DataServerClient::Cache().GetFilePath("Late"));
}

TEST_F(ConfigurationsOnlineTest, ACountrySelectsTheValuesOfTheReplyThatNamesIt) {
  Server.Set("Flow", R"({"Title": "new", "Filters": {"RegionFilter": [
      {"Countries": ["JP"], "Overrides": {"Title": "for Japan"}}]}})");
  Server.SetLocation("JP", "Kyoto");
  Life life(Server, Profile);
  life.Start();
  Life::Wait(2);
  EXPECT_EQ(life.Flow->Heard, "packaged, for Japan, ");
}
