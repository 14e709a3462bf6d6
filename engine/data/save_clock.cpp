#include "data/save_clock.h"

#include <algorithm>

#include "loop/time.h"
#include "object/log.h"

namespace {
int s_failing = 0;  // clocks; a full disk stops all of them, and is told of once
}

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
  if (hasFailed && s_failing == 0)
    Log::Error("What changes now is not kept until this is mended: " + ErrorText(written.Error()) +
               ". The game goes on, and tries again by itself.");
  if (!hasFailed && _isFailing && s_failing == 1) Log::Message("Changes are kept again");
  SetFailing(hasFailed);
  _delay = hasFailed ? std::min(2 * _delay, LongestDelay) : FirstDelay;
  if (hasFailed) Change();
}

void SaveClock::SetFailing(bool isFailing) { s_failing += int(isFailing) - int(std::exchange(_isFailing, isFailing)); }
