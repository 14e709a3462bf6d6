#pragma once
// Of which modules this build is made: the packaged "Metadata/ProjectMetadata".
//
//   const Ref<ProjectMetadata> project = ProjectMetadata::Instance();
//   const ModuleMetadata* ratings = project ? project->GetModuleMetadata("com.vantor.ratings") : nullptr;
#include <string>
#include <string_view>
#include <vector>

#include "game/core/project/serializable_version.h"
#include "game/core/services/singleton.h"

struct ModuleMetadata {
  std::string Name;
  SerializableVersion Version, SdkVersion;  // SdkVersion: of the outside kit that it wraps, if it does
};

class ProjectMetadata : public ScriptableSingleton<ProjectMetadata> {
  DESCRIBED;

 public:
  static ResourcePathAttribute ResourcePath() { return {"Metadata/ProjectMetadata"}; }

  const ModuleMetadata* GetModuleMetadata(std::string_view name) const;  // in any letter case; null if there is none
  void SetModulesMetadata(std::vector<ModuleMetadata> modules) { _modulesMetadata = std::move(modules); }

 private:
  std::vector<ModuleMetadata> _modulesMetadata;
};
