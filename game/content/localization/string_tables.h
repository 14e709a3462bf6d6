#pragma once
// The packaged words of one locale.
#include <map>
#include <string>
#include <string_view>

#include "game/content/localization/locale.h"

using StringTable = std::map<std::string, std::string, std::less<>>;

namespace StringTables {
// XML files of the older kind, then JSON files, each kind's "strings" last. What comes later wins.
void Add(const Locale& locale, StringTable& table);

// { "KEY": "a text with &eacute; or &#233;" }
StringTable ReadJson(std::string_view content);
// <LocalizedString><Key>KEY</Key><Value>two\nlines</Value></LocalizedString>, at any depth.
StringTable ReadXml(std::string_view content);

std::string LegacyFolder(const Locale& locale);  // "EN_US", "ES_LA", "ZH"
}  // namespace StringTables
