#pragma once
// Materials: a shader with values for its properties.
//
//   Handle<Material> paint = renderer->OwnMaterials()[0];
//   paint->Set("_Color", Color{1, 0.5f, 0.25f});
//   paint->Set("_MainTex", texture);                     // nullptr: the shader's own default
//   paint->SetKeyword("_CLIPPING_ON", true);
//
// While drawing, a value is looked up in the renderer's block, in the material if it was set there, in the globals
// (Shaders::SetGlobal), and in the shader's defaults.
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset.h"
#include "object/maths.h"
#include "render/models/shader_value.h"

class Fingerprint;
class Shader;

// Values that one renderer lays over its materials.
class PropertyBlock {
 public:
  void Set(NameHash property, const ShaderValue& value);
  void SetTiling(NameHash texture, Vec2 scale, Vec2 offset);
  void Remove(NameHash property);
  bool IsEmpty() const { return _entries.empty(); }

  const ShaderValue* Find(NameHash property) const;
  const Vec4* FindTiling(NameHash texture) const;
  void Describe(Fingerprint& into) const;  // with the contents of its textures
  template <class T>
  T Get(NameHash property) const {  // T() if it was not set
    const ShaderValue* value = Find(property);
    return value ? value->Get<T>() : T();
  }

 private:
  struct Entry {
    NameHash Property;
    std::optional<ShaderValue> Value;
    std::optional<Vec4> Tiling;
  };
  Entry& At(NameHash property);
  const Entry* FindEntry(NameHash property) const;
  std::vector<Entry> _entries;  // few: searched from end to end
};

class Material : public Asset {
 public:
  static Handle<Material> Make(Handle<Shader> shader, std::string name = {});
  static Handle<Material> Make(std::string_view shader);  // by the shader's name, which becomes the material's
  Handle<Material> Copy() const;

  const Handle<Shader>& GetShader() const { return _shader; }
  void SetShader(Handle<Shader> shader);  // all values and keywords stay
  bool Has(NameHash property) const;      // the shader declares it

  // Values that the shader does not declare are kept, and do nothing.
  void Set(NameHash property, const ShaderValue& value);
  template <class T>
  T Get(NameHash property) const {  // its own value, or the shader's default
    const ShaderValue* value = _values.Find(property);
    return value ? value->Get<T>() : Default(property).Get<T>();
  }
  // The texture is repeated `scale` times and moved by `offset`.
  void SetTiling(NameHash texture, Vec2 scale, Vec2 offset);
  Vec4 Tiling(NameHash texture) const;  // scale in x and y, offset in z and w

  void SetKeyword(std::string_view keyword, bool on);
  bool HasKeyword(std::string_view keyword) const;
  bool MovesVertices() const;  // they are drawn elsewhere than where a mesh has them

  const PropertyBlock& Values() const { return _values; }
  void Describe(Fingerprint& into) const;        // all that is its own
  uint32_t KeywordBits() const;                  // of the shader's keywords
  uint32_t Version() const { return _version; }  // another one after every change

 private:
  ShaderValue Default(NameHash property) const;

  Handle<Shader> _shader;
  PropertyBlock _values;
  std::vector<std::string> _keywords;
  mutable std::optional<uint32_t> _keywordBits;
  uint32_t _version = 0;
};
