/*
 * Draws numbers and rotations from one xoshiro128** state, a plain global without a lock. Unit,
 * Range and Rotation advance it through Next, so the order of calls decides what each one gets.
 * FreshSeed stays apart from it.
 */
#include "object/random.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <optional>
#include <random>

namespace {
Random::State s_state = {0x9E3779B9, 0x243F6A88, 0xB7E15162, 0x7F4A7C15};
std::optional<uint32_t> s_nextFresh;

// Each step can be undone, so different inputs give different results.
uint32_t Scrambled(uint32_t x) {
  x = (x ^ (x >> 16)) * 0x85EBCA6B;
  x = (x ^ (x >> 13)) * 0xC2B2AE35;
  return x ^ (x >> 16);
}

uint32_t Next() {  // xoshiro128**
  uint32_t result = std::rotl(s_state[1] * 5, 7) * 9, shifted = s_state[1] << 9;
  s_state[2] ^= s_state[0];
  s_state[3] ^= s_state[1];
  s_state[1] ^= s_state[2];
  s_state[0] ^= s_state[3];
  s_state[2] ^= shifted;
  s_state[3] = std::rotl(s_state[3], 11);
  return result;
}
}  // namespace

namespace Random {
State GetState() { return s_state; }

void SetState(const State& state) {
  s_state = state;
  if (state == State{}) Seed(0);  // all zero would stay zero
}

void Seed(uint32_t seed) {
  // The four inputs differ, so at most one word becomes zero and the state is never all zero.
  for (uint32_t& word : s_state) word = Scrambled(seed += 0x9E3779B9);
}

// 24 bits fit a float exactly; the largest, 16777215, divides to exactly 1.
float Unit() { return float(Next() >> 8) / float((1 << 24) - 1); }

float Range(float min, float max) {
  // Rounding could step past a bound. The bounds may come in either order.
  return std::clamp(min + (max - min) * Unit(), std::min(min, max), std::max(min, max));
}

int Range(int min, int end) {
  // Draws nothing, so the sequence stays where it is.
  if (min == end) return min;
  // Counting down, `end` is still the one left out: Range(5, 2) gives 3, 4 or 5.
  if (end < min) return end + 1 + int(uint64_t(Next()) * uint64_t(int64_t(min) - end) >> 32);
  // The upper half of the product scales the draw to the width: for -2 to 3, a draw of 0x80000000
  // gives 2.5, cut to 2, so 0.
  return int(int64_t(min) + int64_t(uint64_t(Next()) * uint64_t(int64_t(end) - min) >> 32));
}

Quat Rotation() {
  float u = Unit(), a = Unit() * glm::two_pi<float>(), b = Unit() * glm::two_pi<float>();
  // The squares of the four parts add up to (1 - u) + u, so the length is 1.
  float s = std::sqrt(1 - u), t = std::sqrt(u);
  return Quat(t * std::cos(b), s * std::sin(a), s * std::cos(a), t * std::sin(b));
}

uint32_t FreshSeed() {
  if (s_nextFresh) return Scrambled((*s_nextFresh)++);
  return std::random_device()();
}

void FixFreshSeeds(uint32_t first) { s_nextFresh = first; }
}  // namespace Random
