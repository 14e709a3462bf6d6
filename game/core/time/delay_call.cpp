#include "game/core/time/delay_call.h"

#include <vector>

#include "game/core/time/update_runner.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/log.h"

namespace {
struct TimeDelayedCall {
  float SecondsRemaining = 0;
  bool IsComplete = true;  // a free place
  int ID = 0;
  std::string Tag;
  DelayCall::Callback Call;
};

struct NextFrameCall {
  DelayCall::Callback Call;
  const std::type_info* OwnerType;  // for the log, when the owner is gone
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

std::vector<NextFrameCall> s_queued, s_ready;
std::vector<TimeDelayedCall> s_timed;
bool s_isDelayedSubscribed = false, s_isTimedSubscribed = false;
uint16_t s_nextID = 0;

const SessionReset s_reset([] {
  s_queued.clear();
  s_ready.clear();
  s_timed.clear();
  s_isDelayedSubscribed = s_isTimedSubscribed = false;
  s_nextID = 0;
});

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

void Call(const DelayCall::Callback& callback) {
  if (!callback) throw MissingObjectError("its object has been destroyed, or it had no callback");
  callback();
}

void Passes::RunReady() {
  for (const auto& [callback, ownerType] : std::exchange(s_ready, {})) {
    try {
      Call(callback);
    } catch (const MissingObjectError& error) {
      Log::Error(TypeText(*ownerType) +
                 ": the engine object of a delayed call has been destroyed. Cancel calls that are no longer needed "
                 "before cleaning up: " +
                 error.what());
    } catch (...) {
      Log::Exception(std::current_exception(), callback.Owner());
    }
  }
  s_ready = std::exchange(s_queued, {});
  if (s_ready.empty()) Subscribe(s_isDelayedSubscribed, &Passes::RunReady, false);
}

void Tick(size_t index) {
  s_timed[index].SecondsRemaining -= Time::Delta();
  if (s_timed[index].SecondsRemaining > 0) return;
  const int id = s_timed[index].ID;
  const DelayCall::Callback callback = std::exchange(s_timed[index].Call, {});
  try {
    Call(callback);
  } catch (...) {
    Log::Error("Unable to invoke delayed call '[Non-Debug Build]' as an exception was thrown");
    Log::Exception(std::current_exception(), callback.Owner());
  }
  // A callback that cancels its own tag and schedules anew has given this place to another call.
  if (s_timed[index].ID == id) s_timed[index].IsComplete = true;
}

void Passes::TickTimed() {
  bool isAnyLive = false;
  for (size_t i = 0; i < s_timed.size(); ++i) {
    if (s_timed[i].IsComplete) continue;
    isAnyLive = true;
    Tick(i);
  }
  if (!isAnyLive) Subscribe(s_isTimedSubscribed, &Passes::TickTimed, false);
}
}  // namespace

namespace DelayCall {
void ByOneFrame(Callback callback) {
  const Object* owner = callback.Owner().Get();
  s_queued.push_back({std::move(callback), owner ? &typeid(*owner) : &typeid(Object)});
  Subscribe(s_isDelayedSubscribed, &Passes::RunReady, true);
}

int BySeconds(float length, Callback callback, std::string tag) {
  auto place = std::find_if(s_timed.begin(), s_timed.end(), [](const auto& call) { return call.IsComplete; });
  if (place == s_timed.end()) place = s_timed.insert(place, TimeDelayedCall());
  s_nextID = s_nextID == UINT16_MAX ? 1 : uint16_t(s_nextID + 1);
  *place = {length, false, s_nextID, std::move(tag), std::move(callback)};
  const int id = s_nextID;
  Subscribe(s_isTimedSubscribed, &Passes::TickTimed, true);
  return id;
}

bool CancelWithID(int callID) {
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
