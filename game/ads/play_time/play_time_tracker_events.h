#pragma once
// PlayTimeTrackerEvents: how much this child plays, in minutes, days and months.
//
//   PlayTimeTrackerEvents::Initialize();                                        // once a start
//   if (const auto& times = PlayTimeTrackerEvents::Tracking()) times->TotalPlaytime ...
//
// A minute is one of frames, whatever the clock says: the game in the background does not count.
#include <cstdint>
#include <optional>

struct PlayTimeTracking {
  int32_t TotalPlaytime = 0;                // minutes, all installs
  int32_t TotalPlaytimeCurrentInstall = 0;  // minutes
  int32_t DailyPlayTime = 0;                // only kept; what is reported is reckoned from the others
  int32_t ActiveDays = 1, ActiveCalendarMonths = 1, Active30DayMonths = 1;  // with at least one start
  int32_t SessionsCurrentInstall = 1;
};

namespace PlayTimeTrackerEvents {
void Initialize();
const std::optional<PlayTimeTracking>& Tracking();  // none before
void UpdatePlayTimeTelemetry();                     // one minute more
void StartTimer();                                  // calls it after each minute from now on
}  // namespace PlayTimeTrackerEvents
