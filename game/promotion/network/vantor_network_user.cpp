/*
 * Loads the network's record, counts the current start in it and passes it on to telemetry. The
 * constructor reads the saved text; InitializeUserTelemetry then brings counts, dates and days up
 * to date and saves, and has to come before BuildUserProperties and LogInitEvents, which report
 * these numbers. Changes made through UserTelemetry stay in memory until SaveTelemetry writes the
 * whole record.
 */
#include "game/promotion/network/vantor_network_user.h"

#include <algorithm>

#include "data/text.h"
#include "game/core/time/delay_call.h"
#include "game/persistence/saves/save_manager.h"
#include "game/persistence/saves/user_data_manager.h"
#include "game/platform/clock/timestamp.h"
#include "game/promotion/network/player_tiers.h"
#include "game/promotion/network/vantor_network_telemetry.h"
#include "game/telemetry/amplitude/amplitude_wrapper.h"
#include "game/telemetry/vantor_telemetry.h"
#include "object/error.h"
#include "object/log.h"

namespace {
constexpr const char* RecordKey = "VantorNetwork";
constexpr const char* StoreExposedKey = "TOTAL_NB_STORE_EXPOSED";

bool IsNoDate(const std::string& date) { return date.empty() || Upper(date) == "UNKNOWN"; }

// Counts whole days from a date to today, which has to be a midnight: a date three days back gives
// 3. A text that is no date, such as an empty ReInstallDate, leaves the old count as it is.
void CountDays(const std::string& since, DateTime today, int32_t& days) {
  if (const auto date = DateTime::Parse(since, "yyyy-MM-dd"))
    days = int32_t((today.Ticks - date->Date().Ticks) / DateTime::TicksPerDay);
}
}  // namespace

VantorNetworkUser::VantorNetworkUser() {
  const std::string saved = UserDataManager::LoadString(RecordKey);
  if (saved.empty()) return;
  try {
    // FromJson builds its result apart, so when it throws, _tracking still has its initial values.
    _tracking = VantorNetworkTracking::FromJson(saved);
  } catch (const FormatError& error) {
    Log::Error(std::string("The network's record cannot be read, and begins anew: ") + error.what());
  }
}

void VantorNetworkUser::InitializeUserTelemetry(const std::string& projectCode) {
  _tracking.ProjectID = projectCode;
  SaveManager& saves = SaveManager::Instance();
  // Moves a count kept under its own key into the record. The key is then removed, so the next
  // start does not overwrite the record's number with it.
  if (saves.ContainsKey(StoreExposedKey)) {
    _tracking.StoreExposed = saves.Load(StoreExposedKey, 0);
    saves.Remove(StoreExposedKey);
  }
  LoadTelemetryData();
  SaveTelemetry();
}

void VantorNetworkUser::LoadTelemetryData() {
  SaveManager& saves = SaveManager::Instance();
  const DateTime now = Timestamp::GetDateTime();
  const std::string today = now.Format("yyyy-MM-dd");
  // Asked before the key is saved below, since that turns the answer to false, and kept because
  // the reinstall date needs it once more.
  const bool isFirstStart = VantorNetworkTelemetry::IsFirstStart();
  if (isFirstStart) {
    saves.Save(VantorNetworkTelemetry::FirstInstallKey, 1);
    ++_tracking.TotalNbInstall;
  }
  if (IsNoDate(_tracking.InitialInstallDate)) _tracking.InitialInstallDate = today;
  // On a first installation both dates agree. If the count is already 2 or more and no date is
  // known, today is the earliest that can be vouched for.
  if (IsNoDate(_tracking.FirstTimeInstallDate))
    _tracking.FirstTimeInstallDate = _tracking.TotalNbInstall < 2 ? _tracking.InitialInstallDate : today;
  // The count includes this installation by now: a record that survived with 1 stands at 2 here,
  // which makes this a reinstall.
  if (isFirstStart && _tracking.TotalNbInstall > 1) _tracking.ReInstallDate = today;
  CountDays(_tracking.FirstTimeInstallDate, now.Date(), _tracking.NbDaysSinceInitialInstall);
  CountDays(_tracking.ReInstallDate, now.Date(), _tracking.NbDaysSinceReInstall);
  ++_tracking.TotalNbLaunch;
  _tracking.iCloudEnabled = saves.IsCloudEnabled();
}

void VantorNetworkUser::SaveTelemetry() const { UserDataManager::SaveString(RecordKey, _tracking.ToJson()); }

std::string VantorNetworkUser::PlayerTierByLocale() const { return PlayerTiers::OfCountry(); }
std::string VantorNetworkUser::PlayerSpendingTier() const { return PlayerTiers::OfSpending(_tracking.TotalRevenue); }

void VantorNetworkUser::BuildUserProperties() {
  const std::string& apps = _tracking.ListOfInstalledApps;
  TelemetryParameters properties = {
      {"list_app_current", apps},
      {"NB_DAYS_SINCE_INITIAL_INSTALL", std::to_string(_tracking.NbDaysSinceInitialInstall)},
      {"NB_DAYS_SINCE_REINSTALL", std::to_string(_tracking.NbDaysSinceReInstall)},
      {"total_ads_seen", std::to_string(_tracking.TotalAdsSeen)},
      {"app_orientation", VantorNetworkTelemetry::IsLandscape() ? "Landscape" : "Portrait"}};
  // One more game than commas: "BEE,VIX" gives 2. An empty list would give 1 as well, so it is
  // left out.
  if (!apps.empty()) properties["nb_app_current"] = std::to_string(std::count(apps.begin(), apps.end(), ',') + 1);
  if (!_tracking.ProjectID.empty()) properties["project_name"] = _tracking.ProjectID;
  if (AmplitudeWrapper::UsesId()) properties["vantor_id"] = VantorUserData::Instance().PrivateId();
  VantorTelemetry::SetUserProperties(properties);
  SaveTelemetry();
}

// LogInstall goes first because Launch reports the first install or reinstall that it found. The
// watch for pauses begins after "Launch", so a pause in these two seconds brings no
// "ResumeLaunch".
void VantorNetworkUser::LogInitEvents() {
  VantorNetworkTelemetry::LogInstall();
  DelayCall::BySeconds(2, this, [] {
    VantorNetworkTelemetry::Launch();
    ResumeLaunch::Instance().Init();
  });
}

void VantorNetworkUser::OnAdSeenByUser() {
  VantorTelemetry::SetUserProperty("total_ads_seen", std::to_string(++_tracking.TotalAdsSeen));
  SaveTelemetry();
}
