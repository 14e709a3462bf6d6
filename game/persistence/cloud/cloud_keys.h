#pragma once
// Which saved values follow a family to its next device: "CloudSaving/CloudSaveKeys", table by table of its account.
//
//   { "TableName": "House", "SaveKeys": [{ "KeyName": "MusicEnabled" }, { "KeyName": "*_StageMusic" }] }
//
// A pattern begins or ends with "*". What the game saves by itself at a start does not belong here: it would count as
// the family's latest choice each time.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "object/described.h"

enum class KeyValueType { Int, Float, String };  // "INT", "FLOAT", "STRING" in data and for the server

struct KeyValue {
  std::string KeyName;  // of the save manager; or the pattern
  KeyValueType Type = KeyValueType::Int;
  bool IsEncrypted = false;          // a secure key of the save manager
  bool CancelRead = true;            // changed before the account was read for the first time, it cancels that
  bool CanBeUploaded = true;         // false: it only comes from the account
  bool IsWildcard = false;           // a pattern
  bool ForceSend = false;            // the account has yet to confirm a change
  std::optional<std::string> Value;  // what the account holds, as text; none while that is not known
};

struct TableKey {
  static constexpr char WildcardCharacter = '*';

  std::string TableName;
  std::vector<KeyValue> SaveKeys;

  KeyValue* GetKeyValue(std::string_view key);                      // a pattern by its own text; null if there is none
  const KeyValue* GetWildcardKeyValue(std::string_view key) const;  // the first pattern that matches
  static bool IsKeyWildcardValid(std::string_view pattern, std::string_view key);
};

// A key that is announced to the save manager, in no table.
struct ICloudKey {
  std::string KeyName;
  bool IsEncrypted = false;
};

class CloudKeys : public Asset {
  DESCRIBED;

 public:
  static constexpr const char* Path = "CloudSaving/CloudSaveKeys";

  std::vector<TableKey> Keys() const;  // the first one also has what testers switch on from afar
  const std::vector<ICloudKey>& ICloudKeys() const { return _iCloudKeys; }
  bool IsICloudKey(std::string_view key) const;

 private:
  std::vector<TableKey> _tableKeys;
  std::vector<ICloudKey> _iCloudKeys;
};
