#pragma once
// Where a place of a garment's texture lies on the garment, resting and worn.
//
//   if (const auto button = ClothPlace::Find(*garment->GetMesh(), {0.5f, 0.3f})) Sparkle(button->On(*garment));
#include <array>
#include <optional>

#include "object/maths.h"

class Mesh;
class SkinnedMeshRenderer;

struct ClothPlace {
  std::array<int, 3> Corners;  // vertices of the triangle that it lies in
  Vec3 Shares;                 // how much each of them counts

  static std::optional<ClothPlace> Find(const Mesh& cloth, Vec2 uv);  // none: no cloth lies there
  // Here and below: or so many metres before the cloth.
  Vec3 AtRest(const Mesh& cloth, float before = 0) const;
  // In the world, in its present pose.
  Vec3 On(const SkinnedMeshRenderer& garment, float before = 0) const;
};
