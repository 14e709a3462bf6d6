#pragma once
// Where the hub's window and its views lie, for the screen's shape. Shapes without templates of their own take those of
// 4:3, upright 3:4.
#include <string>

#include "object/maths.h"

enum class PlayerAspect { None = 0, _4x3 = 1, _2x1 = 2, _16x9 = 3, _3x4 = 4, _1x2 = 5, _9x16 = 6 };
PlayerAspect AspectOf(Vec2 screen);

namespace HubTemplates {
struct Paths {
  std::string OfAspect, OfOrientation;
};
Paths Window();
Paths View(const std::string& name);
}  // namespace HubTemplates
