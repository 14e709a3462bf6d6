#include "render/frame/frustum.h"

#include <algorithm>

#include <glm/gtc/matrix_access.hpp>

Frustum::Frustum(const Mat4& m) {
  for (int i = 0; i < 3; ++i) {
    Planes[2 * i] = glm::row(m, 3) + glm::row(m, i);
    Planes[2 * i + 1] = glm::row(m, 3) - glm::row(m, i);
  }
  for (Vec4& plane : Planes) plane /= std::max(glm::length(Vec3(plane)), 1e-20f);
}

bool Frustum::Sees(const Bounds& box, float margin) const {
  for (const Vec4& plane : Planes) {
    Vec3 normal(plane);
    if (glm::dot(normal, box.Center) + plane.w + glm::dot(glm::abs(normal), box.Extents) + margin < 0) return false;
  }
  return true;
}
