#pragma once
// Locale: a language, perhaps with a script and a region, known by its tag: "en", "de-AT", "zh-Hant-TW", "es-419".
//
//   const Locale locale = Locale::Parse("zh-hant-tw");       // in data: "Locales": ["ja", "zh"]
//   if (locale && locale.ID() == "zh-Hant-TW") ...
//
// Locales are compared by their ID.
#include <string>
#include <string_view>

#include "object/field_kinds.h"

// Numbers of codes.h. Two records mean the same when a code that the first one has is also the second one's.
struct Language {
  std::string Name;
  int Alpha2 = 0, Alpha3B = 0, Alpha3T = 0;
  bool Means(const Language& other) const;
  std::string GetTag() const;
};
struct Region {
  std::string Name;
  int Alpha2 = 0, Alpha3 = 0, Numeric = 0;
  bool Means(const Region& other) const;
  std::string GetTag() const;
};
struct Script {
  std::string Name;
  int Alpha4 = 0;
  bool Means(const Script& other) const { return Alpha4 == other.Alpha4; }
  std::string GetTag() const;
};

class Locale {
 public:
  Locale() = default;  // none
  // Completed from the packaged tables: a language known by one code gets its name and the others.
  Locale(const Language& language, const Region& region, const Script& script);

  // None unless it begins with a two-letter language. The rest may stand in any order and letter case.
  static Locale Parse(std::string_view tag);

  explicit operator bool() const { return !_id.empty(); }
  const std::string& ID() const { return _id; }
  const Language& GetLanguage() const { return _language; }
  const Region& GetRegion() const { return _region; }
  const Script& GetScript() const { return _script; }

 private:
  Language _language;
  Region _region;
  Script _script;
  std::string _id;
};

template <>
struct TextForm<Locale> {
  static constexpr const char* Expected = "a language tag like \"en\" or \"zh-Hant\"";
  static std::string Write(const Locale& value) { return value.ID(); }
  static bool Read(std::string_view text, Locale& value) {
    value = Locale::Parse(text);
    return value || text.empty();
  }
};

// The ids of older tables: "EN_US", "ES_LA", "ZH_HANT".
namespace LegacyLocale {
std::string GetProperLanguageString(std::string_view id);  // as a tag; empty for a blank one
bool IsLegacyLanguageCode(std::string_view id);
}  // namespace LegacyLocale
