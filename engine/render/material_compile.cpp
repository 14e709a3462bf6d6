// Materials, checked against the properties of their shader:
//
//   { "shader": "surface", "values": { "_Color": "#C08040", "_MainTex": "textures/felt" }, "keywords": ["_WEAVE_ON"],
//     "tiling": { "_MainTex": [2, 2, 0, 0] } }
#include <algorithm>

#include "object/field_kinds.h"
#include "render/packed_assets.h"
#include "render/shader.h"
#include "tools/asset_compiler/checked_reader.h"

namespace {
constexpr const char *MaterialType = "Vantor.Engine.Material", *ShaderType = "Vantor.Engine.Shader";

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
    const std::optional<std::string_view> text = _file.TextOf(path);
    if (!text) return;
    const Handle<Shader> shader = MakeAsset<Shader>();
    shader->SetText(*text, path);
    for (Node::Entry& entry : *material.As<Node::Map>()) {
      const Inside inside(*this, entry.Key);
      if (entry.Key == MaterialKeys::Values) {
        CheckEach(entry.Value, *shader, &MaterialReader::CheckValue);
      } else if (entry.Key == MaterialKeys::Tiling) {
        CheckEach(entry.Value, *shader, &MaterialReader::CheckTiling);
      } else if (entry.Key == MaterialKeys::Keywords) {
        for (const Node& keyword : entry.Value.Items())
          if (std::find(shader->Keywords().begin(), shader->Keywords().end(), keyword.Text()) ==
              shader->Keywords().end())
            Unknown(keyword, "keyword", keyword.Text(), {shader->Keywords().begin(), shader->Keywords().end()});
      } else if (entry.Key != MaterialKeys::Shader && entry.Key != "id") {
        Complain(entry.Value, "a material has no such key");
      }
    }
  }

 private:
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

const SourceKind s_materials({.Suffix = ".material.json",
                              .Types = {MaterialType},
                              .Compile =
                                  [](SourceFile& file) {
                                    std::optional<Node> node = file.Authored();
                                    if (!node) return;
                                    MaterialReader reader(file);
                                    reader.Check(*node);
                                    file.Add(MaterialType, node->Pack(), std::move(reader.Held));
                                  },
                              .StatesId = true});

// Compiled here once plain and once with all its keywords, so that a mistake is told by the build.
void CompileShader(SourceFile& file) {
  try {
    const Handle<Shader> shader = MakeAsset<Shader>();
    shader->SetText(file.Text(), file.Path());
    shader->Compile(0);
    if (!shader->Keywords().empty()) shader->Compile((1u << shader->Keywords().size()) - 1);
  } catch (const FormatError& error) {  // "shaders/felt.shader:12: ..."
    std::string_view text = error.what();
    int line = 1;
    if (text.starts_with(file.Path() + ":")) {
      text.remove_prefix(file.Path().size() + 1);
      line = std::atoi(std::string(text).c_str());
      text.remove_prefix(std::min(text.find(' ') + 1, text.size()));
    }
    return file.Mistake(std::max(line, 1), std::string(text));
  }
  file.Add(ShaderType, {file.Data().begin(), file.Data().end()});
}

const SourceKind s_shaders({.Suffix = ".shader", .Types = {ShaderType}, .Compile = &CompileShader});
}  // namespace
