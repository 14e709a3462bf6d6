#include "render/models/mesh_store.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstring>
#include <optional>

#include <meshoptimizer.h>

#include "render/mesh.h"

namespace {
enum Attribute { AtPosition, AtNormal, AtTint, AtUv, AtUv1, AtBones, AtWeights, AtRow0 };

struct Vertex {
  Vec3 Position;
  uint32_t Normal, Tint;
  Vec2 Uv;
};
struct Skin {
  uint8_t Bones[4];
  uint8_t Weights[4];
};

uint32_t PackNormal(Vec3 n) {
  auto part = [](float value) { return uint32_t(int(std::lround(std::clamp(value, -1.0f, 1.0f) * 511))) & 1023; };
  return part(n.x) | part(n.y) << 10 | part(n.z) << 20;
}

Skin PackSkin(const BoneWeights& from) {
  Skin skin{};
  int rest = 255, heaviest = 0;
  for (int i = 0; i < 4; ++i) {
    skin.Bones[i] = from.Bones[i];
    skin.Weights[i] = uint8_t(std::clamp(std::lround(from.Weights[i] * 255), 0l, 255l));
    rest -= skin.Weights[i];
    if (skin.Weights[i] > skin.Weights[heaviest]) heaviest = i;
  }
  skin.Weights[heaviest] = uint8_t(skin.Weights[heaviest] + rest);  // the sum stays 1
  return skin;
}

void Read(Attribute attribute, int count, GLenum type, bool normalized, size_t stride, size_t offset) {
  glEnableVertexAttribArray(attribute);
  glVertexAttribPointer(attribute, count, type, normalized, GLsizei(stride), reinterpret_cast<const void*>(offset));
}
}  // namespace

uint32_t StreamVertex::Pack(const Color& color) {
  auto part = [](float value) { return uint32_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
  return part(color.R) | part(color.G) << 8 | part(color.B) << 16 | part(color.A) << 24;
}

static uint64_t s_storesMade = 0;

MeshStore::MeshStore() : Number(++s_storesMade) {
  Gl::Need();
  Gl::Held.Buffers += 2;
  glGenVertexArrays(1, &Arrays);
  glGenBuffers(1, &Vertices);
  glGenBuffers(1, &Indices);
  Gl::BindVertices(Arrays);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, Indices);
}

void MeshStore::Count(size_t vertexBytes, size_t indexBytes) {
  Gl::Holdings& held = Gl::Held;
  held.BufferBytes += vertexBytes + indexBytes - _bytes;
  _bytes = vertexBytes + indexBytes;
  ++held.Uploads;
  held.VertexUploads += vertexBytes > 0;
  held.VertexBytes += vertexBytes;
  held.IndexUploads += indexBytes > 0;
  held.IndexBytes += indexBytes;
}

MeshStore::~MeshStore() {
  Gl::Held.BufferBytes -= _bytes;
  Gl::Held.Buffers -= 2;
  Gl::DeleteVertices(Arrays);
  glDeleteBuffers(1, &Vertices);
  glDeleteBuffers(1, &Indices);
}

const MeshStore::Part& MeshStore::PartOf(const DrawItem& item, int form) const {
  return Parts[size_t(form * item.Shape->SubMeshCount() + item.SubMesh)];
}

void MeshStore::ReadInstances(GLuint buffer) {
  glBindBuffer(GL_ARRAY_BUFFER, buffer);
  for (int row = 0; row < 3; ++row) {
    if (!buffer) {
      glDisableVertexAttribArray(AtRow0 + row);
      continue;
    }
    Read(Attribute(AtRow0 + row), 4, GL_FLOAT, false, 3 * sizeof(Vec4), row * sizeof(Vec4));
    glVertexAttribDivisor(AtRow0 + row, 1);
  }
}

static void CountVertices(std::vector<MeshStore::Part>& parts, const std::vector<uint32_t>& indices, size_t count) {
  std::vector<size_t> lastUse(count);
  for (size_t i = 0; i < parts.size(); ++i)
    for (size_t k = parts[i].First; k < parts[i].First + size_t(parts[i].Count); ++k)
      if (std::exchange(lastUse[indices[k]], i + 1) != i + 1) ++parts[i].Vertices;
}

// Along the longest side: a camera glides past rooms.
static void SortTriangles(std::span<uint32_t> indices, const std::vector<Vec3>& places, Vec3 size) {
  const int side = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
  using Triangle = std::array<uint32_t, 3>;
  std::vector<std::pair<float, Triangle>> sorted;
  for (size_t i = 0; i + 3 <= indices.size(); i += 3) {
    const Triangle triangle{indices[i], indices[i + 1], indices[i + 2]};
    sorted.emplace_back(places[triangle[0]][side] + places[triangle[1]][side] + places[triangle[2]][side], triangle);
  }
  std::stable_sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
  for (size_t i = 0; i < sorted.size(); ++i) std::copy_n(sorted[i].second.begin(), 3, &indices[i * 3]);
}

static std::vector<MeshStore::Run> RunsOf(std::span<const uint32_t> indices, const std::vector<Vec3>& places) {
  constexpr size_t inOne = 450;
  std::vector<MeshStore::Run> runs;
  for (size_t first = 0; first < indices.size(); first += inOne) {
    const std::span<const uint32_t> run = indices.subspan(first, std::min(inOne, indices.size() - first));
    Bounds box{places[run[0]], {}};
    for (const uint32_t index : run) box.Include(places[index]);
    runs.push_back({GLsizei(run.size()), box});
  }
  return runs;
}

// The parts of its triangles that lie in each cell of a grid.
static std::vector<Bounds> CellsOf(std::span<const uint32_t> indices, const std::vector<Vec3>& places) {
  if (indices.empty()) return {};
  Bounds all{places[indices[0]], {}};
  for (const uint32_t index : indices) all.Include(places[index]);
  constexpr float cell = 0.25f;  // metres
  constexpr int mostCells = 48;  // along a side
  const glm::ivec3 count = glm::clamp(glm::ivec3(glm::ceil(all.Size() / cell)), glm::ivec3(1), glm::ivec3(mostCells));
  const Vec3 size = glm::max(all.Size() / Vec3(count), 1e-6f), from = all.Min();
  std::vector<std::optional<Bounds>> grid(size_t(count.x) * size_t(count.y) * size_t(count.z));
  for (size_t i = 0; i + 3 <= indices.size(); i += 3) {
    const Vec3 &a = places[indices[i]], &b = places[indices[i + 1]], &c = places[indices[i + 2]];
    const Vec3 low = glm::min(a, glm::min(b, c)), high = glm::max(a, glm::max(b, c));
    const auto cellAt = [&](Vec3 place) {
      return glm::clamp(glm::ivec3((place - from) / size), glm::ivec3(0), count - 1);
    };
    const glm::ivec3 first = cellAt(low), last = cellAt(high);
    for (int z = first.z; z <= last.z; ++z)
      for (int y = first.y; y <= last.y; ++y)
        for (int x = first.x; x <= last.x; ++x) {
          const Vec3 corner = from + Vec3(x, y, z) * size;
          const Vec3 start = glm::min(glm::max(low, corner), high),
                     end = glm::max(glm::min(high, corner + size), start);
          const Bounds part = Bounds::FromCorners(start, end);
          std::optional<Bounds>& known = grid[size_t((z * count.y + y) * count.x + x)];
          known ? known->Include(part) : void(known = part);
        }
  }
  std::vector<Bounds> cells;
  for (const std::optional<Bounds>& one : grid)
    if (one) cells.push_back(*one);
  return cells;
}

// Where the mesh itself has its colours and texture coordinates.
static void ReadLooks() {
  Read(AtTint, 4, GL_UNSIGNED_BYTE, true, sizeof(Vertex), offsetof(Vertex, Tint));
  Read(AtUv, 2, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, Uv));
}

PosedArrays::PosedArrays(const MeshStore& of) {
  glGenVertexArrays(1, &Arrays);
  glGenBuffers(1, &Vertices);
  Gl::BindVertices(Arrays);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, of.Indices);
  glBindBuffer(GL_ARRAY_BUFFER, of.Vertices);
  ReadLooks();
  glBindBuffer(GL_ARRAY_BUFFER, Vertices);
  Read(AtPosition, 3, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, Position));
  Read(AtNormal, 3, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, Normal));
}

PosedArrays::~PosedArrays() {
  Gl::DeleteVertices(Arrays);
  glDeleteBuffers(1, &Vertices);
}

void PosedArrays::Set(std::span<const Vertex> vertices) {
  glBindBuffer(GL_ARRAY_BUFFER, Vertices);
  // The software driver has read the old ones already; a new buffer would be cleared first.
  if (std::exchange(_bytes, vertices.size_bytes()) != vertices.size_bytes())
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(_bytes), nullptr, GL_STREAM_DRAW);
  glBufferSubData(GL_ARRAY_BUFFER, 0, GLsizeiptr(_bytes), vertices.data());
}

MeshStore& Mesh::Store() const {
  if (_isChanged) MakeStore();
  return *_store;
}

// Returns how many bytes they take.
static size_t StoreVertices(MeshStore& store, const Mesh& mesh, const std::vector<Vec3>& normals) {
  const std::vector<Vec3>& places = mesh.Vertices();
  const std::vector<Color>& colors = mesh.Colors();
  const std::vector<Vec2>&uvs = mesh.Uvs(0), &lightmapUvs = mesh.Uvs(1);
  const std::vector<BoneWeights>& weights = mesh.Weights();
  const size_t count = places.size();
  std::vector<Vertex> vertices(count);
  for (size_t i = 0; i < count; ++i)
    vertices[i] = {places[i], PackNormal(normals[i]), i < colors.size() ? StreamVertex::Pack(colors[i]) : ~0u,
                   i < uvs.size() ? uvs[i] : Vec2(0)};
  store.HasSkin = weights.size() == count && count > 0;
  store.HasLightmapUvs = lightmapUvs.size() == count && count > 0;
  const size_t skinAt = count * sizeof(Vertex), uvsAt = skinAt + (store.HasSkin ? count * sizeof(Skin) : 0);
  const size_t bytes = uvsAt + (store.HasLightmapUvs ? count * sizeof(Vec2) : 0);

  glBindBuffer(GL_ARRAY_BUFFER, store.Vertices);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(bytes), nullptr, GL_STATIC_DRAW);
  glBufferSubData(GL_ARRAY_BUFFER, 0, GLsizeiptr(skinAt), vertices.data());
  Read(AtPosition, 3, GL_FLOAT, false, sizeof(Vertex), offsetof(Vertex, Position));
  Read(AtNormal, 4, GL_INT_2_10_10_10_REV, true, sizeof(Vertex), offsetof(Vertex, Normal));
  ReadLooks();
  if (store.HasSkin && Gl::IsOnCpu())
    for (size_t i = 0; i < count; ++i)
      store.Skin.push_back({places[i], normals[i], weights[i].Weights, weights[i].Bones});
  if (store.HasSkin) {
    std::vector<Skin> skin(count);
    std::transform(weights.begin(), weights.end(), skin.begin(), PackSkin);
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(skinAt), GLsizeiptr(count * sizeof(Skin)), skin.data());
    Read(AtBones, 4, GL_UNSIGNED_BYTE, false, sizeof(Skin), skinAt + offsetof(Skin, Bones));
    Read(AtWeights, 4, GL_UNSIGNED_BYTE, true, sizeof(Skin), skinAt + offsetof(Skin, Weights));
  }
  if (store.HasLightmapUvs) {
    glBufferSubData(GL_ARRAY_BUFFER, GLintptr(uvsAt), GLsizeiptr(count * sizeof(Vec2)), lightmapUvs.data());
    Read(AtUv1, 2, GL_FLOAT, false, sizeof(Vec2), uvsAt);
  }
  return bytes;
}

// A camera sees only some runs of a room, and a shadow falls on some cells of what is large.
static void DivideLargeParts(MeshStore& store, const Mesh& mesh, std::vector<uint32_t>& indices) {
  constexpr float largeSize = 0.6f, roomSize = 3;  // metres
  const Vec3 size = mesh.LocalBounds().Size();
  if (store.HasSkin) return;
  for (size_t i = 0; i < size_t(mesh.SubMeshCount()); ++i) {
    MeshStore::Part& part = store.Parts[i];
    if (part.Shape != GL_TRIANGLES) continue;
    const std::span<uint32_t> own(indices.data() + part.First, size_t(part.Count));
    if (glm::length(size) > roomSize) {
      SortTriangles(own, mesh.Vertices(), size);
      part.Runs = RunsOf(own, mesh.Vertices());
    }
    if (Gl::IsOnCpu() && glm::length(size) > largeSize) part.Cells = CellsOf(own, mesh.Vertices());
  }
}

// Returns how many bytes they take.
static size_t StoreIndices(MeshStore& store, const std::vector<uint32_t>& indices, size_t vertices) {
  const bool isSmall = vertices < 65536;  // the highest index of each size restarts a strip
  store.IndexType = isSmall ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT;
  const size_t indexSize = isSmall ? 2 : 4;
  for (MeshStore::Part& part : store.Parts) part.First *= indexSize;
  if (isSmall) {
    std::vector<uint16_t> small(indices.begin(), indices.end());
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(small.size() * 2), small.data(), GL_STATIC_DRAW);
  } else {
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
  }
  return indices.size() * indexSize;
}

void Mesh::MakeStore() const {
  _isChanged = false;
  _store = std::make_unique<MeshStore>();
  MeshStore& store = *_store;
  const size_t count = _vertices.size();
  std::vector<Vec3> measured;
  if (_normals.size() != count) measured = MeasuredNormals();
  const size_t bytes = StoreVertices(store, *this, measured.empty() ? _normals : measured);

  std::vector<uint32_t> indices;
  for (const SubMesh& part : _subMeshes) {
    store.Parts.push_back({part.Shape == Topology::Lines ? GLenum(GL_LINES) : GLenum(GL_TRIANGLES), 0, indices.size()});
    for (int index : part.Indices) {
      size_t vertex = size_t(index + part.BaseVertex);
      indices.push_back(vertex < count ? uint32_t(vertex) : 0);
    }
    store.Parts.back().Count = GLsizei(part.Indices.size());
  }
  // The driver forgets vertices soon. Those of dolls, whose triangles lie as their modeller left them, it would work
  // out nearly twice; coarse forms are in order.
  if (store.HasSkin && Gl::IsOnCpu())
    for (const MeshStore::Part& part : store.Parts)
      if (part.Shape == GL_TRIANGLES)
        meshopt_optimizeVertexCache(indices.data() + part.First, indices.data() + part.First, size_t(part.Count),
                                    count);
  for (const CoarseForm& form : _forms)
    for (const std::vector<int>& part : form.SubMeshes) {
      store.Parts.push_back({GL_TRIANGLES, GLsizei(part.size()), indices.size()});
      indices.insert(indices.end(), part.begin(), part.end());
    }
  CountVertices(store.Parts, indices, count);
  DivideLargeParts(store, *this, indices);
  store.Count(bytes, StoreIndices(store, indices, count));
}

MeshStore& Mesh::BeginStream(std::span<const StreamVertex> vertices, const Bounds& bounds) {
  if (!_isStreamed) {
    _store = std::make_unique<MeshStore>();
    glBindBuffer(GL_ARRAY_BUFFER, _store->Vertices);
    Read(AtPosition, 3, GL_FLOAT, false, sizeof(StreamVertex), offsetof(StreamVertex, Position));
    Read(AtTint, 4, GL_UNSIGNED_BYTE, true, sizeof(StreamVertex), offsetof(StreamVertex, Tint));
    Read(AtUv, 2, GL_FLOAT, false, sizeof(StreamVertex), offsetof(StreamVertex, Uv));
    glVertexAttrib3f(AtNormal, 0, 0, -1);
    _vertices = {}, _normals = {}, _colors = {}, _weights = {};
  }
  _isStreamed = true, _isDropped = true, _isChanged = false;
  _vertexCount = int(vertices.size());
  _subMeshes.resize(1);
  _bounds = bounds;
  ++_version;
  Gl::BindVertices(_store->Arrays);
  glBindBuffer(GL_ARRAY_BUFFER, _store->Vertices);
  glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(vertices.size_bytes()), vertices.data(), GL_STREAM_DRAW);
  return *_store;
}

void Mesh::Stream(std::span<const StreamVertex> vertices, std::span<const uint16_t> indices, const Bounds& bounds) {
  MeshStore& store = BeginStream(vertices, bounds);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, store.Indices);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size_bytes()), indices.data(), GL_STREAM_DRAW);
  store.IndexType = GL_UNSIGNED_SHORT;
  store.Parts = {{GL_TRIANGLES, GLsizei(indices.size()), 0, _vertexCount}};
  store.Count(vertices.size_bytes(), indices.size_bytes());
}

// All quads have the same triangles: one buffer serves them, and grows with the longest list.
static GLuint QuadIndices(size_t quads) {
  static GLuint s_buffer = 0;
  static size_t s_quads = 0;
  if (!s_buffer) glGenBuffers(1, &s_buffer);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, s_buffer);
  if (quads <= s_quads) return s_buffer;
  s_quads = std::max(quads, std::max<size_t>(2 * s_quads, 256));
  std::vector<uint32_t> indices;
  indices.reserve(s_quads * 6);
  for (uint32_t corner = 0; corner < 4 * s_quads; corner += 4)
    for (uint32_t i : {0, 1, 2, 0, 2, 3}) indices.push_back(corner + i);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(indices.size() * 4), indices.data(), GL_STATIC_DRAW);
  return s_buffer;
}

void Mesh::StreamQuads(std::span<const StreamVertex> corners, const Bounds& bounds) {
  MeshStore& store = BeginStream(corners, bounds);
  QuadIndices(corners.size() / 4);
  store.IndexType = GL_UNSIGNED_INT;
  store.Parts = {{GL_TRIANGLES, GLsizei(corners.size() / 4 * 6), 0, _vertexCount}};
  store.Count(corners.size_bytes(), 0);
}
