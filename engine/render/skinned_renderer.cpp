#include <algorithm>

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
  if (_morphed && !_morphsChanged && _morphedFrom == mesh.InstanceId()) return *_morphed;
  if (!_morphed || _morphedFrom != mesh.InstanceId()) _morphed = mesh.Copy();
  _morphedFrom = mesh.InstanceId();
  _morphsChanged = false;
  std::vector<Vec3> vertices = mesh.Vertices();
  for (const ::Morph& morph : mesh.Morphs()) {
    float weight = Morph(morph.Name);
    if (weight == 0) continue;
    for (size_t i = 0; i < morph.Vertices.size(); ++i) vertices[morph.Vertices[i]] += morph.Offsets[i] * weight;
  }
  _morphed->SetVertices(std::move(vertices));
  return *_morphed;
}

void SkinnedMeshRenderer::PoseBones(std::vector<Mat4>& toWorld) const {
  const std::vector<Mat4>& bindPoses = GetMesh()->BindPoses();
  toWorld.resize(std::min<size_t>(bindPoses.size(), 256));
  for (size_t i = 0; i < toWorld.size(); ++i) {
    const SceneObject* bone = i < Bones.size() ? Bones[i].Get() : nullptr;
    toWorld[i] = (bone ? *bone : OwnObject()).ToWorld() * bindPoses[i];
  }
}

uint64_t SkinnedMeshRenderer::State() const {
  uint64_t state = MeshRenderer::State();
  for (const Ref<SceneObject>& bone : Bones)
    if (const SceneObject* object = bone.Get()) state = state * 31 + object->PoseVersion();
  return state | 1;
}

void SkinnedMeshRenderer::Parts(std::vector<DrawItem>& into) {
  if (!GetMesh()) return;
  PoseBones(_pose);
  DrawItem common;
  if (_pose.empty()) {
    common.Pose = OwnObject().ToWorld();
  } else {
    common.Bones = &_pose;
  }
  MeshParts(Morphed(), common, into);
}

Bounds SkinnedMeshRenderer::WorldBounds() const {
  // Bones seldom carry the mesh far out of its bind pose's box, seen from the root bone: a quarter more is room enough.
  const Mesh* mesh = GetMesh().Get();
  if (!mesh) return MeshRenderer::WorldBounds();
  const SceneObject& root = RootBone ? *RootBone : OwnObject();
  Bounds local = mesh->LocalBounds();
  Mat4 toWorld = root.ToWorld();
  if (LocalBounds) {
    local = *LocalBounds;
  } else {
    local.Extents *= 1.25f;
    if (RootBone)
      for (size_t i = 0; i < std::min(Bones.size(), mesh->BindPoses().size()); ++i)
        if (Bones[i] == RootBone) toWorld = toWorld * mesh->BindPoses()[i];
  }
  return BoundsThrough(local, toWorld);
}

void SkinnedMeshRenderer::SkinnedPositions(std::vector<Vec3>& world) const {
  world.clear();
  if (!GetMesh()) return;
  const Mesh& mesh = Morphed();
  const std::vector<Vec3>& vertices = mesh.Vertices();
  const std::vector<BoneWeights>& weights = mesh.Weights();
  world.resize(vertices.size());
  std::vector<Mat4> bones;
  PoseBones(bones);
  if (bones.empty() || weights.size() != vertices.size()) {
    Mat4 toWorld = OwnObject().ToWorld();
    for (size_t i = 0; i < vertices.size(); ++i) world[i] = Vec3(toWorld * Vec4(vertices[i], 1));
    return;
  }
  for (size_t i = 0; i < vertices.size(); ++i) {
    Vec4 place(0);
    for (int k = 0; k < 4; ++k)
      if (weights[i].Weights[k] > 0)
        place += bones[std::min<size_t>(weights[i].Bones[k], bones.size() - 1)] * Vec4(vertices[i], 1) *
                 weights[i].Weights[k];
    world[i] = Vec3(place);
  }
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
