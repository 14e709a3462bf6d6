// assets/Metadata/NAME.module.xml: a module and its version. Of all of them the build makes "Metadata/ProjectMetadata".
#include "data/json.h"
#include "game/core/project/serializable_version.h"
#include "game/core/project/version_xml_file.h"
#include "object/error.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr const char* ModuleEnding = ".module.xml";

std::vector<VersionXmlFile> ReadModules(const SourceFiles& files, Mistakes& mistakes) {
  std::vector<VersionXmlFile> modules;
  for (const auto& file : files) {
    if (!file->Path().ends_with(ModuleEnding)) continue;
    try {
      VersionXmlFile module(file->Text());
      if (module.Name().empty() || module.Version().empty()) throw FormatError("a module has a name and a version");
      modules.push_back(std::move(module));
    } catch (const FormatError& error) {
      mistakes.Add(file->Path(), 1, error.what());
    }
  }
  return modules;
}

Value Written(const std::string& text) {
  const SerializableVersion version = SerializableVersion::Parse(text);
  return ValueMap{{"Value", version.Value}, {"IsDev", version.IsDev}};
}

const SourceFeed s_projectMetadata([](const SourceFiles& files) {
  Mistakes toldLater;
  ValueList modules;
  for (const VersionXmlFile& module : ReadModules(files, toldLater)) {
    ValueMap told{{"Name", module.Name()}, {"Version", Written(module.Version())}};
    if (const std::string sdk = module.SdkVersion(); !sdk.empty()) told.Set("SdkVersion", Written(sdk));
    modules.push_back(std::move(told));
  }
  if (modules.empty()) return std::vector<FedFile>();
  const ValueMap metadata{{"type", "ProjectMetadata"}, {"ModulesMetadata", std::move(modules)}};
  return std::vector{FedFile{.Path = "Metadata/ProjectMetadata.asset.json", .File = {}, .Text = WriteJson(metadata)}};
});

const SourceCheck s_modules([](const SourceFiles& files, Mistakes& mistakes) { ReadModules(files, mistakes); });

// By themselves they become nothing.
const SourceKind s_moduleFiles({.Suffix = ModuleEnding, .Types = {}});
}  // namespace
