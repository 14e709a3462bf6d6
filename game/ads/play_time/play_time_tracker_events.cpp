/*
 * Keeps one record of minutes, days, months and sessions, saves it as JSON and reports it as user
 * properties. Initialize loads it, counts this start and reports; after that each full minute of
 * frames adds one and reports again. The record lives in s_playTimes, which is empty until
 * Initialize has run and after a session reset. Since Report also saves, a stop of the game costs
 * at most the minute begun.
 */
#include "game/ads/play_time/play_time_tracker_events.h"

#include <memory>

#include "data/json.h"
#include "game/core/time/update_runner.h"
#include "game/grownups/device/total_playtime.h"
#include "game/persistence/saves/save_manager.h"
#include "game/persistence/saves/user_data_manager.h"
#include "game/serialization/json/typed_reads.h"
#include "game/telemetry/vantor_telemetry.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/date_time.h"
#include "object/error.h"
#include "object/log.h"

namespace PlayTimeTrackerEvents {
namespace {
constexpr const char *RecordKey = "PlayTimeTrackingTelemetry", *LastLaunchKey = "LastLaunchDateTracker",
                     *PeriodKey = "Last30DayPeriodStartTracker", *DateForm = "MM/dd/yyyy HH:mm:ss";
// Well below the limit of int32_t, so CountOne can add without overflow.
constexpr int32_t Most = 100'000'000;  // of anything; more than that nobody has played

struct Minute : Object {
  static constexpr float Length = 60;
  float Left = Length;

  void Pass() {
    Left -= Time::RawDelta();
    if (Left > 0) return;
    // What a frame runs over is dropped: one of 150 seconds counts as a single minute.
    Left = Length;
    UpdatePlayTimeTelemetry();
  }
};

std::optional<PlayTimeTracking> s_playTimes;
std::unique_ptr<Minute> s_minute;
const SessionReset s_playTimesReset([] {
  s_playTimes.reset();
  s_minute.reset();
});

// All that is saved, in the order of the record.
template <class Tracking, class Visit>
void VisitMembers(Tracking& self, const Visit& visit) {
  // Save and Read both go through this list, so a member missing here would start from its default
  // in every run.
  visit("TotalPlaytime", self.TotalPlaytime);
  visit("TotalPlaytimeCurrentInstall", self.TotalPlaytimeCurrentInstall);
  visit("DailyPlayTime", self.DailyPlayTime);
  visit("ActiveDays", self.ActiveDays);
  visit("ActiveCalendarMonths", self.ActiveCalendarMonths);
  visit("Active30DayMonths", self.Active30DayMonths);
  visit("SessionsCurrentInstall", self.SessionsCurrentInstall);
}

void Save() {
  ValueMap members;
  VisitMembers(*s_playTimes, [&](const char* name, int32_t member) { members.Set(name, member); });
  UserDataManager::SaveString(RecordKey, WriteJson(members));
}

// What no game has counted reads as if it were not there.
PlayTimeTracking Read(const std::string& text) {
  PlayTimeTracking record;
  const Value parsed = ParseJson(text);
  const ValueMap* members = parsed.Get<ValueMap>();
  // JSON such as 7 parses well but holds no members. Throwing sends it the same way as text that
  // does not parse.
  if (!members) throw FormatError("it is no object");
  VisitMembers(record, [&](const char* name, int32_t& member) {
    // The member's default stands in for a missing value and stays if the saved one is out of
    // range: -5 minutes read as 0.
    const int32_t saved = GetValue(*members, name, member);
    if (saved >= 0 && saved <= Most) member = saved;
  });
  return record;
}

// Earlier versions of the game kept some of it as single numbers.
PlayTimeTracking ReadSingleNumbers() {
  SaveManager& saves = SaveManager::Instance();
  PlayTimeTracking record;
  record.TotalPlaytime = saves.Load("TotalPlayTime", record.TotalPlaytime);
  record.TotalPlaytimeCurrentInstall = saves.Load("TotalPlayTimeCurrentInstall", record.TotalPlaytimeCurrentInstall);
  record.SessionsCurrentInstall = saves.Load("SessionsCurrentInstall", record.SessionsCurrentInstall);
  record.ActiveDays = saves.Load("ActiveDays", record.ActiveDays);
  return record;
}

PlayTimeTracking Load() {
  const std::string saved = UserDataManager::LoadString(RecordKey);
  // Only until the first save, which comes with the first report. A record that is there but
  // broken does not fall back on the single numbers.
  if (saved.empty()) return ReadSingleNumbers();
  try {
    return Read(saved);
  } catch (const FormatError& error) {
    Log::Error(std::string("The record of play time cannot be read, and begins anew: ") + error.what());
    return {};
  }
}

void CountOne(int32_t& count) {
  if (count < Most) ++count;
}

// A clock that was set to another year begins a new period, too.
bool IsPeriodOver(DateTime start, DateTime today) {
  const int years = today.Year() - start.Year();
  // Exactly 30 days are still inside, 31 are over. A clock set back within the same year gives
  // negative days and goes on with the period, while one set back to an earlier year ends it.
  return years < 0 || years > 1 || (today.Ticks - start.Ticks) / DateTime::TicksPerDay > 30;
}

void CountDays(PlayTimeTracking& record) {
  SaveManager& saves = SaveManager::Instance();
  const DateTime today = DateTime::Now().ToLocal().Date();
  const std::string todayText = today.Format(DateForm);
  if (const auto last = DateTime::Parse(saves.Load(LastLaunchKey, ""), DateForm)) {
    // Any other date counts, an earlier one too. Months are compared with their year, so January
    // after January is a new one.
    if (last->Date() != today) CountOne(record.ActiveDays);
    if (last->Month() != today.Month() || last->Year() != today.Year()) CountOne(record.ActiveCalendarMonths);
  }
  saves.Save(LastLaunchKey, todayText);

  const auto start = DateTime::Parse(saves.Load(PeriodKey, ""), DateForm);
  const bool isOver = start && IsPeriodOver(start->Date(), today);
  if (isOver) CountOne(record.Active30DayMonths);
  // The next period starts today, not where the last one ended, so a gap of 300 days counts once.
  if (isOver || !start) saves.Save(PeriodKey, todayText);

  // Report divides by the active days, and Read lets a saved 0 through.
  for (int32_t* count : {&record.ActiveDays, &record.ActiveCalendarMonths, &record.Active30DayMonths})
    *count = std::max(*count, 1);
}

void CountSession(PlayTimeTracking& record) {
  if (!SaveManager::Instance().IsFirstLaunch()) return CountOne(record.SessionsCurrentInstall);
  // Days, months and the overall total carry over from the installation before.
  record.TotalPlaytimeCurrentInstall = 0;
  record.SessionsCurrentInstall = 1;
}

void Report() {
  // The daily figure is a whole number: 95 minutes on 10 days give 9.
  const PlayTimeTracking& record = *s_playTimes;
  TelemetryParameters properties;
  for (const auto& [key, value] : {std::pair{"TOTAL_PLAYTIME_MIN", record.TotalPlaytime},
                                   {"TOTAL_PLAYTIME_MIN_CURRENT_INSTALL", record.TotalPlaytimeCurrentInstall},
                                   {"DAILY_PLAYTIME", record.TotalPlaytime / record.ActiveDays},
                                   {"TOTAL_NB_SESSIONS_CURRENT_INSTALL", record.SessionsCurrentInstall},
                                   {"TOTAL_NB_ACTIVE_DAYS", record.ActiveDays},
                                   {"TOTAL_PLAYTIME_CALENDAR_MONTHS", record.ActiveCalendarMonths},
                                   {"TOTAL_PLAYTIME_30DAY_MONTHS", record.Active30DayMonths}})
    properties[key] = std::to_string(value);
  VantorTelemetry::SetUserProperties(properties);
  Save();
}
}  // namespace

void Initialize() {
  s_playTimes = Load();
  // Both counts come before the report, which needs at least one active day and saves the result.
  // Each further call counts another session.
  CountDays(*s_playTimes);
  CountSession(*s_playTimes);
  // Readers elsewhere get the minutes through this function, and 0 once the record is gone.
  TotalPlaytime = [] { return s_playTimes ? s_playTimes->TotalPlaytime : 0; };
  Report();
}

const std::optional<PlayTimeTracking>& Tracking() { return s_playTimes; }

void UpdatePlayTimeTelemetry() {
  if (!s_playTimes) return Log::Error("PlayTimeTracking not initialized from Initialization.Launch");
  CountOne(s_playTimes->TotalPlaytime);
  CountOne(s_playTimes->TotalPlaytimeCurrentInstall);
  Report();
}

void StartTimer() {
  // A second call must neither restart the running minute nor add another one.
  if (s_minute) return;
  s_minute = std::make_unique<Minute>();
  UpdateRunner::UpdateCallback.Add(s_minute.get(), &Minute::Pass);
}
}  // namespace PlayTimeTrackerEvents
