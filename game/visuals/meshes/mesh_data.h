#pragma once
// A mesh as plain lists, and triangles of one by their places in such a list.
//
//   std::vector<int> indices = body->Data.GetAllIndices();
//   for (int first : shirt->Data.Indices) Hide(indices[first], indices[first + 1], indices[first + 2]);
#include <string>
#include <vector>

#include "assets/asset.h"
#include "object/maths.h"

struct MeshSubMeshData {
  int BaseVertexIndex = 0;
  std::vector<int> Indices;  // without the base vertex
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
};

struct PolygonIndexList {
  std::vector<int> Indices;  // each the first of three in MeshData::GetAllIndices
};

class MeshDataAsset : public Asset {
 public:
  MeshData Data;
};

class PolygonIndexListAsset : public Asset {
 public:
  PolygonIndexList Data;
};
