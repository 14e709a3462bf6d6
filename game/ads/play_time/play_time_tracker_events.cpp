#include "game/ads/play_time/play_time_tracker_events.h"

#include "loop/session.h"

namespace PlayTimeTrackerEvents {
namespace {
std::optional<PlayTimeTracking> s_playTimes;
const SessionReset s_playTimesReset([] { s_playTimes.reset(); });
}  // namespace

void Initialize() { s_playTimes.emplace(); }
const std::optional<PlayTimeTracking>& Tracking() { return s_playTimes; }

void UpdatePlayTimeTelemetry() {
  if (!s_playTimes) return;
  ++s_playTimes->TotalPlaytime;
  ++s_playTimes->TotalPlaytimeCurrentInstall;
}
}  // namespace PlayTimeTrackerEvents
