#pragma once
#include "data/bytes.h"

// Pixels of 1 or 4 channels, 8 bits each, bottom row first.
struct Picture {
  int Width = 0, Height = 0, Channels = 4;
  Bytes Pixels;
};
