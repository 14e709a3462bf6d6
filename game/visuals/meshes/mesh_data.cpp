#include "game/visuals/meshes/mesh_data.h"

#include "object/type.h"

TYPE(MeshSubMeshData, "Vantor.Meshes.MeshSubMeshData") {
  type.Field("BaseVertexIndex", &MeshSubMeshData::BaseVertexIndex);
  type.Field("Indices", &MeshSubMeshData::Indices);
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
TYPE(PolygonIndexList, "Vantor.Meshes.PolygonIndexList") { type.ShortForm("Indices", &PolygonIndexList::Indices); }
TYPE(MeshDataAsset, "Vantor.Meshes.Assets.MeshDataAsset") {
  type.Base<Asset>();
  type.Field("Data", &MeshDataAsset::Data);
}
TYPE(PolygonIndexListAsset, "Vantor.Meshes.Assets.PolygonIndexListAsset") {
  type.Base<Asset>();
  type.Field("Data", &PolygonIndexListAsset::Data);
}

std::vector<int> MeshData::GetAllIndices() const {
  std::vector<int> all;
  for (const MeshSubMeshData& subMesh : SubMeshes)
    all.insert(all.end(), subMesh.Indices.begin(), subMesh.Indices.end());
  return all;
}
