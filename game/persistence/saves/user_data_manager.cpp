/*
 * Stores texts in SaveManager and keeps beside them two lists, of the keys that the backup holds
 * and of those that were removed. SaveString and Remove both end in Move, which updates the lists
 * and the time of the last edit before it tells the backup. VantorUserData::LoadData builds on
 * this: it first brings an id from older places to its present key and draws a new one only if
 * none turns up.
 */
#include "game/persistence/saves/user_data_manager.h"

#include <algorithm>
#include <vector>

#include "device/host.h"
#include "game/core/values/texts.h"
#include "game/persistence/saves/save_manager.h"
#include "game/serialization/json/vantor_json.h"
#include "object/date_time.h"
#include "object/guid.h"

namespace {
constexpr const char* KeysKey = "PersistentDataAndroidBackupKeys";
constexpr const char* RemovedKeysKey = "PersistentDataAndroidBackupRemovedKeys";
constexpr const char* LastEditTimeKey = "PersistentDataAndroidBackupLastEditTime";

// "a,b" gives "a" and "b": the first end is 1, the next start 2, and the search that finds no
// further comma is cut to the size, 3. An empty text gives no keys rather than one empty key. A
// key must not contain a comma, since it would come back as two.
std::vector<std::string> ReadList(const char* list) {
  const std::string text = SaveManager::Instance().Load(list, "");
  std::vector<std::string> keys;
  for (size_t start = 0; !text.empty() && start <= text.size();) {
    const size_t end = std::min(text.find(',', start), text.size());
    keys.push_back(text.substr(start, end - start));
    start = end + 1;
  }
  return keys;
}

void SaveList(const char* list, const std::vector<std::string>& keys) {
  SaveManager::Instance().Save(list, Joined(keys, ","));
}

// One key goes from one of the two lists to the other.
void Move(std::string_view key, const char* from, const char* to) {
  // Taking the key out of one list and entering it in the other keeps it from standing in both.
  // Each list is saved only if it changed.
  std::vector<std::string> left = ReadList(from), entered = ReadList(to);
  if (const auto known = std::find(left.begin(), left.end(), key); known != left.end()) {
    left.erase(known);
    SaveList(from, left);
  }
  if (std::find(entered.begin(), entered.end(), key) == entered.end()) {
    entered.emplace_back(key);
    SaveList(to, entered);
  }
  // Written even when both lists stayed the same, because a new value under a known key is an edit
  // too.
  SaveManager::Instance().Save(LastEditTimeKey, std::to_string(int64_t(DateTime::Now().ToUnix())));
  // Last, so that the lists and the time are up to date when the backup hears of the change.
  Host::Current().Backup->DataChanged();
}
}  // namespace

namespace UserDataManager {
void SaveString(std::string_view key, std::string_view value) {
  // An equal value ends here, without touching the lists or the backup. Since a missing key reads
  // as "", saving "" under one does nothing either.
  if (LoadString(key) == value) return;
  SaveManager::Instance().Save(key, value);
  Move(key, RemovedKeysKey, KeysKey);
}

std::string LoadString(std::string_view key) { return SaveManager::Instance().Load(key, ""); }

void Remove(std::string_view key) {
  if (key.empty()) return;
  SaveManager::Instance().Remove(key);
  // The key enters the list of removed ones even if SaveManager held no value for it.
  Move(key, KeysKey, RemovedKeysKey);
}
}  // namespace UserDataManager

// Earlier versions of the game kept the number in other places. The last one that holds it wins.
namespace {
constexpr const char* Key = VantorUserData::PrivateSaveKey;
constexpr const char* OldRecordKey = "VantorNetwork";
constexpr const char* NoLegacyText = "{}";

void ConvertEncryptedKey() {
  SaveManager& saves = SaveManager::Instance();
  if (!saves.ContainsEncryptedKey(Key)) return;
  saves.AddEncryptedKey(Key);
  const std::string id = saves.Load(Key, "");
  // The old entry has to go first: SaveString returns early when it finds the same value, and the
  // key would never enter the backup's list.
  saves.Remove(Key);
  if (!id.empty()) UserDataManager::SaveString(Key, id);
}

// Takes the id out of a JSON record and leaves the rest: {"VantorID":"x","a":1} puts x under Key
// and {"a":1} back under the old name. SaveManager's record is preferred, the backup's legacy one
// is read only if that is empty.
void ConvertVantorNetworkHashtable() {
  SaveManager& saves = SaveManager::Instance();
  IBackup& backup = *Host::Current().Backup;
  std::string text = saves.Load(OldRecordKey, "");
  const bool isLegacy = text.empty();
  if (isLegacy) text = backup.LoadLegacy(OldRecordKey);
  ValueMap record = VantorJson::HashtableFromJson(text);
  const Value* held = record.Find("VantorID");
  const std::string* id = held ? held->Get<std::string>() : nullptr;
  if (id && !id->empty()) {
    // The id points into the record, so it must be saved before its entry is removed.
    UserDataManager::SaveString(Key, *id);
    record.Remove("VantorID");
    saves.Save(OldRecordKey, VantorJson::ToJson(record));
  }
  // Comes after the saves, so the old record is not dropped before its id is kept.
  if (isLegacy && text != NoLegacyText) backup.RemoveLegacy(OldRecordKey);
}

void ConvertSharedPreferences() {
  IBackup& backup = *Host::Current().Backup;
  const std::string id = backup.LoadLegacy(Key);
  // An empty text and "{}" both count as no id.
  if (id.empty() || id == NoLegacyText) return;
  UserDataManager::SaveString(Key, id);
  backup.RemoveLegacy(Key);
}
}  // namespace

void VantorUserData::LoadData() {
  // An id once known stays for the whole run, even after RemovePrivateId, which clears only the
  // saved one.
  if (!_privateId.empty()) return;
  ConvertEncryptedKey();
  ConvertVantorNetworkHashtable();
  ConvertSharedPreferences();
  _privateId = UserDataManager::LoadString(PrivateSaveKey);
  if (!_privateId.empty()) return;
  _isNew = true;
  _privateId = Guid::Make().Text();
  // Goes through SaveString, so that the new id is also listed for the backup.
  UserDataManager::SaveString(PrivateSaveKey, _privateId);
}
