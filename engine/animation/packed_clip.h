#pragma once
// Clips as the asset compiler packs them.
#include "animation/model_clips.h"
#include "object/bytes.h"

Bytes PackClip(const ClipSource& clip);

// Throws a FormatError for anything that PackClip did not write.
struct UnpackedClip {
  float Length = 0;
  WrapMode Wrap = WrapMode::Default;
  ClipTracks Tracks;
  std::vector<ClipEvent> Events;
};
UnpackedClip UnpackClip(ByteView data);
