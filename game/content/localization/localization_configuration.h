#pragma once
// Which locales the game speaks, and which stands in for which: "Configs/Localization" and
// "Configs/LocalizationOverrides".
#include <map>
#include <string>
#include <vector>

#include "game/content/localization/string_tables.h"
#include "game/persistence/configurations/dynamic_configuration.h"

// Texts that a server may correct: { "en": { "KEY": "text" } }.
class OverridesConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "LocalizationOverrides"; }
  StringTable Get(const std::string& localeID) const;  // empty if there are none

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  std::map<std::string, StringTable, std::less<>> _content;
};

class LocalizationConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "Localization"; }
  void Load() override;

  const Locale& DefaultLocale() const { return _defaultLocale; }
  const std::vector<Locale>& SupportedLocales() const { return _supportedLocales; }
  bool IsSupported(const Locale& locale) const;

  // Itself, those that the maps name, then the same without region or script: "zh-Hant-TW", "zh-Hant", "zh-TW", "zh".
  std::vector<Locale> GetFallbacks(const Locale& locale) const;
  Locale FindSupported(const Locale& locale) const;  // the first of these that is; or none
  StringTable GetOverrides(const Locale& locale) const;

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;

 private:
  using LocaleMap = std::map<std::string, std::string, std::less<>>;
  static LocaleMap ReadMap(const JsonFile& json, std::string_view member);

  Locale _defaultLocale = Locale::Parse("en");
  std::vector<Locale> _supportedLocales = {Locale::Parse("en")};
  LocaleMap _localeFallbacks, _customFallbacks;
  Handle<OverridesConfiguration> _overrides;
};
