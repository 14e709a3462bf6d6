#include <algorithm>
#include <cmath>

#include "object/type.h"
#include "render/renderer.h"
#include "scene/scene_object.h"

TYPE(SkinnedMeshRenderer, "Vantor.Engine.SkinnedMeshRenderer") {
  type.Base<MeshRenderer>();
  type.Field("Bones", &SkinnedMeshRenderer::Bones);
  type.Field("RootBone", &SkinnedMeshRenderer::RootBone);
  type.Field("LocalBounds", &SkinnedMeshRenderer::LocalBounds);
}

float SkinnedMeshRenderer::Morph(std::string_view name) const {
  for (const MorphWeight& morph : _morphs)
    if (morph.Name == name) return morph.Weight;
  return 0;
}

void SkinnedMeshRenderer::SetMorph(std::string_view name, float weight) {
  if (!std::isfinite(weight)) return;
  weight = std::clamp(weight, 0.0f, 1.0f);
  auto known = std::find_if(_morphs.begin(), _morphs.end(), [&](const MorphWeight& m) { return m.Name == name; });
  if (known == _morphs.end()) {
    if (weight == 0) return;
    known = _morphs.insert(_morphs.end(), {std::string(name)});
  }
  if (known->Weight == weight) return;
  known->Weight = weight;
  _morphsChanged = true;
  LookChanged();
}

const Mesh& SkinnedMeshRenderer::Morphed() const {
  const Mesh& mesh = *GetMesh();
  bool isPlain = std::all_of(_morphs.begin(), _morphs.end(), [](const MorphWeight& m) { return m.Weight == 0; });
  if (isPlain || mesh.Morphs().empty() || !mesh.IsReadable()) return mesh;
  const std::pair source(mesh.InstanceId(), mesh.Version());
  if (_morphed && !_morphsChanged && _morphedFrom == source) return *_morphed;
  if (!_morphed || _morphedFrom != source) _morphed = mesh.Copy();
  _morphedFrom = source;
  _morphsChanged = false;
  std::vector<Vec3> vertices = mesh.Vertices();
  for (const ::Morph& morph : mesh.Morphs()) {
    float weight = Morph(morph.Name);
    if (weight == 0) continue;
    for (size_t i = 0; i < morph.Vertices.size(); ++i)
      if (size_t vertex = size_t(morph.Vertices[i]); vertex < vertices.size())
        vertices[vertex] += morph.Offsets[i] * weight;
  }
  _morphed->SetVertices(std::move(vertices));
  return *_morphed;
}

const SceneObject& SkinnedMeshRenderer::BoneAt(size_t index) const {
  const SceneObject* bone = index < Bones.size() ? Bones[index].Get() : nullptr;
  return bone ? *bone : OwnObject();
}

void SkinnedMeshRenderer::PoseBones(std::vector<Mat4>& toWorld) const {
  const std::vector<Mat4>& bindPoses = GetMesh()->BindPoses();
  toWorld.resize(std::min<size_t>(bindPoses.size(), 256));
  for (size_t i = 0; i < toWorld.size(); ++i) toWorld[i] = BoneAt(i).ToWorld() * bindPoses[i];
}

uint64_t SkinnedMeshRenderer::State() const {
  uint64_t state = MeshRenderer::State();
  for (const Ref<SceneObject>& bone : Bones)
    if (const SceneObject* object = bone.Get())
      state = (state * 1000003 + uint32_t(object->InstanceId())) * 1000003 + object->PoseVersion();
  return state << 1 | 1;
}

void SkinnedMeshRenderer::Parts(std::vector<DrawItem>& into) {
  _drawnState = State();
  if (!GetMesh()) return;
  PoseBones(_pose);
  DrawItem common;
  common.Pose = OwnObject().ToWorld();
  if (!_pose.empty()) common.Bones = &_pose;
  MeshParts(Morphed(), common, into);
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
  if (LocalBounds) return BoundsThrough(*LocalBounds, (RootBone ? *RootBone : OwnObject()).ToWorld());
  if (!GetMesh() || GetMesh()->BoneBoxes().empty()) return MeshRenderer::WorldBounds();
  // A vertex lies between the places to which each of its bones alone would carry it.
  std::optional<Bounds> all;
  for (const auto& [bone, box] : GetMesh()->BoneBoxes()) {
    Bounds moved = BoundsThrough(box, BoneAt(size_t(bone)).ToWorld());
    if (!all) all = moved;
    all->Include(moved);
  }
  return *all;
}

Vec3 SkinnedMeshRenderer::MovedByBones(Vec3 vertex, const BoneWeights& weights, const std::vector<Mat4>& toWorld) {
  Vec4 place(0);
  for (int k = 0; k < 4; ++k)
    if (weights.Weights[k] > 0)
      place += toWorld[std::min<size_t>(weights.Bones[k], toWorld.size() - 1)] * Vec4(vertex, 1) * weights.Weights[k];
  return Vec3(place);
}

void SkinnedMeshRenderer::SkinnedPositions(std::vector<Vec3>& world) const {
  world.clear();
  if (!GetMesh()) return;
  const Mesh& mesh = Morphed();
  const std::vector<Vec3>& vertices = mesh.Vertices();
  const std::vector<BoneWeights>& weights = mesh.Weights();
  world.resize(vertices.size());
  static thread_local std::vector<Mat4> bones;  // a finger on a doll asks in each frame
  PoseBones(bones);
  if (bones.empty() || weights.size() != vertices.size()) {
    Mat4 toWorld = OwnObject().ToWorld();
    for (size_t i = 0; i < vertices.size(); ++i) world[i] = Vec3(toWorld * Vec4(vertices[i], 1));
    return;
  }
  for (size_t i = 0; i < vertices.size(); ++i) world[i] = MovedByBones(vertices[i], weights[i], bones);
}

void SkinnedMeshRenderer::Bake(Mesh& into) const {
  std::vector<Vec3> vertices;
  SkinnedPositions(vertices);
  const SceneObject& object = OwnObject();
  Quat back = glm::inverse(object.Rotation());
  for (Vec3& vertex : vertices) vertex = back * (vertex - object.Position());
  into.Clear();
  into.SetVertices(std::move(vertices));
  const Mesh* mesh = GetMesh().Get();
  if (!mesh) return;
  into.SetColors(mesh->Colors());
  for (int channel = 0; channel < 8; ++channel) into.SetUvs(channel, mesh->Uvs(channel));
  for (int i = 0; i < mesh->SubMeshCount(); ++i)
    into.SetIndices(i, mesh->Indices(i), Topology::Triangles, mesh->BaseVertex(i), false);
}
