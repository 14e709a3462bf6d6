/*
 * Turns a configuration text into a table of values and looks keys up in it. Initialize and
 * ParseFromString both end in Parse, which replaces character references, decodes the JSON and
 * exchanges the whole table. The typed getters share Held, which records a value of the wrong kind
 * in MisreadKeys and lets the caller's default stand.
 */
#include "game/serialization/json/json_file.h"

#include <charconv>

#include "assets/assets.h"
#include "assets/data_asset.h"
#include "data/files.h"
#include "game/core/project/unique_project_identifier.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/utf16.h"
#include "game/serialization/json/vantor_json.h"
#include "object/log.h"

namespace {
// "caf&#233;" or, with the mark "&#x" and base 16, "caf&#xe9;".
std::string WithoutReferences(std::string_view text, std::string_view mark, int base) {
  std::string decoded;
  for (size_t start = 0;;) {
    const size_t found = std::min(text.find(mark, start), text.size());
    decoded.append(text, start, found - start);
    if (found == text.size()) return decoded;
    uint16_t unit = 0;
    size_t end = found + mark.size();
    const size_t digits = end;
    for (uint8_t digit = 0; end < text.size(); ++end) {
      // Takes one digit at a time: "233" gives 2, 23, 233. In the decimal pass "&#xe9;" stops at
      // the x without a digit and is left for the hexadecimal pass.
      if (std::from_chars(&text[end], &text[end] + 1, digit, base).ec != std::errc()) break;
      unit = uint16_t(unit * base + digit);
    }
    if (end > digits && end < text.size() && text[end] == ';') {
      AppendUtf16Unit(decoded, unit);
      start = end + 1;
    } else {
      // No reference after all: the mark is kept as text and the search goes on right behind it.
      decoded += mark;
      start = digits;
    }
  }
}

// Null for a missing key, a none value and a value of another kind; the last alone counts as
// misread.
template <class T>
const T* Held(const ValueMap& values, std::string_view key) {
  const Value* value = values.Find(key);
  const T* held = value ? value->Get<T>() : nullptr;
  if (value && !held && !value->IsNone()) MisreadKeys::Add(key);
  return held;
}
}  // namespace

std::optional<std::string> JsonFile::DefaultPathWithKey(std::string_view key, bool appendPlatform) {
  const std::string path = std::string(ResourcesFilePath) + std::string(key);
  if (appendPlatform) {
    const std::string project = UniqueProjectIdentifier::GlobalIdentifier();
    // For "Telemetry" with a project this is "Configs/Telemetry_GooglePlay_" and the project; if
    // that is not packaged, the plain path is tried next.
    const std::string store = path + "_GooglePlay" + (project.empty() ? "" : "_" + project);
    if (Packaged::Find<DataAsset>(store)) return store;
  }
  if (Packaged::Find<DataAsset>(path)) return path;
  return std::nullopt;
}

void JsonFile::Initialize(const std::string& filePath) {
  if (filePath.empty()) return;
  const std::string name = filePath.substr(filePath.rfind('/') + 1);
  // "Configs/Telemetry_GooglePlay.json" gives "Telemetry". Without '_' and '.' both searches give
  // npos and the whole name stays.
  _fileKey = name.substr(0, std::min(name.find('_'), name.rfind('.')));
  if (filePath.starts_with(ResourcesFilePath)) {
    if (const Handle<DataAsset> resource = Packaged::Find<DataAsset>(filePath)) Parse(resource->Text());
  } else if (const std::optional<std::string> text = Files::ReadText(filePath)) {
    Parse(*text);
  } else {
    Log::Message("Could not Load json Data File: " + filePath);
  }
}

bool JsonFile::ParseFromString(std::string_view json) { return !json.empty() && Parse(json); }

bool JsonFile::Parse(std::string_view json) {
  LastJsonDataBeforeParse = json;
  const std::string& text = LastJsonDataBeforeParse;
  // A character beyond 16 bits comes as two references, "&#55357;&#56832;", so the halves are
  // joined after both passes.
  LastJsonDataAfterParse = text.find("&#") == text.npos
                               ? text
                               : JoinSurrogates(WithoutReferences(WithoutReferences(text, "&#", 10), "&#x", 16));
  Value value = VantorJson::JSONDecode(LastJsonDataAfterParse);
  ValueMap* table = value.Get<ValueMap>();
  _isDamaged = !table;
  SetValues(table ? std::move(*table) : ValueMap());
  return table;
}

std::string JsonFile::GetStringValue(std::string_view key, std::string defaultValue) const {
  const Value* value = _values.Find(key);
  // Unlike in the other typed getters, a null in the file counts here as an empty text and not as
  // missing.
  if (value && value->IsNone()) return {};
  const std::string* text = Held<std::string>(_values, key);
  return text ? *text : std::move(defaultValue);
}

int32_t JsonFile::GetIntValue(std::string_view key, int32_t defaultValue) const {
  const double* number = Held<double>(_values, key);
  // The cast cuts towards zero, so 2147483647.9 still fits and 2147483648 gives the default. NaN
  // fails both comparisons; casting it would be undefined.
  return number && *number > double(INT32_MIN) - 1 && *number < double(INT32_MAX) + 1 ? int32_t(*number) : defaultValue;
}

float JsonFile::GetFloatValue(std::string_view key, float defaultValue) const {
  const double* number = Held<double>(_values, key);
  return number ? float(*number) : defaultValue;
}

double JsonFile::GetDoubleValue(std::string_view key, double defaultValue) const {
  const double* number = Held<double>(_values, key);
  return number ? *number : defaultValue;
}

bool JsonFile::GetBoolValue(std::string_view key, bool defaultValue) const {
  const bool* held = Held<bool>(_values, key);
  return held ? *held : defaultValue;
}

Value JsonFile::GetObjectValue(std::string_view key, Value defaultValue) const {
  const Value* value = _values.Find(key);
  return value ? *value : std::move(defaultValue);
}

std::vector<std::string> JsonFile::GetAllKeys() const {
  std::vector<std::string> keys;
  for (const auto& [key, value] : _values)
    if (const std::string* text = key.Get<std::string>()) keys.push_back(*text);
  return keys;
}

std::string JsonFile::ToJson(bool sortKeysAlphabetically) const {
  return _hasValues ? VantorJson::ToJson(_values, sortKeysAlphabetically) : std::string();
}
