#pragma once
// What the network reports: installations, starts, returns after a long while, and through whom a player came.
#include <string>

#include "game/core/services/singleton.h"
#include "game/telemetry/vantor_telemetry.h"

namespace VantorNetworkTelemetry {
constexpr const char* FirstInstallKey = "VantorNetworkFirstInstall";
// Until the record has counted this installation, early in its first run. SaveManager::IsFirstLaunch learns of a second
// run only later in the start-up.
bool IsFirstStart();

void LogInstall();  // "FirstInstall" or "Reinstall", in an installation's first run
void Launch();      // "Launch", with what the device is

// Asks the maker's server, once, through which advertisement the player came.
void PostAttributionTokenEvent(const std::string& token);

TelemetryParameters Connection();  // whether there is one, and of what kind
bool IsLandscape();
std::string AspectRatioName(int width, int height);  // "16:9"; "Others"
}  // namespace VantorNetworkTelemetry

// Reports "ResumeLaunch" when the game comes back after "ResumeLaunchInterval".
class ResumeLaunch : public Singleton<ResumeLaunch> {
 public:
  void Init();

 private:
  void OnPaused(bool isPaused);
  double _pausedAt = 0;  // seconds since 1970
};
