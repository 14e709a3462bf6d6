#include "game/content/localization/localization_configuration.h"

#include <algorithm>

#include "data/text.h"
#include "game/content/localization/html_text.h"
#include "game/persistence/configurations/json_file_extensions.h"
#include "game/serialization/json/typed_reads.h"

namespace {
// None if it is absent.
template <class T>
const T* Part(const JsonFile& json, std::string_view member) {
  const Value* value = json.Values().Find(member);
  if (!value || value->IsNone()) return nullptr;
  const T* part = value->Get<T>();
  if (!part) throw FormatError("\"" + std::string(member) + "\" is of another kind");
  return part;
}
}  // namespace

void OverridesConfiguration::LoadFromJsonFile(const JsonFile& json) {
  std::map<std::string, StringTable, std::less<>> content;
  for (const auto& [locale, texts] : json.Values()) {
    const std::string& id = *locale.Get<std::string>();
    if (IsOfEveryConfiguration(id)) continue;
    const ValueMap* map = texts.Get<ValueMap>();
    if (!map) throw FormatError("The texts of " + id + " are no table");
    for (const auto& [key, text] : *map) {
      if (text.IsNone()) continue;
      const auto read = ConvertValue<std::string>(text);
      if (!read) throw FormatError("The text " + *key.Get<std::string>() + " of " + id + " is none");
      content[id][*key.Get<std::string>()] = DecodeHtml(*read);
    }
  }
  _content = std::move(content);
}

StringTable OverridesConfiguration::Get(const std::string& localeID) const {
  const auto found = _content.find(localeID);
  return found == _content.end() ? StringTable() : found->second;
}

void LocalizationConfiguration::Load() {
  if (!_overrides) {
    _overrides = Create<OverridesConfiguration>();
    _overrides->Updated.Add(this, [this] { Updated(this); });
    _overrides->Load();
  }
  FilterableConfiguration::Load();
}

LocalizationConfiguration::LocaleMap LocalizationConfiguration::ReadMap(const JsonFile& json, std::string_view member) {
  LocaleMap map;
  if (const auto* fallbacks = Part<ValueMap>(json, member))
    for (const auto& [from, to] : *fallbacks) {
      if (to.Get<ValueMap>() || to.Get<ValueList>()) throw FormatError("A fallback is one locale");
      map[*from.Get<std::string>()] = ConvertValue<std::string>(to).value_or("");
    }
  return map;
}

// What cannot be right is refused as a whole: the family keeps the language that it sees.
void LocalizationConfiguration::LoadFromJsonFile(const JsonFile& json) {
  LocaleMap localeFallbacks = ReadMap(json, "LocaleFallbacks"), customFallbacks = ReadMap(json, "CustomFallbacks");
  std::vector<Locale> supported;
  if (const auto* tags = Part<ValueList>(json, "SupportedLocales"))
    for (const Value& tag : *tags)
      if (const Locale locale = Locale::Parse(ConvertValue<std::string>(tag).value_or(""))) supported.push_back(locale);
  if (supported.empty()) throw FormatError("No locale is supported");
  const Locale defaultLocale = Locale::Parse(json.GetStringValue("DefaultLocale", "en"));
  if (!defaultLocale) throw FormatError("The default locale is none");  // many families would see keys, not words
  _defaultLocale = defaultLocale;
  _localeFallbacks = std::move(localeFallbacks);
  _customFallbacks = std::move(customFallbacks);
  _supportedLocales = std::move(supported);
}

bool LocalizationConfiguration::IsSupported(const Locale& locale) const {
  return std::any_of(_supportedLocales.begin(), _supportedLocales.end(), [&](const Locale& supported) {
    return Compare(supported.ID(), locale.ID(), TextOrder::IgnoreCase) == 0;
  });
}

std::vector<Locale> LocalizationConfiguration::GetFallbacks(const Locale& locale) const {
  std::vector<Locale> chain = {locale};
  const auto add = [&](const Locale& next) {
    const bool isKnown = std::any_of(chain.begin(), chain.end(), [&](auto& known) { return known.ID() == next.ID(); });
    if (next && !isKnown) chain.push_back(next);
  };

  std::vector<std::string> seen = {locale.ID()};  // a circle of fallbacks ends at its start
  for (auto next = _localeFallbacks.find(locale.ID()); next != _localeFallbacks.end();
       next = _localeFallbacks.find(next->second)) {
    if (std::find(seen.begin(), seen.end(), next->second) != seen.end()) break;
    seen.push_back(next->second);
    add(Locale::Parse(next->second));
  }

  const bool hasScript = !locale.GetScript().GetTag().empty(), hasRegion = !locale.GetRegion().GetTag().empty();
  if (hasScript) add(Locale(locale.GetLanguage(), {}, locale.GetScript()));
  if (hasRegion) add(Locale(locale.GetLanguage(), locale.GetRegion(), {}));
  if (hasScript || hasRegion) add(Locale(locale.GetLanguage(), {}, {}));

  for (size_t i = 0; i < chain.size(); ++i) {
    const auto custom = _customFallbacks.find(chain[i].ID());
    if (custom != _customFallbacks.end()) add(Locale::Parse(custom->second));
  }
  return chain;
}

Locale LocalizationConfiguration::FindSupported(const Locale& locale) const {
  for (const Locale& candidate : GetFallbacks(locale))
    if (IsSupported(candidate)) return candidate;
  return {};
}

StringTable LocalizationConfiguration::GetOverrides(const Locale& locale) const {
  return _overrides ? _overrides->Get(locale.ID()) : StringTable();
}
