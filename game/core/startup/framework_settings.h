#pragma once
// The settings of all modules, in one asset: "Initialization/FrameworkSettings".
//
//   class FlowSettings : public ModuleSettings { DESCRIBED; std::string _configurationFolder; ... };
//   Ref<FlowSettings> settings = FrameworkSettings::Instance()->Get<FlowSettings>();      // none if it has none
#include <vector>

#include "game/core/services/singleton.h"

class ModuleSettings : public Asset {
  DESCRIBED;

 public:
  bool IsEnabled() const { return _isEnabled; }
  void SetEnabled(bool enabled) { _isEnabled = enabled; }

 private:
  bool _isEnabled = true;
};

// Of a module whose values differ by store: see PlatformSpecific.
class PlatformSpecificModuleSettings : public ModuleSettings {};

class FrameworkSettings : public ScriptableSingleton<FrameworkSettings> {
  DESCRIBED;

 public:
  static ResourcePathAttribute ResourcePath() { return {"Initialization/FrameworkSettings"}; }

  const std::vector<Handle<ModuleSettings>>& Settings() const { return _settings; }
  void SetSettings(std::vector<Handle<ModuleSettings>> settings) { _settings = std::move(settings); }

  template <class T>
  Ref<T> Get() const {
    for (const Handle<ModuleSettings>& settings : _settings)
      if (const Handle<T> found = settings.As<T>()) return found;
    return {};
  }

 private:
  std::vector<Handle<ModuleSettings>> _settings;
};
