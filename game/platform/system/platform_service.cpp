#include "game/platform/system/platform_service.h"

#include <algorithm>

#include "data/files.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/platform/system/distribution_service.h"
#include "object/log.h"
#include "object/type.h"

TYPE(PlatformsInitializer, "Vantor.Platforms.PlatformsInitializer") { type.Base<ModuleInitializer<>>(); }

namespace {
struct SystemUriHandler : IUriHandler {
  void Open(const std::string& uri) override {
    if (uri.empty()) throw ArgumentError("uri");
    Host::Current().Links->Open(uri);
  }
};

class PlatformService : public IPlatformService, public Object {
 public:
  std::string Family() const override { return Host::Current().Device->SystemFamily(); }
  std::string Name() const override { return Host::Current().Device->SystemText(); }
  RuntimePlatform Type() const override {
    return Family() == "Android" ? RuntimePlatform::Android : RuntimePlatform::Linux;
  }
  IUriHandler& UriHandler() override { return _uriHandler; }
  std::optional<::Version> Version() const override {
    return ::Version::Parse(Host::Current().Device->SystemRelease());
  }
  std::shared_ptr<INativeDialog> CreateNativeDialog() override { return NativeDialogs::Make(); }
  std::shared_ptr<INativeSpinner> CreateNativeSpinner() override { return NativeDialogs::MakeSpinner(); }
  bool IsInstalled(std::string_view id) const override {
    if (id.empty()) throw ArgumentError("id");
    const auto packages = Host::Current().Store->InstalledPackages();
    return packages && std::find(packages->begin(), packages->end(), id) != packages->end();
  }
  void LogNative(std::string_view tag, std::string_view message) override {
    Log::Message(std::string(tag).append(": ").append(message));
  }

 private:
  SystemUriHandler _uriHandler;
};

struct LooseFiles : IStreamingAssets {
  bool FileExists(const std::string& uri) const override {
    if (uri.empty()) throw ArgumentError("uri");
    const std::string folder = Files::Path(Folder::Packaged) + "/";
    try {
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
    return revision.starts_with('-') ? "0" : revision;
  }
  const IStreamingAssets& StreamingAssets() const override { return _streamingAssets; }
  std::string Version() const override { return Host::Current().Device->AppVersion(); }

 private:
  LooseFiles _streamingAssets;
};
}  // namespace

const char* PlatformDirectoryResolver::GetPlatformName(RuntimePlatform platform) {
  return platform == RuntimePlatform::Android ? "Android" : "Linux";
}

void PlatformsInitializer::InitializeModule() {
  CoreServices::Own<IApplicationService>(std::make_unique<ApplicationService>());
  CoreServices::Own<IPlatformService>(std::make_unique<PlatformService>());
  CoreServices::Own<IDistributionService>(std::make_unique<GoogleDistributionService>());
  OnSuccess();
}

bool PlatformsInitializer::IsModuleInitialized() const {
  return CoreServices::Get<IPlatformService>() && CoreServices::Get<IApplicationService>();
}
