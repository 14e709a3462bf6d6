#include "physics/posed_mesh.h"

#include <algorithm>
#include <cmath>

#include "render/mesh.h"
#include "render/renderer.h"

using glm::dvec3;

namespace {
constexpr size_t GroupedCorners = 3 * 16;

// Whether a ray passes boxes: quicker than asking what it meets.
class Passing {
 public:
  explicit Passing(const RayPath& ray) : _from(ray.Origin) {
    for (int i = 0; i < 3; ++i) _perMetre[i] = std::abs(ray.Direction[i]) > 1e-30 ? 1 / ray.Direction[i] : 1e30;
  }
  bool Through(const ShapeLimits& box, double length) const {
    const dvec3 a = (box.Low - TouchDistance - _from) * _perMetre, b = (box.High + TouchDistance - _from) * _perMetre;
    const dvec3 enter = glm::min(a, b), leave = glm::max(a, b);
    return std::max({enter.x, enter.y, enter.z, -TouchDistance}) <= std::min({leave.x, leave.y, leave.z, length});
  }

 private:
  dvec3 _from, _perMetre;
};
}  // namespace

PosedMesh::PosedMesh(const Mesh& mesh) : _mesh(mesh.InstanceId()), _meshVersion(mesh.Version()) {
  for (int i = 0; i < mesh.SubMeshCount(); ++i)
    for (int corner : mesh.Indices(i)) _corners.push_back(corner + mesh.BaseVertex(i));
  if (mesh.Weights().empty()) {
    _vertices = mesh.Vertices();
  } else {
    MeasureBones(mesh);
  }
}

bool PosedMesh::IsOf(const Mesh& mesh) const { return mesh.InstanceId() == _mesh && mesh.Version() == _meshVersion; }

void PosedMesh::MeasureBones(const Mesh& mesh) {
  std::vector<Vec3> reach(mesh.Vertices().size());  // how far morphs carry each vertex
  for (const Morph& morph : mesh.Morphs())
    for (size_t i = 0; i < morph.Vertices.size(); ++i) reach[size_t(morph.Vertices[i])] += glm::abs(morph.Offsets[i]);
  std::vector<std::optional<Bounds>> boxes(mesh.BindPoses().size());
  for (size_t i = 0; i < mesh.Vertices().size(); ++i) {
    for (int k = 0; k < 4; ++k) {
      const BoneWeights& weights = mesh.Weights()[i];
      if (weights.Weights[size_t(k)] <= 0 || boxes.empty()) continue;
      const size_t bone = std::min<size_t>(weights.Bones[size_t(k)], boxes.size() - 1);
      const Mat4& toBone = mesh.BindPoses()[bone];
      const Bounds around{Vec3(toBone * Vec4(mesh.Vertices()[i], 1)),
                          Vec3(glm::length(reach[i]) * glm::length(toBone[0]))};
      boxes[bone] ? boxes[bone]->Include(around) : void(boxes[bone] = around);
    }
  }
  for (size_t i = 0; i < boxes.size(); ++i)
    if (boxes[i]) _bones.push_back({int(i), *boxes[i]});
}

void PosedMesh::MeasureGroups() {
  _groups.clear();
  for (size_t i = 0; i < _corners.size(); ++i) {
    const dvec3 place(_places[size_t(_corners[i])]);
    if (i % GroupedCorners == 0) _groups.push_back({place, place});
    _groups.back() = {glm::min(_groups.back().Low, place), glm::max(_groups.back().High, place)};
  }
}

ShapeLimits PosedMesh::Place(const Pose& pose) {
  const dvec3 nowhere(pose.Position);
  _limits = {nowhere, nowhere};
  _places.resize(_vertices.size());
  for (size_t i = 0; i < _vertices.size(); ++i) {
    _places[i] = pose.ToWorld(_vertices[i]);
    const dvec3 place(_places[i]);
    _limits =
        i == 0 ? ShapeLimits{place, place} : ShapeLimits{glm::min(_limits.Low, place), glm::max(_limits.High, place)};
  }
  MeasureGroups();
  return _limits;
}

ShapeLimits PosedMesh::Follow(const SkinnedMeshRenderer& renderer) {
  const uint64_t state = renderer.State();
  if (state == _state) return _limits;
  _state = state;
  std::optional<Bounds> all;
  for (const auto& [index, box] : _bones) {
    const SceneObject* bone = size_t(index) < renderer.Bones.size() ? renderer.Bones[size_t(index)].Get() : nullptr;
    const Bounds placed = BoundsThrough(box, (bone ? *bone : renderer.OwnObject()).ToWorld());
    all ? all->Include(placed) : void(all = placed);
  }
  if (!all) all = renderer.WorldBounds();
  _limits = {all->Min(), all->Max()};
  return _limits;
}

std::optional<ShapeMeeting> PosedMesh::Meet(const RayPath& ray, const SkinnedMeshRenderer* followed) {
  if (followed && _placedState != _state) {
    followed->SkinnedPositions(_places);
    MeasureGroups();
    _placedState = _state;
  }
  const Passing passing(ray);
  std::optional<ShapeMeeting> nearest;
  double length = ray.Length;
  for (size_t i = 0; i + 2 < _corners.size(); i += 3) {
    if (i % GroupedCorners == 0 && !passing.Through(_groups[i / GroupedCorners], length)) {
      i += GroupedCorners - 3;
      continue;
    }
    const dvec3 a(_places[size_t(_corners[i])]);
    const dvec3 ab = dvec3(_places[size_t(_corners[i + 1])]) - a, ac = dvec3(_places[size_t(_corners[i + 2])]) - a;
    const dvec3 across = glm::cross(ray.Direction, ac);
    const double facing = glm::dot(ab, across);
    if (facing == 0) continue;
    const dvec3 from = ray.Origin - a;
    const double u = glm::dot(from, across) / facing;
    if (u < 0 || u > 1) continue;
    const dvec3 turned = glm::cross(from, ab);
    const double v = glm::dot(ray.Direction, turned) / facing;
    if (v < 0 || u + v > 1) continue;
    const double distance = glm::dot(ac, turned) / facing;
    if (distance > length || distance < -TouchDistance) continue;
    const dvec3 front = glm::normalize(glm::cross(ab, ac));
    const bool meetsFront = glm::dot(front, ray.Direction) < 0;
    if (distance <= TouchDistance && !meetsFront) continue;  // it starts on the face and leaves it
    length = std::max(distance, 0.0);
    nearest = ShapeMeeting{length, meetsFront ? front : -front};
  }
  return nearest;
}
