#include "render/quality.h"

#include <cmath>

#include "loop/session.h"
#include "render/gl.h"

ShadowQuality Quality::Shadow;
int Quality::PixelLights = 2;
int Quality::MaxShaderDetail = 600;
int Quality::SkippedMips = 0;
int Quality::TargetFrameRate = 60;
int Quality::Samples = 0;

static Vec2 s_scale{1, 1};
static const EnginePart s_qualityPart(
    PartOrder::Screen, [] {},
    [] {
      Quality::Shadow = {};
      Quality::PixelLights = 2, Quality::MaxShaderDetail = 600, Quality::SkippedMips = 0;
      Quality::TargetFrameRate = 60, Quality::Samples = 0;
      s_scale = {1, 1};
    });

void Quality::SetRenderScale(float width, float height) {
  if (!std::isfinite(width) || !std::isfinite(height)) return;
  s_scale = glm::clamp(Vec2(width, height), Vec2(0.1f), Vec2(1));
}
bool Quality::HasGraphicsChip() { return !Gl::IsOnCpu(); }
int Quality::SamplesDrawn() { return Samples > 0 ? Samples : SmoothsEdges() ? 1 : 4; }
bool Quality::SmoothsEdges() { return Samples <= 0 && (!HasGraphicsChip() || Gl::MaxSamples() == 1); }
bool Quality::SparesPixels() { return MaxShaderDetail < 600 && !HasGraphicsChip(); }
Vec2 Quality::RenderScale() { return s_scale; }
