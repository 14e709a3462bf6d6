/*
 * Finds the translation key for a language's name in itself, and counts how many locales share a
 * language. Tags with a key of their own are looked up first, then the plain languages, whose key
 * is built from the tag. A tag found in neither is shown as it stands.
 */
#include "game/grownups/settings/language_data.h"

#include <algorithm>

#include "data/text.h"
#include "game/content/localization/localization_service.h"

namespace {
constexpr std::string_view s_languages[] = {"af", "ar", "be", "bg", "ca", "cs", "da", "de", "el", "en", "es",
                                            "et", "eu", "fi", "fo", "fr", "he", "hi", "hr", "hu", "id", "is",
                                            "it", "ja", "ko", "lt", "lv", "ms", "nb", "nl", "pl", "pt", "ro",
                                            "ru", "sk", "sl", "sv", "th", "tr", "uk", "vi", "zh"};
constexpr std::pair<std::string_view, const char*> s_ownKeys[] = {
    {"en-GB", "LANGUAGE_EN_GB"},     {"en-US", "LANGUAGE_EN_US"},         {"es-419", "LANGUAGE_ES_LA"},
    {"fr-FR", "LANGUAGE_FR_EU"},     {"fr-CA", "LANGUAGE_FR_CA"},         {"pt-BR", "LANGUAGE_NAME_PT"},
    {"zh-Hans", "LANGUAGE_NAME_ZH"}, {"zh-Hant", "LANGUAGE_NAME_ZH_HANT"}};
}  // namespace

std::string LanguageData::EndonymKey(const Locale& locale, bool isQualified) {
  // Qualified, "en-GB" gives LANGUAGE_EN_GB; unqualified, it is cut to "en" and gives
  // LANGUAGE_NAME_EN. A qualified "de-AT" is in neither table, so the key is empty and GetEndonym
  // returns "de-AT".
  const std::string tag = isQualified ? locale.ID() : locale.GetLanguage().GetTag();
  for (const auto& [known, key] : s_ownKeys)
    if (known == tag) return key;
  return std::ranges::find(s_languages, tag) == std::end(s_languages) ? "" : "LANGUAGE_NAME_" + Upper(tag);
}

std::string LanguageData::GetEndonym(const Locale& locale, bool isQualified) {
  const std::string key = EndonymKey(locale, isQualified);
  const std::string tag = isQualified ? locale.ID() : locale.GetLanguage().GetTag();
  return key.empty() ? tag : TranslatedText(key, tag);  // a server may add a language that nobody has named
}

std::map<std::string, int> LanguageData::GetLanguageOccurrences(const std::vector<Locale>& locales) {
  std::map<std::string, int> occurrences;
  // Locales that test false are not counted.
  for (const Locale& locale : locales)
    if (locale) ++occurrences[locale.GetLanguage().GetTag()];
  return occurrences;
}
