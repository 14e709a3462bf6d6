#include <gmock/gmock.h>

#include "game/content/localization/codes.h"
#include "game/content/localization/localization_service.h"
#include "game/core/game_run.h"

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
