// LaunchTelemetryAction: what is reported once a start, after all modules: the device, the grown-ups' choices, the
// language, and how much has been played.
//
// It is the only one that starts PlayTimeTrackerEvents and lets the network's user report itself: no module does.
#include "data/text.h"
#include "device/host.h"
#include "game/ads/play_time/play_time_tracker_events.h"
#include "game/content/localization/localization_service.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/scriptable_action.h"
#include "game/grownups/settings/user_preferences.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/hardware/hardware_service.h"
#include "game/platform/system/authentication_service.h"
#include "game/platform/system/platform_service.h"
#include "game/promotion/network/vantor_network_service.h"
#include "game/telemetry/ab_testing/ab_testing.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "loop/session.h"
#include "object/type.h"

// Invoke is the way in. Most properties are handed over as functions that look up their value when
// called, while the events take their values at once.
class LaunchTelemetryAction : public ScriptableAction {
 public:
  void Invoke() override;

 private:
  static void SetProperties();
  static void LogEvents();
};

TYPE(LaunchTelemetryAction, "Vantor.Initialization.Launch.Analytics.LaunchTelemetryAction") {
  type.Base<ScriptableAction>();
}

namespace {
// The date is saved and read back with the same form. After a change of DateForm, dates already
// saved would have to get through the second, general Parse.
constexpr const char *LastLaunchDateKey = "DefaultDynamicUserProperties.LastLaunchDate", *DateForm = "MM/dd/yyyy";

// Empty means not worked out yet; a result is at least "0", so it can't be mistaken for that.
std::string s_daysSinceLastLaunch;
// Clears the kept answer, so that the next call compares with the saved date anew.
const SessionReset s_launchTelemetryReset([] { s_daysSinceLastLaunch.clear(); });

// For user properties; the settings events use Switch with "On" and "Off" instead.
std::string Flag(bool flag) { return flag ? "True" : "False"; }
std::string Switch(bool isOn) { return isOn ? "On" : "Off"; }

// The region comes from the system's locale, not from the language chosen in the game. No service
// and no region both give "Unknown".
std::string DeviceLocation() {
  const auto localization = CoreServices::Get<ILocalizationService>();
  const std::string region = localization ? localization->SystemLocale().GetRegion().GetTag() : "";
  return region.empty() ? "Unknown" : region;
}

// Shared by the LANGUAGE property and the language event, so the two can't differ in form.
std::string LanguageID() {
  const auto localization = CoreServices::Get<ILocalizationService>();
  return localization && localization->GetLocale() ? localization->GetLocale().ID() : "Unknown";
}

// Wraps a reader of the display into a function without arguments. The service and the device are
// looked up at each call, so a display that appears later is still found; until then the answer is
// "0".
template <class F>
std::function<std::string()> OfDisplay(F tell) {
  // tell is captured by copy, since the function is called after OfDisplay has returned.
  return [tell]() -> std::string {
    const auto hardware = CoreServices::Get<IHardwareService>();
    const auto display = hardware ? hardware->GetDevice<DisplayDevice>() : Ref<DisplayDevice>();
    return display ? tell(*display) : "0";
  };
}

// Takes a pointer to a field of PlayTimeTracking, so one function serves all the totals. The field
// is read at each call and therefore gives the current total, or "0" while there is no tracking.
std::function<std::string()> OfPlayTime(int32_t PlayTimeTracking::*value) {
  return [value] {
    const auto& times = PlayTimeTrackerEvents::Tracking();
    return std::to_string(times ? (*times).*value : 0);
  };
}

// Days of the calendar, however few hours lie between.
std::string DaysSinceLastLaunch() {
  // The first answer is kept because the saved date is overwritten below: working it out again on
  // the same day would compare today with today and give 0.
  if (!s_daysSinceLastLaunch.empty()) return s_daysSinceLastLaunch;
  SaveManager& saves = SaveManager::Instance();
  const DateTime now = DateTime::Now().ToLocal();
  const std::string saved = saves.Load(LastLaunchDateKey, "");
  std::optional<DateTime> last = DateTime::Parse(saved, DateForm);
  // A date in DateForm has no time of day, so it is measured against today's midnight: saved on
  // 03/10 and started on 03/11 at 00:30, that makes 1 day. A text in another form may carry a
  // time, so it is measured against this very moment.
  const DateTime until = last ? now.Date() : now;
  if (!last) last = DateTime::Parse(saved);  // as other versions have saved it
  // The division drops parts of a day. Without a readable date, as on the first start, the result
  // is 0.
  const int64_t days = last ? (until.Ticks - last->Ticks) / DateTime::TicksPerDay : 0;
  // A clock that has been set back would give a negative number; it is reported as 0.
  s_daysSinceLastLaunch = std::to_string(std::max<int64_t>(days, 0));
  // Must come after Load, or the previous date would be lost before it is compared.
  saves.Save(LastLaunchDateKey, now.Format(DateForm));
  return s_daysSinceLastLaunch;
}
}  // namespace

// The properties come first, so that they are set by the time the first event is logged.
void LaunchTelemetryAction::Invoke() {
  SetProperties();
  LogEvents();
}

void LaunchTelemetryAction::SetProperties() {
  using TelemetryServiceManager::SetUserProperty;
  SetUserProperty("DEVICE_LOCATION", &DeviceLocation);
  SetUserProperty("INTERNAL_DEVICE", [] { return Flag(IsStaffDevice()); });
  SetUserProperty("IS_MUSIC_ENABLED", [] { return Flag(UserPreferences::MusicEnabled()); });
  SetUserProperty("IS_VOICEOVER_ENABLED", [] { return Flag(UserPreferences::VoiceoversEnabled()); });
  SetUserProperty("LANGUAGE", &LanguageID);
  // Calling this getter also saves today's date as the last launch, so it is more than a plain
  // reading.
  SetUserProperty("NB_DAYS_SINCE_LAST_LOGIN", &DaysSinceLastLaunch);
  SetUserProperty("PLATFORM", [] { return std::string("Google"); });
  SetUserProperty("DEVICE_DISPLAY_WIDTH", OfDisplay([](auto& at) { return std::to_string(at.Resolution().x); }));
  SetUserProperty("DEVICE_DISPLAY_HEIGHT", OfDisplay([](auto& at) { return std::to_string(at.Resolution().y); }));
  SetUserProperty("DEVICE_DISPLAY_DPI", OfDisplay([](auto& at) { return NumberText(at.DensityDpi()); }));
  SetUserProperty("DEVICE_DISPLAY_SIZE", OfDisplay([](auto& at) { return NumberText(at.PhysicalSize()); }));

  // Started before its getters are handed over, so that none of them can be asked ahead of it.
  PlayTimeTrackerEvents::Initialize();
  SetUserProperty("TOTAL_PLAYTIME_MIN", OfPlayTime(&PlayTimeTracking::TotalPlaytime));
  SetUserProperty("TOTAL_PLAYTIME_MIN_CURRENT_INSTALL", OfPlayTime(&PlayTimeTracking::TotalPlaytimeCurrentInstall));
  SetUserProperty("TOTAL_PLAYTIME_CALENDAR_MONTHS", OfPlayTime(&PlayTimeTracking::ActiveCalendarMonths));
  SetUserProperty("TOTAL_PLAYTIME_30DAY_MONTHS", OfPlayTime(&PlayTimeTracking::Active30DayMonths));
  SetUserProperty("DAILY_PLAYTIME", OfPlayTime(&PlayTimeTracking::DailyPlayTime));
  SetUserProperty("TOTAL_NB_SESSIONS_CURRENT_INSTALL", OfPlayTime(&PlayTimeTracking::SessionsCurrentInstall));
  SetUserProperty("TOTAL_NB_ACTIVE_DAYS", OfPlayTime(&PlayTimeTracking::ActiveDays));

  const auto application = CoreServices::Get<IApplicationService>();
  // Version and build are passed as plain values, because they stay the same while the game runs.
  // Without an application service the build is "dev".
  SetUserProperty("APP_VERSION", Host::Current().Device->AppVersion());
  SetUserProperty("BUILD_NUMBER", application ? application->Revision() : "dev");
}

void LaunchTelemetryAction::LogEvents() {
  VantorTelemetry::StartTimedEvent("Timer.AppLaunchToHome");
  VantorTelemetry::LogEvent("Settings.Settings_Language", {{"result", LanguageID()}});
  VantorTelemetry::LogEvent("Settings.Settings_Music", {{"result", Switch(UserPreferences::MusicEnabled())}});
  VantorTelemetry::LogEvent("Settings.Settings_SoundEffects",
                            {{"result", Switch(UserPreferences::SoundEffectsEnabled())}});
  VantorTelemetry::LogEvent("Settings.Settings_VoiceOvers", {{"result", Switch(UserPreferences::VoiceoversEnabled())}});

  // Without a network user this part is skipped. Its properties are built before its first events
  // are logged.
  if (const Ref<VantorNetworkUser> user = VantorNetworkService::User()) {
    user->BuildUserProperties();
    user->LogInitEvents();
  }

  // From now on it reports its changes itself.
  if (const Handle<ABTestConfiguration> test = ABTest::Configuration()) {
    // Set before the question in the next line, so that the test already knows of the launch when
    // it answers.
    test->LaunchTelemetryWasTriggered = true;
    if (test->DetailsUpdatedEventRequired()) VantorTelemetry::LogEvent("ABTest_DetailsUpdated", {}, true);
  }
}
