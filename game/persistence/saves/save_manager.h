#pragma once
// SaveManager: small values by name that outlive the program.
//
//   SaveManager::Instance().Save("IsIntroVideoCompleted", true);
//   if (SaveManager::Instance().Load("IsIntroVideoCompleted", false)) ...
//
// Plain keys are readable preferences. A key that was registered with AddEncryptedKey in this run lives in the signed
// save file instead; read before that, it seems to be absent. All is on disk a second after a change, and when the game
// is paused or ends.
#include <concepts>
#include <deque>
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "game/core/services/singleton.h"
#include "game/core/startup/module_initializer.h"
#include "game/persistence/saves/cloud_storage.h"
#include "object/value.h"

class SignedSaveFile;

// Is offered every typed save, if there is such a service; it decides what it uploads.
class ICloudSaving {
 public:
  virtual ~ICloudSaving() = default;
  virtual void Save(std::string_view key, int32_t value, bool isEncrypted) = 0;
  virtual void Save(std::string_view key, float value, bool isEncrypted) = 0;
  virtual void Save(std::string_view key, const std::string& value, bool isEncrypted) = 0;
  // Runs once when the cloud has been read: at once if that is so already, in this run or an earlier one.
  virtual void WhenReadComplete(Handler<> handler) = 0;
  // Tells whether the account server knows the family: at once if that is so, or if it cannot be asked.
  virtual void ValidateUser(Handler<bool> completed) = 0;
};

class SaveManager : public SingletonComponent<SaveManager> {
  DESCRIBED;

 public:
  SaveManager();
  ~SaveManager() override;

  Event<> OnLoad;    // at the end of every Load()
  Event<> LoadImpl;  // further steps inside Load()
  Event<> SaveImpl;  // further steps inside Save()

  void Save(std::string_view key, int32_t value);
  void Save(std::string_view key, float value);
  void Save(std::string_view key, std::string_view value);
  template <std::same_as<bool> B>  // a text literal must not become true
  void Save(std::string_view key, B value) {
    Save(key, int32_t(value));
  }
  // Takes effect one value a frame, in order; all of them before the file is written.
  void SaveThreadSafe(std::string_view key, Value value);

  int32_t Load(std::string_view key, int32_t defaultValue);
  float Load(std::string_view key, float defaultValue);
  std::string Load(std::string_view key, std::string_view defaultValue);
  template <std::same_as<bool> B>
  bool Load(std::string_view key, B defaultValue) {
    return Load(key, int32_t(defaultValue)) > 0;
  }

  // What is stored, whatever the overrides say.
  int32_t LoadLocal(std::string_view key, int32_t defaultValue) const;
  float LoadLocal(std::string_view key, float defaultValue) const;
  std::string LoadLocal(std::string_view key, std::string_view defaultValue) const;

  bool ContainsKey(std::string_view key) const;           // also a secure key without a value
  bool ContainsEncryptedKey(std::string_view key) const;  // a value in the signed file
  void Remove(std::string_view key);                      // a secure key is plain again until it is registered anew
  void AddEncryptedKey(std::string_view key);             // moves a plain value into the signed file
  void AddCloudKey(std::string_view key, bool useEncryption) {
    if (useEncryption) AddEncryptedKey(key);
  }
  void PushCloudValues() {}  // nothing waits: the cloud is offered each value when it is saved
  void SyncCloudService() { _cloudStorage.Sync(); }
  void DebugClearCloudStorage() { _cloudStorage.ClearCloudAccount(); }
  bool IsCloudEnabled() const { return false; }
  bool IsFirstLaunch() { return Load("FirstLaunch", 1) > 0; }

  SignedSaveFile* SecureSaveFile() const { return _secureSaveFile.get(); }  // for testers; null: none could be opened

  // Values that are read instead of the stored ones.
  ValueMap& Overrides() { return _overrides; }

  void Load();  // opens the signed file
  void Save();  // writes it, and a copy that takes its place when it is damaged
  void Reset();
  void ClearPlayerPreferences();

 protected:
  void Initialize() override;
  void Clear() override;
  void OnUpdate() override;

 private:
  template <class T>
  void Store(std::string_view key, const T& value);
  template <class T>
  T Read(std::string_view key, T defaultValue) const;
  template <class T>
  T ReadLocal(std::string_view key, T defaultValue) const;

  void ApplyQueuedValue();
  void OnWritten(Request<> written);
  void OpenFile();
  void WriteFile();

  std::set<std::string, std::less<>> _secureKeys;
  std::unique_ptr<SignedSaveFile> _secureSaveFile;
  std::deque<std::pair<std::string, Value>> _saveQueue;
  ValueMap _overrides;
  CloudStorage _cloudStorage;
  bool _isBusy = false;  // inside Load() or Save()
};

class SavingInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return !SaveManager::IsInstanceNull(); }
};
