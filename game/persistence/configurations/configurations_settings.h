#pragma once
// By which names the configuration server knows this game, and whether it is asked at all.
#include "game/core/startup/framework_settings.h"

class ConfigurationsSettings : public ModuleSettings {
  DESCRIBED;

 public:
  const std::string& BrandName() const { return _brandName; }
  const std::string& AppName() const { return _appName; }
  bool HasAppKeys() const { return !_brandName.empty() && !_appName.empty(); }
  bool IsOffline() const;  // never while the build settings name a server

 private:
  std::string _brandName, _appName;
  bool _isOffline = false;
};
