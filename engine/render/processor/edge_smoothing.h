#pragma once
// Soft edges for a picture that was drawn with one sample, as it is where there is no graphics chip. It looks for edges
// of solid shapes, not of colours: stitches, eyes and texts stay as crisp as they are.
#include "render/painter.h"
#include "render/texture.h"

namespace EdgeSmoothing {
constexpr int Reach = 16;  // pixels: no colour further away matters to one

// The part of the image where `drawn` was just drawn from there, before screens and texts come over it.
void Run(RenderTexture& image, const Rect& pixels, const ViewPoint& view, std::span<const DrawItem> drawn);
}  // namespace EdgeSmoothing
