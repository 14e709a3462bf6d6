#pragma once
#include <cstdint>
#include <string>
#include <vector>

// Budgets that the bench program measures. A case stands in any module's *_bench.cpp; its area is the module's folder.
//
//   BENCH("call through Ref") {
//     Counter counter;
//     Ref<Counter> ref = &counter;
//     Counter* plain = &counter;
//     bench.Ratio(2.0, [&] { ref->Add(); }, [&] { plain->Add(); });   // at most twice the bare call, in the same run
//   }
#define BENCH(name) BENCH_NUMBERED(name, __COUNTER__)

// Makes the compiler believe that `value` is used.
template <class T>
void KeepResult(const T& value) {
  asm volatile("" : : "m"(value) : "memory");
}

// How often this thread has asked for memory with `new` so far. Others load and save whenever they come to it.
int64_t AllocationCount();

struct BenchResult {
  std::string Area, Case, Unit;
  double Measured = 0, Budget = 0;
  bool Held() const { return Measured <= Budget; }
};

class Bench {
 public:
  Bench(std::string area, std::string name, bool once) : _area(area), _case(name), _once(once) {}

  // The time of `work`, at most `budget` times that of `bare`.
  template <class Work, class Bare>
  void Ratio(double budget, Work work, Bare bare) {
    Samples samples = Measure(work, bare);
    Report(samples.Work / samples.Bare, budget, "x bare");
  }

  // The time of one call of `work` in microseconds.
  template <class Work>
  void Microseconds(double budget, Work work) {
    Report(Measure(work, [] {}).Work * 1e6, budget, "us");
  }

  // Anything else that was counted: bytes, allocations, draws.
  void Amount(double budget, const std::string& unit, double measured) { Report(measured, budget, unit); }

  // For work too large to be repeated: --once wants each case run as briefly as it can.
  bool IsOnce() const { return _once; }
  const std::vector<BenchResult>& Results() const { return _results; }

 private:
  struct Samples {
    double Work = 0, Bare = 0;  // seconds for one call, the fastest round of each
  };

  // Rounds of both take turns, so that whatever else the machine does hits both alike.
  template <class Work, class Bare>
  Samples Measure(Work& work, const Bare& bare);
  template <class Work>
  static double Time(Work& work, int64_t calls);
  void Report(double measured, double budget, const std::string& unit);

  std::string _area, _case;
  bool _once;
  std::vector<BenchResult> _results;
};

struct BenchCase {
  const char* File;
  const char* Name;
  void (*Run)(Bench&);

  static std::vector<BenchCase>& All();
  std::string Area() const;
};

#include "tools/bench/bench_body.h"
