#include "game/persistence/saves/save_manager.h"

#include "data/preferences.h"
#include "device/app.h"
#include "game/core/services/core_services.h"
#include "game/persistence/saves/save_file.h"
#include "game/serialization/json/typed_reads.h"
#include "object/type.h"

TYPE(SaveManager, "Vantor.Saving.SaveManager") { type.Base<SubjectObserver>(); }

SaveManager::SaveManager() = default;
SaveManager::~SaveManager() = default;

void SaveManager::Initialize() {
  SingletonComponent::Initialize();
  App::Paused.Add(this, &SaveManager::OnAppPaused);
  App::Quitting.Add(this, [this] { Save(); });
  Load();
}

void SaveManager::Clear() {
  SingletonComponent::Clear();
  _secureKeys.clear();
  _secureSaveFile.reset();
}

void SaveManager::OnAppPaused(bool isPaused) {
  if (isPaused) Save();
}

void SaveManager::OnUpdate() { ApplyQueuedValue(); }

void SaveManager::ApplyQueuedValue() {
  if (_saveQueue.empty()) return;
  const auto [key, value] = std::move(_saveQueue.front());
  _saveQueue.pop_front();
  value.Visit([&]<class T>(const T& held) {
    if constexpr (std::is_same_v<T, int32_t> || std::is_same_v<T, float> || std::is_same_v<T, bool> ||
                  std::is_same_v<T, std::string>)
      Save(key, held);
  });
}

void SaveManager::SaveThreadSafe(std::string_view key, Value value) {
  _saveQueue.emplace_back(std::string(key), std::move(value));
}

namespace {
template <class T>
void Store(std::string_view key, const T& value) {
  Preferences::Set(key, value);
  if (const Ref<ICloudSaving> cloud = CoreServices::Get<ICloudSaving>()) cloud->Save(key, value, false);
}

template <class T>
T Read(const ValueMap& overrides, std::string_view key, T defaultValue) {
  if (const Value* value = overrides.Find(key))
    if (const std::optional<T> converted = ConvertValue<T>(*value)) return *converted;
  return Preferences::Get(key, std::move(defaultValue));
}
}  // namespace

void SaveManager::Save(std::string_view key, int32_t value) { Store(key, value); }
void SaveManager::Save(std::string_view key, float value) { Store(key, value); }
void SaveManager::Save(std::string_view key, std::string_view value) { Store(key, std::string(value)); }

int32_t SaveManager::Load(std::string_view key, int32_t defaultValue) { return Read(_overrides, key, defaultValue); }
float SaveManager::Load(std::string_view key, float defaultValue) { return Read(_overrides, key, defaultValue); }
std::string SaveManager::Load(std::string_view key, std::string_view defaultValue) {
  return Read(_overrides, key, std::string(defaultValue));
}

bool SaveManager::ContainsKey(std::string_view key) const {
  return _secureKeys.contains(key) || !Preferences::Find(key).IsNone();
}

bool SaveManager::ContainsEncryptedKey(std::string_view key) const {
  return _secureSaveFile && _secureSaveFile->Find(key);
}

void SaveManager::Remove(std::string_view key) { Preferences::Delete(key); }

void SaveManager::AddEncryptedKey(std::string_view key) { _secureKeys.emplace(key); }

void SaveManager::Load() {
  if (_isLoading || _isSaving) return;
  _isLoading = true;
  LoadImpl();
  OnLoad();
  _isLoading = false;
}

void SaveManager::Save() {
  if (_isLoading || _isSaving) return;
  _isSaving = true;
  SaveImpl();
  Preferences::Save();
  _isSaving = false;
}

void SaveManager::Reset() {
  ClearPlayerPreferences();
  Load();
}

void SaveManager::ClearPlayerPreferences() { Preferences::DeleteAll(); }
