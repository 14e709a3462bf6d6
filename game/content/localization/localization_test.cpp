#include <gmock/gmock.h>

#include "assets/asset_fixture.h"
#include "assets/data_asset.h"
#include "device/host.h"
#include "game/content/localization/codes.h"
#include "game/content/localization/localization_configuration.h"
#include "game/content/localization/localization_module.h"
#include "game/content/localization/localized_url.h"
#include "game/content/localization/text_processors.h"
#include "game/core/game_run_fixture.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_manager.h"

TEST(Locale, ReadsTagsInAnyOrderAndCase) {
  GameRun game;
  const std::pair<const char*, const char*> cases[] = {
      {"en", "en"},
      {"EN-us", "en-US"},
      {"zh-hant-tw", "zh-Hant-TW"},
      {"sr-RS-Latn", "sr-Latn-RS"},
      {"es-419", "es-419"},
      {"en-US-GB", "en-US"},
      {"en-", "en"},
      {"fil", ""},
      {"", ""},
      {"en_US", ""},
      {"none", ""},
      {"zh-Hans-Hant-CN", "zh-Hans-CN"},
      {"en-001", "en-001"},
  };
  for (const auto& [tag, id] : cases) EXPECT_EQ(Locale::Parse(tag).ID(), id) << tag;
  const std::pair<const char*, const char*> legacy[] = {{"EN_US", "en-US"}, {"ES_LA", "es-419"}, {"ZH_HANT", "zh-Hant"},
                                                        {"PT_br", "pt-BR"}, {"zh_TW", "zh"},     {"DE", "de"},
                                                        {" ", ""}};
  for (const auto& [id, tag] : legacy) EXPECT_EQ(LegacyLocale::GetProperLanguageString(id), tag) << id;
  EXPECT_TRUE(LegacyLocale::IsLegacyLanguageCode("EN_US"));
  EXPECT_FALSE(LegacyLocale::IsLegacyLanguageCode("en"));
}

TEST(Codes, HaveTheNumbersThatSavedRecordsHold) {
  const std::tuple<CodeList, const char*, int> cases[] = {
      {CodeList::LanguageAlpha2, "EN", 38},   {CodeList::LanguageAlpha2, "ZH", 183},
      {CodeList::LanguageAlpha2, "ZU", 184},  {CodeList::LanguageAlpha3B, "ZZA", 487},
      {CodeList::LanguageAlpha3T, "ZHO", 20}, {CodeList::RegionAlpha2, "ZW", 249},
      {CodeList::RegionAlpha3, "ZWE", 249},   {CodeList::RegionNumeric, "419", 151},
      {CodeList::RegionNumeric, "894", 282},  {CodeList::ScriptAlpha4, "HANS", 57},
      {CodeList::ScriptAlpha4, "HANT", 58},   {CodeList::ScriptAlpha4, "ZZZZ", 199}};
  for (const auto& [list, name, number] : cases) EXPECT_EQ(Codes::Find(list, name), number) << name;
}

namespace {
class LocalizationTest : public ::testing::Test, public AssetFixture {
 protected:
  LocalizationTest() {
    AddData("Configs/Localization", R"({
      "DefaultLocale": "en", "SupportedLocales": ["en", "xx", "de", "pt", "zh-Hans"],
      "LocaleFallbacks": {"zh-CN": "zh-Hans", "a": "b", "de-AT": "de-CH", "de-CH": "de-AT"},
      "CustomFallbacks": {"de": "en", "zh-Hans": "en"} })");
    AddData("Configs/LocalizationOverrides",
            R"({":hash": "h", "Metadata": {"Version": "1.0"}, "de": {"BYE": "Ade"}, "Filters": {"RegionFilter": [
              {"Countries": ["*"], "Overrides": {"de": {"BYE": "Tsch&uuml;ss", "AMP": "&amp; &hearts; &no; &"}}}]}})");
    AddData("Configs/Localization/en/strings", R"({"HELLO": "Hello", "BYE": "Bye", "ONLY": "Only here", "EMPTY": ""})");
    AddData("Configs/Localization/de/more", R"({"HELLO": "Moin", "NUMBER": 5, "ONLY": null, "HOME": "&#x1F3E0;"})");
    AddData("Configs/Localization/de/strings", R"({"HELLO": "Hallo"})");
    AddData("XML/LocalizedStrings/DE/strings",
            "<All><LocalizedString><Key>HELLO</Key><Value>Gruezi</Value></LocalizedString>"
            "<LocalizedString><Key>TWO</Key><Value>zwei\\nZeilen</Value></LocalizedString>"
            "<LocalizedString><Key>NONE</Key></LocalizedString></All>");
    AddData("Configs/Localization/pt/strings", R"({"HELLO": )");
    Use();
  }
  ILocalizationService& Make(std::string device) {
    Host::Current().Device->Locale.Fix(std::move(device));
    return CoreServices::Own<ILocalizationService>(std::make_unique<LocalizationService>(std::vector<LocalizedFont>()));
  }
  GameRun game;
};

std::string Ids(const std::vector<Locale>& locales) {
  std::string ids;
  for (const Locale& locale : locales) ids += locale.ID() + " ";
  return ids;
}
}  // namespace

TEST_F(LocalizationTest, SpeaksTheDevicesLanguageOrTheNextToIt) {
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"de-AT", "de", "Hallo"}, {"zh-CN", "zh-Hans", "Hello"}, {"pl-PL", "en", "Hello"}, {"", "en", "Hello"}};
  for (const auto& [device, spoken, hello] : cases) {
    const ILocalizationService& service = Make(device);
    EXPECT_EQ(service.GetLocale().ID(), spoken) << device;
    EXPECT_EQ(service.GetText("HELLO", "?"), hello) << device;
  }
}

TEST_F(LocalizationTest, TheNearestTextWins) {
  ILocalizationService& service = Make("de");
  const std::pair<const char*, const char*> texts[] = {
      {"HELLO", "Hallo"},      {"BYE", "Tschüss"}, {"ONLY", "Only here"}, {"AMP", "& ♥ &no; &"}, {"NUMBER", "5"},
      {"TWO", "zwei\nZeilen"}, {"NONE", "?"},      {"EMPTY", ""},         {"HOME", "🏠"}};
  for (const auto& [key, text] : texts) EXPECT_EQ(service.GetText(key, "?"), text) << key;

  int updates = 0;
  Object listener;
  service.LocaleUpdated.Add(&listener, [&] { ++updates; });
  EXPECT_ANY_THROW(service.SetLocale(Locale::Parse("pt"))) << "its table is broken";
  EXPECT_EQ(service.GetLocale().ID() + service.GetText("HELLO", "?"), "deHallo");
  service.SetLocale(Locale::Parse("ko"));
  EXPECT_EQ(updates, 0);
  service.SetLocale(Locale::Parse("en-GB"));
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(service.GetText("HELLO", "?"), "Hello");
}

TEST_F(LocalizationTest, AFontReplacesOnlyThoseThatItNames) {
  const Handle<Font> title = MakeAsset<Font>("Title"), body = MakeAsset<Font>("Body");
  const LocalizedFont forTitles{
      .Face = MakeAsset<Font>("Brush"), .Locales = {Locale::Parse("zh-Hans")}, .ReplacedFonts = {title}};
  const LocalizedFont forAll{.Face = MakeAsset<Font>("Plain"), .Locales = {Locale::Parse("zh")}};
  const LocalizationService service({forTitles, forAll});
  const Locale chinese = Locale::Parse("zh-Hans-CN");
  EXPECT_EQ(service.GetFont(chinese, title.Get()).value().Face->Name(), "Brush");
  EXPECT_EQ(service.GetFont(chinese, body.Get()).value().Face->Name(), "Plain") << "from the next locale of the chain";
  EXPECT_FALSE(service.GetFont(Locale::Parse("de"), title.Get()));
  EXPECT_EQ(forTitles.GetName(), "zh-Hans: Title → Brush");
  EXPECT_EQ(forAll.GetName(), "zh: * → Plain");
  EXPECT_EQ(LocalizedFont().GetName(), "* ");
}

TEST_F(LocalizationTest, AddressesFollowTheLanguage) {
  const LocalizedUrl help(ValueMap{{"DEFAULT", "help/en"}, {"de", "help/de"}});
  EXPECT_EQ(help.Url(), "help/en");
  ILocalizationService& service = Make("de");
  EXPECT_EQ(help.Url(), "help/de");
  service.SetLocale(Locale::Parse("zh-Hans"));
  EXPECT_EQ(help.Url(), "help/en");
}

TEST(LocalizationConfiguration, KeepsWhatItHasWhenNewContentCannotBeRight) {
  struct Opened : LocalizationConfiguration {
    using LocalizationConfiguration::LoadFromJsonFile;
  } configuration;
  const auto load = [&](const char* text) {
    JsonFile json;
    json.ParseFromString(text);
    configuration.LoadFromJsonFile(json);
  };
  load(R"({"SupportedLocales": ["de"], "CustomFallbacks": {"fr": "de"}})");
  for (const char* wrong :
       {R"({"LocaleFallbacks": {"fr": "de"}})", R"({"SupportedLocales": 5})", R"({"SupportedLocales": ["xx", 7]})",
        R"({"SupportedLocales": ["en"], "DefaultLocale": "en_US"})",
        R"({"SupportedLocales": ["en"], "LocaleFallbacks": "de"})",
        R"({"SupportedLocales": ["en"], "CustomFallbacks": {"fr": ["en"]}})"})
    EXPECT_ANY_THROW(load(wrong)) << wrong;
  EXPECT_EQ(configuration.FindSupported(Locale::Parse("fr")).ID(), "de");
}

TEST_F(LocalizationTest, FallbacksEndAndAChosenLanguageIsRemembered) {
  ILocalizationService& service = Make("de");
  EXPECT_EQ(Ids(service.GetFallbacks(Locale::Parse("de-AT"))), "de-AT de-CH de en ");
  EXPECT_EQ(Ids(service.GetFallbacks(Locale::Parse("zh-Hant-TW"))), "zh-Hant-TW zh-Hant zh-TW zh ");
  EXPECT_EQ(Ids(service.GetFallbacks(Locale::Parse("pt"))), "pt ");
  SaveManager::PrewarmInstance();
  service.SetPreferredLocale(Locale::Parse("zh-Hans"));
  EXPECT_EQ(service.GetLocale().ID(), "de");
  EXPECT_EQ(Make("de").GetLocale().ID(), "zh-Hans");
}

TEST_F(LocalizationTest, WhatADeviceSpeaksIsNoChoiceOfTheFamilys) {
  struct Cloud : Object, ICloudSaving {
    int Offers = 0;
    void Save(std::string_view, int32_t, bool) override { ++Offers; }
    void Save(std::string_view, float, bool) override { ++Offers; }
    void Save(std::string_view, const std::string&, bool) override { ++Offers; }
    void WhenReadComplete(Handler<> handler) override { handler(); }
    void ValidateUser(Handler<bool>) override {}
  };
  SaveManager::PrewarmInstance();
  const Cloud& cloud = CoreServices::Own<ICloudSaving>(std::make_unique<Cloud>());
  EXPECT_EQ(Make("pl").GetLocale().ID(), "en");
  EXPECT_EQ(Make("de").GetLocale().ID(), "de") << "a stand-in is not kept";
  EXPECT_EQ(cloud.Offers, 0);
  ILocalizationService& service = Make("en");
  EXPECT_EQ(service.GetLocale().ID(), "de") << "it stays with what it spoke";
  service.SetPreferredLocale(Locale::Parse("zh-Hans"));
  EXPECT_EQ(cloud.Offers, 1);
}

TEST(TextProcessors, MarkBreaksAndWriteHindiForTheOldFont) {
  GameRun game;
  EXPECT_EQ(WithWordBreaks("a\u2420b\u2420", Locale::Parse("ja")), "a\u200Bb\u200B");
  EXPECT_EQ(WithWordBreaks("a\u2420b", Locale::Parse("en")), "a\u2420b");
  const auto old = [](std::u32string_view keys) {  // as typed, moved to where the font has its letters
    std::string text;
    for (const char32_t key : keys) {
      const uint32_t code = uint32_t(key) + 0xD000;
      for (const uint32_t byte : {0xE0 | code >> 12, 0x80 | (code >> 6 & 63), 0x80 | (code & 63)}) text += char(byte);
    }
    return text;
  };
  EXPECT_EQ(HindiProcessor::Process("कि {0}"), old(U"fd") + " {0}");
  EXPECT_EQ(HindiProcessor::Process("स्कि"), old(U"fLd"));
  EXPECT_EQ(HindiProcessor::Process("धर्म"), old(U"/keZ"));
  EXPECT_EQ(HindiProcessor::Process("'x'"), old(U"^Û*"));
  EXPECT_EQ(HindiProcessor::Revert(HindiProcessor::Process("तव {0}")), "तव {0}");
}
