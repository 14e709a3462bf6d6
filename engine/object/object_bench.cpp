/*
 * Measures what a call through a Ref costs against one through a plain pointer, and what raising
 * an Event costs against calling a std::function and with no handlers at all.
 */
#include "object/event.h"
#include "object/object.h"
#include "tools/bench/bench.h"

namespace {
struct Counter : Object {
  // Kept out of line, so that both sides of the ratio make a real call.
  [[gnu::noinline]] void Add() { ++Count; }
  void OnRaised(int by) { Count += by; }
  int Count = 0;
};
}  // namespace

BENCH("call through Ref against a pointer") {
  Counter counter;
  Ref<Counter> ref = &counter;
  Counter* plain = &counter;
  KeepResult(ref);
  KeepResult(plain);
  bench.Ratio(
      2.0, [&] { ref->Add(); }, [&] { plain->Add(); });
}

BENCH("event with one handler against std::function") {
  Counter counter;
  Event<int> event;
  event.Add(&counter, &Counter::OnRaised);
  std::function<void(int)> function = [&](int by) { counter.OnRaised(by); };
  bench.Ratio(
      4.0, [&] { event(1); }, [&] { function(1); });
}

BENCH("event without handlers") {
  Event<int> event;
  KeepResult(event);
  bench.Microseconds(0.001, [&] { event(1); });
}
