#pragma once
// JsonFile: the values of one configuration: its packaged default, a cached copy or a server's reply.
//
//   Handle<JsonFile> file = MakeAsset<JsonFile>();
//   if (auto path = JsonFile::DefaultPathWithKey("Telemetry", true)) file->Initialize(*path);
//   const int interval = file->GetIntValue("Interval", 60);
//
// The table is live: filters write their overrides into it.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "object/value.h"

class JsonFile : public Asset {
 public:
  static constexpr const char* HashKey = ":hash";
  static constexpr std::string_view ResourcesFilePath = "Configs/";

  // The packaged file of a key, that of this store first. None if there is none.
  static std::optional<std::string> DefaultPathWithKey(std::string_view key, bool appendPlatform);

  // A packaged path ("Configs/...") or a file. One that is missing leaves the values as they were.
  void Initialize(const std::string& filePath);
  // Whether it is an object, perhaps an empty one. An empty text changes nothing, a damaged one leaves no values.
  bool ParseFromString(std::string_view json);

  ValueMap& Values() {
    _hasValues = true;
    return _values;
  }
  const ValueMap& Values() const { return _values; }
  void SetValues(ValueMap values) { Values() = std::move(values); }
  bool IsDamaged() const { return _isDamaged; }  // the last text was no object
  const std::string& FileKey() const { return _fileKey; }
  void SetFileKey(std::string key) { _fileKey = std::move(key); }

  // The default for a missing key and for a value of another kind; nothing is converted.
  std::string GetStringValue(std::string_view key, std::string defaultValue = {}) const;
  int32_t GetIntValue(std::string_view key, int32_t defaultValue = 0) const;  // towards zero
  float GetFloatValue(std::string_view key, float defaultValue = 0) const;
  double GetDoubleValue(std::string_view key, double defaultValue = 0) const;
  bool GetBoolValue(std::string_view key, bool defaultValue = false) const;
  Value GetObjectValue(std::string_view key, Value defaultValue = {}) const;

  std::vector<std::string> GetAllKeys() const;
  bool ContainsKey(std::string_view key) const { return _values.Find(key) != nullptr; }
  std::string ToJson(bool sortKeysAlphabetically = false) const;  // empty until it has a table
  std::string GetHash() const { return GetStringValue(HashKey); }

  // For a look in the debugger: the last text as it came, and with its "&#233;" replaced.
  std::string LastJsonDataBeforeParse, LastJsonDataAfterParse;

 private:
  bool Parse(std::string_view json);

  std::string _fileKey;
  ValueMap _values;
  bool _hasValues = false, _isDamaged = false;
};
