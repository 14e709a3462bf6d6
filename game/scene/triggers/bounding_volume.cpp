/*
 * Decides whether a point lies in a ball or an axis-aligned box around a centre, the border
 * included.
 */
#include "game/scene/triggers/bounding_volume.h"

#include "object/type.h"

bool SphereBoundingVolume::Contains(Vec3 center, Vec3 point, float offset) const {
  const Vec3 way = point - center;
  return glm::dot(way, way) <= (_radius + offset) * (_radius + offset);
}

bool BoxBoundingVolume::Contains(Vec3 center, Vec3 point, float offset) const {
  // Size 2 with offset 1 reaches 1.5 from the centre along that axis.
  const Vec3 reach = (_size + offset) / 2.0f;
  return glm::all(glm::lessThanEqual(glm::abs(point - center), reach));
}

TYPE(SphereBoundingVolume, "Vantor.Hotspots.Volumes.SphereBoundingVolume") {
  type.Field("Radius", &SphereBoundingVolume::_radius).NonNegative();
}
TYPE(BoxBoundingVolume, "Vantor.Hotspots.Volumes.BoxBoundingVolume") {
  type.Field("Size", &BoxBoundingVolume::_size).NonNegative();
}
