#include "game/core/project/project_metadata.h"

#include "data/text.h"

TYPE(ModuleMetadata, "Vantor.ProjectMetadata.ModuleMetadata") {
  type.Field("Name", &ModuleMetadata::Name);
  type.Field("Version", &ModuleMetadata::Version);
  type.Field("SdkVersion", &ModuleMetadata::SdkVersion);
}

TYPE(ProjectMetadata, "Vantor.ProjectMetadata.ProjectMetadata") {
  type.Base<Asset>();
  type.Field("ModulesMetadata", &ProjectMetadata::_modulesMetadata);
}

const ModuleMetadata* ProjectMetadata::GetModuleMetadata(std::string_view name) const {
  if (name.empty()) throw ArgumentError("name", "Parameter \"name\" is null or empty.");
  for (const ModuleMetadata& module : _modulesMetadata)
    if (Compare(module.Name, name, TextOrder::IgnoreCase) == 0) return &module;
  return nullptr;
}
