#pragma once
// The three letters by which stores and telemetry know this game:  VantorProjectSettings::ProjectShortCode()
#include <string>

#include "game/core/startup/framework_settings.h"

class ProjectSettingsAsset : public ModuleSettings {
  DESCRIBED;

 public:
  const std::string& ProjectShortCode() const { return _projectShortCode; }

 private:
  std::string _projectShortCode;
};

namespace VantorProjectSettings {
std::string ProjectShortCode();  // empty without settings
}  // namespace VantorProjectSettings
