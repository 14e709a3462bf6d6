#pragma once
// The system that the game runs on, and the game as that system knows it.
//
//   if (Ref<PlatformService> platform = CoreServices::Get<PlatformService>())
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

struct SystemUriHandler {
  void Open(const std::string& uri);  // outside of the game: a browser, a store, mail
};

class PlatformService : public Object {
 public:
  std::string Family() const;  // "Linux"
  std::string Name() const;    // the system's own words for itself
  RuntimePlatform Type() const;
  SystemUriHandler& UriHandler() { return _uriHandler; }
  std::optional<::Version> Version() const;  // none when its text is no version of two to four numbers
  std::shared_ptr<NativeDialog> CreateNativeDialog() { return std::make_shared<NativeDialog>(); }
  std::shared_ptr<NativeSpinner> CreateNativeSpinner() { return std::make_shared<NativeSpinner>(); }
  bool IsInstalled(std::string_view id) const;      // another app; false if the system does not say
  std::string GetExternalStorageDirectory() const;  // of the device's user, outside of the game; "" if there is none
  void LogNative(std::string_view tag, std::string_view message);

 private:
  SystemUriHandler _uriHandler;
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
