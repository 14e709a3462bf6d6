#pragma once
// The names of languages in themselves: "Deutsch", "日本語".
#include <map>
#include <string>
#include <vector>

#include "game/content/localization/locale.h"

namespace LanguageData {
// Qualified: told apart from others of the same language. Empty if it has no name.
std::string EndonymKey(const Locale& locale, bool isQualified);
std::string GetEndonym(const Locale& locale, bool isQualified);
std::map<std::string, int> GetLanguageOccurrences(const std::vector<Locale>& locales);  // by the language's tag
}  // namespace LanguageData
