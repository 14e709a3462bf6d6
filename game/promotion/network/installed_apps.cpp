/*
 * Finds out which of the known apps are on the device, and keeps for each the day it was first
 * seen and the day it was missed. GetListOfInstalledApps restores the kept days from the history,
 * compares the device's packages with the mapping, and writes the history back. The packages tell
 * only what is there now, so a day is the one on which a change was noticed. AppFilter does not
 * ask the device; it reads the list in the user telemetry.
 */
#include "game/promotion/network/installed_apps.h"

#include <algorithm>
#include <sstream>
#include <vector>

#include "device/host.h"
#include "game/core/project/project_settings.h"
#include "game/core/values/texts.h"
#include "game/persistence/saves/save_manager.h"
#include "game/persistence/saves/user_data_manager.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/promotion/network/vantor_network_telemetry.h"
#include "game/telemetry/vantor_telemetry.h"
#include "loop/session.h"

namespace {
constexpr const char* HistoryKey = "DATE_INSTALL_PROXY_UNINSTALL_PROXY";
constexpr const char* StaffApp = "Authenticator";
std::string InstallKey(const std::string& app) { return "DATE_" + app + "_INSTALL_PROXY"; }
std::string UninstallKey(const std::string& app) { return "DATE_" + app + "_UNINSTALL_PROXY"; }

ValueMap s_packages;
const SessionReset s_packagesReset([] { s_packages = {}; });

// An empty text gives no parts, and a sign at the end adds no empty one.
std::vector<std::string> Split(const std::string& text, char sign) {
  std::vector<std::string> parts;
  std::istringstream stream(text);
  for (std::string part; std::getline(stream, part, sign);) parts.push_back(part);
  return parts;
}

// A day that is kept under a key, with the text that is reported. Words such as "Installed" are no day.
struct KeptDay {
  std::string Key, Text;
  DateTime Date;

  // With nothing kept, or a word, Text stays empty and Date keeps its default. NoteInstallation
  // reads an empty Text as "no day known".
  explicit KeptDay(std::string key) : Key(std::move(key)) {
    const auto date = DateTime::Parse(SaveManager::Instance().Load(Key, ""));
    if (!date) return;
    Date = *date;
    Text = date->Format("yyyy-MM-dd");
  }
  void SetToday() {
    // The time is cut off, so an installation and a removal on one day compare as equal.
    Date = DateTime::Now().ToLocal().Date();
    Text = Date.Format("yyyy-MM-dd");
    SaveManager::Instance().Save(Key, Date.Format("MM/dd/yyyy HH:mm:ss"));
  }
};

// The device's backup brings the history back after an installation.
void LoadHistory() {
  for (const std::string& entry : Split(UserDataManager::LoadString(HistoryKey), ';')) {
    // An entry is app, install and uninstall, as in "PUD_NotInstalled_NotInstalled". App codes
    // must therefore contain neither "_" nor ";". Entries with fewer parts are skipped.
    const std::vector<std::string> parts = Split(entry, '_');
    if (parts.size() < 3) continue;
    SaveManager::Instance().Save(InstallKey(parts[0]), parts[1]);
    SaveManager::Instance().Save(UninstallKey(parts[0]), parts[2]);
  }
}
}  // namespace

ValueMap& VantorStudiosAndroidPackageIds::DefaultPackageMapping() {
  if (!s_packages.empty()) return s_packages;
  const Host& host = Host::Current();
  s_packages = {{host.Device->PackageId(), VantorProjectSettings::ProjectShortCode()},
                {"org.dollhouse.puddle_post", "PUD"},
                {"org.dollhouse.beetle_garage", "BEE"},
                {"org.dollhouse.moon_laundry", "MLN"},
                {"org.dollhouse.sock_library", "SOK"},
                {"org.dollhouse.button_band", "BAN"},
                {"org.dollhouse.acorn_balloon", "AAB"}};
  if (const std::string staff = host.Settings.Get("staff_package"); !staff.empty()) s_packages.Set(staff, StaffApp);
  return s_packages;
}

bool AppFilter::IsAppInstalled(const std::string& app) {
  // False also means "not known yet", before the service is ready. The comparison below is with
  // whole codes, so "BE" does not match "BEE".
  if (app.empty() || !VantorNetworkService::IsReady()) return false;
  const std::vector<std::string> installed = Split(VantorNetworkService::UserTelemetry().ListOfInstalledApps, ',');
  return std::find(installed.begin(), installed.end(), app) != installed.end();
}

std::string AppsQueryService::GetListOfInstalledApps() {
  // Must come before the query, which reads the restored days and builds the history that replaces
  // this one.
  LoadHistory();
  std::string list = QuerySchemeToAppAcronym(VantorStudiosAndroidPackageIds::DefaultPackageMapping());
  if (_isStatusUpdated) UserDataManager::SaveString(HistoryKey, _history);
  return list;
}

std::string AppsQueryService::QuerySchemeToAppAcronym(ValueMap& apps) {
  const auto packages = Host::Current().Store->InstalledPackages();
  // No answer from the device is not the same as an empty list: nothing is noted, _isStatusUpdated
  // stays false, and the old history is not overwritten.
  if (!packages) return "";
  std::vector<std::string> installed;
  for (const std::string& package : *packages) {
    const Value* app = apps.Find(package);
    const std::string* code = app ? app->Get<std::string>() : nullptr;
    if (code && std::find(installed.begin(), installed.end(), *code) == installed.end()) installed.push_back(*code);
  }
  // Taken out before the loop below, so no days are kept or reported for it; if it was found, it
  // is already in the list.
  apps.Remove(Host::Current().Settings.Get("staff_package"));

  // Once per object, since a second round would append the apps to _history again.
  if (!std::exchange(_isStatusUpdated, true))
    for (const auto& [package, app] : apps)
      if (const std::string* code = app.Get<std::string>())
        NoteInstallation(*code, std::find(installed.begin(), installed.end(), *code) != installed.end());
  return Joined(installed, ",");
}

// Compares the two days to see which change came last. An app seen on day 1 and missing on day 5
// gets uninstall day 5; back on day 9, 5 is later than 1, so install becomes 9; missing on day 12,
// 9 is later than 5, so uninstall becomes 12. If neither day has to move, both are reported as
// they are.
void AppsQueryService::NoteInstallation(const std::string& app, bool isInstalled) {
  const bool isThisGame = app == VantorProjectSettings::ProjectShortCode();
  KeptDay install(InstallKey(app)), uninstall(UninstallKey(app));
  if (!isInstalled) {
    if (install.Text.empty()) {
      install.Text = "NotInstalled";
      if (uninstall.Text.empty()) uninstall.Text = "NotInstalled";
    } else if (install.Date > uninstall.Date) {
      uninstall.SetToday();
    }
  } else if (uninstall.Text.empty()) {
    // On this game's first start, an install day brought back by the history belongs to an earlier
    // installation and is replaced.
    if (install.Text.empty() || (isThisGame && VantorNetworkTelemetry::IsFirstStart())) install.SetToday();
    uninstall.Text = isThisGame ? "Unknown" : "Installed";
  } else if (uninstall.Date > install.Date) {
    install.SetToday();
  }
  VantorTelemetry::SetUserProperties({{install.Key, install.Text}, {uninstall.Key, uninstall.Text}});
  _history += (_history.empty() ? "" : ";") + app + "_" + install.Text + "_" + uninstall.Text;
}
