#pragma once
// Meshes: vertices and the triangles between them, in one or more sub-meshes.
//
//   Handle<Mesh> quad = MakeAsset<Mesh>("Quad");
//   quad->SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {1, 0, 0}});
//   quad->SetUvs(0, {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
//   quad->SetIndices(0, {0, 1, 2, 0, 2, 3});              // front faces wind clockwise
//
// The order of vertices, indices and sub-meshes never changes. What is drawn follows by itself.
#include <array>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "object/maths.h"

struct MeshStore;  // what the device keeps

enum class Topology { Triangles, Lines };

// What the device reads for each vertex of a shape that is rebuilt each frame.
struct StreamVertex {
  Vec3 Position;
  uint32_t Tint = ~0u;  // red in the lowest byte
  Vec2 Uv;
  static uint32_t Pack(const Color& color);  // clamped to 0...1
};

struct Morph {
  std::string Name;
  std::vector<int> Vertices;  // the ones that move
  std::vector<Vec3> Offsets;
};

struct BoneWeights {
  std::array<uint8_t, 4> Bones{};
  std::array<float, 4> Weights{};  // sum 1
};

// The same shape with fewer triangles between the same vertices, for where it is small in the picture.
struct CoarseForm {
  float Error = 0;                          // metres: how far it lies beside the true surface
  std::vector<std::vector<int>> SubMeshes;  // indices, base vertex added
};

struct MeshPart;

class Mesh : public Asset {
 public:
  Mesh();
  ~Mesh() override;
  Handle<Mesh> Copy() const;
  // The same vertices with only these of its triangles, all in the first sub-mesh; its coarse forms lose the others
  // too.
  Handle<Mesh> Part(std::vector<int> indices) const;

  // After Upload(true) reading is an InvalidOperationError.
  const std::vector<Vec3>& Vertices() const;
  const std::vector<Vec3>& Normals() const;         // empty: worked out from the triangles when drawn
  const std::vector<Color>& Colors() const;         // alpha is baked occlusion on lit surfaces
  const std::vector<Vec2>& Uvs(int channel) const;  // 0 to 7
  const std::vector<BoneWeights>& Weights() const;
  const std::vector<Mat4>& BindPoses() const;  // from the mesh into each bone's space
  const std::vector<Morph>& Morphs() const;
  int SubMeshCount() const { return int(_subMeshes.size()); }
  std::vector<int> Indices(int subMesh) const;  // as stored, base vertex not added
  int BaseVertex(int subMesh) const;
  int VertexCount() const { return _vertexCount; }
  bool IsReadable() const { return !_isDropped; }

  void SetVertices(std::vector<Vec3> vertices);
  void SetNormals(std::vector<Vec3> normals);
  void SetColors(std::vector<Color> colors);
  void SetUvs(int channel, std::vector<Vec2> uvs);
  void SetSkin(std::vector<BoneWeights> weights, std::vector<Mat4> bindPoses);
  void SetMorphs(std::vector<Morph> morphs);
  // One past the last adds a sub-mesh.
  void SetIndices(int subMesh, std::vector<int> indices, Topology topology = Topology::Triangles, int baseVertex = 0,
                  bool newBounds = true);
  void Clear();

  // Finest first. New triangles need new ones.
  const std::vector<CoarseForm>& Forms() const { return _forms; }
  void SetForms(std::vector<CoarseForm> forms);
  int FormFor(float error) const;  // the coarsest that errs no more: 0 is the mesh itself, 1 its first form

  Bounds LocalBounds() const { return _bounds; }
  void MeasureBounds();
  std::vector<Vec3> MeasuredNormals() const;
  // The box around what one bone moves, with every morph, in that bone's space.
  struct BoneBox {
    int Bone = 0;
    Bounds Box;
  };
  const std::vector<BoneBox>& BoneBoxes() const;

  void Upload(bool dropCopy);
  // Replaces everything at once, for shapes that are rebuilt each frame. Nothing can be read back.
  void Stream(std::span<const StreamVertex> vertices, std::span<const uint16_t> indices, const Bounds& bounds);

  void StreamQuads(std::span<const StreamVertex> corners, const Bounds& bounds);  // four each, clockwise

  // Merges the sub-meshes of all parts, in order. Bones follow one another: those of the second part's mesh come after
  // those of the first.
  static Handle<Mesh> Combine(std::span<const MeshPart> parts, bool keepSubMeshes);

  uint32_t Version() const { return _version; }  // another one after every change
  MeshStore& Store() const;                      // for what draws: ready

 private:
  struct SubMesh {
    std::vector<int> Indices;
    Topology Shape = Topology::Triangles;
    int BaseVertex = 0;
  };
  void NeedCopy() const;
  Handle<Mesh> CopyVertices() const;
  void Changed() { ++_version, _isChanged = true, _isStreamed = false, _boneBoxes.clear(); }
  void MakeStore() const;
  MeshStore& BeginStream(std::span<const StreamVertex> vertices, const Bounds& bounds);

  std::vector<Vec3> _vertices, _normals;
  std::vector<Color> _colors;
  std::array<std::vector<Vec2>, 8> _uvs;
  std::vector<BoneWeights> _weights;
  std::vector<Mat4> _bindPoses;
  std::vector<Morph> _morphs;
  std::vector<SubMesh> _subMeshes;
  std::vector<CoarseForm> _forms;
  Bounds _bounds;
  int _vertexCount = 0;
  uint32_t _version = 0;
  bool _isDropped = false, _isStreamed = false;
  mutable bool _isChanged = true;
  mutable std::vector<BoneBox> _boneBoxes;  // measured when first asked for
  mutable std::unique_ptr<MeshStore> _store;
};

struct MeshPart {
  Handle<Mesh> Source;
  int SubMesh = 0;
  Mat4 Pose{1};
};

// Spans -1 to 1 in x and y, in clip space: the whole target.
const Handle<Mesh>& FullScreenQuad();

// The box around a box that is moved, turned and scaled.
Bounds BoundsThrough(const Bounds& local, const Mat4& toWorld);
float LargestScale(const Mat4& toWorld);  // of any axis
