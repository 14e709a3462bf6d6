// Snapshots of meshes, and the triangles that garments hide.
#include <map>

#include "authored/node_text.h"
#include "game/visuals/meshes/mesh_data.h"
#include "render/gltf_reader.h"
#include "tools/asset_compiler/model_text.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr const char *SnapshotType = "Vantor.Meshes.Assets.MeshDataAsset",
                     *PolygonsType = "Vantor.Meshes.Assets.PolygonIndexListAsset";
// Bounds the end of a range, so a mistyped number cannot fill the set without limit, and three
// times a triangle still fits an int.
constexpr int64_t MostTriangles = 1 << 20;

// Each point becomes a list of its own: two numbers for a Vec2, three for a Vec3.
template <class V>
Node Points(const std::vector<V>& points) {
  Node::List list;
  for (const V& point : points) {
    Node::List numbers;
    for (int i = 0; i < V::length(); ++i) numbers.emplace_back(double(point[i]));
    list.emplace_back(std::move(numbers));
  }
  return list;
}

// The keys must match the fields named in mesh_data.cpp. Topology is not written, since a copy
// from a Mesh has only the default.
Node Snapshot(const Mesh& mesh) {
  MeshData data;
  data.CopyVerticesFrom(mesh), data.CopySubMeshesFrom(mesh), data.CopyUVsFrom(mesh);
  Node::List subMeshes, uvs;
  for (const MeshSubMeshData& part : data.SubMeshes) {
    Node::List indices;
    for (const int index : part.Indices) indices.emplace_back(int64_t(index));
    subMeshes.emplace_back(Node::Map{{"BaseVertexIndex", int64_t(part.BaseVertexIndex)}, {"Indices", indices}});
  }
  for (const MeshUvData& uv : data.Uvs)
    uvs.emplace_back(Node::Map{{"ChannelIndex", int64_t(uv.ChannelIndex)}, {"Coordinates", Points(uv.Coordinates)}});
  return Node::Map{{"ID", mesh.Name()}, {"SubMeshes", subMeshes}, {"Uvs", uvs}, {"Vertices", Points(data.Vertices)}};
}

void CompileSnapshot(SourceFile& file) {
  const std::optional<Node> text = file.Authored();
  if (!text) return;
  // A foreign key is reported, but the rest is still compiled, so one run can show several
  // mistakes.
  for (const Node::Entry& entry : text->Entries())
    if (entry.Key != "Mesh" && entry.Key != "id") file.Mistake(entry.Value, entry.Key + ": a snapshot has no such key");
  const Node* key = text->Find("Mesh");
  if (!key) return file.Mistake(*text, "a snapshot needs a \"Mesh\"");
  // "body.glb#Torso" names the mesh Torso in body.glb. Without the mark no file is read and the
  // mistake at the end is reported.
  const size_t mark = key->Text().find('#');
  // The first mesh of that name wins, and the return inside the loops skips the mistake below. An
  // unreadable file and an unknown name both end there.
  if (const auto data =
          mark == std::string::npos ? std::nullopt : file.TextOf(std::string(key->Text().substr(0, mark))))
    for (const GltfModel model = ReadGltf(AsBytes(*data)); const GltfMesh& mesh : model.Meshes)
      if (mesh.Shape->Name() == key->Text().substr(mark + 1))
        return file.Add(SnapshotType, Node(Node::Map{{"Data", Snapshot(*mesh.Shape)}}).Pack());
  file.Mistake(*key, "Mesh: there is no mesh " + key->Shown());
}

const SourceKind s_snapshots(
    {.Suffix = ".snapshot.json", .Types = {SnapshotType}, .Compile = &CompileSnapshot, .StatesId = true});

// A node's extras: "hides": { "Body": [[first, end], ...] }, which may itself be written as a text. By part.
std::map<std::string, std::set<int64_t>> HiddenTriangles(const SourceFile& file) {
  // Sorted by part, with each part once, so declaring and compiling go through the same parts in
  // the same order.
  std::map<std::string, std::set<int64_t>> hidden;
  // A quick search of the text spares models without the word from being parsed.
  if (ModelText(file.Data()).find("\"hides\"") == std::string_view::npos) return hidden;
  // Collects what the parser complains about; nothing here passes it on.
  Mistakes unread;
  const Node model = ParseAuthored(ModelText(file.Data()), file.Path(), unread).value_or(Node());
  const Node* nodes = model.Find("nodes");
  for (const Node& node : nodes ? nodes->Items() : Node::List()) {
    const Node* extras = node.Find("extras");
    const Node* written = extras ? extras->Find("hides") : nullptr;
    if (!written) continue;
    // A text is parsed once more. If that fails the node is empty, and the check for a map below
    // throws.
    const Node hides =
        written->As<std::string>() ? ParseAuthored(written->Text(), file.Path(), unread).value_or(Node()) : *written;
    if (!hides.As<Node::Map>()) throw FormatError("hides: expected { mesh: [[first, end], ...] }");
    for (const Node::Entry& mesh : hides.Entries()) {
      // Several nodes that hide parts of the same mesh share one set: "Body" becomes the part
      // "hides_Body". The entry is made even if no ranges follow, so an empty part is declared as
      // well.
      std::set<int64_t>& triangles = hidden["hides_" + mesh.Key];
      for (const Node& range : mesh.Value.Items()) {
        const Node::List& ends = range.Items();
        // The end is only looked at once the first is a whole number, so a null end stands for a
        // wrong count as well as a wrong type.
        const int64_t *first = ends.size() == 2 ? ends[0].As<int64_t>() : nullptr,
                      *end = first ? ends[1].As<int64_t>() : nullptr;
        if (!end || *first < 0 || *end < *first || *end > MostTriangles)
          throw FormatError("hides." + mesh.Key + ": expected ranges of triangles, [first, end]");
        // The end is not included: [2, 5] hides 2, 3 and 4. Ranges that overlap merge in the set.
        for (int64_t triangle = *first; triangle < *end; ++triangle) triangles.insert(triangle);
      }
    }
  }
  return hidden;
}

// Reads the same triangles as CompileHidden, so what is declared here is what gets added there.
std::vector<DeclaredAsset> DeclareHidden(SourceFile& file) {
  std::vector<DeclaredAsset> lists;
  for (const auto& [part, triangles] : HiddenTriangles(file)) lists.push_back({PolygonsType, part});
  return lists;
}

void CompileHidden(SourceFile& file) {
  for (const auto& [part, triangles] : HiddenTriangles(file)) {
    Node::List offsets;
    // From the number of a triangle to the place of its first index, which RemovePolygons expects:
    // triangle 4 becomes 12.
    for (const int64_t triangle : triangles) offsets.emplace_back(3 * triangle);
    file.Add(PolygonsType, Node(Node::Map{{"Data", std::move(offsets)}}).Pack(), {}, part);
  }
}

const SourceKind s_hidden(
    {.Suffix = ".glb", .Types = {}, .Declare = &DeclareHidden, .Compile = &CompileHidden, .HasFullPath = true});
}  // namespace
