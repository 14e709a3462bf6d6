#pragma once
// What a graphic looks like: four-cornered pieces in its own rectangle's space, counted from the pivot.
#include <vector>

#include "object/maths.h"
#include "render/mesh.h"

struct CanvasMesh {
  std::vector<StreamVertex> Corners;  // four each: lower left, upper left, upper right, lower right

  void Clear() { Corners.clear(); }
  // `picture` is the part of the texture that it shows, 0 to 1.
  void Add(const Rect& place, const Rect& picture, uint32_t tint) {
    Corners.push_back({{place.X, place.Y, 0}, tint, {picture.X, picture.Y}});
    Corners.push_back({{place.X, place.Top(), 0}, tint, {picture.X, picture.Top()}});
    Corners.push_back({{place.Right(), place.Top(), 0}, tint, {picture.Right(), picture.Top()}});
    Corners.push_back({{place.Right(), place.Y, 0}, tint, {picture.Right(), picture.Y}});
  }
};
