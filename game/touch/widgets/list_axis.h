#pragma once
// ListAxis: one way to speak of lists that run to the right and of lists that run down. "Along" grows from the
// beginning to the end.
#include "object/maths.h"

struct ListAxis {
  bool IsVertical = false;

  float Along(Vec3 point) const { return IsVertical ? -point.y : point.x; }
  float Across(Vec3 point) const { return IsVertical ? point.x : point.y; }
  float SizeAlong(Vec3 size) const { return IsVertical ? size.y : size.x; }
  float SizeAcross(Vec3 size) const { return IsVertical ? size.x : size.y; }
  Vec3 At(float along, float across, float depth) const {
    return IsVertical ? Vec3(across, -along, depth) : Vec3(along, across, depth);
  }
};
