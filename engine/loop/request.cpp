/*
 * Carries answers from the thread that gives them to the main loop, and tells listeners and
 * waiting routines there. Answer puts a body in the locked inbox; once a frame Complete moves it
 * to s_ready, settles its state and tells those who wait. Nothing is told in the frame a request
 * started in, and requests that are ready together are told in the order of their numbers, so a
 * run doesn't depend on which thread was faster.
 */
#include "loop/request.h"

#include <algorithm>
#include <condition_variable>
#include <map>
#include <mutex>

#include "loop/frame_loop.h"
#include "loop/loop_parts.h"
#include "loop/routine_run.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "loop/time.h"
#include "object/guard.h"

using detail::RequestBody;

namespace {
// What other threads hand over.
struct Inbox {
  // Guards both lists below. Hold it briefly and call no foreign code under it, for that code may
  // post or answer and would lock it again.
  std::mutex Lock;
  std::condition_variable Arrived;
  std::vector<std::shared_ptr<RequestBody>> Answered;
  std::vector<std::function<void()>> Posted;
};
Inbox& TheInbox() {
  static Inbox inbox;
  return inbox;
}

struct Group {
  std::vector<Request<>> Members;
  Promise<> Done;
  int StartFrame;
};

std::map<uint64_t, std::shared_ptr<RequestBody>> s_ready;  // by number: answered, listeners not told yet
std::vector<Group> s_groups;
// Atomic, so that requests made on different threads get different numbers.
std::atomic<uint64_t> s_lastNumber = 0;

void TakeAnswered() {
  std::lock_guard lock(TheInbox().Lock);
  auto& answered = TheInbox().Answered;
  for (std::shared_ptr<RequestBody>& body : answered) s_ready.emplace(body->Number, std::move(body));
  answered.clear();
}

std::shared_ptr<RequestBody> NextReady() {  // the oldest of those that an earlier frame started
  // The map is sorted by number, so the first match is the oldest. A request made in frame 7 and
  // answered at once is passed over until frame 8.
  const auto oldest =
      std::find_if(s_ready.begin(), s_ready.end(), [](auto& one) { return one.second->StartFrame < Time::Frame(); });
  if (oldest == s_ready.end()) return nullptr;
  auto body = std::move(oldest->second);
  s_ready.erase(oldest);
  return body;
}

// A released member counts as ended, or its group would wait for ever.
bool HasEnded(const Request<>& member) { return !member.IsValid() || member.IsDone(); }

void EndGroups() {
  for (size_t i = 0; i < s_groups.size();) {
    Group& group = s_groups[i];
    if (group.StartFrame >= Time::Frame() || !std::all_of(group.Members.begin(), group.Members.end(), HasEnded)) {
      ++i;
      continue;
    }
    // Moved out first, because erasing ends the reference. The index stays, as the next group
    // slides into this place.
    Group ended = std::move(group);
    s_groups.erase(s_groups.begin() + long(i));
    // First in the order of the members, not in time.
    auto failed = std::find_if(ended.Members.begin(), ended.Members.end(),
                               [](auto& member) { return member.State() == RequestState::Failed; });
    if (failed == ended.Members.end()) {
      ended.Done.Succeed();
    } else {
      ended.Done.Fail(failed->Error());
    }
  }
}

struct CompletionsEntry {};
const EngineEntry s_requestEntry(typeid(Phases::Completions), EngineOrder::Requests, typeid(CompletionsEntry),
                                 &Requests::Complete);
}  // namespace

RequestBody::RequestBody() : StartFrame(Time::Frame()), Number(++s_lastNumber) {}

void RequestBody::Answer(std::shared_ptr<RequestBody> body, std::exception_ptr error) {
  body->AnsweredFailure = std::move(error);
  // Set after the failure, since Wait reads the flag without the lock and then takes the failure.
  // Set before notifying, so that a waiting thread finds it true when it wakes.
  body->IsAnswered = true;
  std::lock_guard lock(TheInbox().Lock);
  TheInbox().Answered.push_back(std::move(body));
  TheInbox().Arrived.notify_all();
}

void RequestBody::Settle() {
  // Wait may have settled it before Complete gets here; the second call must change nothing.
  if (State != RequestState::Running) return;
  Failure = std::move(AnsweredFailure);
  State = Failure ? RequestState::Failed : RequestState::Succeeded;
  OnWaited = nullptr;
  Keep();
  if (IsReleased) LetGo();
}

void RequestBody::Tell() {
  // Keeps the body alive if a listener drops the last request to it.
  auto self = shared_from_this();
  // Set before the listeners run and with both lists moved out: whoever joins during the telling
  // starts a new round through TellLateComers.
  IsTold = true;
  Event<Request<>> listeners = std::move(Listeners);
  auto waiters = std::move(Waiters);
  if (!IsReleased) Guarded({}, [&] { listeners(Request<>(self)); });
  for (auto& waiter : waiters) RoutineScheduler::Notify(waiter);
}

void RequestBody::TellLateComers() {
  if (!IsTold) return;
  IsTold = false;
  // Counts as started now, so NextReady holds it back until the next frame.
  StartFrame = Time::Frame();
  s_ready.emplace(Number, shared_from_this());
}

void RequestBody::Release() {
  if (IsReleased) return;
  auto self = shared_from_this();
  IsReleased = true;
  Listeners.Clear();
  if (!Waiters.empty() && !IsTold) {  // they go on in the next frame, whether the answer has come or not
    for (auto& waiter : Waiters) RoutineScheduler::GoOnNextFrame(waiter);
    Waiters.clear();
  }
  if (auto released = std::move(OnReleased)) Guarded({}, released);
  OnReleased = nullptr;
  // While it still runs, Settle does this once the answer has come.
  if (State != RequestState::Running) LetGo();
}

void RequestBody::Wait() {
  while (!IsAnswered && State == RequestState::Running) {
    if (OnWaited) {
      // A copy, because the call may settle the request, which clears OnWaited while it runs.
      auto progress = OnWaited;
      progress();
    } else {
      std::unique_lock lock(TheInbox().Lock);
      TheInbox().Arrived.wait(lock, [this] { return IsAnswered.load(); });
    }
  }
  // Settles without telling; listeners hear of it from Complete.
  Settle();
}

bool Request<>::IsValid() const { return _body && !_body->IsReleased; }
bool Request<>::IsDone() const { return !IsValid() || _body->State != RequestState::Running; }
RequestState Request<>::State() const { return _body ? _body->State : RequestState::Failed; }
std::exception_ptr Request<>::Error() const { return _body ? _body->Failure : nullptr; }

Event<Request<>>& Request<>::Completed() const {
  static Event<Request<>> s_never;
  if (!IsValid()) {
    // Shared by all invalid requests, so what was added for an earlier one is dropped.
    s_never.Clear();
    return s_never;
  }
  _body->TellLateComers();
  return _body->Listeners;
}

void Request<>::Wait() const {
  if (IsValid()) _body->Wait();
}

void Request<>::Release() const {
  if (_body) _body->Release();
}

void Request<>::await_suspend(std::coroutine_handle<RoutinePromise> waiter) const {
  _body->TellLateComers();
  _body->Waiters.push_back(RoutineScheduler::WaitForNotice(waiter));
}

namespace Requests {
void Complete() {
  // Before the inbox is read, so that the work of earlier frames is answered in this one, however
  // long it takes.
  if (Session::IsStepped()) LoopParts::FinishEarlierTasks();
  Log::Deliver();
  std::vector<std::function<void()>> posted;
  {
    std::lock_guard lock(TheInbox().Lock);
    // Swapped out, so that the functions run without the lock; what they post waits for the next
    // frame.
    posted.swap(TheInbox().Posted);
  }
  for (const auto& function : posted) Guarded({}, function);
  while (true) {
    // Read again in each round, since a listener may have answered another request, which can
    // still be told in this frame.
    TakeAnswered();
    std::shared_ptr<RequestBody> body = NextReady();
    if (!body) {
      size_t before = s_groups.size();
      // Groups come when no single request is ready. One that ends answers its own request, so the
      // loop goes round again to tell it, and stops when none has ended.
      EndGroups();
      if (s_groups.size() == before) break;
      continue;
    }
    body->Settle();
    body->Tell();
  }
}

Request<> WhenAll(std::vector<Request<>> members) {
  Group group{std::move(members), {}, Time::Frame()};
  Request<> request = group.Done.Get();
  s_groups.push_back(std::move(group));
  return request;
}
}  // namespace Requests

void Post(std::function<void()> function) {
  std::lock_guard lock(TheInbox().Lock);
  TheInbox().Posted.push_back(std::move(function));
}

namespace LoopParts {
void ForgetRequests() {
  s_groups.clear();
  TakeAnswered();
  s_ready.clear();
  // Declared before the lock, so it is destroyed after the unlocking: what the functions hold may
  // post as it goes.
  std::vector<std::function<void()>> posted;
  std::lock_guard lock(TheInbox().Lock);
  posted.swap(TheInbox().Posted);
}
}  // namespace LoopParts
