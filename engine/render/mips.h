#pragma once
#include <vector>

#include "data/picture.h"

Picture HalfSize(const Picture& picture);        // transparent pixels do not darken their neighbours
std::vector<Picture> MipChain(Picture picture);  // down to 1 x 1, largest first
