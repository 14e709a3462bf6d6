#pragma once
// What a device can afford. Every value can be read back; those that cannot matter in one room are only kept.
#include "object/maths.h"

struct ShadowQuality {
  float Split2 = 1.0f / 3;
  Vec3 Split4{0.067f, 0.2f, 0.467f};
  int Cascades = 1;
  float Distance = 30;  // nothing further from the camera gets a shadow
  int MaskMode = 0;
  float NearOffset = 3;
  int Projection = 1;
  int Resolution = 1;  // 0 to 3: 256, 512, 1024, 2048 pixels
  int Shadows = 2;     // 0: none
  bool operator==(const ShadowQuality&) const = default;
};

namespace Quality {
extern ShadowQuality Shadow;
extern int PixelLights;      // 2: lights besides the sun that reach one thing
extern int MaxShaderDetail;  // shaders with a higher detail number use their plain form
extern int SkippedMips;      // the largest sizes of textures with mips are left out; new ones don't load them
extern int TargetFrameRate;  // 60: a window shows no more frames a second; 0 or less: as many as it can
// Of each of the screen's pixels, for soft edges. 0: four, or, without a graphics chip or where the driver knows no
// others, one, and its edges are smoothed afterwards, in a third of the time. The build setting "samples" chooses.
extern int Samples;
bool HasGraphicsChip();  // else the processor draws
int SamplesDrawn();
bool SmoothsEdges();
bool SparesPixels();  // the processor draws, and is a weak one

// Cameras that follow the scale draw into a part of the same buffers; the picture is then enlarged.
void SetRenderScale(float width, float height);
Vec2 RenderScale();
}  // namespace Quality
