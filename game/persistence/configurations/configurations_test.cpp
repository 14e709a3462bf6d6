/*
 * Checks how configurations travel from packaged files, cached copies and replies to their
 * listeners, and how the small parsers and address builders around them treat odd input. Most
 * tests feed a LampConfiguration, which writes down each event it hears, and compare that record,
 * so the order of events is checked along with their number. Tests on OfflineTest run against
 * packaged files that stand in for the server; the others start a GameRun of their own or need
 * none.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/core/project/project_metadata.h"
#include "game/core/project/version_xml_file.h"
#include "game/persistence/configurations/configuration_manager.h"
#include "game/persistence/configurations/configurations_settings.h"
#include "game/persistence/configurations/json_file_extensions.h"
#include "game/persistence/configurations/url_map.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/serialization/json/vantor_json.h"
#include "game/telemetry/ab_testing/ab_testing.h"
#include "net/url.h"
#include "object/log.h"

using ::testing::ElementsAre;
using ::testing::StartsWith;
using ::testing::ThrowsMessage;

namespace {
// Heard collects the events as text in the order they come. File and HasCache stand in for the
// overridable answers, so a test must set them before Load().
class LampConfiguration : public DynamicConfiguration {
 public:
  LampConfiguration() {
    Updated.Add(this, [this] { Heard += "updated " + std::to_string(Power) + ", "; });
    ServerResponseReceived.Add(this, [this] { Heard += "reply, "; });
    ErrorReceived.Add(this, [this] { Heard += "error, "; });
  }
  std::string Key() const override { return File; }
  bool IsCacheEnabled() const override { return HasCache; }
  // Hands content directly to Reload(), without a cache, a packaged file or the client.
  void Read(const char* json) {
    const Handle<JsonFile> file = MakeAsset<JsonFile>();
    file->ParseFromString(json);
    Reload(file);
  }

  std::string File = "Lamp", Heard;
  bool HasCache = true;
  int Power = 0;

 protected:
  void LoadFromJsonFile(const JsonFile& json) override {
    Power = json.GetIntValue("Power");
    // Power is already overwritten when this throws. A test that finds the old Power afterwards
    // thus shows that the old content was applied again.
    if (Power < 0) throw RangeError("Power");
  }
  void OnVersionChanged(const Version& previous, const Version& current) override {
    Heard += previous.Text() + " to " + current.Text() + ", ";
  }
};

// Text is static because the object itself is handed over to DynamicConfiguration, and the test
// still has to read what was set. For the same reason a test clears it first.
struct Properties : IUserProperties {
  static inline std::string Text;
  void Set(const std::string& name, const std::string& value) override { Text += name + "=" + value + " "; }
};

struct OfflineTest : testing::Test, AssetFixture {
  OfflineTest() {
    AddData("Configs/Lamp", R"({"Power": 60})");
    // The variant for the store is preferred to the plain file: the tests expect 40, not 60.
    AddData("Configs/Lamp_GooglePlay", R"({"Power": 40})");
    AddData("Configs/Empty", "{}");
    // Ends in the middle of a name, so it cannot be parsed, while Odd below parses but holds text
    // where a number is wanted.
    AddData("Configs/Cut", R"({"Power": 60, "Col)");
    AddData("Configs/Odd", R"({"Power": "much"})");
    AddData("Configs/ABTest", R"({"UserGroups": []})");
    AddData("Configs/Configurations", R"({"Delay": "60"})");
    Use();
  }
  // Left to each test instead of the constructor, because some check what happens before the
  // client has started.
  static void StartClient() {
    DataServerClient::IsOffline = true;
    DataServerClient::Instance().Initialize(*MakeAsset<ConfigurationsSettings>(), {}, DataServerCallbackMode::Single);
  }
  GameRun game;
};
}  // namespace

TEST(Configurations, TellOnlyOfWhatHasChanged) {
  GameRun game;
  const auto lamp = DynamicConfiguration::Create<LampConfiguration>();
  // One lamp goes through all steps, so each is compared with what came before. The order of names
  // and a changed :hash do not count, but the order within a list does. An empty object changes
  // nothing. A first version is not reported as a change; later ones are, ahead of the update, and
  // a version that cannot be read counts as 0.0.0.
  const std::pair<const char*, const char*> steps[] = {
      {R"({"Power":1, "List":[1,null], ":hash":"a"})", "updated 1, "},
      {R"({"List":[1,null], "Power":1, ":hash":"b"})", ""},
      {"{}", ""},
      {R"({"Power":1, "List":[null,1]})", "updated 1, "},
      {R"({"Power":2, "Metadata":{"Version":"1.0"}})", "updated 2, "},
      {R"({"Power":3, "Metadata":{"Version":"1.2"}})", "1.0 to 1.2, updated 3, "},
      {R"({"Power":4, "Metadata":{"Version":"new"}})", "1.2 to 0.0.0, updated 4, "},
  };
  for (const auto& [json, heard] : steps) {
    lamp->Heard.clear();
    lamp->Read(json);
    EXPECT_EQ(lamp->Heard, heard) << json;
  }
}

TEST(Configurations, KeepTheirContentWhenTheyCannotReadAnother) {
  GameRun game;
  const auto lamp = DynamicConfiguration::Create<LampConfiguration>();
  lamp->Read(R"({"Power":1})");
  EXPECT_THAT([&] { lamp->Read(R"({"Power":-1})"); }, ThrowsMessage<Error>(StartsWith("The configuration Lamp ")));
  EXPECT_EQ(lamp->Power, 1);
  // The rejected content must not stay behind as the current one either, or the next comparison
  // would start from it.
  EXPECT_EQ(lamp->Configuration()->GetIntValue("Power"), 1);
  EXPECT_EQ(lamp->Heard, "updated 1, ");
}

TEST(DataServerClient, BelievesOnlyWhatItsServerHasSigned) {
  GameRun game;
  const RsaKey server = RsaKey::Generate(1024);
  Host::Current().Settings.Set("configuration_key", server.PublicXml());
  // Built by length, since a zero byte in a plain literal would end the text.
  const std::string end(1, '\0');
  const auto seal = [&](std::string_view json) { return end + ToBase64(server.Sign(Digest::Sha256, AsBytes(json))); };
  // The server signs the text with a question mark for each character outside ASCII. The é of the
  // first case takes two bytes in UTF-8 but counts as one question mark, so this signature fits
  // "café" and not "cafe".
  const std::string right = seal(R"({"Name":"caf?"})");
  std::string heard;
  Object listener;
  DataServerClient::RsaVerificationSucceeded.Add(&listener, [&] { heard += "succeeded"; });
  DataServerClient::RsaVerificationFailed.Add(&listener, [&] { heard += "failed"; });
  const struct {
    std::string Payload;
    const char* Heard;
    // Three outcomes are told apart. A signature that fits or fails raises its event. A payload
    // without exactly one zero byte raises neither, since there is nothing to verify. The last
    // case is signed correctly but is no JSON, so it succeeds and still gives no copy.
    bool IsCopy = false;
  } cases[] = {{R"({"Name":"café"})" + right, "succeeded", true}, {R"({"Name":"cafe"})" + right, "failed"},
               {"{\"Name\x80\":\"café\"}" + right, "failed"},     {R"({"Name":"café"})" + end + "no Base64", "failed"},
               {R"({"Name":"café"})" + right + end, ""},          {R"({"Name":"café"})", ""},
               {"no JSON" + seal("no JSON"), "succeeded"}};
  for (const auto& [payload, expected, isCopy] : cases) {
    heard.clear();
    DataServerClient::Cache().Write("Lamp", payload);
    EXPECT_EQ(bool(DataServerClient::VerifiedCopy("Lamp")), isCopy) << payload;
    EXPECT_EQ(heard, expected) << payload;
  }
}

TEST_F(OfflineTest, ThePackagedFileIsTheServersReply) {
  DynamicConfiguration::UserProperties = std::make_unique<Properties>();
  Properties::Text.clear();
  const auto early = DynamicConfiguration::Create<LampConfiguration>();
  early->Load();
  // The packaged file is applied at once, without waiting for the client.
  EXPECT_EQ(early->Heard, "updated 40, ") << "before the client has started";
  StartClient();
  // When the client starts, the waiting configuration gets its reply. The content is the same, so
  // there is a reply but no second update.
  EXPECT_EQ(early->Heard, "updated 40, reply, ");
  EXPECT_EQ(Properties::Text, "CONFIG_LAMP=local CONFIG_LAMP=dataServer ");

  const struct {
    const char* File;
    bool HasCache;
    const char* Heard;
  } cases[] = {{"Lamp", true, "updated 40, reply, "},
               {"Lamp", false, "updated 40, reply, "},
               {"Empty", true, "reply, "},
               {"Absent", true, "error, "}};
  for (const auto& [file, hasCache, heard] : cases) {
    const auto late = DynamicConfiguration::Create<LampConfiguration>();
    late->File = file;
    late->HasCache = hasCache;
    late->Load();
    EXPECT_EQ(late->Heard, heard) << file << hasCache;
  }
  EXPECT_EQ(ConfigurationManager::Instance().GetIntValue("Delay", 5), 5) << "not yet started";
  ConfigurationManager::Instance().Initialize();
  // The packaged value is the text "60", so this also checks the conversion to a number.
  EXPECT_EQ(ConfigurationManager::Instance().GetIntValue("Delay", 5), 60);
}

TEST_F(OfflineTest, WhatIsWrongWithAConfigurationIsToldOnce) {
  std::vector<std::string> told;
  Object listener;
  Log::Written.Add(&listener, [&](const LogLine& line) { told.push_back(line.Text); });
  StartClient();
  // Drops whatever was logged while starting, so that only lines about the five files are
  // compared.
  told.clear();
  for (const char* file : {"Lamp", "Empty", "Missing", "Cut", "Odd"}) {
    const auto lamp = DynamicConfiguration::Create<LampConfiguration>();
    lamp->File = file;
    lamp->Load();
    // The second load must add no line: ten loads give three messages, and Lamp and Empty give
    // none.
    lamp->Load();
  }
  EXPECT_THAT(told, ElementsAre("The configuration Missing is missing. Its defaults hold",
                                "The configuration Cut is damaged. Its defaults hold",
                                "The configuration Odd is read without what is wrong in it: Power"));
}

TEST_F(OfflineTest, TellsTheServerWhoAsksAndTakesItsGroups) {
  // Fixed, so that the expected text does not depend on the machine that runs the test.
  Host::Current().Device->Locale.Fix("fr-CA");
  StartClient();
  ABTest::Initialize();
  const Handle<ABTestConfiguration> test = ABTest::Configuration();
  EXPECT_TRUE(test->IsUserEligible());
  // The three percent signs are filled from left to right: eligible, internal, groups.
  constexpr const char* User = R"({"StoreLocation":"CAD", "Language":"XX", "IsUserNew":true, "IsUserEligible":%, )"
                               R"("IsInternal":%, "IsUserReinstall":false, "UserGroups":[%]})";
  const auto told = [&](std::initializer_list<const char*> values) {
    std::string text = User;
    // Replaces the first sign still left, so a value must not contain a percent sign itself.
    for (const char* value : values) text.replace(text.find('%'), 1, value);
    return text;
  };
  EXPECT_EQ(ABTest::ParameterJsonContent(false, false), told({"true", "false", ""}));

  const auto reply = [&](const char* json) {
    const Handle<JsonFile> file = MakeAsset<JsonFile>();
    file->ParseFromString(json);
    test->Reload(file);
    return ABTest::ParameterJsonContent(false, false);
  };
  const char* group = R"({"Name":"Rain", "Variant":"B", "Configs":["Flow", "Ads"]})";
  // Values of the wrong type leave what was known: "maybe" does not change IsInternal, nor do null
  // and 5 change the language and the store. Half, which has neither variant nor configs, is left
  // out.
  EXPECT_EQ(reply(R"({"IsUserEligible":false, "IsInternal":"maybe", "Language":null, "StoreLocation":5,
                      "UserGroups":[{"Name":"Half"},
                      {"Name":"Rain","Variant":"B","Configs":["Flow","Ads"]}, {"Name":"Sun","Variant":"A","Configs":["X"]}]})"),
            told({"false", "false", group}));
  // IsInternal follows the reply, but IsUserEligible does not return from false to true, and a
  // UserGroups that is no list leaves the group in place.
  EXPECT_EQ(reply(R"({"IsUserEligible":true, "IsInternal":true, "UserGroups":0})"), told({"false", "true", group}))
      << "who has become a stranger to tests stays one";
  EXPECT_EQ(ABTestUserGroup::Load().ConfigsText(), "X") << "the last one is kept for later runs";
}

TEST(DataServerUrl, EscapesAllButWhatIsEscaped) {
  // Parameters of the first list are escaped, while those of the last are taken as already
  // escaped: %7B stays and does not become %257B. The names in between become a JSON list, in
  // which "A ds:h" loses its space. An empty value still keeps its name, as in "n=".
  EXPECT_EQ(
      DataServerUrl("http://a/", {{"v", "1.0"}, {"a", "Doll & House"}}, {"Flow", "A ds:h"}, {{"ab", "%7B"}, {"n", ""}}),
      "http://a/query?v=1.0&a=Doll%20%26%20House&s=%5B%22Flow%22%2C%22Ads%3Ah%22%5D&ab=%7B&n=");
  EXPECT_EQ(DataServerUrl("http://a/", {}, {"F"}, {}), "http://a/&s=%5B%22F%22%5D");
}

TEST(UrlMap, PrefersTheStoresOwnAddress) {
  // The store's address is used unless it is empty, then DEFAULT. Another store's address is never
  // a substitute: with a DEFAULT that is no text, the result is empty even though APPLE has one.
  const std::pair<const char*, const char*> cases[] = {{R"({"DEFAULT":"d", "GOOGLEPLAY":"g", "APPLE":"a"})", "g"},
                                                       {R"({"DEFAULT":"d", "GOOGLEPLAY":"", "APPLE":"a"})", "d"},
                                                       {R"({"DEFAULT":5, "APPLE":"a"})", ""}};
  for (const auto& [json, url] : cases)
    EXPECT_EQ(PlatformSpecificUrl(VantorJson::HashtableFromJson(json)).Url(), url) << json;
}

TEST(VersionXmlFile, SaysWhatAModuleIs) {
  // The comment ahead of the root must be skipped, and the inner module must not be taken for the
  // outer one.
  VersionXmlFile module(R"(<!-- of the screens --><module name="flow" version="1.4"><module name="inner"/></module>)");
  EXPECT_EQ(module.Name(), "flow");
  EXPECT_EQ(module.SdkVersion(), "");
  module.SetVersion("1.5");
  module.SetSdkVersion("3");
  // The module has no SDK version attribute, so setting one has no effect, and the joined text is
  // "1.5" and not "1.53".
  EXPECT_EQ(module.Version() + module.SdkVersion(), "1.5") << "what it does not say cannot be set";
  // Another root element, a tag that is cut off and an empty text are all format errors, unlike a
  // file that is not there.
  for (const char* text : {"<modules/>", "<module name=", ""}) EXPECT_THROW(VersionXmlFile{text}, FormatError) << text;
  EXPECT_THROW(VersionXmlFile::Load("/nowhere.xml"), FileNotFoundError);
}

TEST(SerializableVersion, FindsTheVersionInLongerNames) {
  const std::pair<const char*, const char*> cases[] = {
      {"1.4.2", "1.4.2"}, {"flow_1.4.2-dev", "1.4.2-dev"}, {"2.1-dev", "2.1-dev"}, {"kit-5", "5.0"}, {"house", "0.0"},
      {"", "0.0"},        {"1.2_3.4.5_rc", "3.4.5"}};
  for (const auto& [text, version] : cases) EXPECT_EQ(SerializableVersion::Parse(text).ToString(), version) << text;
}
