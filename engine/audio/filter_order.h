#pragma once
// What the mixer does to the sound of one object.
#include <array>
#include <memory>

#include "audio/filters.h"
#include "audio/pace.h"

// Touched by the mixing thread only.
struct FilterState {
  std::array<float, 2 * BlockFrames> Block;      // all voices of the object
  std::array<std::array<float, 2>, 2> Memory{};  // of the low pass, for left and right
};

struct FilterOrder {
  static FilterOrder Of(const SceneObject& object);  // without a state
  bool IsNeeded() const { return HasLowPass || Custom; }
  void Apply() const;

  std::shared_ptr<FilterState> State;
  bool HasLowPass = false;
  float Cutoff = 0, Resonance = 1;
  std::shared_ptr<IAudioFilter> Custom;
};
