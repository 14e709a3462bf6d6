/*
 * Sends each value to one of three places: plain keys to the preferences, secure keys to the
 * signed save file, or to the encrypted preferences while that file cannot be opened.
 * AddEncryptedKey() decides which keys are secure, so it has to come before they are saved or
 * read. Changes to the file are written in the background from OnUpdate(), or at once by Save(),
 * which the app's Keeping event calls too. A backup beside the file replaces it when it cannot be
 * loaded or is not trusted.
 */
#include "game/persistence/saves/save_manager.h"

#include "data/files.h"
#include "data/preferences.h"
#include "data/text.h"
#include "device/app.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/encrypted_player_preferences.h"
#include "game/persistence/saves/save_manager_telemetry.h"
#include "game/persistence/saves/signed_save_file.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"
#include "object/guard.h"
#include "object/type.h"

TYPE(SaveManager, "Vantor.Saving.SaveManager") { type.Base<SubjectObserver>(); }
TYPE(SavingInitializer, "Vantor.Saving.SavingInitializer") { type.Base<ModuleInitializer<>>(); }

namespace {
using enum SavingTelemetryEventType;
constexpr const char* DebugTag = "SignedSaveFile";

std::string FilePath() { return Files::Path(Folder::Internal) + "/SaveManager/appSaveFile.ssf"; }
std::string BackupPath() { return FilePath() + "backup"; }

// None if it cannot be trusted or read.
std::unique_ptr<SignedSaveFile> TryOpenFile() {
  // A file that loads can still answer false to IsTrusted(); OpenFile() asks for that.
  const Host& host = Host::Current();
  auto file =
      std::make_unique<SignedSaveFile>(FilePath(), SignedSaveFile::Seal{.Prefix = host.Settings.Get("save_prefix"),
                                                                        .Device = host.Device->UniqueId(),
                                                                        .Suffix = host.Settings.Get("save_suffix")});
  try {
    file->Load();
    return file;
  } catch (const InvalidSignatureException& error) {
    SaveManagerTelemetry::LogException(DebugTag, error);
  } catch (const std::exception& error) {
    SaveManagerTelemetry::LogException(DebugTag, SaveFileReadException, error);
  }
  return nullptr;
}

// The preferences' refuge holds texts only.
template <class T>
std::string ToHiddenText(const T& value) {
  // Numbers become text that ReadHidden() can decode as JSON: 5 is kept as "5".
  if constexpr (std::is_same_v<T, std::string>)
    return value;
  else if constexpr (std::is_same_v<T, float>)
    return NumberText(value);
  else
    return std::to_string(value);
}

// Gives the default when nothing is kept, when the text does not convert to T, and, with a
// warning, on a FormatError.
template <class T>
T ReadHidden(std::string_view key, T defaultValue) {
  try {
    const std::optional<std::string> text = EncryptedPlayerPreferences::GetValue(key);
    if (!text) return defaultValue;
    if constexpr (std::is_same_v<T, std::string>) {
      return *text;
    } else {  // as JSON, which has words for what is not a number
      return ConvertValue<T>(VantorJson::JSONDecode(*text)).value_or(defaultValue);
    }
  } catch (const FormatError& error) {
    Log::Warning(error.what());
    return defaultValue;
  }
}
}  // namespace

SaveManager::SaveManager() = default;
SaveManager::~SaveManager() = default;

void SaveManager::Initialize() {
  SingletonComponent::Initialize();
  App::Keeping.Add(this, [this] { Save(); });
  Load();
}

void SaveManager::Clear() {
  SingletonComponent::Clear();
  _secureKeys.clear();
  // Load() and Save() open the file anew when they find none.
  _secureSaveFile.reset();
}

void SaveManager::OnUpdate() {
  // One value a frame: the third in the queue waits for the third frame, unless Save() empties the
  // queue before.
  ApplyQueuedValue();
  const Request<> written = _secureSaveFile ? _secureSaveFile->SaveWhenDue(BackupPath()) : Request<>();
  // An invalid request means that nothing was due.
  if (written.IsValid()) written.Completed().Add(this, &SaveManager::OnWritten);
}

void SaveManager::OnWritten(Request<> written) {
  if (written.State() != RequestState::Failed) {
    // The write ends in a later frame, and Clear() may have dropped the file by then.
    if (_secureSaveFile) _secureSaveFile->FileSaved(*_secureSaveFile);
    return;
  }
  try {
    // Throwing it again is how the stored exception becomes one that telemetry can take.
    std::rethrow_exception(written.Error());
  } catch (const std::exception& error) {
    SaveManagerTelemetry::LogException(DebugTag, SaveFileWriteException, error);
  }
}

void SaveManager::ApplyQueuedValue() {
  if (_saveQueue.empty()) return;
  // Taken out before it is saved: if saving throws, the value is not tried again, and the loop in
  // Save() still comes to its end.
  const auto [key, value] = std::move(_saveQueue.front());
  _saveQueue.pop_front();
  // A bool goes to the int32_t overload, so true is stored as 1. Values of other types than these
  // four are dropped.
  value.Visit([&]<class T>(const T& held) {
    if constexpr (std::is_same_v<T, int32_t> || std::is_same_v<T, float> || std::is_same_v<T, bool> ||
                  std::is_same_v<T, std::string>)
      Save(key, held);
  });
}

void SaveManager::SaveThreadSafe(std::string_view key, Value value) {
  _saveQueue.emplace_back(std::string(key), std::move(value));
}

// The local place is chosen by the key alone; the cloud service, if there is one, gets every value
// and is told whether it is secure.
template <class T>
void SaveManager::Store(std::string_view key, const T& value) {
  const bool isSecure = _secureKeys.contains(key);
  if (!isSecure)
    Preferences::Set(key, value);
  else if (_secureSaveFile)
    _secureSaveFile->Save(key, Value(value));
  else
    EncryptedPlayerPreferences::SetValue(key, ToHiddenText(value));
  if (const Ref<ICloudSaving> cloud = CoreServices::Get<ICloudSaving>()) cloud->Save(key, value, isSecure);
}

// An override wins over what is stored, unless it does not convert to T: then the stored value
// counts.
template <class T>
T SaveManager::Read(std::string_view key, T defaultValue) const {
  if (const Value* value = _overrides.Find(key))
    if (const std::optional<T> converted = ConvertValue<T>(*value)) return *converted;
  return ReadLocal(key, std::move(defaultValue));
}

// Passes the overrides by, which is what sets LoadLocal() apart from Load().
template <class T>
T SaveManager::ReadLocal(std::string_view key, T defaultValue) const {
  if (!_secureKeys.contains(key)) return Preferences::Get(key, std::move(defaultValue));
  return _secureSaveFile ? _secureSaveFile->Load(key, defaultValue) : ReadHidden(key, std::move(defaultValue));
}

void SaveManager::Save(std::string_view key, int32_t value) { Store(key, value); }
void SaveManager::Save(std::string_view key, float value) { Store(key, value); }
void SaveManager::Save(std::string_view key, std::string_view value) { Store(key, std::string(value)); }

int32_t SaveManager::Load(std::string_view key, int32_t defaultValue) { return Read(key, defaultValue); }
float SaveManager::Load(std::string_view key, float defaultValue) { return Read(key, defaultValue); }
std::string SaveManager::Load(std::string_view key, std::string_view defaultValue) {
  return Read(key, std::string(defaultValue));
}

int32_t SaveManager::LoadLocal(std::string_view key, int32_t defaultValue) const {
  return ReadLocal(key, defaultValue);
}
float SaveManager::LoadLocal(std::string_view key, float defaultValue) const { return ReadLocal(key, defaultValue); }
std::string SaveManager::LoadLocal(std::string_view key, std::string_view defaultValue) const {
  return ReadLocal(key, std::string(defaultValue));
}

// A secure key counts as contained from its registration on, even without a value.
bool SaveManager::ContainsKey(std::string_view key) const {
  return _secureKeys.contains(key) || !Preferences::Find(key).IsNone();
}

bool SaveManager::ContainsEncryptedKey(std::string_view key) const {
  return _secureSaveFile && _secureSaveFile->ContainsKey(key);
}

// The key also stops being secure: what is saved under it later goes to the preferences, until
// AddEncryptedKey() is called again.
void SaveManager::Remove(std::string_view key) {
  const auto secure = _secureKeys.find(key);
  if (secure == _secureKeys.end()) return Preferences::Delete(key);
  _secureKeys.erase(secure);
  if (_secureSaveFile)
    _secureSaveFile->Remove(key);
  else
    EncryptedPlayerPreferences::RemoveKey(key);
}

// Without a plain value only the registration happens. Otherwise the value moves to the file,
// first there and then out of the preferences.
void SaveManager::AddEncryptedKey(std::string_view key) {
  _secureKeys.emplace(key);
  const Value plain = Preferences::Find(key);
  if (plain.IsNone() || !_secureSaveFile) return;
  _secureSaveFile->Save(key, plain);
  WriteFile();  // the preferences reach the disk by themselves: a crash must not find the value in neither place
  Preferences::Delete(key);
}

void SaveManager::Load() {
  // Load() and Save() share this flag: when LoadImpl(), OnLoad() or SaveImpl() calls one of them,
  // that inner call returns at once. An exception that got past the guards would leave it set, and
  // neither would do anything more.
  if (std::exchange(_isBusy, true)) return;
  if (!_secureSaveFile) OpenFile();
  Guarded(this, [this] { LoadImpl(); });
  Guarded(this, [this] { OnLoad(); });
  _isBusy = false;
}

void SaveManager::OpenFile() {
  std::unique_ptr<SignedSaveFile> file = TryOpenFile();
  // The backup overwrites the file only when the file failed to load or is not trusted. The second
  // attempt is taken as it comes; if it gives none, secure values go to the encrypted preferences.
  if (!file || !file->IsTrusted()) {
    try {
      if (Files::Exists(BackupPath())) Files::Copy(BackupPath(), FilePath());
    } catch (const IoError& error) {
      SaveManagerTelemetry::LogException(DebugTag, SaveFileReadException, error);
    }
    file = TryOpenFile();
  }
  _secureSaveFile = std::move(file);
}

// The order counts: queued values and whatever SaveImpl() stores must be in place before the file
// and the preferences are written. A file that could not be opened earlier gets another chance
// here.
void SaveManager::Save() {
  if (std::exchange(_isBusy, true)) return;
  while (!_saveQueue.empty()) Guarded(this, [this] { ApplyQueuedValue(); });
  if (!_secureSaveFile) OpenFile();
  Guarded(this, [this] { SaveImpl(); });
  WriteFile();
  Preferences::Save();
  _isBusy = false;
}

void SaveManager::WriteFile() {
  try {
    if (!_secureSaveFile) throw InvalidOperationError("The save file could not be opened");
    // Throws when it fails, so the copy below is skipped and the backup keeps its former content.
    _secureSaveFile->Save();
    Files::Copy(_secureSaveFile->FilePath(), BackupPath());
  } catch (const std::exception& error) {
    SaveManagerTelemetry::LogException(DebugTag, SaveFileWriteException, error);
  }
}

// An open save file and the secure keys stay as they are, since Load() opens a file only when
// there is none.
void SaveManager::Reset() {
  ClearPlayerPreferences();
  Load();
}

// The encrypted values that stand in for the save file lie among the preferences and go too.
void SaveManager::ClearPlayerPreferences() { Preferences::DeleteAll(); }

void SavingInitializer::InitializeModule() {
  SaveManager::Instance().Load();
  // Reported even when no save file could be opened, as the manager works without one.
  OnSuccess();
}
