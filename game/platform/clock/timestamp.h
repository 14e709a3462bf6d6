#pragma once
// Moments and spans for reports: by the device's clock, unless they are dates.
//
//   _open.Begin();
//   event.SetDuration(_open.End());          // seconds; and it stands at 0 again
#include "object/date_time.h"

namespace Timestamp {
double GetUnixTimestamp();              // whole seconds
double GetUnixTimestampMilliseconds();  // whole milliseconds
DateTime GetDateTime();                 // today, by the validated clock
DateTime GetUTCDateTime();              // now, by the validated clock
}  // namespace Timestamp

class DurationTracker {
 public:
  void Begin() { _startTime = Timestamp::GetUnixTimestamp(); }
  void BeginInMilliseconds() { _startTime = Timestamp::GetUnixTimestampMilliseconds(); }
  double End();
  double EndInMilliseconds();
  double CurrentTimeElapsed() const { return Timestamp::GetUnixTimestamp() - _startTime; }  // seconds; it runs on

 private:
  double _startTime = 0;
};
