#pragma once
// Routines: member functions of a component that wait in the middle.
//
//   Routine Lamp::Blink(int times) {
//     for (int i = 0; i < times; ++i) {
//       co_await Seconds(0.2f);
//       Toggle();
//     }
//   }
//   StartRoutine(Blink(3));
//
// A routine runs to its first wait inside the starting call, then is looked at once a frame, in order of starting. It
// ends with its component and when the object becomes inactive; whoever waits for it then goes on.
//
// GCC 12 miscompiles a co_await inside a condition, a ?:, a brace list or beside a capturing lambda: give the awaited
// thing a name in a statement of its own.
#include <coroutine>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "object/object.h"

struct RoutineRun;
struct RoutinePromise;

// Asked before each step: go on, hold (the last wait begins anew), or end.
enum class GateAnswer { Go, Hold, End };
using RoutineGate = std::function<GateAnswer()>;

// A routine that has not begun: start it, or await it inside another one.
class [[nodiscard]] Routine {
 public:
  using promise_type = RoutinePromise;
  Routine(Routine&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
  Routine& operator=(Routine&&) = delete;
  ~Routine();

  bool await_ready() const { return false; }
  bool await_suspend(std::coroutine_handle<RoutinePromise> waiter);
  void await_resume() const {}

 private:
  friend struct RoutinePromise;
  friend struct RoutineScheduler;
  explicit Routine(std::coroutine_handle<RoutinePromise> handle) : _handle(handle) {}
  std::coroutine_handle<RoutinePromise> _handle;
};

// One that was started; true while it runs. Keeping it or not makes no difference to the routine.
class RunningRoutine {
 public:
  RunningRoutine() = default;
  explicit operator bool() const;
  void Stop() const;  // a routine that stops itself runs on to its next wait

  bool await_ready() const { return !*this; }
  void await_suspend(std::coroutine_handle<RoutinePromise> waiter) const;
  void await_resume() const {}

 private:
  friend struct RoutineScheduler;
  std::weak_ptr<RoutineRun> _run;
};

// What a routine can wait for, besides requests and other routines.
class RoutineWait {
 public:
  enum class Kind { NextFrame, Seconds, RealSeconds, EndOfFrame, Until, Notice };
  explicit RoutineWait(Kind kind, double seconds = 0, std::function<bool()> test = {})
      : _kind(kind), _seconds(seconds), _test(std::move(test)) {}

  bool await_ready() const { return _kind == Kind::Until && _test(); }
  void await_suspend(std::coroutine_handle<RoutinePromise> waiter);
  void await_resume() const {}

 private:
  friend struct RoutineScheduler;
  friend struct RoutineRun;
  Kind _kind;
  double _seconds;
  std::function<bool()> _test;
  double _end = 0;
  int _frame = 0;
};

inline RoutineWait NextFrame() { return RoutineWait(RoutineWait::Kind::NextFrame); }
inline RoutineWait EndOfFrame() { return RoutineWait(RoutineWait::Kind::EndOfFrame); }
inline RoutineWait Seconds(float seconds) { return RoutineWait(RoutineWait::Kind::Seconds, seconds); }
inline RoutineWait RealSeconds(float seconds) { return RoutineWait(RoutineWait::Kind::RealSeconds, seconds); }
inline RoutineWait Until(std::function<bool()> test) {
  return RoutineWait(RoutineWait::Kind::Until, 0, std::move(test));
}

// The component side: Component::StartRoutine checks that it may run; deactivation and destruction call StopAll.
namespace Routines {
RunningRoutine Start(Routine routine, Ref<const Object> owner, RoutineGate gate = {});
void StopAll(const Object& owner);
}  // namespace Routines

struct RoutinePromise {
  // The component that the member function belongs to; it says whether its object is active.
  template <class T, class... Arguments>
  explicit RoutinePromise(T&& owner, Arguments&&...) : Self(&owner), MayRun(owner.MayRunRoutines()) {}

  Routine get_return_object() { return Routine(std::coroutine_handle<RoutinePromise>::from_promise(*this)); }
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  void return_void() {}
  void unhandled_exception();

  Ref<const Object> Self;
  bool MayRun;
  RoutineRun* Run = nullptr;
};
