/*
 * Answers questions about the system and the game, and publishes the services that do so. They
 * read names, versions and packages from the host at each call and store none of them.
 * PlatformsInitializer hands three services to CoreServices: the application service, which other
 * code reaches only through its interface, the platform service and the one for the store.
 */
#include "game/platform/system/platform_service.h"

#include <algorithm>

#include "data/files.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/platform/system/distribution_service.h"
#include "object/log.h"
#include "object/type.h"

TYPE(PlatformsInitializer, "Vantor.Platforms.PlatformsInitializer") { type.Base<ModuleInitializer<>>(); }

void SystemUriHandler::Open(const std::string& uri) {
  if (uri.empty()) throw ArgumentError("uri");
  Host::Current().Links->Open(uri);
}

std::string PlatformService::Family() const { return Host::Current().Device->SystemFamily(); }
std::string PlatformService::Name() const { return Host::Current().Device->SystemText(); }
// Whatever does not call itself exactly "Android" counts as Linux.
RuntimePlatform PlatformService::Type() const {
  return Family() == "Android" ? RuntimePlatform::Android : RuntimePlatform::Linux;
}
std::optional<::Version> PlatformService::Version() const {
  return ::Version::Parse(Host::Current().Device->SystemRelease());
}

bool PlatformService::IsInstalled(std::string_view id) const {
  if (id.empty()) throw ArgumentError("id");
  const auto packages = Host::Current().Store->InstalledPackages();
  // The whole identifier has to match; a longer one that merely begins with it does not count.
  return packages && std::find(packages->begin(), packages->end(), id) != packages->end();
}

void PlatformService::LogNative(std::string_view tag, std::string_view message) {
  Log::Message(std::string(tag).append(": ").append(message));
}

namespace {
struct LooseFiles : IStreamingAssets {
  bool FileExists(const std::string& uri) const override {
    // Stands outside of the try, so that an empty path reaches the caller as an error and not as
    // false.
    if (uri.empty()) throw ArgumentError("uri");
    // The slash at the end keeps a neighbour from passing for the folder: with "/game/", the path
    // "/game2/a" does not begin with it.
    const std::string folder = Files::Path(Folder::Packaged) + "/";
    try {
      // Both forms of a path end up the same: with the folder "/game/", "/game/videos/a.webm" is
      // cut to "videos/a.webm" before it is joined. A path that leads out makes JoinInside throw.
      return Files::Exists(Files::JoinInside(folder, uri.starts_with(folder) ? uri.substr(folder.size()) : uri));
    } catch (const ArgumentError&) {
      return false;  // nothing outside of the folder came with the game
    }
  }
};

class ApplicationService : public IApplicationService, public Object {
 public:
  std::string Name() const override { return Host::Current().Device->AppName(); }
  std::string Revision() const override {
    const std::string revision = Host::Current().Device->AppRevision();
    // A negative number such as "-1" means that the build has no revision.
    return revision.starts_with('-') ? "0" : revision;
  }
  const IStreamingAssets& StreamingAssets() const override { return _streamingAssets; }
  std::string Version() const override { return Host::Current().Device->AppVersion(); }

 private:
  LooseFiles _streamingAssets;
};
}  // namespace

std::string PlatformService::GetExternalStorageDirectory() const {
  const char* home = std::getenv("HOME");
  // An unset variable gives a null pointer, from which no string may be made.
  return home ? home : "";
}

const char* PlatformDirectoryResolver::GetPlatformName(RuntimePlatform platform) {
  return platform == RuntimePlatform::Android ? "Android" : "Linux";
}

void PlatformsInitializer::InitializeModule() {
  CoreServices::Own<IApplicationService>(std::make_unique<ApplicationService>());
  CoreServices::Own<PlatformService>(std::make_unique<PlatformService>());
  CoreServices::Own<DistributionService>(DistributionService::Make());
  OnSuccess();
}

bool PlatformsInitializer::IsModuleInitialized() const {
  return CoreServices::Get<PlatformService>() && CoreServices::Get<IApplicationService>();
}
