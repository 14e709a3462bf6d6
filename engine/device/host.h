#pragma once
// Everything that the game asks of the machine, in one place: a desktop's, or a recording one.
//
//   auto question = Host::Current().Dialogs->Show({"Leave?", "", true, {{0, "Yes"}, {1, "No"}}});
//   std::optional<int> button = co_await question;
#include <memory>

#include "device/build_settings.h"
#include "device/device.h"
#include "device/plugins.h"

struct Host {
  virtual ~Host();

  BuildSettings Settings;
  std::unique_ptr<::Device> Device;
  std::unique_ptr<IDialogs> Dialogs;
  std::unique_ptr<ILinks> Links;
  std::unique_ptr<IWebPages> WebPages;
  std::unique_ptr<IPermissions> Permissions;
  std::unique_ptr<IPhotos> Photos;
  std::unique_ptr<IBackup> Backup;
  std::unique_ptr<IStore> Store;
  std::unique_ptr<IAnalytics> Analytics;
  std::unique_ptr<ICrashReports> CrashReports;

  // The session's host. A session that was given none records.
  static Host& Current();
  static void Use(std::unique_ptr<Host> host);
};

std::unique_ptr<Host> MakeDesktopHost(const BuildSettings& settings);
