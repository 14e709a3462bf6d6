/*
 * Calls to be made later wait in two lists, one for the next frame and one for a number of
 * seconds, and two passes on UpdateRunner's event work them off. Scheduling a call subscribes the
 * matching pass, and a pass that finds nothing left takes itself off. Failures are caught call by
 * call and logged, so the calls behind still run.
 */
#include "game/core/time/delay_call.h"

#include <vector>

#include "game/core/time/update_runner.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/log.h"

namespace {
// What to call, and whose it was, for the log when the owner is gone.
struct OwnedCall {
  DelayCall::Callback Callback;
  const std::type_info* OwnerType = &typeid(Object);

  OwnedCall() = default;
  explicit OwnedCall(DelayCall::Callback callback) : Callback(std::move(callback)) {
    // Noted while the owner lives, since its type can't be read afterwards; without an owner it
    // stays Object.
    if (const Object* owner = Callback.Owner().Get()) OwnerType = &typeid(*owner);
  }
  void operator()() const {
    if (!Callback) throw MissingObjectError(TypeText(*OwnerType) + " has been destroyed, or gave no callback");
    Callback();
  }
};

struct TimeDelayedCall {
  float SecondsRemaining = 0;
  bool IsComplete = true;  // a free place
  int ID = 0;
  std::string Tag;
  OwnedCall Call;
};

// Stands for this file where events want an owner.
struct Passes : Object {
  void RunReady();
  void TickTimed();
};
Passes& ThePasses() {
  static Passes passes;
  return passes;
}

std::vector<OwnedCall> s_queued, s_ready;
std::vector<TimeDelayedCall> s_timed;
bool s_isDelayedSubscribed = false, s_isTimedSubscribed = false;
uint16_t s_nextID = 0;

const SessionReset s_delayCallReset([] {
  s_queued.clear();
  s_ready.clear();
  s_timed.clear();
  s_isDelayedSubscribed = s_isTimedSubscribed = false;
  s_nextID = 0;
});

// The flag mirrors whether the pass is on the event, so scheduling many calls adds it just once.
void Subscribe(bool& isSubscribed, void (Passes::*pass)(), bool subscribes) {
  if (subscribes) UpdateRunner::Instance();
  if (isSubscribed == subscribes) return;
  isSubscribed = subscribes;
  if (subscribes) {
    UpdateRunner::UpdateCallback.Add(&ThePasses(), pass);
  } else {
    UpdateRunner::UpdateCallback.Remove(&ThePasses(), pass);
  }
}

void Passes::RunReady() {
  for (const OwnedCall& call : std::exchange(s_ready, {})) {
    try {
      call();
    } catch (const MissingObjectError& error) {
      Log::Error(TypeText(*call.OwnerType) +
                 ": the engine object of a delayed call has been destroyed. Cancel calls that are no longer needed "
                 "before cleaning up: " +
                 error.what());
    } catch (...) {
      Log::Exception(std::current_exception(), call.Callback.Owner());
    }
  }
  // New calls become ready only after the ready ones have run. One queued before the pass of frame
  // 10, or by a callback inside it, is moved here in frame 10 and runs in frame 11.
  s_ready = std::exchange(s_queued, {});
  if (s_ready.empty()) Subscribe(s_isDelayedSubscribed, &Passes::RunReady, false);
}

// Works by index, because the callback may schedule another call and so move the elements of
// s_timed. A length of 0.05 with steps of 0.02 leaves 0.03, 0.01, then -0.01, and runs on the
// third step.
void Tick(size_t index) {
  s_timed[index].SecondsRemaining -= Time::Delta();
  if (s_timed[index].SecondsRemaining > 0) return;
  const int id = s_timed[index].ID;
  // Moved out of the list, so the callback stays intact while it runs even if its place is given
  // away.
  const OwnedCall call = std::exchange(s_timed[index].Call, {});
  try {
    call();
  } catch (...) {
    Log::Error("Unable to invoke delayed call '[Non-Debug Build]' as an exception was thrown");
    Log::Exception(std::current_exception(), call.Callback.Owner());
  }
  // A callback that cancels its own tag and schedules anew has given this place to another call.
  if (s_timed[index].ID == id) s_timed[index].IsComplete = true;
}

void Passes::TickTimed() {
  bool isAnyLive = false;
  // The size is read each round, so a call that a callback appends gets its first step in this
  // same pass.
  for (size_t i = 0; i < s_timed.size(); ++i) {
    if (s_timed[i].IsComplete) continue;
    isAnyLive = true;
    Tick(i);
  }
  // A call that finished in this pass still counted as live, so the pass leaves the event one
  // frame later at the earliest. That keeps it subscribed for a call that a callback put into an
  // earlier place.
  if (!isAnyLive) Subscribe(s_isTimedSubscribed, &Passes::TickTimed, false);
}
}  // namespace

namespace DelayCall {
void ByOneFrame(Callback callback) {
  s_queued.emplace_back(std::move(callback));
  Subscribe(s_isDelayedSubscribed, &Passes::RunReady, true);
}

int BySeconds(float length, Callback callback, std::string tag) {
  auto place = std::find_if(s_timed.begin(), s_timed.end(), [](const auto& call) { return call.IsComplete; });
  if (place == s_timed.end()) place = s_timed.insert(place, TimeDelayedCall());
  // Goes from 65535 back to 1, so 0 is never handed out as an id.
  s_nextID = s_nextID == UINT16_MAX ? 1 : uint16_t(s_nextID + 1);
  *place = {length, false, s_nextID, std::move(tag), OwnedCall(std::move(callback))};
  const int id = s_nextID;
  Subscribe(s_isTimedSubscribed, &Passes::TickTimed, true);
  return id;
}

bool CancelWithID(int callID) {
  // Cancelling only marks the place as free; the callback and its captures stay until the place is
  // filled again or the session resets.
  for (TimeDelayedCall& call : s_timed)
    if (!call.IsComplete && call.ID == callID) return call.IsComplete = true;
  return false;
}

bool CancelWithTag(std::string_view callTag) {
  bool isAnyCancelled = false;
  if (callTag.empty()) return false;
  for (TimeDelayedCall& call : s_timed)
    if (!call.IsComplete && call.Tag == callTag) isAnyCancelled = call.IsComplete = true;
  return isAnyCancelled;
}
}  // namespace DelayCall
