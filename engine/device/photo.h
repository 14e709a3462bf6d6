#pragma once
// The photo that the device's owner "picks" on a machine without a photo library.
#include <string>

#include "object/bytes.h"

// The file's picture, made smaller if a side is longer; empty if there is none.
Bytes ReadPhoto(const std::string& path, int largestSide);
