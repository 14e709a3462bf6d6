#include "render/loose_model.h"

#include <filesystem>
#include <map>

#include "data/files.h"
#include "loop/session.h"
#include "object/error.h"
#include "render/gltf_reader.h"
#include "render/models/coarse_forms.h"
#include "scene/object_tree.h"

namespace fs = std::filesystem;

namespace {
std::map<std::string, Handle<Texture>> s_shared;  // pictures that many models use
const EnginePart s_looseModelPart(
    PartOrder::Looks, [] {}, [] { s_shared.clear(); });

Bytes ReadAll(const std::string& path) {
  std::optional<Bytes> data = Files::Read(path);
  if (!data) throw FileNotFoundError("There is no file " + path);
  return *data;
}

Handle<Texture> LoadTexture(const GltfPicture& picture, const fs::path& folder) {
  std::string file = picture.File.empty() ? std::string() : (folder / picture.File).lexically_normal().string();
  if (auto known = s_shared.find(file); !file.empty() && known != s_shared.end()) return known->second;
  std::optional<Picture> decoded = DecodePicture(file.empty() ? picture.Data : ReadAll(file));
  if (!decoded) throw FormatError("Not a readable picture: " + picture.Name);
  Handle<Texture> texture = Texture::Make(1, 1, true);
  texture->SetName(picture.Name);
  texture->SetPicture(*decoded);
  if (!file.empty()) s_shared[file] = texture;
  return texture;
}
}  // namespace

SceneObject& LoadLooseModel(const std::string& file) {
  GltfModel model = ReadGltf(ReadAll(file));
  for (const GltfMesh& mesh : model.Meshes) mesh.Shape->SetForms(MakeCoarseForms(*mesh.Shape));
  fs::path path(file);
  std::vector<Handle<Material>> materials;
  for (const GltfMaterial& material : model.Materials)
    materials.push_back(MakeMaterial(
        material, [&](int picture) { return LoadTexture(model.Pictures[size_t(picture)], path.parent_path()); }));
  return ObjectTree::Plant(BuildTree(model, materials, path.stem().string()), {});
}
