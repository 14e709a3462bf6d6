#pragma once
// The clips of a model file.
//
// Paths begin below its root node, which stands for the object that plays. The animation's "extras" say how it goes on
// at its end, and what happens on the way:
//
//   { "wrap": "Loop", "events": [ { "time": 0.4, "call": "PlayStep", "with": "left" } ] }
#include <string>
#include <vector>

#include "animation/clip.h"
#include "animation/clip_tracks.h"

struct GltfClip;
struct GltfModel;

struct ClipSource {
  std::string Name;
  float Length = 0;
  WrapMode Wrap = WrapMode::Default;
  std::vector<KeyTrack> Tracks;
  std::vector<ClipEvent> Events;
};

// Throws a FormatError that says what is wrong.
ClipSource ReadModelClip(const GltfModel& model, const GltfClip& clip);
std::vector<Handle<AnimationClip>> MakeModelClips(const GltfModel& model);
