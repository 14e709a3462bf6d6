#pragma once
// Samples of the sound clock, and where a voice is in its clip at each of them.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>
#include <type_traits>

constexpr int SoundRate = 48000;
constexpr int BlockFrames = 512;  // what is mixed in one go
constexpr int FadeFrames = 256;   // what is cut short dies away for so long
constexpr int64_t Never = std::numeric_limits<int64_t>::max();

// For what the game has set: not a number counts as the lowest, and never reaches the mix.
template <class T>
T Within(T value, std::type_identity_t<T> low, std::type_identity_t<T> high) {
  return value > low ? std::min(value, high) : low;
}

struct Pace {
  int64_t At = 0;       // a sample of the clock,
  double Position = 0;  // the clip's sample that sounds there,
  double Step = 1;      // and how many of the clip pass with each of the clock
  bool Loops = false;

  double PositionAt(int64_t sample) const { return Position + double(sample - At) * Step; }
  int64_t EndOf(int64_t clipSamples) const {
    if (Loops || Step <= 0) return Never;
    const double rest = std::ceil((double(clipSamples) - Position) / Step);
    return rest < 1e15 ? At + int64_t(rest) : Never;
  }
};
