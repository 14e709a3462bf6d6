/*
 * Turns the network's record, the device's state and the connection into telemetry events, and
 * asks an attribution server about the player's origin. LogInstall decides whether a first run is
 * a first install or a reinstall and leaves the result in s_isFirstInstall, which Launch and
 * TakeAttribution read later, so it has to run before them. Launch and ResumeLaunch share the
 * parameters of WhoAndHowOften. The attribution question goes out through
 * PostAttributionTokenEvent, is held in s_attribution until it completes, and hands a successful
 * reply to TakeAttribution, which marks it as done in the saves.
 */
#include "game/promotion/network/vantor_network_telemetry.h"

#include <algorithm>
#include <cmath>

#include "data/text.h"
#include "device/app.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/core/services/format.h"
#include "game/persistence/saves/save_manager.h"
#include "game/persistence/saves/user_data_manager.h"
#include "game/platform/clock/timestamp.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/network/internet_reachability.h"
#include "game/platform/system/authentication_service.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/serialization/json/typed_reads.h"
#include "game/serialization/json/vantor_json.h"
#include "game/ui/flow/flow_manager.h"
#include "loop/session.h"
#include "net/http.h"
#include "object/log.h"

namespace {
constexpr const char* FirstLaunchDateKey = "VantorNetworkFirstLaunchDate";
constexpr const char* AttributionSentKey = "AttributionTokenSent";

bool s_isFirstInstall = false;
std::shared_ptr<HttpRequest> s_attribution;  // the question under way
// Both statics belong to one session. A request left in s_attribution would make
// PostAttributionTokenEvent return early in the next one.
const SessionReset s_networkTelemetryReset([] {
  s_isFirstInstall = false;
  s_attribution = nullptr;
});

std::string Today() { return Timestamp::GetDateTime().Format("yyyy-MM-dd"); }
const char* Word(bool value) { return value ? "true" : "false"; }

// The first call fixes the date in the saves; later calls and later runs read that same date back
// instead of today's.
std::string FirstLaunchDate() {
  SaveManager& saves = SaveManager::Instance();
  if (!saves.ContainsKey(FirstLaunchDateKey)) saves.Save(FirstLaunchDateKey, Today());
  return saves.Load(FirstLaunchDateKey, "");
}

// The parameters that "Launch" and "ResumeLaunch" have in common. Reading the record throws while
// it is missing, so Launch asks IsReady before it calls this.
TelemetryParameters WhoAndHowOften() {
  const VantorNetworkTracking& tracking = VantorNetworkService::UserTelemetry();
  TelemetryParameters parameters = {{"projectID", tracking.ProjectID},
                                    {"vantorID", VantorUserData::Instance().PrivateId()},
                                    {"initial_launch_date", FirstLaunchDate()},
                                    {"total_nb_install", std::to_string(tracking.TotalNbInstall)},
                                    {"total_nb_launch", std::to_string(tracking.TotalNbLaunch)}};
  // merge keeps a key that is already there, so the connection can add its two entries but cannot
  // replace one from above.
  parameters.merge(VantorNetworkTelemetry::Connection());
  return parameters;
}

// The sign is split off because a DateTime made of the bare offset can show hours and minutes but
// no minus. Two hours ahead gives 7200 seconds and "UTC02:00:00", without a plus; five hours
// behind gives "UTC-05:00:00".
std::string TimeZone() {
  const DateTime now = Timestamp::GetUTCDateTime();
  const int64_t offset = (now.ToLocal().Ticks - now.Ticks) / DateTime::TicksPerSecond;
  const DateTime span{std::abs(offset) * DateTime::TicksPerSecond};
  return (offset < 0 ? "UTC-" : "UTC") + span.Format("HH:mm:ss");
}

std::string BatteryText(BatteryState state, float level) {
  switch (state) {
    // A device on its charger at level 1 has nothing left to charge and counts as "Full", the same
    // word as for the state of that name.
    case BatteryState::Charging: return level == 1 ? "Full" : "Charging";
    case BatteryState::Discharging: return "Discharging";
    case BatteryState::NotCharging: return "NotCharging";
    case BatteryState::Full: return "Full";
    default: return "Unknown";
  }
}

// Reduces the route to a few words. The kind may stand anywhere in the name, so "BluetoothA2DP"
// becomes "Bluetooth", and Bluetooth wins where both kinds occur. A route that fits none of the
// cases is reported as it is.
std::string VolumeSource(const std::string& route) {
  if (route.empty()) return "Unknown";
  if (route == "Speakers" || route == "Speaker") return "Device";
  for (const char* kind : {"Bluetooth", "Headphone"})
    if (route.find(kind) != route.npos) return kind;
  return route;
}

// The cast cuts the fraction off instead of rounding: 0.999 becomes "99%", and "100%" needs a full
// 1.
std::string Percent(float ratio) { return std::to_string(int(ratio * 100)) + "%"; }

void ReportDevice() {
  const Device& device = *Host::Current().Device;
  const Ref<IHardwareService> hardware = CoreServices::Get<IHardwareService>();
  // Without a hardware service the memory is 0, which is reported as "Unknown" below, like a size
  // below 1.
  const int memory = hardware ? hardware->SystemMemorySize() : 0;
  const std::string architecture = device.Architecture();
  const float battery = device.BatteryLevel();
  // at(0) throws if the device lists no display, so one has to exist before this runs.
  const Display display = device.Displays().at(0);
  VantorTelemetry::SetUserProperties(
      {{"DEVICE_RAM", memory < 1 ? "Unknown" : std::to_string(memory)},
       {"DEVICE_ARCHITECTURE", architecture.empty() ? "Unknown" : architecture},
       {"DEVICE_TIMEZONE", TimeZone()},
       {"DEVICE_BATTERY_STATE", BatteryText(device.Battery(), battery)},
       {"DEVICE_BATTERY_LEVEL", battery == -1 ? "NoBattery" : Percent(battery)},
       {"DEVICE_ASPECTRATIO", VantorNetworkTelemetry::AspectRatioName(display.Drawing.x, display.Drawing.y)},
       {"DEVICE_VOLUME_SOURCE", VolumeSource(device.SpeakerRoute())},
       {"DEVICE_VOLUME_LEVEL", Percent(device.SpeakerVolumeRatio())}});
}

// Names the place where a returning player lands. Without a flow manager or a current view the key
// stays empty and falls through to "GameLoop", as does any key not named here.
std::string ResumeViewName() {
  const auto view = FlowManager::IsInstanceNull() ? nullptr : FlowManager::Instance().CurrentViewNode();
  const std::string key = view ? view->Key : "";
  if (key == "CROSS_PROMO_DRAWER" || key == "LANDING_PAGE") return "LandingPage";
  if (key == "SETTINGS") return "Settings";
  return key == "AGE_GATE" ? "AgeGate" : "GameLoop";
}

void TakeAttribution(ByteView reply) {
  const Value answer = VantorJson::JSONDecode(AsText(reply));
  const ValueMap* told = answer.Get<ValueMap>();
  // Leaving here skips the mark in the saves, so a later call of PostAttributionTokenEvent may ask
  // once more.
  if (!told) return Log::Message("AdServices: What came is no answer");  // a hotel's log-in page: it is asked again
  TelemetryParameters properties;
  // Entries whose name is no text are skipped; a value that cannot be written as text is kept
  // under its name as an empty one.
  for (const auto& [name, value] : *told)
    if (name.Get<std::string>()) properties[*name.Get<std::string>()] = detail::ToText(value).value_or("");
  VantorTelemetry::SetUserProperties(properties);
  // From here on the question counts as answered: PostAttributionTokenEvent returns early when it
  // finds a number above 0 under this key.
  SaveManager::Instance().Save(AttributionSentKey, 1);

  const VantorNetworkTracking& tracking = VantorNetworkService::UserTelemetry();
  // A second installation or start in the record rules out a first install, whatever LogInstall
  // found, and turns "reinstall" below to "true".
  if (tracking.TotalNbInstall > 1 || tracking.TotalNbLaunch > 1) s_isFirstInstall = false;
  VantorTelemetry::LogEvent("IdentifySource", {{"vantorID", VantorUserData::Instance().PrivateId()},
                                               {"icloud_enabled", Format("{0}", tracking.iCloudEnabled)},
                                               {"is_dev", Format("{0}", IsStaffDevice())},
                                               {"projectID", tracking.ProjectID},
                                               {"type", "UA"},
                                               {"source", "SearchAds"},
                                               {"install_date", tracking.InitialInstallDate},
                                               {"total_nb_install", std::to_string(tracking.TotalNbInstall)},
                                               {"reinstall", Word(!s_isFirstInstall)}});
}
}  // namespace

namespace VantorNetworkTelemetry {
bool IsFirstStart() { return !SaveManager::Instance().ContainsKey(FirstInstallKey); }

// Runs after the record has counted this installation. A player's number drawn in this run means a
// first install, provided the counts are at most 1. A number that existed before means the player
// was here already, so a count of 1 is raised to 2 and the event becomes "Reinstall" with a total
// of 2. A count that is already 2 or more stays.
void LogInstall() {
  if (!VantorNetworkService::IsReady() || !SaveManager::Instance().IsFirstLaunch()) return;
  VantorNetworkTracking& tracking = VantorNetworkService::UserTelemetry();
  s_isFirstInstall = tracking.VantorIDCreated;
  if (s_isFirstInstall) {
    s_isFirstInstall = tracking.TotalNbInstall <= 1 && tracking.TotalNbLaunch <= 1;
  } else if (tracking.TotalNbInstall <= 1) {
    ++tracking.TotalNbInstall;
  }
  tracking.InitialInstallDate = Today();
  TelemetryParameters parameters = {{"projectID", tracking.ProjectID},
                                    {"vantorID", VantorUserData::Instance().PrivateId()},
                                    {"icloud_enabled", Format("{0}", tracking.iCloudEnabled)},
                                    {"total_nb_install", std::to_string(tracking.TotalNbInstall)},
                                    {"reinstall", Word(!s_isFirstInstall)},
                                    {"install_date", tracking.InitialInstallDate}};
  parameters.merge(Connection());
  VantorTelemetry::LogEvent(s_isFirstInstall ? "FirstInstall" : "Reinstall", parameters);
}

void Launch() {
  // LogInitEvents calls this from a timer, so it asks anew whether the record and the saves are
  // there; WhoAndHowOften needs both.
  if (!VantorNetworkService::IsReady() || SaveManager::IsInstanceNull()) return;
  VantorNetworkTracking& tracking = VantorNetworkService::UserTelemetry();
  tracking.TotalNbInstall = std::max(tracking.TotalNbInstall, 1);
  TelemetryParameters parameters = WhoAndHowOften();
  const bool isFirstLaunch = SaveManager::Instance().IsFirstLaunch();
  // In an installation's first run exactly one of these two is "true"; in later runs both are
  // "false".
  parameters["launch_from_first_install"] = Word(isFirstLaunch && s_isFirstInstall);
  parameters["launch_from_reinstall"] = Word(isFirstLaunch && !s_isFirstInstall);
  ReportDevice();
  VantorTelemetry::LogEvent("Launch", parameters);
}

void PostAttributionTokenEvent(const std::string& token) {
  const std::string server = Host::Current().Settings.Get("attribution_server");
  // An empty server setting switches the question off, and a request still under way blocks a
  // second one.
  if (server.empty() || s_attribution || !VantorNetworkService::IsReady()) return;
  if (SaveManager::Instance().Load(AttributionSentKey, 0) > 0) return;
  const std::string &id = VantorUserData::Instance().PrivateId(),
                    &project = VantorNetworkService::UserTelemetry().ProjectID;
  const std::string path = project == "AAC" ? "/dev" : "/live";
  // A closing slash is cut from the server's name because path begins with one; otherwise the
  // address would hold two in a row.
  const auto request =
      HttpRequest::Make("POST", (server.ends_with('/') ? server.substr(0, server.size() - 1) : server) + path +
                                    "/v2/ios-search-ads-attribution?id=" + id + "&app=" + project);
  request->Headers["Content-Type"] = "application/json";
  const ValueMap content{
      {"token", token}, {"is_dev", Format("{0}", IsStaffDevice())}, {"vantorID", id}, {"projectID", project}};
  const std::string body = VantorJson::JSONEncode(content).value_or("");
  request->Body = Bytes(body.begin(), body.end());
  // Set before Send, so that a further call during the request finds it and returns.
  s_attribution = request;
  request->Send().Completed().Add(VantorNetworkService::User().Get(), [](Request<>) {
    // The slot is emptied before the outcome is looked at, so a failed request does not block the
    // next attempt. The local pointer keeps the request alive while its reply or error is read.
    const std::shared_ptr<HttpRequest> answered = std::exchange(s_attribution, nullptr);
    if (answered->Outcome() == HttpOutcome::Success)
      TakeAttribution(answered->Reply());
    else
      Log::Message("AdServices: " + answered->Error());
  });
}

TelemetryParameters Connection() {
  // 0 is no connection and 1 a cellular one; every other number is reported as "wifi".
  const int reachability = VantorInternetReachability::Instance().NetworkReachability();
  return {{"connection_status", reachability == 0 ? "offline" : "online"},
          {"connection_type", reachability == 0   ? "No Connection"
                              : reachability == 1 ? "cellular"
                                                  : "wifi"}};
}

bool IsLandscape() {
  const Orientation turn = Host::Current().Device->Displays().at(0).Turn;
  return turn == Orientation::LandscapeLeft || turn == Orientation::LandscapeRight;
}

// The longer side is divided by the shorter, so turning the device changes nothing. Whole-number
// division cuts the ratio to hundredths: 1920 by 1080 gives 177 and "16:9", while 2532 by 1170
// gives 216 and "Others". A side of 0 skips the division and also ends in "Others".
std::string AspectRatioName(int width, int height) {
  const int shorter = std::min(width, height);
  switch (shorter > 0 ? std::max(width, height) * 100 / shorter : 0) {
    case 211: return "19:9";
    case 200: return "2:1";
    case 177: return "16:9";
    case 172: return "160:93";
    case 160: return "16:10";
    case 133: return "4:3";
    default: return "Others";
  }
}
}  // namespace VantorNetworkTelemetry

void ResumeLaunch::Init() { App::Paused.Add(this, &ResumeLaunch::OnPaused); }

// Called both on leaving and on coming back. Leaving stores the moment; coming back takes it out,
// puts 0 in its place and compares the seconds between with ResumeLaunchInterval. The exchange
// stands before the early return, so the moment is noted even while there is no configuration. UTC
// keeps a change of time zone during the pause out of the result.
void ResumeLaunch::OnPaused(bool isPaused) {
  const double now = Timestamp::GetUTCDateTime().ToUnix();
  const double elapsed = now - std::exchange(_pausedAt, isPaused ? now : 0);
  const Ref<VantorNetworkConfiguration> network = VantorNetworkService::Configuration();
  if (isPaused || !network || elapsed < network->ResumeLaunchInterval) return;
  TelemetryParameters parameters = WhoAndHowOften();
  // Seconds become minutes with two decimals: 100 seconds are reported as 1.67.
  parameters["duration_minimized"] = NumberText(std::round(elapsed / 60 * 100) / 100);
  parameters["resume_entry_point"] = ResumeViewName();
  VantorTelemetry::LogEvent("ResumeLaunch", parameters);
}
