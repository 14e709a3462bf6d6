#pragma once
// How the screen's picture comes about: each camera asks for it before it draws.
#include "render/camera.h"

namespace ScreenImage {
// Returns the render scale that the camera has to draw at: once the picture was enlarged, it stays so until it is
// cleared.
Vec2 PrepareFor(const Camera& camera);
}  // namespace ScreenImage

Rect Scaled(const Rect& pixels, Vec2 scale);  // whole pixels, at least one
