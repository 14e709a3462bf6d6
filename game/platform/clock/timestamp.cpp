/*
 * Reads the device's clock for numbers and ValidatedTime for dates, and measures spans as
 * differences of such numbers.
 */
#include "game/platform/clock/timestamp.h"

#include <cmath>
#include <utility>

#include "game/platform/clock/validated_time.h"

double Timestamp::GetUnixTimestamp() { return std::floor(DateTime::Now().ToUnix()); }
double Timestamp::GetUnixTimestampMilliseconds() { return std::floor(DateTime::Now().ToUnix() * 1000); }
DateTime Timestamp::GetDateTime() { return GetUTCDateTime().Date(); }
DateTime Timestamp::GetUTCDateTime() { return ValidatedTime::UtcTime(); }

// Begun at 1000 and ended at 1012 gives 12. Begin and End must be of the same unit, and without a
// Begin the whole Unix time comes back.
double DurationTracker::End() { return Timestamp::GetUnixTimestamp() - std::exchange(_startTime, 0); }
double DurationTracker::EndInMilliseconds() {
  return Timestamp::GetUnixTimestampMilliseconds() - std::exchange(_startTime, 0);
}
