/*
 * Checks the counts of play time by starting the tracker again and again under a clock the fixture
 * controls. Each StartOn reads the saved record afresh, as a new launch would, so the tests cover
 * saving and loading too. Minutes are driven by frames instead, apart from that clock.
 */
#include <gmock/gmock.h>

#include "data/json.h"
#include "data/text.h"
#include "game/ads/play_time/play_time_tracker_events.h"
#include "game/core/game_run_fixture.h"
#include "game/grownups/device/total_playtime.h"
#include "game/persistence/saves/save_manager.h"
#include "game/telemetry/telemetry_service_manager.h"
#include "object/date_time.h"
#include "object/log.h"

using testing::ElementsAre;

namespace {
class PlayTimeTest : public testing::Test {
 protected:
  PlayTimeTest() {
    DateTime::SetClock([this] { return Now; });
    // Otherwise each start could pass for a new installation and reset the sessions.
    SaveManager::Instance().Save("FirstLaunch", false);
  }
  // The clock's function holds this fixture and must not outlive it.
  ~PlayTimeTest() override { DateTime::SetClock({}); }

  void StartOn(int year, int month, int day) {
    Now = *DateTime::FromDate(year, month, day, 12);
    PlayTimeTrackerEvents::Initialize();
  }
  // Days, months, periods of thirty days.
  static std::vector<int> Counts() {
    const PlayTimeTracking& times = *PlayTimeTrackerEvents::Tracking();
    return {times.ActiveDays, times.ActiveCalendarMonths, times.Active30DayMonths};
  }
  static void Save(std::string_view record) { SaveManager::Instance().Save("PlayTimeTrackingTelemetry", record); }
  static std::string Saved() { return SaveManager::Instance().Load("PlayTimeTrackingTelemetry", ""); }

  GameRun Game;
  DateTime Now;
};

TEST_F(PlayTimeTest, DaysMonthsAndPeriodsWithAStartAreCounted) {
  StartOn(2026, 1, 10);
  EXPECT_THAT(Counts(), ElementsAre(1, 1, 1));
  const struct {
    int Year, Month, Day;
    std::vector<int> Expected;
  } cases[] = {
      {2026, 1, 10, {1, 1, 1}},  {2026, 1, 11, {2, 1, 1}},  {2026, 2, 9, {3, 2, 1}},  // the thirtieth day
      {2026, 2, 10, {4, 2, 2}},                                                       // a new period
      {2026, 12, 15, {5, 3, 3}}, {2027, 1, 14, {6, 4, 3}},  {2027, 1, 15, {7, 4, 4}},
      {2027, 1, 14, {8, 4, 4}},                              // a clock that was set back by a day
      {2028, 1, 15, {9, 5, 5}},  {2027, 1, 16, {10, 6, 6}},  // a year ahead, and back
  };
  // The periods start on January 10: February 9 is 30 days on and still inside, February 10 is 31
  // and opens the next. A long gap, as up to December 15, adds one period only.
  for (const auto& each : cases) {
    StartOn(each.Year, each.Month, each.Day);
    EXPECT_EQ(Counts(), each.Expected) << each.Year << "-" << each.Month << "-" << each.Day;
  }
  // Eleven starts, the first and ten cases, on top of the default of 1.
  EXPECT_EQ(PlayTimeTrackerEvents::Tracking()->SessionsCurrentInstall, 12);
}

TEST_F(PlayTimeTest, AMinuteIsOneOfFrames) {
  StartOn(2026, 3, 1);
  PlayTimeTrackerEvents::StartTimer();
  // A second timer would count each minute twice.
  PlayTimeTrackerEvents::StartTimer();
  Game.Frames(59, 1);
  EXPECT_EQ(TotalPlaytime(), 0);
  // An hour on the clock adds nothing. The next frame is the sixtieth and completes the minute,
  // and one more goes towards the second.
  Now = Now + 3600;
  Game.Frames(2, 1);
  EXPECT_EQ(TotalPlaytime(), 1);
  // 59 of these complete the second minute and the other 60 the third.
  Game.Frames(119, 1);
  EXPECT_EQ(TotalPlaytime(), 3);
  EXPECT_THAT(Saved(), testing::HasSubstr(R"("TotalPlaytime":3)")) << "a kill loses none of them";
  EXPECT_EQ(TelemetryServiceManager::GetUserProperty("TOTAL_PLAYTIME_MIN"), "3");
}

TEST_F(PlayTimeTest, AnotherInstallationBeginsItsOwnCounts) {
  Save(R"({"TotalPlaytime":95,"TotalPlaytimeCurrentInstall":95,"ActiveDays":10,"SessionsCurrentInstall":7})");
  SaveManager::Instance().Save("FirstLaunch", true);
  StartOn(2026, 3, 1);
  const PlayTimeTracking& times = *PlayTimeTrackerEvents::Tracking();
  EXPECT_EQ(times.TotalPlaytime, 95);
  EXPECT_EQ(times.TotalPlaytimeCurrentInstall, 0);
  EXPECT_EQ(times.SessionsCurrentInstall, 1);
  // 95 minutes over 10 days, rounded down. No last launch is saved, so this start adds no day.
  EXPECT_EQ(TelemetryServiceManager::GetUserProperty("DAILY_PLAYTIME"), "9");
}

TEST_F(PlayTimeTest, WhateverIsSavedItCountsOn) {
  const std::string whole =
      R"({"TotalPlaytime":95,"TotalPlaytimeCurrentInstall":95,"DailyPlayTime":0,"ActiveDays":10})";
  std::vector<std::string> records = {"7",
                                      "[]",
                                      "{}",
                                      R"({"TotalPlaytime":-5,"ActiveDays":0})",
                                      R"({"TotalPlaytime":1e300,"ActiveDays":"many","SessionsCurrentInstall":null})",
                                      R"({"TotalPlaytime":2147483647,"ActiveDays":2147483647})"};
  // Each of these is cut short before the closing brace, so none is a whole object.
  for (size_t length = 1; length < whole.size(); length += 7) records.push_back(whole.substr(0, length));
  for (const std::string& record : records) {
    Save(record);
    int lines = 0;
    Object heard;
    Log::Written.Add(&heard, [&](const LogLine&) { ++lines; });
    StartOn(2026, 3, 1);
    PlayTimeTrackerEvents::UpdatePlayTimeTelemetry();
    // Every total here is unusable or absent, so counting begins at 0 and the one update makes it
    // 1.
    EXPECT_EQ(TotalPlaytime(), 1) << record;
    EXPECT_LE(lines, 1) << record;
    EXPECT_GE(Counts()[0], 1) << record;
  }
}
}  // namespace
