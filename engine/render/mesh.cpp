#include "render/mesh.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "loop/session.h"
#include "render/models/mesh_store.h"

Mesh::Mesh() = default;
Mesh::~Mesh() = default;

Handle<Mesh> Mesh::CopyVertices() const {
  NeedCopy();
  Handle<Mesh> copy = MakeAsset<Mesh>(Name());
  copy->_vertices = _vertices;
  copy->_normals = _normals;
  copy->_colors = _colors;
  copy->_uvs = _uvs;
  copy->_weights = _weights;
  copy->_bindPoses = _bindPoses;
  copy->_morphs = _morphs;
  copy->_bounds = _bounds;
  copy->_vertexCount = _vertexCount;
  return copy;
}

Handle<Mesh> Mesh::Copy() const {
  Handle<Mesh> copy = CopyVertices();
  copy->_subMeshes = _subMeshes;
  copy->_forms = _forms;
  return copy;
}

Handle<Mesh> Mesh::Part(std::vector<int> indices) const {
  std::vector<char> isUsed(_vertices.size());
  for (const int index : indices) isUsed.at(size_t(index)) = 1;
  Handle<Mesh> part = CopyVertices();
  part->_subMeshes.resize(_subMeshes.size());
  part->_subMeshes.at(0).Indices = std::move(indices);
  for (const CoarseForm& whole : _forms) {
    CoarseForm& form = part->_forms.emplace_back(CoarseForm{whole.Error, {}});
    for (const std::vector<int>& all : whole.SubMeshes) {
      std::vector<int>& kept = form.SubMeshes.emplace_back();
      kept.reserve(all.size());
      for (size_t i = 0; i + 2 < all.size(); i += 3) {
        // At the border it reaches into what is gone: a hole would show, as between a neck and its collar.
        if (isUsed[size_t(all[i])] || isUsed[size_t(all[i + 1])] || isUsed[size_t(all[i + 2])])
          kept.insert(kept.end(), {all[i], all[i + 1], all[i + 2]});
      }
    }
  }
  return part;
}

void Mesh::NeedCopy() const {
  if (_isDropped) throw InvalidOperationError("Mesh \"" + Name() + "\" can no longer be read");
}

const std::vector<Vec3>& Mesh::Vertices() const { return NeedCopy(), _vertices; }
const std::vector<Vec3>& Mesh::Normals() const { return NeedCopy(), _normals; }
const std::vector<Color>& Mesh::Colors() const { return NeedCopy(), _colors; }
const std::vector<BoneWeights>& Mesh::Weights() const { return NeedCopy(), _weights; }
const std::vector<Morph>& Mesh::Morphs() const { return _morphs; }
const std::vector<Mat4>& Mesh::BindPoses() const { return _bindPoses; }

const std::vector<Vec2>& Mesh::Uvs(int channel) const {
  NeedCopy();
  if (channel < 0 || channel > 7) throw RangeError("channel");
  return _uvs[channel];
}

std::vector<int> Mesh::Indices(int subMesh) const {
  NeedCopy();
  if (subMesh < 0 || subMesh >= SubMeshCount()) throw RangeError("subMesh");
  return _subMeshes[subMesh].Indices;
}

int Mesh::BaseVertex(int subMesh) const {
  if (subMesh < 0 || subMesh >= SubMeshCount()) throw RangeError("subMesh");
  return _subMeshes[subMesh].BaseVertex;
}

void Mesh::SetVertices(std::vector<Vec3> vertices) {
  _vertices = std::move(vertices);
  _vertexCount = int(_vertices.size());
  _isDropped = false;
  MeasureBounds();
  Changed();
}

void Mesh::SetNormals(std::vector<Vec3> normals) { NeedCopy(), _normals = std::move(normals), Changed(); }
void Mesh::SetColors(std::vector<Color> colors) { NeedCopy(), _colors = std::move(colors), Changed(); }

void Mesh::SetMorphs(std::vector<Morph> morphs) {
  NeedCopy();
  for (const Morph& morph : morphs)
    if (morph.Offsets.size() != morph.Vertices.size()) throw ArgumentError("morphs", "Each vertex needs one offset");
  _morphs = std::move(morphs);
  Changed();
}

void Mesh::SetUvs(int channel, std::vector<Vec2> uvs) {
  NeedCopy();
  if (channel < 0 || channel > 7) throw RangeError("channel");
  _uvs[channel] = std::move(uvs);
  Changed();
}

void Mesh::SetSkin(std::vector<BoneWeights> weights, std::vector<Mat4> bindPoses) {
  NeedCopy();
  _weights = std::move(weights);
  _bindPoses = std::move(bindPoses);
  Changed();
}

void Mesh::SetIndices(int subMesh, std::vector<int> indices, Topology topology, int baseVertex, bool newBounds) {
  NeedCopy();
  if (subMesh < 0 || subMesh > SubMeshCount()) throw RangeError("subMesh");
  if (subMesh == SubMeshCount()) _subMeshes.emplace_back();
  _subMeshes[subMesh] = {std::move(indices), topology, baseVertex};
  _forms.clear();
  if (newBounds) MeasureBounds();
  Changed();
}

void Mesh::Clear() {
  _vertices.clear(), _normals.clear(), _colors.clear(), _weights.clear(), _bindPoses.clear(), _morphs.clear();
  for (auto& uvs : _uvs) uvs.clear();
  _subMeshes.clear();
  _forms.clear();
  _bounds = {};
  _vertexCount = 0;
  _isDropped = false;
  Changed();
}

void Mesh::SetForms(std::vector<CoarseForm> forms) {
  for (const CoarseForm& form : forms)
    if (form.SubMeshes.size() != _subMeshes.size()) throw ArgumentError("forms", "Each needs all sub-meshes");
  _forms = std::move(forms);
  Changed();
}

int Mesh::FormFor(float error) const {
  int form = 0;
  while (size_t(form) < _forms.size() && _forms[size_t(form)].Error <= error) ++form;
  return form;
}

void Mesh::MeasureBounds() {
  NeedCopy();
  ++_version;
  if (_vertices.empty()) {
    _bounds = {};
    return;
  }
  Vec3 low = _vertices[0], high = low;
  for (const Vec3& v : _vertices) low = glm::min(low, v), high = glm::max(high, v);
  _bounds = Bounds::FromCorners(low, high);
}

std::vector<Vec3> Mesh::MeasuredNormals() const {
  NeedCopy();
  std::vector<Vec3> normals(_vertices.size());
  for (const SubMesh& part : _subMeshes) {
    if (part.Shape != Topology::Triangles) continue;
    for (size_t i = 0; i + 2 < part.Indices.size(); i += 3) {
      size_t at[3];
      for (int k = 0; k < 3; ++k) at[k] = size_t(part.Indices[i + k] + part.BaseVertex);
      if (std::max({at[0], at[1], at[2]}) >= _vertices.size()) continue;
      // Clockwise and left-handed; its length is twice the area, which weighs large triangles more.
      Vec3 normal = glm::cross(_vertices[at[1]] - _vertices[at[0]], _vertices[at[2]] - _vertices[at[0]]);
      for (size_t vertex : at) normals[vertex] += normal;
    }
  }
  for (Vec3& normal : normals) normal = glm::length(normal) > 0 ? glm::normalize(normal) : Vec3(0, 1, 0);
  return normals;
}

const std::vector<Mesh::BoneBox>& Mesh::BoneBoxes() const {
  if (!_boneBoxes.empty() || _weights.size() != _vertices.size()) return _boneBoxes;
  std::vector<Vec3> reach(_vertices.size());
  for (const Morph& morph : _morphs)
    for (size_t i = 0; i < morph.Vertices.size(); ++i)
      if (size_t vertex = size_t(morph.Vertices[i]); vertex < reach.size())
        reach[vertex] = glm::max(reach[vertex], glm::abs(morph.Offsets[i]));
  std::vector<std::optional<Bounds>> boxes(_bindPoses.size());
  for (size_t i = 0; i < _vertices.size(); ++i)
    for (int k = 0; k < 4; ++k) {
      size_t bone = _weights[i].Bones[k];
      if (_weights[i].Weights[k] <= 0 || bone >= boxes.size()) continue;
      Bounds around = BoundsThrough({_vertices[i], reach[i]}, _bindPoses[bone]);
      if (!boxes[bone]) boxes[bone] = around;
      boxes[bone]->Include(around);
    }
  for (size_t bone = 0; bone < boxes.size(); ++bone)
    if (boxes[bone]) _boneBoxes.push_back({int(bone), *boxes[bone]});
  return _boneBoxes;
}

Bounds BoundsThrough(const Bounds& local, const Mat4& toWorld) {
  glm::mat3 turn(toWorld);
  for (int i = 0; i < 3; ++i) turn[i] = glm::abs(turn[i]);
  return {Vec3(toWorld * Vec4(local.Center, 1)), turn * local.Extents};
}

float LargestScale(const Mat4& toWorld) {
  float squared = 1e-12f;
  for (int axis = 0; axis < 3; ++axis) squared = std::max(squared, glm::dot(toWorld[axis], toWorld[axis]));
  return std::sqrt(squared);
}

void Mesh::Upload(bool dropCopy) {
  Store();
  if (!dropCopy) return;
  BoneBoxes();
  _isDropped = true;
  _vertices = {}, _normals = {}, _colors = {}, _weights = {};
  for (auto& uvs : _uvs) uvs = {};
  for (SubMesh& part : _subMeshes) part.Indices = {};
  for (CoarseForm& form : _forms) form.SubMeshes = {};
}

Handle<Mesh> Mesh::Combine(std::span<const MeshPart> parts, bool keepSubMeshes) {
  Handle<Mesh> made = MakeAsset<Mesh>();
  Mesh& all = *made;
  bool hasNormals = false, hasColors = false, hasSkin = false;
  std::array<bool, 8> hasUvs{};
  size_t formCount = 0;
  for (const MeshPart& part : parts) {
    const Mesh& from = *part.Source;
    from.NeedCopy();
    hasNormals |= !from._normals.empty();
    hasColors |= !from._colors.empty();
    hasSkin |= !from._weights.empty();
    formCount = std::max(formCount, from._forms.size());
    for (int i = 0; i < 8; ++i) hasUvs[i] |= !from._uvs[i].empty();
  }

  std::vector<int> merged;
  std::vector<CoarseForm> forms(formCount);
  for (CoarseForm& form : forms) form.SubMeshes.resize(keepSubMeshes ? parts.size() : 1);
  for (const MeshPart& part : parts) {
    const Mesh& from = *part.Source;
    if (part.SubMesh < 0 || part.SubMesh >= from.SubMeshCount()) throw RangeError("parts", "No such sub-mesh");
    const SubMesh& triangles = from._subMeshes[part.SubMesh];
    // Only what this sub-mesh uses, in the order of the source.
    std::vector<int> place(from._vertices.size(), -1);
    for (int index : triangles.Indices) {
      if (size_t(index + triangles.BaseVertex) >= place.size()) throw RangeError("parts", "A corner is missing");
      place[size_t(index + triangles.BaseVertex)] = 0;
    }
    for (const CoarseForm& form : from._forms)  // where triangles were taken out, these reach a little further
      for (const int index : form.SubMeshes[size_t(part.SubMesh)]) place[size_t(index)] = 0;
    int firstBone = int(all._bindPoses.size());
    if (firstBone + from._bindPoses.size() > 256) throw InvalidOperationError("More than 256 bones in one mesh");
    glm::mat3 turn = glm::transpose(glm::inverse(glm::mat3(part.Pose)));
    std::vector<Vec3> normals = hasNormals && from._normals.empty() ? from.MeasuredNormals() : std::vector<Vec3>();
    for (size_t i = 0; i < place.size(); ++i) {
      if (place[i] < 0) continue;
      place[i] = int(all._vertices.size());
      all._vertices.push_back(Vec3(part.Pose * Vec4(from._vertices[i], 1)));
      if (hasNormals) all._normals.push_back(Normalized(turn * (normals.empty() ? from._normals[i] : normals[i])));
      if (hasColors) all._colors.push_back(from._colors.empty() ? Color{} : from._colors[i]);
      for (int c = 0; c < 8; ++c)
        if (hasUvs[c]) all._uvs[c].push_back(from._uvs[c].empty() ? Vec2(0) : from._uvs[c][i]);
      if (hasSkin) {
        BoneWeights weights = from._weights.empty() ? BoneWeights{{}, {1}} : from._weights[i];
        for (uint8_t& bone : weights.Bones) bone = uint8_t(bone + firstBone);
        all._weights.push_back(weights);
      }
    }
    all._bindPoses.insert(all._bindPoses.end(), from._bindPoses.begin(), from._bindPoses.end());
    std::vector<int> indices;
    indices.reserve(triangles.Indices.size());
    for (int index : triangles.Indices) indices.push_back(place[size_t(index + triangles.BaseVertex)]);
    for (size_t i = 0; i < formCount; ++i) {
      const CoarseForm* form = from._forms.empty() ? nullptr : &from._forms[std::min(i, from._forms.size() - 1)];
      std::vector<int>& coarse = forms[i].SubMeshes[keepSubMeshes ? all._subMeshes.size() : 0];
      if (!form) coarse.insert(coarse.end(), indices.begin(), indices.end());
      if (!form) continue;
      forms[i].Error = std::max(forms[i].Error, form->Error);
      for (const int index : form->SubMeshes[size_t(part.SubMesh)]) coarse.push_back(place[size_t(index)]);
    }
    if (keepSubMeshes) {
      all._subMeshes.push_back({std::move(indices), triangles.Shape});
    } else {
      merged.insert(merged.end(), indices.begin(), indices.end());
    }
  }
  if (!keepSubMeshes) all._subMeshes.push_back({std::move(merged)});
  all._forms = std::move(forms);
  all._vertexCount = int(all._vertices.size());
  all.MeasureBounds();
  return made;
}

static Handle<Mesh> s_quad;
static const EnginePart s_meshPart(
    PartOrder::Looks, [] {}, [] { s_quad = nullptr; });

const Handle<Mesh>& FullScreenQuad() {
  if (!s_quad) {
    s_quad = MakeAsset<Mesh>("FullScreenQuad");
    s_quad->SetVertices({{-1, -1, 0}, {1, -1, 0}, {-1, 1, 0}, {1, 1, 0}});
    s_quad->SetUvs(0, {{0, 0}, {1, 0}, {0, 1}, {1, 1}});
    s_quad->SetIndices(0, {0, 2, 1, 1, 2, 3});
  }
  return s_quad;
}
