#pragma once
// ConfigurationManager: settings of the whole game that belong to no subsystem, under the key "Configurations".
//
//   const int seconds = ConfigurationManager::Instance().GetIntValue("MoreAppsButtonSandboxDelay", 60);
#include <string>
#include <string_view>

#include "game/persistence/configurations/dynamic_configuration.h"

class ConfigurationManagerConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "Configurations"; }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override {}  // who needs a value reads it there
};

class ConfigurationManager : public Object {
 public:
  static inline Event<> OnConfigManagerInitialized;  // with each new content

  static ConfigurationManager& Instance();
  static bool IsInstanceNull();
  void Initialize();  // before, all values are the defaults

  // Converted where that makes sense.
  std::string GetStringValue(std::string_view key, std::string defaultValue = {}) const;
  int32_t GetIntValue(std::string_view key, int32_t defaultValue = 0) const;
  float GetFloatValue(std::string_view key, float defaultValue = 0) const;
  bool GetBoolValue(std::string_view key, bool defaultValue = false) const;
  Value GetObjectValue(std::string_view key, Value defaultValue = {}) const;
  std::string ToString() const;  // as JSON

  // For developers: a copy of the settings to be edited and tried. New content of the server ends that.
  bool IsUsingCustomFile() const { return _isUsingCustomFile; }
  void UseCustomConfigFile(bool enabled) { _isUsingCustomFile = enabled; }
  void UpdateCustomFile(const std::string& json);
  void ResetCustomConfigFile();

 private:
  void OnConfigurationUpdated();
  Handle<JsonFile> Current() const;
  const ValueMap& Values() const;

  Handle<ConfigurationManagerConfiguration> _configuration;
  Handle<JsonFile> _customFile;
  bool _isUsingCustomFile = false;
};
