#include "game/core/project/project_settings.h"

#include "game/core/startup/framework_settings.h"

class ProjectSettingsAsset : public ModuleSettings {
  DESCRIBED;

 public:
  const std::string& ProjectShortCode() const { return _projectShortCode; }

 private:
  std::string _projectShortCode;
};

TYPE(ProjectSettingsAsset, "Vantor.ProjectSettings.ProjectSettingsAsset") {
  type.Base<ModuleSettings>();
  type.Field("ProjectShortCode", &ProjectSettingsAsset::_projectShortCode);
}

std::string VantorProjectSettings::ProjectShortCode() {
  const Ref<FrameworkSettings> framework = FrameworkSettings::Instance();
  const Ref<ProjectSettingsAsset> settings = framework ? framework->Get<ProjectSettingsAsset>() : nullptr;
  return settings ? settings->ProjectShortCode() : std::string();
}
