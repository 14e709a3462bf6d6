#pragma once
// What is inside a clip.
#include <cstdint>
#include <string>
#include <vector>

#include "object/maths.h"

// What a track drives.
struct ClipTarget {
  enum Kind : uint8_t { Position, Rotation, Scale, Active, Morph, Field };
  std::string Path;  // below the playing object; empty: that object itself
  Kind What = Position;
  std::string Component;  // of a field: the type's name
  std::string Name;       // of a morph; of a field: its path, which leads to a single number: "Tint.a"

  bool IsNumber() const { return What >= Active; }
  auto operator<=>(const ClipTarget&) const = default;
};

// A track as it is drawn: any times, in ascending order.
struct KeyTrack {
  ClipTarget Target;
  bool IsStepped = false;
  std::vector<float> Times;
  std::vector<Vec4> Values;  // rotations as x, y, z, w; numbers in x
};

// Tracks of one sort, sampled at even distances. Those that never change have one value.
template <class T>
struct SampledTracks {
  std::vector<uint16_t> Targets;  // in the clip's list; first those that change
  std::vector<T> Frames;          // one frame after the other
  std::vector<T> Still;

  size_t ChangingCount() const { return Targets.size() - Still.size(); }
};

struct SteppedTrack {
  uint16_t Target = 0;
  std::vector<float> Times, Values;
};

struct ClipTracks {
  static constexpr float SamplesPerSecond = 30;

  std::vector<ClipTarget> Targets;
  int FrameCount = 1;
  SampledTracks<Quat> Rotations;
  SampledTracks<Vec3> Vectors;  // positions and scales
  SampledTracks<float> Numbers;
  std::vector<SteppedTrack> Steps;  // numbers that jump

  static ClipTracks Sample(float length, const std::vector<KeyTrack>& tracks);
};
