// Model files: a template with the model's objects, and as its parts the meshes, materials and pictures that lie
// inside. A slot takes the material of that name beside the file, then in materials/, else one made from what the model
// says.
#include <filesystem>
#include <future>
#include <nlohmann/json.hpp>

#include "loop/session.h"
#include "render/gltf_reader.h"
#include "render/models/coarse_forms.h"
#include "render/models/shader_compile.h"
#include "render/packed_assets.h"
#include "render/shader.h"
#include "tools/asset_compiler/model_text.h"
#include "tools/asset_compiler/source_kind.h"
#include "tools/asset_compiler/text_kinds.h"

namespace {
constexpr const char* MeshType = "Vantor.Engine.Mesh";

std::map<std::string, std::shared_ptr<const GltfModel>> s_models;  // read once for objects and parts
const SessionReset s_modelCompileReset([] { s_models.clear(); });

const GltfModel& ModelOf(const SourceFile& file) {
  std::shared_ptr<const GltfModel>& known = s_models[file.Path()];
  if (!known) known = std::make_shared<GltfModel>(ReadGltf(file.Data()));
  return *known;
}

std::string FolderOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

std::string AuthoredMaterial(const SourceFile& file, const std::string& name) {  // its key, or nothing
  for (const std::string& folder : {FolderOf(file.Path()), std::string("materials/")})
    if (file.HasFile(folder + name + ".material.json")) return folder + name;
  return {};
}

std::vector<DeclaredAsset> DeclareParts(SourceFile& file) {
  const nlohmann::json model = nlohmann::json::parse(ModelText(file.Data()), nullptr, false);
  std::vector<DeclaredAsset> parts;
  if (!model.is_object()) return parts;
  for (const auto& [list, type] : {std::pair("meshes", MeshType), {"materials", MaterialType}, {"images", TextureType}})
    for (const nlohmann::json& part : model.value(list, nlohmann::json::array())) {
      const std::string name = part.value("name", "");
      if (part.contains("uri") || (type == MaterialType && !AuthoredMaterial(file, name).empty())) continue;
      if (name.empty()) throw FormatError(std::string("One of its ") + list + " has no name");
      parts.push_back({type, name});
    }
  return parts;
}

// Whatever extends the model is compiled again when one of its slots finds another material.
std::vector<DeclaredAsset> DeclareObjects(SourceFile& file) {
  DeclareParts(file);
  return {{TemplateType, ""}};
}

Node Numbers(std::initializer_list<float> numbers) {
  Node::List list;
  for (const float number : numbers) list.emplace_back(double(number));
  return list;
}

// The model as authored objects, for templates that extend it.
class ObjectWriter {
 public:
  explicit ObjectWriter(const SourceFile& file) : _file(file), _model(ModelOf(file)) {}

  Node Write() const {
    std::vector<size_t> roots;
    for (size_t i = 0; i < _model.Nodes.size(); ++i)
      if (_model.Nodes[i].Parent < 0) roots.push_back(i);
    if (roots.size() == 1) return WriteNode(roots[0], 0);
    Node top = Node::Map();
    const std::string name = _file.Path().substr(FolderOf(_file.Path()).size());
    top.Set("name", name.substr(0, name.find('.')));
    top.Set("children", WriteChildren(-1, 0));
    return top;
  }

 private:
  Node WriteNode(size_t index, int depth) const {
    const GltfNode& from = _model.Nodes[index];
    Node node = Node::Map();
    node.Set("name", from.Name);
    const auto& [position, rotation, scale] = from.Local;
    if (position != Vec3(0)) node.Set("position", Numbers({position.x, position.y, position.z}));
    if (rotation != Quat()) node.Set("rotation", Numbers({rotation.x, rotation.y, rotation.z, rotation.w}));
    if (scale != Vec3(1)) node.Set("scale", Numbers({scale.x, scale.y, scale.z}));
    if (from.Mesh >= 0) {
      Node components = Node::Map();
      components.Set(from.Skin < 0 ? "MeshRenderer" : "SkinnedMeshRenderer", WriteRenderer(from, depth));
      node.Set("components", std::move(components));
    }
    Node children = WriteChildren(int(index), depth + 1);
    if (!children.Entries().empty()) node.Set("children", std::move(children));
    return node;
  }

  Node WriteChildren(int parent, int depth) const {
    Node children = Node::Map();
    for (size_t i = 0; i < _model.Nodes.size(); ++i) {
      if (_model.Nodes[i].Parent != parent) continue;
      children.Set(KeyOf(i), WriteNode(i, depth));
    }
    return children;
  }

  // Twins get a number; their name stays.
  std::string KeyOf(size_t index) const {
    const GltfNode& node = _model.Nodes[index];
    int twins = 0;
    for (size_t i = 0; i < index; ++i)
      twins += _model.Nodes[i].Parent == node.Parent && _model.Nodes[i].Name == node.Name;
    return twins == 0 ? node.Name : node.Name + "#" + std::to_string(twins + 1);
  }

  Node WriteRenderer(const GltfNode& node, int depth) const {
    const GltfMesh& mesh = _model.Meshes[size_t(node.Mesh)];
    Node renderer = Node::Map();
    renderer.Set("Mesh", _file.Key() + "#" + mesh.Shape->Name());
    Node::List materials;
    for (const int material : mesh.Materials) {
      const std::string name = material < 0 ? "" : _model.Materials[size_t(material)].Name;
      const std::string authored = name.empty() ? "" : AuthoredMaterial(_file, name);
      materials.push_back(name.empty() ? Node() : Node(authored.empty() ? _file.Key() + "#" + name : authored));
    }
    renderer.Set("Materials", std::move(materials));
    if (node.Skin < 0) return renderer;
    const GltfSkin& skin = _model.Skins[size_t(node.Skin)];
    Node::List bones;
    for (const int joint : skin.Joints) bones.emplace_back(PathTo(joint, depth));
    renderer.Set("Bones", std::move(bones));
    if (skin.Root >= 0) renderer.Set("RootBone", PathTo(skin.Root, depth));
    return renderer;
  }

  // From an object that many levels below the root.
  std::string PathTo(int target, int depth) const {
    std::string path;
    int at = target;
    for (; _model.Nodes[size_t(at)].Parent >= 0; at = _model.Nodes[size_t(at)].Parent)
      path = '/' + KeyOf(size_t(at)) + path;
    const int roots =
        int(std::count_if(_model.Nodes.begin(), _model.Nodes.end(), [](auto& node) { return node.Parent < 0; }));
    if (roots > 1) path = '/' + KeyOf(size_t(at)) + path;
    std::string up = ".";
    for (int i = 0; i < depth; ++i) up += "/..";
    return up + path;
  }

  const SourceFile& _file;
  const GltfModel& _model;
};

std::optional<Node> ObjectsOf(SourceFile& file) { return ObjectWriter(file).Write(); }

// Meshes, pictures, and the materials that nobody has authored.
class PartCompiler {
 public:
  explicit PartCompiler(SourceFile& file) : _file(file), _model(ModelOf(file)) {}

  void Run() {
    std::vector<std::future<std::vector<CoarseForm>>> forms;  // on other threads, while this one is at the pictures
    for (const GltfMesh& mesh : _model.Meshes)
      forms.push_back(std::async(std::launch::async, [shape = mesh.Shape.Get()] { return MakeCoarseForms(*shape); }));
    for (const GltfPicture& picture : _model.Pictures) _textures.push_back(AddPicture(picture));
    for (const GltfMaterial& material : _model.Materials)
      if (AuthoredMaterial(_file, material.Name).empty()) AddMaterial(material);
    for (size_t i = 0; i < forms.size(); ++i) {
      Mesh& shape = *_model.Meshes[i].Shape;
      shape.SetForms(forms[i].get());
      _file.Add(MeshType, PackMesh(shape), {}, shape.Name());
    }
  }

 private:
  struct UsedTexture {
    Handle<Texture> StandIn;  // what it is known by while a material is made
    AssetIdentity Identity;
  };

  UsedTexture AddPicture(const GltfPicture& picture) {
    UsedTexture used{MakeAsset<Texture>(picture.Name), {}};
    if (picture.File.empty()) {
      used.Identity = _file.Own(TextureType, picture.Name);
      std::optional<Picture> decoded = DecodePicture(picture.Data);
      if (!decoded) throw FormatError("Its picture " + picture.Name + " cannot be read");
      _file.Add(TextureType, PackTexture(std::move(*decoded), {}), {}, picture.Name);
      return used;
    }
    const std::filesystem::path path = FolderOf(_file.Path()) + picture.File;
    const std::string key = path.lexically_normal().replace_extension().string();
    const auto found = _file.Find(key, [](const TypeInfo& type) { return type.Is<Texture>(); });
    if (!found) throw FormatError("It shows a picture that is not there: " + key);
    used.Identity = *found;
    return used;
  }

  void AddMaterial(const GltfMaterial& from) {
    const Handle<Material> made = MakeMaterial(from, [&](int picture) { return _textures[size_t(picture)].StandIn; });
    const Shader& shader = *made->GetShader();
    std::vector<AssetIdentity> held;
    const auto hold = [&](const AssetIdentity& identity) {
      held.push_back(identity);
      return '#' + std::to_string(held.size() - 1);
    };
    Node node = Node::Map(), values = Node::Map(), tiling = Node::Map();
    Node::List keywords;
    const auto shaderFile =
        _file.Find("shaders/" + shader.Name(), [](const TypeInfo& type) { return type.Is<Shader>(); });
    if (!shaderFile) throw FormatError("There is no shader " + shader.Name());
    if (const Handle<Shader> source = ReadShader(_file, "shaders/" + shader.Name() + ".shader"))
      CompileKeywords(_file, *source, made->KeywordBits());
    node.Set(MaterialKeys::Shader, hold(*shaderFile));
    for (const ShaderProperty& property : shader.Properties()) {
      const ShaderValue* value = made->Values().Find(property.Hash);
      if (!value) continue;
      if (property.Kind == ShaderPropertyKind::Float) {
        values.Set(property.Name, double(value->Get<float>()));
      } else if (property.Kind != ShaderPropertyKind::Texture) {
        const Vec4 parts = value->Get<Vec4>();
        values.Set(property.Name, Numbers({parts.x, parts.y, parts.z, parts.w}));
      } else {
        for (const UsedTexture& texture : _textures)
          if (texture.StandIn == value->Get<Handle<Texture>>()) values.Set(property.Name, hold(texture.Identity));
        const Vec4 place = made->Tiling(property.Hash);
        if (place != Vec4(1, 1, 0, 0)) tiling.Set(property.Name, Numbers({place.x, place.y, place.z, place.w}));
      }
    }
    for (const std::string& keyword : shader.Keywords())
      if (made->HasKeyword(keyword)) keywords.emplace_back(keyword);
    node.Set(MaterialKeys::Values, std::move(values));
    node.Set(MaterialKeys::Tiling, std::move(tiling));
    node.Set(MaterialKeys::Keywords, std::move(keywords));
    _file.Add(MaterialType, node.Pack(), std::move(held), from.Name);
  }

  SourceFile& _file;
  const GltfModel& _model;
  std::vector<UsedTexture> _textures;
};

Handle<Asset> ShowPart(const SourceFile& file, const std::string& part) {
  for (const GltfMesh& mesh : ModelOf(file).Meshes)
    if (mesh.Shape->Name() == part) return mesh.Shape;
  return {};
}

// Two kinds, so that a changed component does not pack all pictures again.
const SourceKind s_objects({.Suffix = ".glb",
                            .Types = {TemplateType},
                            .Declare = &DeclareObjects,
                            .Compile = &CompileTemplate,
                            .HasFullPath = true,
                            .AsObject = &ObjectsOf});
const SourceKind s_partsOfModels({.Suffix = ".glb",
                                  .Types = {},
                                  .Declare = &DeclareParts,
                                  .Compile = [](SourceFile& file) { PartCompiler(file).Run(); },
                                  .HasFullPath = true,
                                  .AsAsset = &ShowPart,
                                  .IsMedia = true});
}  // namespace
