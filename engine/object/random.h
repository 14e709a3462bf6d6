#pragma once
// The game's one sequence of random numbers. Tests seed it, and the same start gives the same play.
#include <array>
#include <cstdint>

#include "object/maths.h"

namespace Random {
using State = std::array<uint32_t, 4>;
State GetState();
void SetState(const State& state);
void Seed(uint32_t seed);

float Unit();                       // 0 to 1, both included
float Range(float min, float max);  // both included
int Range(int min, int end);        // below `end`; equal bounds give that number
Quat Rotation();                    // any, each as likely

// For generators of one's own: does not touch the sequence above. Fixed once FixFreshSeeds was called.
uint32_t FreshSeed();
void FixFreshSeeds(uint32_t first);
}  // namespace Random
