#include <string>

#include "game/core/startup/framework_settings.h"

// The three letters by which stores and telemetry know this game:  VantorProjectSettings::ProjectShortCode()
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

TYPE(ProjectSettingsAsset, "Vantor.ProjectSettings.ProjectSettingsAsset") {
  type.Base<ModuleSettings>();
  type.Field("ProjectShortCode", &ProjectSettingsAsset::_projectShortCode);
}

std::string VantorProjectSettings::ProjectShortCode() {
  const Ref<FrameworkSettings> framework = FrameworkSettings::Instance();
  const Ref<ProjectSettingsAsset> settings = framework ? framework->Get<ProjectSettingsAsset>() : nullptr;
  return settings ? settings->ProjectShortCode() : std::string();
}
