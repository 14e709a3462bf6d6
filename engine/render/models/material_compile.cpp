// Materials, checked against the properties of their shader:
//
//   { "shader": "surface", "values": { "_Color": "#C08040", "_MainTex": "textures/felt" }, "keywords": ["_WEAVE_ON"],
//     "tiling": { "_MainTex": [2, 2, 0, 0] } }
#include <algorithm>

#include "object/field_kinds.h"
#include "render/models/shader_compile.h"
#include "render/packed_assets.h"
#include "render/shader.h"
#include "tools/asset_compiler/checked_reader.h"

namespace {
bool IsShader(const TypeInfo& type) { return type.Is<Shader>(); }
bool IsTexture(const TypeInfo& type) { return type.Is<Texture>(); }

class MaterialReader : public CheckedReader {
 public:
  explicit MaterialReader(SourceFile& file) : CheckedReader(file), _file(file) {}

  void Check(Node& material) {
    Node* name = material.Find(MaterialKeys::Shader);
    if (!name || !name->As<std::string>()) return Unfit(name ? *name : material, "\"shader\": the name of one");
    if (name->Text().find('/') == std::string_view::npos) {
      Node key("shaders/" + std::string(name->Text()));
      key.SetPlace(*name);
      *name = std::move(key);
    }
    const std::string path = std::string(name->Text()) + ".shader";
    Hold(*name, "a Shader", &IsShader);
    const Handle<Shader> shader = ReadShader(_file, path);
    if (!shader) return;
    for (Node::Entry& entry : *material.As<Node::Map>()) {
      const Inside inside(*this, entry.Key);
      if (entry.Key == MaterialKeys::Values) {
        CheckEach(entry.Value, *shader, &MaterialReader::CheckValue);
      } else if (entry.Key == MaterialKeys::Tiling) {
        CheckEach(entry.Value, *shader, &MaterialReader::CheckTiling);
      } else if (entry.Key == MaterialKeys::Keywords) {
        CheckKeywords(entry.Value, *shader);
      } else if (entry.Key != MaterialKeys::Shader && entry.Key != "id") {
        Complain(entry.Value, "a material has no such key");
      }
    }
  }

 private:
  void CheckKeywords(const Node& keywords, Shader& shader) {
    if (!keywords.As<Node::List>()) return Unfit(keywords, "a list of keywords");
    const std::vector<std::string>& known = shader.Keywords();
    uint32_t bits = 0;
    for (const Node& keyword : keywords.Items()) {
      const auto found = std::find(known.begin(), known.end(), keyword.Text());
      if (found == known.end()) {
        Unknown(keyword, "keyword", keyword.Text(), {known.begin(), known.end()});
      } else {
        bits |= 1u << (found - known.begin());
      }
    }
    CompileKeywords(_file, shader, bits);
  }

  void CheckEach(Node& values, const Shader& shader, void (MaterialReader::*check)(Node&, const ShaderProperty&)) {
    if (!values.As<Node::Map>()) return Unfit(values, "{ property: value, ... }");
    for (Node::Entry& entry : *values.As<Node::Map>()) {
      const Inside inside(*this, entry.Key);
      if (const ShaderProperty* property = shader.Find(NameHash(entry.Key))) {
        (this->*check)(entry.Value, *property);
        continue;
      }
      std::vector<std::string_view> known;
      for (const ShaderProperty& other : shader.Properties()) known.push_back(other.Name);
      Unknown(entry.Value, "property", entry.Key, known);
    }
  }

  void CheckValue(Node& value, const ShaderProperty& property) {
    switch (property.Kind) {
      case ShaderPropertyKind::Texture:
        if (value.IsNull()) return;
        if (!value.As<std::string>()) return Unfit(value, "a Texture");
        return Hold(value, "a Texture", &IsTexture);
      case ShaderPropertyKind::Float:
        if (!value.Number()) Unfit(value, "a number");
        return;
      default: {
        Color color;
        Read(value, KindOf<Color>(), &color);
        value = Node::List{double(color.R), double(color.G), double(color.B), double(color.A)};
      }
    }
  }

  void CheckTiling(Node& value, const ShaderProperty& property) {
    if (property.Kind != ShaderPropertyKind::Texture) Complain(value, "it is no texture");
    Vec4 tiling;
    Read(value, KindOf<Vec4>(), &tiling);
  }

  SourceFile& _file;
};

void CompileMaterial(SourceFile& file) {
  std::optional<Node> node = file.Authored();
  if (!node) return;
  MaterialReader reader(file);
  reader.Check(*node);
  file.Add(MaterialType, node->Pack(), std::move(reader.Held));
}

const SourceKind s_materials(
    {.Suffix = ".material.json", .Types = {MaterialType}, .Compile = &CompileMaterial, .StatesId = true});
}  // namespace
