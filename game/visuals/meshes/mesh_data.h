#pragma once
// A mesh as plain lists, and triangles of one by their places in such a list.
//
//   std::vector<int> indices = body->Data.GetAllIndices();
//   for (int first : shirt->Data.Indices) Hide(indices[first], indices[first + 1], indices[first + 2]);
#include <string>
#include <vector>

#include "assets/asset.h"
#include "object/maths.h"
#include "render/mesh.h"

struct MeshSubMeshData {
  int BaseVertexIndex = 0;
  std::vector<int> Indices;                     // without the base vertex
  ::Topology Topology = ::Topology::Triangles;  // of what CopyTo writes; meshes do not tell theirs
};

struct MeshUvData {
  int ChannelIndex = 0;
  std::vector<Vec2> Coordinates;  // empty for a channel that the mesh lacks
};

struct MeshData {
  std::string ID;
  std::vector<MeshSubMeshData> SubMeshes;
  std::vector<MeshUvData> Uvs;
  std::vector<Vec3> Vertices;

  std::vector<int> GetAllIndices() const;  // of all sub-meshes, in order

  void CopyVerticesFrom(const Mesh& mesh);
  void CopySubMeshesFrom(const Mesh& mesh);
  // Of a mesh whose vertices stand elsewhere: index i becomes vertexRemap[i].
  void CopySubMeshesFrom(const MeshData& meshData, const std::vector<int>& vertexRemap);
  void CopyUVsFrom(const Mesh& mesh);  // always 8 channels
  void CopyTo(Mesh& mesh) const;       // what is empty here stays there
};

struct PolygonIndexList {
  std::vector<int> Indices;  // each the first of three in MeshData::GetAllIndices
};

// Takes these triangles out of such a list.
void RemovePolygons(std::vector<int>& indices, const std::vector<const PolygonIndexList*>& lists);

class MeshDataAsset : public Asset {
 public:
  MeshData Data;
};

class PolygonIndexListAsset : public Asset {
 public:
  PolygonIndexList Data;
};
