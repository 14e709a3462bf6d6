/*
 * Answers typed reads from one JSON file of settings, which is either the loaded configuration or
 * an editable copy of it. The reads go through Current(), so that choice is made in one place and
 * a switch takes effect with the next read. Initialize() loads the configuration; each update from
 * it ends the use of the copy, makes a fresh one and then tells the listeners.
 */
#include "game/persistence/configurations/configuration_manager.h"

#include "game/persistence/configurations/json_file_extensions.h"
#include "game/serialization/json/typed_reads.h"
#include "loop/session.h"

namespace {
std::unique_ptr<ConfigurationManager> s_instance;
// The event is static and outlives the instance, so its listeners have to be cleared separately.
const SessionReset s_configurationManagerReset([] {
  s_instance.reset();
  ConfigurationManager::OnConfigManagerInitialized.Clear();
});
}  // namespace

ConfigurationManager& ConfigurationManager::Instance() {
  if (!s_instance) s_instance = std::make_unique<ConfigurationManager>();
  return *s_instance;
}

// Asks without creating the instance, which Instance() would do.
bool ConfigurationManager::IsInstanceNull() { return !s_instance; }

void ConfigurationManager::Initialize() {
  if (!_configuration) {
    _configuration = DynamicConfiguration::Create<ConfigurationManagerConfiguration>();
    // Added before Load(), so that an update raised while loading is heard too.
    _configuration->Updated.Add(this, &ConfigurationManager::OnConfigurationUpdated);
    _configuration->Load();
  }
  _isUsingCustomFile = false;
  ResetCustomConfigFile();
}

void ConfigurationManager::OnConfigurationUpdated() {
  _isUsingCustomFile = false;
  // The copy is renewed before the event is raised, so that listeners already find the new
  // content.
  ResetCustomConfigFile();
  OnConfigManagerInitialized();
}

void ConfigurationManager::ResetCustomConfigFile() {
  const Handle<JsonFile> content = _configuration ? _configuration->Configuration() : Handle<JsonFile>();
  // A clone, because edits of the copy must not reach the configuration's own content. Without
  // content the copy is null, and reads then give their defaults.
  _customFile = content ? Clone(*content) : Handle<JsonFile>();
}

void ConfigurationManager::UpdateCustomFile(const std::string& json) {
  if (const Handle<JsonFile> current = Current()) current->ParseFromString(json);
}

Handle<JsonFile> ConfigurationManager::Current() const {
  if (_isUsingCustomFile) return _customFile;
  return _configuration ? _configuration->Configuration() : Handle<JsonFile>();
}

const ValueMap& ConfigurationManager::Values() const {
  // Static because a reference to it is returned: it must outlive the call.
  static const ValueMap s_none;
  const Handle<JsonFile> current = Current();
  return current ? current->Values() : s_none;
}

std::string ConfigurationManager::GetStringValue(std::string_view key, std::string defaultValue) const {
  return GetValue(Values(), key, std::move(defaultValue));
}
int32_t ConfigurationManager::GetIntValue(std::string_view key, int32_t defaultValue) const {
  // Text that holds a number is converted: with {"Delay": "60"}, asking for Delay with default 5
  // gives 60.
  return GetValue(Values(), key, defaultValue);
}
float ConfigurationManager::GetFloatValue(std::string_view key, float defaultValue) const {
  return GetValue(Values(), key, defaultValue);
}
bool ConfigurationManager::GetBoolValue(std::string_view key, bool defaultValue) const {
  return GetValue(Values(), key, defaultValue);
}
Value ConfigurationManager::GetObjectValue(std::string_view key, Value defaultValue) const {
  const Value* value = Values().Find(key);
  // Handed out as it is stored, with no conversion to a wanted type.
  return value ? *value : std::move(defaultValue);
}

std::string ConfigurationManager::ToString() const {
  const Handle<JsonFile> current = Current();
  return current ? current->ToJson() : std::string();
}
