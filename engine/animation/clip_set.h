#pragma once
// ClipSet: the clips that play together on one object, and what they drive in all.
#include <span>
#include <vector>

#include "animation/clip.h"
#include "animation/clip_tracks.h"

class ClipSet {
 public:
  enum Part : uint8_t { Position = 1, Rotation = 2, Scale = 4, Whole = 7 };
  struct Bone {
    std::string Path;
    uint8_t Driven = 0;  // parts
    int Above = -1;      // the nearest bone on the way to it
  };
  // Where each track of a clip goes: rotations and numbers by index, vectors to 2 * bone for its position and one more
  // for its scale.
  struct Use {
    std::vector<uint16_t> Rotations, Vectors, Numbers, Steps;
  };

  // `rest`: paths of bones that only return to their rest pose.
  ClipSet(std::vector<Handle<AnimationClip>> clips, std::span<const std::string> rest = {});

  const std::vector<Handle<AnimationClip>> Clips;  // some may be none
  std::vector<Bone> Bones;                         // by path: parents first
  std::vector<ClipTarget> Numbers;
  std::vector<Use> Uses;  // of each clip

  // 1 for each bone or number that lies at or below one of the paths.
  struct Mask {
    std::vector<uint8_t> Bones, Numbers;
  };
  Mask MaskOf(std::span<const std::string> paths) const;
};
