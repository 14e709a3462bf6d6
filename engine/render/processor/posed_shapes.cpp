#include "render/processor/posed_shapes.h"

#include <algorithm>
#include <cstring>

#include "render/mesh.h"

namespace {
constexpr int s_framesKept = 30;

// Four numbers that are worked on at once.
using Row = float __attribute__((vector_size(16)));
struct Columns {
  Row X, Y, Z, Place;
};
static_assert(sizeof(Columns) == sizeof(Mat4));

Row All(float value) { return Row{value, value, value, value}; }

PosedArrays::Vertex Move(const MeshStore::Resting& from, const std::vector<Columns>& bones) {
  Columns by{};
  for (int i = 0; i < 4; ++i) {
    if (from.Weights[i] <= 0) continue;
    const Columns& bone = bones[std::min<size_t>(from.Bones[i], bones.size() - 1)];
    const Row weight = All(from.Weights[i]);
    by.X += bone.X * weight;
    by.Y += bone.Y * weight;
    by.Z += bone.Z * weight;
    by.Place += bone.Place * weight;
  }
  const Vec3 &p = from.Position, &n = from.Normal;
  const Row position = by.X * All(p.x) + by.Y * All(p.y) + by.Z * All(p.z) + by.Place;
  const Row normal = by.X * All(n.x) + by.Y * All(n.y) + by.Z * All(n.z);
  return {{position[0], position[1], position[2]}, {normal[0], normal[1], normal[2]}};
}
}  // namespace

GLuint PosedShapes::ArraysFor(const DrawItem& item) {
  const Posed* posed = Find(item);
  return posed ? posed->Arrays.Arrays : 0;
}

std::optional<Bounds> PosedShapes::BoxOf(const DrawItem& item) {
  const Posed* posed = Find(item);
  return posed ? std::optional(posed->Box) : std::nullopt;
}

PosedShapes::Posed* PosedShapes::Find(const DrawItem& item) {
  if (!IsOn || !item.Bones || item.Bones->empty() || item.InstanceCount || item.Lightmap >= 0) return nullptr;
  const MeshStore& store = item.Shape->Store();
  if (store.Skin.empty()) return nullptr;
  Posed& posed = _all.try_emplace({item.Bones, store.Number}, store).first->second;
  posed.Unused = 0;
  const size_t bytes = item.Bones->size() * sizeof(Mat4);
  if (posed.Bones.size() == item.Bones->size() && std::memcmp(posed.Bones.data(), item.Bones->data(), bytes) == 0)
    return &posed;
  posed.Bones = *item.Bones;
  std::vector<Columns> bones(posed.Bones.size());
  std::memcpy(bones.data(), posed.Bones.data(), bytes);
  _vertices.clear();
  Vec3 low(Unlimited), high(-Unlimited);
  for (const MeshStore::Resting& vertex : store.Skin) {
    const Vec3 place = _vertices.emplace_back(Move(vertex, bones)).Position;
    low = glm::min(low, place), high = glm::max(high, place);
  }
  posed.Box = Bounds::FromCorners(low, high);
  posed.Arrays.Set(_vertices);
  return &posed;
}

void PosedShapes::Age() {
  for (auto& [of, posed] : _all) ++posed.Unused;
  std::erase_if(_all, [](const auto& one) { return one.second.Unused > s_framesKept; });
}
