/*
 * Meets rays with the triangles of a mesh that is either placed by a pose or bent by the bones of
 * a renderer. The corners are cut into groups with a box around each, so that a ray looks only at
 * the triangles whose box it passes. For a bent mesh the work is put off: Follow derives limits
 * from a box for each bone, Meet poses the groups' boxes when the renderer's state has changed,
 * and vertices are moved only in groups that a ray reaches. Without a renderer, Place has to come
 * before Meet.
 */
#include "physics/posed_mesh.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "render/mesh.h"
#include "render/renderer.h"

using glm::dvec3;

namespace {
// 16 triangles; a multiple of three corners, so that no triangle is split between groups.
constexpr size_t GroupedCorners = 3 * 16;

// Whether a ray passes boxes: quicker than asking what it meets.
class Passing {
 public:
  explicit Passing(const RayPath& ray) : _from(ray.Origin) {
    // A large number stands in for 1 / 0: infinity times a distance of zero would give NaN and
    // spoil the comparisons. Along such an axis the ray is let through only if it starts between
    // the box's sides.
    for (int i = 0; i < 3; ++i) _perMetre[i] = std::abs(ray.Direction[i]) > 1e-30 ? 1 / ray.Direction[i] : 1e30;
  }
  bool Through(dvec3 low, dvec3 high, double length) const {
    // Each axis gives the distances at which the ray enters and leaves the box. From y = 9
    // straight down, a box from 2 to 3 gives 7 and 6, so min and max put them in order. The margin
    // keeps flat boxes and faces right at the start from being missed.
    const dvec3 a = (low - TouchDistance - _from) * _perMetre, b = (high + TouchDistance - _from) * _perMetre;
    const dvec3 enter = glm::min(a, b), leave = glm::max(a, b);
    return std::max({enter.x, enter.y, enter.z, -TouchDistance}) <= std::min({leave.x, leave.y, leave.z, length});
  }

 private:
  dvec3 _from, _perMetre;
};

void KeepEachOnce(std::vector<int>& numbers) {
  // unique drops only neighbours that are equal, so the numbers must be sorted first.
  std::ranges::sort(numbers);
  numbers.erase(std::unique(numbers.begin(), numbers.end()), numbers.end());
}
}  // namespace

PosedMesh::PosedMesh(const Mesh& mesh) : _mesh(mesh.InstanceId()), _meshVersion(mesh.Version()), _uvs(mesh.Uvs(0)) {
  // Adding each part's base vertex turns its indices into numbers in the whole vertex list, so the
  // parts can be joined.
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
  // Sizes are added without their signs, so morphs that pull opposite ways widen the reach and do
  // not cancel out: 0.1 and -0.1 give 0.2.
  for (const Morph& morph : mesh.Morphs())
    for (size_t i = 0; i < morph.Vertices.size(); ++i) reach[size_t(morph.Vertices[i])] += glm::abs(morph.Offsets[i]);
  std::vector<std::optional<Bounds>> boxes(mesh.BindPoses().size());
  for (size_t i = 0; i < mesh.Vertices().size(); ++i) {
    for (int k = 0; k < 4; ++k) {
      const BoneWeights& weights = mesh.Weights()[i];
      if (weights.Weights[size_t(k)] <= 0 || boxes.empty()) continue;
      // A bone number beyond the bind poses means the last bone, here as in the groups below. The
      // check for no boxes comes first because 0 - 1 would wrap around.
      const size_t bone = std::min<size_t>(weights.Bones[size_t(k)], boxes.size() - 1);
      const Mat4& toBone = mesh.BindPoses()[bone];
      // The box is in the bone's space. The bind pose may turn a morph's offset in any direction,
      // so its whole length counts on each axis, scaled by the length of the matrix's first
      // column.
      const Bounds around{Vec3(toBone * Vec4(mesh.Vertices()[i], 1)),
                          Vec3(glm::length(reach[i]) * glm::length(toBone[0]))};
      boxes[bone] ? boxes[bone]->Include(around) : void(boxes[bone] = around);
    }
  }
  for (size_t i = 0; i < boxes.size(); ++i)
    if (boxes[i]) _bones.push_back({int(i), *boxes[i]});
  // Without bones there is nothing to prepare; PoseGroups then measures the groups from finished
  // positions.
  if (_bones.empty()) return;

  for (size_t first = 0; first < _corners.size(); first += GroupedCorners) {
    const auto corners = std::span(_corners).subspan(first, std::min(GroupedCorners, _corners.size() - first));
    Group group;
    group.Vertices.assign(corners.begin(), corners.end());
    KeepEachOnce(group.Vertices);
    // Starts at a real corner with no size, so that the box holds nothing but the group's own
    // vertices.
    group.Rest = {mesh.Vertices()[size_t(corners[0])], {}};
    for (const int vertex : group.Vertices) {
      group.Rest.Include(Bounds{mesh.Vertices()[size_t(vertex)], reach[size_t(vertex)]});
      const BoneWeights& weights = mesh.Weights()[size_t(vertex)];
      for (size_t k = 0; k < 4; ++k)
        if (weights.Weights[k] > 0) group.Bones.push_back(std::min(int(weights.Bones[k]), int(boxes.size()) - 1));
    }
    KeepEachOnce(group.Bones);
    _groups.push_back(std::move(group));
  }
}

void PosedMesh::MeasureGroups() {
  _groups.clear();
  for (size_t first = 0; first < _corners.size(); first += GroupedCorners) {
    Group around{_places[size_t(_corners[first])], _places[size_t(_corners[first])]};
    for (size_t i = first + 1; i < std::min(first + GroupedCorners, _corners.size()); ++i) {
      const Vec3& place = _places[size_t(_corners[i])];
      around.Low = glm::min(around.Low, place);
      around.High = glm::max(around.High, place);
    }
    _groups.push_back(std::move(around));
  }
}

// A vertex lies between the places to which each of its bones alone would carry it.
void PosedMesh::PoseGroups(const SkinnedMeshRenderer& renderer) {
  if (_bones.empty()) {
    renderer.SkinnedPositions(_places);
    MeasureGroups();
    return;
  }
  renderer.PoseBones(_toWorld);
  // This only makes room; the positions are filled in by PlaceVertices, group by group.
  _places.resize(renderer.Morphed().Vertices().size());
  for (Group& group : _groups) {
    Bounds around = BoundsThrough(group.Rest, _toWorld[size_t(group.Bones[0])]);
    for (const int bone : group.Bones) around.Include(BoundsThrough(group.Rest, _toWorld[size_t(bone)]));
    group.Low = around.Min();
    group.High = around.Max();
    // The positions from the previous pose are outdated; Meet renews them once a ray passes this
    // box.
    group.IsPlaced = false;
  }
}

// A vertex that several groups share is computed once for each of them, with the same result, so
// the order of groups does not matter.
void PosedMesh::PlaceVertices(Group& group, const Mesh& shape) {
  for (const int vertex : group.Vertices)
    _places[size_t(vertex)] =
        SkinnedMeshRenderer::MovedByBones(shape.Vertices()[size_t(vertex)], shape.Weights()[size_t(vertex)], _toWorld);
  group.IsPlaced = true;
}

ShapeLimits PosedMesh::Place(const Pose& pose) {
  const dvec3 nowhere(pose.Position);
  // A mesh without vertices keeps these limits: a single point at the pose's position.
  _limits = {nowhere, nowhere};
  _places.resize(_vertices.size());
  for (size_t i = 0; i < _vertices.size(); ++i) {
    _places[i] = pose.ToWorld(_vertices[i]);
    const dvec3 place(_places[i]);
    _limits =
        i == 0 ? ShapeLimits{place, place} : ShapeLimits{glm::min(_limits.Low, place), glm::max(_limits.High, place)};
  }
  // The positions no longer belong to any state of a renderer, so the remembered one is dropped.
  _placedState = 0;
  MeasureGroups();
  return _limits;
}

ShapeLimits PosedMesh::Follow(const SkinnedMeshRenderer& renderer) {
  // A bone that is missing from the renderer's list or empty is replaced by the renderer's own
  // object.
  const auto boneAt = [&](int index) -> const SceneObject& {
    const SceneObject* bone = size_t(index) < renderer.Bones.size() ? renderer.Bones[size_t(index)].Get() : nullptr;
    return bone ? *bone : renderer.OwnObject();
  };
  // Mixes the identity and the pose version of each used bone into one number. The multiplications
  // make the order count, so two bones that swap places change it too.
  uint64_t state = 1;
  for (const auto& [index, box] : _bones) {
    const SceneObject& bone = boneAt(index);
    state = (state * 1000003 + uint32_t(bone.InstanceId())) * 1000003 + bone.PoseVersion();
  }
  // Without bones the number is always 1 and says nothing about movement, so the limits are then
  // asked from the renderer each time.
  if (state == _state && !_bones.empty()) return _limits;
  _state = state;
  std::optional<Bounds> all;
  for (const auto& [index, box] : _bones) {
    const Bounds placed = BoundsThrough(box, boneAt(index).ToWorld());
    all ? all->Include(placed) : void(all = placed);
  }
  if (!all) all = renderer.WorldBounds();
  _limits = {all->Min(), all->Max()};
  return _limits;
}

// Returns the nearest triangle on the ray, met from either side. Each hit shortens the ray, so
// later groups and triangles have to be at least as near to count.
std::optional<ShapeMeeting> PosedMesh::Meet(const RayPath& ray, const SkinnedMeshRenderer* followed) {
  if (followed && followed->State() != _placedState) {
    _placedState = followed->State();
    PoseGroups(*followed);
  }
  const Passing passing(ray);
  std::optional<ShapeMeeting> nearest;
  double length = ray.Length;
  for (size_t i = 0; i + 2 < _corners.size(); i += 3) {
    if (i % GroupedCorners == 0) {
      Group& group = _groups[i / GroupedCorners];
      if (!passing.Through(group.Low, group.High, length)) {
        // Skips the rest of the group: 45 here and 3 from the loop lead to the first corner of the
        // next group.
        i += GroupedCorners - 3;
        continue;
      }
      if (!group.IsPlaced) PlaceVertices(group, followed->Morphed());
    }
    const dvec3 a(_places[size_t(_corners[i])]);
    const dvec3 ab = dvec3(_places[size_t(_corners[i + 1])]) - a, ac = dvec3(_places[size_t(_corners[i + 2])]) - a;
    // Solves origin + distance * direction = a + u * ab + v * ac by cross products. The point lies
    // in the triangle if u and v are not negative and their sum is at most 1.
    const dvec3 across = glm::cross(ray.Direction, ac);
    const double facing = glm::dot(ab, across);
    // Zero means that the ray runs parallel to the triangle's plane or that the triangle has no
    // area; there is nothing to divide by.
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
    // A start slightly behind the face, within the touch distance, counts as distance 0 and not as
    // a negative one.
    length = std::max(distance, 0.0);
    nearest = ShapeMeeting{length, meetsFront ? front : -front};
    if (!_uvs.empty()) {
      const auto uvAt = [&](size_t corner) { return glm::dvec2(_uvs[size_t(_corners[corner])]); };
      // The corners weigh in by how near the point is to each: u = 0.25 and v = 0.5 take a quarter
      // of the first, a quarter of the second and half of the third.
      nearest->Uv = uvAt(i) * (1 - u - v) + uvAt(i + 1) * u + uvAt(i + 2) * v;
    }
  }
  return nearest;
}
