#pragma once
// Crash reports: the settings "BacktraceSettings" switch them on, packaged or with the server's first answer.
#include "game/core/startup/module_initializer.h"
#include "game/persistence/configurations/dynamic_configuration.h"

class BacktraceSettingsConfiguration : public FilterableConfiguration {
 public:
  std::string Key() const override { return "BacktraceSettings"; }

  bool Enabled = false;
  std::string ServerAddress;
  int32_t ReportsPerMinute = 50;
  bool SendAnrExceptions = true;  // hangs
  bool SendOutOfMemoryExceptions = true;
  bool EnableBreadcrumbs = true;
  int32_t BreadcrumbLogType = 125;  // manual 1, log 2, navigation 4, HTTP 8, system 16, user 32, configuration 64
  int32_t BreadcrumbLogLevel = 31;  // debug 1, warning 2, info 4, fatal 8, error 16

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
};

class BacktraceInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override { return bool(_settings); }
  void OnUnloaded() override;

 private:
  void OnServerResponse();
  void StartIfEnabled();
  Handle<BacktraceSettingsConfiguration> _settings;
};
