#include "game/content/localization/string_tables.h"

#include "assets/assets.h"
#include "assets/data_asset.h"
#include "data/json.h"
#include "data/text.h"
#include "data/xml.h"
#include "game/content/localization/codes.h"
#include "game/content/localization/html_text.h"
#include "object/error.h"

namespace StringTables {
namespace {
void Merge(const StringTable& from, StringTable& table) {
  for (const auto& [key, text] : from) table.insert_or_assign(key, text);
}

void AddFiles(const std::string& folder, StringTable (*read)(std::string_view), StringTable& table) {
  for (const Handle<DataAsset>& file : Packaged::FindAll<DataAsset>(folder))
    if (!file->Text().empty()) Merge(read(file->Text()), table);
  if (const Handle<DataAsset> strings = Packaged::Find<DataAsset>(folder + "/strings"))
    if (!strings->Text().empty()) Merge(read(strings->Text()), table);
}
}  // namespace

void Add(const Locale& locale, StringTable& table) {
  AddFiles("XML/LocalizedStrings/" + LegacyFolder(locale), &ReadXml, table);
  AddFiles("Configs/Localization/" + locale.ID(), &ReadJson, table);
}

StringTable ReadJson(std::string_view content) {
  const Value value = ParseJson(content);
  const ValueMap* map = value.Get<ValueMap>();
  if (!map && !value.IsNone()) throw FormatError("A table of texts is one JSON object");
  StringTable table;
  if (!map) return table;
  for (const auto& [key, held] : *map) {
    if (held.IsNone()) continue;  // not translated yet
    const std::string& name = *key.Get<std::string>();
    table[name] = held.Visit([&]<class T>(const T& text) -> std::string {
      if constexpr (std::is_same_v<T, std::string>) {
        return DecodeHtml(text);
      } else if constexpr (std::is_same_v<T, bool>) {
        return text ? "True" : "False";
      } else if constexpr (std::is_arithmetic_v<T>) {
        return NumberText(double(text));
      } else {
        throw FormatError("The text of " + name + " is none");
      }
    });
  }
  return table;
}

StringTable ReadXml(std::string_view content) {
  const pugi::xml_document document = LoadXml(content);
  StringTable table;
  for (const pugi::xpath_node& node : document.select_nodes("//LocalizedString")) {
    const pugi::xml_node key = node.node().child("Key"), value = node.node().child("Value");
    if (!key || !value || InnerText(key).empty()) continue;
    std::string text = InnerText(value);
    for (size_t mark = text.find("\\n"); mark != text.npos; mark = text.find("\\n", mark)) text.replace(mark, 2, "\n");
    table[InnerText(key)] = std::move(text);
  }
  return table;
}

std::string LegacyFolder(const Locale& locale) {
  const std::string language = locale.GetLanguage().GetTag();
  if (language == "zh" && locale.GetScript().GetTag() == "Hans") return "ZH";
  if (language == "es" && Codes::Name(CodeList::RegionNumeric, locale.GetRegion().Numeric) == "419") return "ES_LA";
  std::string id = Upper(locale.ID());
  for (char& sign : id)
    if (sign == '-') sign = '_';
  return id;
}
}  // namespace StringTables
