#include "data/save_clock.h"

#include <algorithm>

#include "loop/time.h"
#include "object/log.h"

void SaveClock::Change() {
  if (std::exchange(_hasChanged, true)) return;
  _dueAt = Time::RealTime() + _delay;
}

bool SaveClock::IsDue() const { return _hasChanged && Time::RealTime() >= _dueAt; }

void SaveClock::Follow(const Request<>& written) {
  _hasChanged = false;
  written.Completed().Add(this, &SaveClock::OnWritten);
}

void SaveClock::OnWritten(Request<> written) {
  const bool hasFailed = written.State() == RequestState::Failed;
  if (hasFailed && !_isFailing)
    Log::Error("What changes now cannot be saved, and the game tries again by itself: " + ErrorText(written.Error()));
  if (!hasFailed && _isFailing) Log::Message("Changes are saved again");
  _isFailing = hasFailed;
  _delay = hasFailed ? std::min(2 * _delay, LongestDelay) : FirstDelay;
  if (hasFailed) Change();
}
