#pragma once
// How the screen's picture comes about: each camera asks for it before it draws.
#include "render/camera.h"

namespace ScreenImage {
// Ready for a camera that draws at this part of the full resolution.
Handle<RenderTexture> For(const Camera& camera, Vec2 scale);
}  // namespace ScreenImage
