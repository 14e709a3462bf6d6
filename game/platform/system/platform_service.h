#pragma once
// The system that the game runs on, and the game as that system knows it.
//
//   if (Ref<IPlatformService> platform = CoreServices::Get<IPlatformService>())
//     platform->UriHandler().Open("https://example.org/help");
//   settings->ShowVersion(CoreServices::Get<IApplicationService>()->Version());
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "data/version.h"
#include "game/core/startup/module_initializer.h"
#include "game/platform/system/native_dialog.h"

enum class RuntimePlatform { Android, Linux };

class IUriHandler {
 public:
  virtual ~IUriHandler() = default;
  virtual void Open(const std::string& uri) = 0;  // outside of the game: a browser, a store, mail
};

class IPlatformService {
 public:
  virtual ~IPlatformService() = default;
  virtual std::string Family() const = 0;  // "Linux"
  virtual std::string Name() const = 0;    // the system's own words for itself
  virtual RuntimePlatform Type() const = 0;
  virtual IUriHandler& UriHandler() = 0;
  virtual std::optional<::Version> Version() const = 0;  // none when its text is no version of two to four numbers
  virtual std::shared_ptr<INativeDialog> CreateNativeDialog() = 0;
  virtual std::shared_ptr<INativeSpinner> CreateNativeSpinner() = 0;
  virtual bool IsInstalled(std::string_view id) const = 0;  // another app; false if the system does not say
  virtual void LogNative(std::string_view tag, std::string_view message) = 0;
};

// Loose files that came with the game.
class IStreamingAssets {
 public:
  virtual ~IStreamingAssets() = default;
  virtual bool FileExists(const std::string& uri) const = 0;  // a path below their folder, or the whole path
};

class IApplicationService {
 public:
  virtual ~IApplicationService() = default;
  virtual std::string Name() const = 0;
  virtual std::string Revision() const = 0;  // a whole number; "0" if the build has none
  virtual const IStreamingAssets& StreamingAssets() const = 0;
  virtual std::string Version() const = 0;
};

namespace PlatformDirectoryResolver {
const char* GetPlatformName(RuntimePlatform platform);  // its folder among downloads: "Linux"
}

// Publishes the services above and the store's page.
class PlatformsInitializer : public ModuleInitializer<> {
 protected:
  void InitializeModule() override;
  bool IsModuleInitialized() const override;
};
