#pragma once
// The templates behind bench.h.
#include <algorithm>
#include <chrono>

template <class Work>
double Bench::Time(Work& work, int64_t calls) {
  auto start = std::chrono::steady_clock::now();
  for (int64_t i = 0; i < calls; ++i) {
    work();
    asm volatile("" : : : "memory");  // each call happens, none is merged with the next
  }
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

template <class Work, class Bare>
Bench::Samples Bench::Measure(Work& work, const Bare& bare) {
  constexpr double roundSeconds = 0.001, enoughSeconds = 5;
  constexpr int mostRounds = 100, fewestRounds = 20;  // a room needs many: its dolls breathe
  if (_once) return {Time(work, 1), Time(bare, 1)};

  auto callsPerRound = [](auto& what) {
    int64_t calls = 1;
    for (; calls < (int64_t{1} << 30); calls *= 2) {
      // Asked again, since an interruption may have taken the time: with too few calls a round can miss what only some
      // of them do.
      if (Time(what, calls) >= roundSeconds / 2 && Time(what, calls) >= roundSeconds / 2) break;
    }
    return calls;
  };
  int64_t workCalls = callsPerRound(work), bareCalls = callsPerRound(bare);
  Samples best{1e9, 1e9};
  double taken = 0;
  for (int i = 0; i < fewestRounds || (i < mostRounds && taken < enoughSeconds); ++i) {
    const double ofWork = Time(work, workCalls), ofBare = Time(bare, bareCalls);
    best.Work = std::min(best.Work, ofWork / workCalls);
    best.Bare = std::min(best.Bare, ofBare / bareCalls);
    taken += ofWork + ofBare;
  }
  return best;
}

#define BENCH_NUMBERED(name, line) BENCH_NUMBERED_2(name, line)
#define BENCH_NUMBERED_2(name, line)                                                                    \
  static void Bench##line(Bench& bench);                                                                \
  static const bool s_bench##line = (BenchCase::All().push_back({__FILE__, name, &Bench##line}), true); \
  static void Bench##line(Bench& bench)
