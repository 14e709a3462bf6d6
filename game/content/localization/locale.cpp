#include "game/content/localization/locale.h"

#include <array>

#include "assets/assets.h"
#include "assets/data_asset.h"
#include "data/text.h"
#include "game/content/localization/codes.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"
#include "loop/session.h"

namespace {
std::string Lower(std::string_view text) {
  std::string lower(text);
  for (char& letter : lower)
    if (letter >= 'A' && letter <= 'Z') letter = char(letter + 32);
  return lower;
}

// Whether b has one of the codes that a has; without any code, whether b has none either.
template <size_t N>
bool Share(const std::array<int, N>& a, const std::array<int, N>& b) {
  bool hasAny = false, hasOther = false;
  for (size_t i = 0; i < N; ++i) {
    if (a[i] != 0 && a[i] == b[i]) return true;
    hasAny |= a[i] != 0;
    hasOther |= b[i] != 0;
  }
  return !hasAny && !hasOther;
}

int ReadCode(const ValueMap& record, std::string_view member, CodeList list) {
  const Value* value = record.Find(member);
  if (const double* number = value ? value->Get<double>() : nullptr) return int(*number);
  std::string name = GetValue<std::string>(record, member);
  if (name.starts_with('_')) name.erase(0, 1);
  return Codes::Find(list, name);
}

struct ReferenceData {
  std::vector<Language> Languages;
  std::vector<Region> Regions;
  std::vector<Script> Scripts;
  bool IsLoaded = false;

  void Load();

  // The last record that is meant; itself if there is none.
  template <class T>
  static T Complete(const std::vector<T>& records, const T& value) {
    for (auto record = records.rbegin(); record != records.rend(); ++record)
      if (value.Means(*record)) return *record;
    return value;
  }
};
ReferenceData s_reference;
const SessionReset s_localeReset([] { s_reference = {}; });

template <class Read>
void ForEachRecord(const char* file, const char* member, Read read) {
  const Handle<DataAsset> resource = Packaged::Find<DataAsset>(std::string("Configs/Localization/") + file);
  if (!resource) return;
  const ValueMap table = VantorJson::HashtableFromJson(resource->Text());
  for (const Value& record : GetValue<ValueList>(table, member))
    if (const ValueMap* map = record.Get<ValueMap>()) read(*map, GetValue<std::string>(*map, "Name"));
}

void ReferenceData::Load() {
  IsLoaded = true;
  ForEachRecord("ISO-639", "ISO-639", [&](const ValueMap& record, std::string name) {
    Languages.push_back({std::move(name), ReadCode(record, "Alpha2", CodeList::LanguageAlpha2),
                         ReadCode(record, "Alpha3B", CodeList::LanguageAlpha3B),
                         ReadCode(record, "Alpha3T", CodeList::LanguageAlpha3T)});
  });
  const auto readRegion = [&](const ValueMap& record, std::string name) {
    const Region region{std::move(name), ReadCode(record, "Alpha2", CodeList::RegionAlpha2),
                        ReadCode(record, "Alpha3", CodeList::RegionAlpha3),
                        ReadCode(record, "Numeric", CodeList::RegionNumeric)};
    for (const Region& known : Regions)
      if (known.Means(region)) return;
    Regions.push_back(region);
  };
  ForEachRecord("ISO-3166", "ISO-3166", readRegion);
  ForEachRecord("UN-M49", "UN-M.49", readRegion);
  ForEachRecord("ISO-15924", "ISO-15924", [&](const ValueMap& record, std::string name) {
    Scripts.push_back({std::move(name), ReadCode(record, "Alpha4", CodeList::ScriptAlpha4)});
  });
}

std::string FirstName(std::initializer_list<std::pair<CodeList, int>> codes) {
  for (const auto& [list, number] : codes)
    if (number != 0) return std::string(Codes::Name(list, number));
  return {};
}
}  // namespace

bool Language::Means(const Language& other) const {
  return Share<3>({Alpha2, Alpha3B, Alpha3T}, {other.Alpha2, other.Alpha3B, other.Alpha3T});
}
bool Region::Means(const Region& other) const {
  return Share<3>({Alpha2, Alpha3, Numeric}, {other.Alpha2, other.Alpha3, other.Numeric});
}

std::string Language::GetTag() const {
  return Lower(FirstName({{CodeList::LanguageAlpha2, Alpha2},
                          {CodeList::LanguageAlpha3B, Alpha3B},
                          {CodeList::LanguageAlpha3T, Alpha3T}}));
}
std::string Region::GetTag() const {
  return FirstName(
      {{CodeList::RegionAlpha2, Alpha2}, {CodeList::RegionAlpha3, Alpha3}, {CodeList::RegionNumeric, Numeric}});
}
std::string Script::GetTag() const {
  const std::string name = FirstName({{CodeList::ScriptAlpha4, Alpha4}});
  return name.empty() ? name : name[0] + Lower(name.substr(1));
}

Locale::Locale(const Language& language, const Region& region, const Script& script) {
  if (!s_reference.IsLoaded) s_reference.Load();
  _language = ReferenceData::Complete(s_reference.Languages, language);
  _region = ReferenceData::Complete(s_reference.Regions, region);
  _script = ReferenceData::Complete(s_reference.Scripts, script);
  _id = _language.GetTag();
  for (const std::string& tag : {_script.GetTag(), _region.GetTag()})
    if (!tag.empty()) _id += '-' + tag;
}

Locale Locale::Parse(std::string_view tag) {
  Language language;
  Region region;
  Script script;
  for (size_t start = 0; start <= tag.size();) {
    const size_t end = std::min(tag.find('-', start), tag.size());
    const std::string_view piece = tag.substr(start, end - start);
    if (start == 0) {
      language.Alpha2 = Codes::Find(CodeList::LanguageAlpha2, piece);
      if (language.Alpha2 == 0) return {};
    } else if (script.Alpha4 == 0 && Codes::Find(CodeList::ScriptAlpha4, piece) != 0) {
      script.Alpha4 = Codes::Find(CodeList::ScriptAlpha4, piece);
    } else if (region.Alpha2 == 0 && region.Numeric == 0) {
      region.Alpha2 = Codes::Find(CodeList::RegionAlpha2, piece);
      if (region.Alpha2 == 0) region.Numeric = Codes::Find(CodeList::RegionNumeric, piece);
    }
    start = end + 1;
  }
  return Locale(language, region, script);
}

namespace LegacyLocale {
std::string GetProperLanguageString(std::string_view id) {
  const std::string lower = Lower(id);
  const auto has = [&](std::string_view part) { return lower.find(part) != lower.npos; };
  if (lower.find_first_not_of(" \t\r\n") == lower.npos) return {};
  if (has("es") && has("la")) return "es-419";
  if (has("zh")) return has("hans") ? "zh-Hans" : has("hant") ? "zh-Hant" : "zh";
  const size_t line = lower.find('_');
  if (line == lower.npos) return lower;
  const std::string region = lower.substr(line + 1, lower.find('_', line + 1) - line - 1);
  return lower.substr(0, line) + '-' + Upper(region);
}

bool IsLegacyLanguageCode(std::string_view id) {
  const std::string_view language = id.substr(0, id.find('_'));
  return Codes::Find(CodeList::LanguageAlpha2, language) != 0 && language == Upper(language);
}
}  // namespace LegacyLocale
