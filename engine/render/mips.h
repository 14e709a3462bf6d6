#pragma once
#include <vector>

#include "data/picture.h"

Picture HalfSize(const Picture& picture);        // transparent pixels do not darken their neighbours
std::vector<Picture> MipChain(Picture picture);  // down to 1 x 1, largest first

// Transparent pixels beside visible ones take their colour, so that no other one shows at the edge of what is enlarged
// or turned.
void SpreadColours(Picture& picture);
