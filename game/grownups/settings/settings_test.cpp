/*
 * Checks how the grown-ups' configurations read their JSON and how saved preferences move to new
 * names. A JSON text goes through the Configured helper, which parses it into a file asset and
 * hands that to Reload, and the test then asks the configuration what it kept. Mistakes stand in
 * the texts on purpose: a value of the wrong kind has to leave a default or an empty result behind
 * and be named in the log. The preferences are also checked against the SaveManager itself, so
 * that a written value can be told from a default.
 */
#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "game/core/game_run_fixture.h"
#include "game/grownups/device/rate_this_app_manager.h"
#include "game/grownups/gate/age_gate_configuration.h"
#include "game/grownups/legal/legal_popup_configuration.h"
#include "game/grownups/pages/native_web_view_manager.h"
#include "game/grownups/settings/language_data.h"
#include "game/grownups/settings/settings_initializer.h"
#include "game/grownups/settings/user_preferences.h"
#include "game/persistence/saves/save_manager.h"
#include "object/log.h"

using ::testing::ElementsAre;
using ::testing::Pair;

namespace {
struct SettingsTest : ::testing::Test {
  // Members are constructed before this body runs, so Game is already there when the SaveManager
  // is prewarmed. GoogleTest builds the fixture anew for each test, which repeats both steps.
  SettingsTest() { SaveManager::PrewarmInstance(); }
  template <class T>
  static Handle<T> Configured(std::string_view json) {
    // Each call makes a configuration of its own, so that nothing loaded earlier can pass for a
    // default.
    const Handle<T> configuration = DynamicConfiguration::Create<T>();
    const Handle<JsonFile> file = MakeAsset<JsonFile>();
    file->ParseFromString(json);
    configuration->Reload(file);
    return configuration;
  }
  GameRun Game;
};
}  // namespace

TEST_F(SettingsTest, PreferencesOfAnEarlierVersionMoveOnce) {
  SaveManager& saves = SaveManager::Instance();
  saves.Save("isMusicOn", 0);
  MakeAsset<SettingsInitializer>()->Initialize();
  EXPECT_FALSE(UserPreferences::MusicEnabled());
  // 7 is a fallback that no switch would yield, so a 0 has to come from a value saved under the
  // new name.
  EXPECT_EQ(saves.Load("MusicEnabled", 7), 0);
  EXPECT_FALSE(saves.ContainsKey("isMusicOn"));
  // Load writes this one switch back whatever it finds, so its default of true arrives in the
  // saves as 1. The other switches are applied without saving, which is why sound effects leave no
  // key below.
  EXPECT_EQ(saves.Load("AdvertisementPromoKey", 7), 1);
  EXPECT_TRUE(UserPreferences::SoundEffectsEnabled());
  EXPECT_FALSE(saves.ContainsKey("SoundEffectsEnabled")) << "a default is not written";
  // Were the old key still there, the second Load would move its 0 over this choice again and the
  // music would be off.
  UserPreferences::SetMusicEnabled(true);
  UserPreferences::Load();
  EXPECT_TRUE(UserPreferences::MusicEnabled());
}

TEST_F(SettingsTest, ConfigurationsSwitchSectionsAndLinksAndForgiveMistakes) {
  // The 5 in the list is passed over while CREDITS still counts. ESRB is a text that holds JSON of
  // its own, hence the escaped quotes.
  const auto settings = Configured<SettingsConfiguration>(R"({
    "DisabledSections": ["CREDITS", 5], "FacebookUrl": "f", "VantorUrl": { "DEFAULT": "d", "GOOGLEPLAY": "g" },
    "MoreAppsUrl": { "AMAZON": "a" }, "ShouldUseAgeGate": "perhaps",
    "ESRB": "{ \"Show\": true, \"Url\": \"u\", \"UseAgeGate\": true }" })");
  EXPECT_FALSE(settings->IsSectionEnabled("CREDITS"));
  EXPECT_TRUE(settings->IsSectionEnabled("VERSION") && settings->IsSectionEnabled(""));
  EXPECT_TRUE(settings->ShouldUseAgeGate());
  EXPECT_EQ(settings->ESRBLogo().Url, "u");
  // VantorUrl offers both "d" and "g", and the entry for GOOGLEPLAY wins over DEFAULT. MoreAppsUrl
  // names another shop and has no DEFAULT, so its address is empty, as is that of MoreFaq, which
  // the text lacks.
  for (const auto& [type, url] : {std::pair(SettingsUrlType::Vantor, "g"),
                                  {SettingsUrlType::Facebook, "f"},
                                  {SettingsUrlType::MoreApps, ""},
                                  {SettingsUrlType::MoreFaq, ""},
                                  {SettingsUrlType::None, ""}})
    EXPECT_EQ(settings->GetUrl(type), url) << int(type);
  // The second text replaces the whole VantorUrl instead of merging into it: with AMAZON alone
  // left, neither the old "g" nor the old "d" may show through.
  const Handle<JsonFile> later = MakeAsset<JsonFile>();
  later->ParseFromString(R"({ "VantorUrl": { "AMAZON": "a" } })");
  settings->Reload(later);
  EXPECT_TRUE(settings->IsSectionEnabled("CREDITS")) << "a list holds until the next configuration";
  EXPECT_EQ(settings->GetUrl(SettingsUrlType::Vantor), "");
  EXPECT_EQ(settings->GetUrl(SettingsUrlType::Facebook), "f") << "an address until there is another one";
  // Show stays true in all three: an object is not taken in place of a text, a broken text cannot
  // be parsed, and "7" parses to something that is no object.
  for (const char* logo : {R"({ "ESRB": { "Show": false } })", R"({ "ESRB": "{ broken" })", R"({ "ESRB": "7" })"})
    EXPECT_TRUE(Configured<SettingsConfiguration>(logo)->ESRBLogo().Show) << logo;
}

// Of the seven questions two remain. "b" names no platform and "c" a foreign one, the second "a"
// repeats a question already taken, null is no entry, and a question of 5 counts as empty.
TEST_F(SettingsTest, HelpCreditsAndLegalTextsAreReadAsTheyAreWritten) {
  EXPECT_THAT(Configured<HelpConfiguration>(R"({ "HowToPlay": [
      { "Question": "a", "Answer": "1", "Platforms": ["IOS", "ANDROID"] }, { "Question": "b", "Answer": "2" },
      { "Question": "c", "Answer": "3", "Platforms": ["IOS"] }, { "Question": "a", "Answer": "4", "Platforms": ["ANDROID"] },
      null, { "Question": 5, "Answer": "6", "Platforms": ["ANDROID"] },
      { "Question": "d", "Answer": "7", "Platforms": ["GOOGLEPLAY"] } ] })")
                  ->HowToPlay(),
              ElementsAre(Pair("a", "1"), Pair("d", "7")));
  // In the second case N has children, so a blank line follows its name. M then adds "M" and its
  // closing blank line, and the last break closes N itself.
  const struct {
    const char *Json, *Text;
  } credits[] = {
      {R"({ "Credits": [{ "Name": "N", "Entries": ["x", "y"] }] })", "N\nx\ny\n\n"},
      {R"({ "Credits": [{ "Name": "N", "Children": [{ "Name": "M" }] }] })", "N\n\nM\n\n\n"},
      {R"({ "Credits": 5 })", ""},
  };
  for (const auto& [json, text] : credits) EXPECT_EQ(Configured<CreditsConfiguration>(json)->Content(), text) << json;
  // The 5 loses its text but keeps its line break, which leaves a blank line between "a" and "b".
  EXPECT_EQ(Configured<PrivacyPolicyConfiguration>(R"({ "en": { "Content": ["a", 5, "b"] }, "es": 3 })")->Text(),
            "a\n\nb\n");
  // With neither the run's own locale nor "en" in the text, the result is empty; Spanish is not
  // taken as a substitute.
  EXPECT_EQ(Configured<PrivacyPolicyConfiguration>(R"({ "es": { "Content": ["a"] } })")->Text(), "");
}

TEST_F(SettingsTest, ValuesOfAnotherKindAreToldInOneLineEach) {
  std::vector<std::string> told;
  Object listener;
  // Every line of the log is collected, without a filter, so the comparison at the end also fails
  // on a message nobody expected.
  Log::Written.Add(&listener, [&](const LogLine& line) { told.push_back(line.Text); });
  // One text serves several configurations, and each reports just the keys it reads itself:
  // Settings says nothing of Credits, though that is wrong here too.
  constexpr const char* Wrong =
      R"({ "ShouldUseAgeGate": [], "DisabledSections": 5, "ESRB": "{ broken", "MaximumAge": {},
      "DefaultAgeGateChallengeType": "Riddle", "HowToPlay": 7, "Credits": "me", "Links": true, "Update": "soon",
      "MinLoopsSession": "many", "Whitelist": {} })";
  EXPECT_TRUE(Configured<SettingsConfiguration>(Wrong)->ShouldUseAgeGate());
  EXPECT_EQ(Configured<AgeGateConfiguration>(Wrong)->MaximumAge, 114);
  Configured<HelpConfiguration>(Wrong);
  Configured<CreditsConfiguration>(Wrong);
  // This one needs a text of its own, because it takes every key at the top for a locale and would
  // report all of the keys above.
  Configured<PrivacyPolicyConfiguration>(R"({ "en": 1, "es": { "Content": "all" } })");
  EXPECT_FALSE(Configured<LegalPopupConfiguration>(Wrong)->Enabled);
  EXPECT_EQ(Configured<RateThisAppConfiguration>(Wrong)->MinLoopsSession, 2);
  EXPECT_TRUE(Configured<NativeWebViewConfiguration>(Wrong)->Allows("https://example.org"));
  const std::string said = " is read without what is wrong in it: ";
  // One line for each configuration, in the order of loading. Within a line the keys are sorted:
  // Content comes before en, although en stands first in the text.
  EXPECT_THAT(told,
              ElementsAre("The configuration Settings" + said + "DisabledSections, ESRB, ShouldUseAgeGate",
                          "The configuration AgeGate" + said + "DefaultAgeGateChallengeType, MaximumAge",
                          "The configuration Help" + said + "HowToPlay", "The configuration Credits" + said + "Credits",
                          "The configuration PrivacyPolicy" + said + "Content, en",
                          "The configuration LegalPopup" + said + "ESRB, Links, Update",
                          "The configuration RateThisApp" + said + "MinLoopsSession",
                          "The configuration NativeWebView" + said + "Whitelist"));
}

// Without the qualifier a tag gives the name of its language; with it, en-US and en-GB get keys of
// their own, while zh-Hans and pt-BR keep the plain one. A tag without a name, such as de-AT when
// qualified, gives an empty key.
TEST_F(SettingsTest, LanguagesOfWhichThereAreSeveralAreToldApart) {
  const struct {
    const char* Tag;
    bool IsQualified;
    const char* Key;
  } names[] = {
      {"en-US", false, "LANGUAGE_NAME_EN"},
      {"en-US", true, "LANGUAGE_EN_US"},
      {"en-GB", true, "LANGUAGE_EN_GB"},
      {"zh-Hans", true, "LANGUAGE_NAME_ZH"},
      {"zh-Hant", true, "LANGUAGE_NAME_ZH_HANT"},
      {"pt-BR", true, "LANGUAGE_NAME_PT"},
      {"de", false, "LANGUAGE_NAME_DE"},
      {"de-AT", true, ""},
      {"eo", false, ""},
  };
  for (const auto& [tag, isQualified, key] : names)
    EXPECT_EQ(LanguageData::EndonymKey(Locale::Parse(tag), isQualified), key) << tag;

  std::vector<Locale> locales;
  for (const char* tag : {"en-US", "en-GB", "zh-Hans", "de"}) locales.push_back(Locale::Parse(tag));
  // A locale without a language must not be counted. The two English ones share the entry "en",
  // which makes 2.
  locales.emplace_back();
  EXPECT_THAT(LanguageData::GetLanguageOccurrences(locales), ElementsAre(Pair("de", 1), Pair("en", 2), Pair("zh", 1)));
}
