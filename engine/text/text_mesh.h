#pragma once
// The letters of a layout as pieces of the glyph page.
#include <vector>

#include "render/mesh.h"
#include "text/text_layout.h"

// Four corners for each visible letter. `corner`: where the upper left corner of the layout's box lies. `pixels`: how
// large a letter of one unit is on the screen.
void AddLetters(const TextLayout& layout, Vec2 corner, float pixels, Color color, std::vector<StreamVertex>& corners);
