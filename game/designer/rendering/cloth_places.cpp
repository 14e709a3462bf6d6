#include "game/designer/rendering/cloth_places.h"

#include "render/renderer.h"

std::optional<ClothPlace> ClothPlace::Find(const Mesh& cloth, Vec2 uv) {
  const std::vector<Vec2>& uvs = cloth.Uvs(0);
  if (uvs.empty()) return {};
  for (int part = 0; part < cloth.SubMeshCount(); ++part) {
    const std::vector<int> corners = cloth.Indices(part);
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
      std::array<int, 3> three;
      for (size_t k = 0; k < 3; ++k) three[k] = corners[i + k] + cloth.BaseVertex(part);
      const Vec2 a = uvs[size_t(three[0])], ab = uvs[size_t(three[1])] - a, ac = uvs[size_t(three[2])] - a,
                 way = uv - a;
      const float area = ab.x * ac.y - ab.y * ac.x;
      if (area == 0) continue;
      const float b = (way.x * ac.y - way.y * ac.x) / area, c = (ab.x * way.y - ab.y * way.x) / area;
      if (b >= 0 && c >= 0 && b + c <= 1) return ClothPlace{three, {1 - b - c, b, c}};
    }
  }
  return {};
}

static Vec3 Before(const std::array<Vec3, 3>& corners, Vec3 shares, float before) {
  const Vec3 place = corners[0] * shares.x + corners[1] * shares.y + corners[2] * shares.z;
  if (before == 0) return place;
  return place + before * glm::normalize(glm::cross(corners[1] - corners[0], corners[2] - corners[0]));
}

Vec3 ClothPlace::AtRest(const Mesh& cloth, float before) const {
  const auto corner = [&](size_t k) { return cloth.Vertices()[size_t(Corners[k])]; };
  return Before({corner(0), corner(1), corner(2)}, Shares, before);
}

Vec3 ClothPlace::On(const SkinnedMeshRenderer& garment, float before) const {
  const Mesh& shape = garment.Morphed();
  std::vector<Mat4> toWorld;
  garment.PoseBones(toWorld);
  const bool isPosed = !toWorld.empty() && !shape.Weights().empty();
  std::array<Vec3, 3> corners;
  for (int k = 0; k < 3; ++k) {
    const size_t corner = size_t(Corners[size_t(k)]);
    const Vec3 vertex = shape.Vertices()[corner];
    corners[size_t(k)] = isPosed ? SkinnedMeshRenderer::MovedByBones(vertex, shape.Weights()[corner], toWorld)
                                 : Vec3(garment.OwnObject().ToWorld() * Vec4(vertex, 1));
  }
  return Before(corners, Shares, before);
}
