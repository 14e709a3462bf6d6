/*
 * Copies meshes into plain lists and back, and cuts chosen triangles out of an index list. The
 * TYPE blocks name the fields under which these lists are stored in assets. GetAllIndices joins
 * the sub-meshes into the one list whose places a PolygonIndexList refers to, and RemovePolygons
 * takes those places out of it.
 */
#include "game/visuals/meshes/mesh_data.h"

#include <algorithm>

#include "object/type.h"

TYPE(MeshSubMeshData, "Vantor.Meshes.MeshSubMeshData") {
  type.Field("BaseVertexIndex", &MeshSubMeshData::BaseVertexIndex);
  type.Field("Indices", &MeshSubMeshData::Indices);
  type.Field("Topology", &MeshSubMeshData::Topology);
}
TYPE(MeshUvData, "Vantor.Meshes.MeshUvData") {
  type.Field("ChannelIndex", &MeshUvData::ChannelIndex);
  type.Field("Coordinates", &MeshUvData::Coordinates);
}
TYPE(MeshData, "Vantor.Meshes.MeshData") {
  type.Field("ID", &MeshData::ID);
  type.Field("SubMeshes", &MeshData::SubMeshes);
  type.Field("Uvs", &MeshData::Uvs);
  type.Field("Vertices", &MeshData::Vertices);
}
// The short form lets the bare list stand for the whole object, which is how CompileHidden writes
// it.
TYPE(PolygonIndexList, "Vantor.Meshes.PolygonIndexList") { type.ShortForm("Indices", &PolygonIndexList::Indices); }
TYPE(MeshDataAsset, "Vantor.Meshes.Assets.MeshDataAsset") {
  type.Base<Asset>();
  type.Field("Data", &MeshDataAsset::Data);
}
TYPE(PolygonIndexListAsset, "Vantor.Meshes.Assets.PolygonIndexListAsset") {
  type.Base<Asset>();
  type.Field("Data", &PolygonIndexListAsset::Data);
}

// Base vertices are not added, so an index still counts from the base of its own sub-mesh.
std::vector<int> MeshData::GetAllIndices() const {
  std::vector<int> all;
  for (const MeshSubMeshData& subMesh : SubMeshes)
    all.insert(all.end(), subMesh.Indices.begin(), subMesh.Indices.end());
  return all;
}

void MeshData::CopyVerticesFrom(const Mesh& mesh) { Vertices = mesh.Vertices(); }

void MeshData::CopySubMeshesFrom(const Mesh& mesh) {
  SubMeshes.clear();
  for (int i = 0; i < mesh.SubMeshCount(); ++i) SubMeshes.push_back({mesh.BaseVertex(i), mesh.Indices(i)});
}

// Works on a copy: meshData may be this object itself, and an index outside vertexRemap throws
// before SubMeshes has changed.
void MeshData::CopySubMeshesFrom(const MeshData& meshData, const std::vector<int>& vertexRemap) {
  std::vector<MeshSubMeshData> copies = meshData.SubMeshes;
  for (MeshSubMeshData& copy : copies)
    for (int& index : copy.Indices) index = vertexRemap.at(size_t(index));
  SubMeshes = std::move(copies);
}

void MeshData::CopyUVsFrom(const Mesh& mesh) {
  Uvs.clear();
  for (int i = 0; i < 8; ++i) Uvs.push_back({i, mesh.Uvs(i)});
}

void MeshData::CopyTo(Mesh& mesh) const {
  if (!Vertices.empty()) mesh.SetVertices(Vertices);
  for (size_t i = 0; i < SubMeshes.size(); ++i)
    mesh.SetIndices(int(i), SubMeshes[i].Indices, SubMeshes[i].Topology, SubMeshes[i].BaseVertexIndex);
  // The place in Uvs decides the channel; ChannelIndex is not read.
  for (size_t i = 0; i < Uvs.size(); ++i) mesh.SetUvs(int(i), Uvs[i].Coordinates);
}

void RemovePolygons(std::vector<int>& indices, const std::vector<const PolygonIndexList*>& lists) {
  constexpr char Kept = 0, Removed = 1;
  // One or two indices left over after the last whole triangle are dropped by the final erase.
  const size_t count = indices.size() / 3;
  std::string triangles(count, Kept);  // a text finds its letters many times as fast as a loop
  char* const marks = triangles.data();
  // Place 7 marks triangle 2. A negative place becomes huge as an unsigned number and is ignored
  // like one past the end; duplicates merely mark again.
  for (const PolygonIndexList* list : lists)
    for (const int first : list->Indices)
      if (const uint32_t triangle = uint32_t(first) / 3; triangle < count) marks[triangle] = Removed;

  auto end = indices.begin();
  // Moves whole runs of kept triangles forward. With marks 0 1 1 0 it copies triangle 0, goes on
  // at 3 and copies that behind it. A search that finds nothing gives npos, which is cut to count
  // or ends the loop.
  for (size_t from = 0; from < count;) {
    const size_t to = std::min(triangles.find(Removed, from), count);
    end = std::copy(indices.begin() + ptrdiff_t(3 * from), indices.begin() + ptrdiff_t(3 * to), end);
    from = triangles.find(Kept, to);
  }
  indices.erase(end, indices.end());
}
