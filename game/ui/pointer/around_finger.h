#pragma once
// A small finger misses small things by a few millimetres, and means them all the same.
#include <array>

#include "object/maths.h"

std::array<Vec2, 8> AroundFinger(Vec2 finger, float millimetres);  // points of the screen, each as far from it
