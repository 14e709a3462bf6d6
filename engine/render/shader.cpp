#include "render/shader.h"

#include <filesystem>
#include <fstream>
#include <map>
#include <sstream>

#include "assets/assets.h"
#include "loop/session.h"
#include "object/log.h"
#include "render/models/shader_programs.h"
#include "render/models/shader_reader.h"
#include "render/processor/fingerprint.h"

template <class T>
T ShaderValue::Get() const {
  if constexpr (std::is_same_v<T, Color>) {
    const Vec4* v = std::get_if<Vec4>(&Held);
    return v ? Color{v->x, v->y, v->z, v->w} : Color{0, 0, 0, 0};
  } else {
    const T* held = std::get_if<T>(&Held);
    return held ? *held : T();
  }
}
template float ShaderValue::Get() const;
template Vec4 ShaderValue::Get() const;
template Color ShaderValue::Get() const;
template Handle<Texture> ShaderValue::Get() const;

void ShaderValue::Describe(Fingerprint& into) const {
  into << uint8_t(Held.index());
  if (const Handle<Texture>* texture = std::get_if<Handle<Texture>>(&Held)) {
    if (*texture) (*texture)->Describe(into);
  } else if (const float* number = std::get_if<float>(&Held)) {
    into << *number;
  } else {
    into << std::get<Vec4>(Held);
  }
}

Shader::Shader() : _programs(std::make_unique<ShaderPrograms>()) {}
Shader::~Shader() = default;

void Shader::SetText(std::string_view text, std::string_view file) {
  ShaderReader::Read(*this, text, file);
  _programs = std::make_unique<ShaderPrograms>();
}

const ShaderProperty* Shader::Find(NameHash property) const {
  for (const ShaderProperty& known : _properties)
    if (known.Hash == property) return &known;
  return nullptr;
}

void Shader::Compile(uint32_t keywords) { _programs->Of(*this, keywords, 0); }

namespace {
std::map<std::string, Handle<Shader>, std::less<>> s_loadedShaders;
struct GlobalValue {
  NameHash Property;
  ShaderValue Value;
};
std::vector<GlobalValue> s_globals;
uint32_t s_globalsVersion = 0;

const EnginePart s_shaderPart(
    PartOrder::Looks, [] {}, [] { s_loadedShaders.clear(), s_globals.clear(), ++s_globalsVersion; });

// For programs without packed assets, such as the asset compiler: the library as it lies in the source tree, seen from
// there or from any folder below it.
std::optional<std::string> ReadLibrary(std::string_view name) {
  namespace fs = std::filesystem;
  std::error_code error;
  for (fs::path folder = fs::current_path(error); !folder.empty(); folder = folder.parent_path()) {
    std::ifstream file(folder / "assets/shaders" / (std::string(name) + ".shader"), std::ios::binary);
    if (file) return std::string(std::istreambuf_iterator<char>(file), {});
    if (folder == folder.root_path()) break;
  }
  return {};
}
}  // namespace

Handle<Shader> Shaders::Find(std::string_view name) {
  if (auto known = s_loadedShaders.find(name); known != s_loadedShaders.end()) return known->second;
  Handle<Shader> found = Packaged::Find<Shader>("shaders/" + std::string(name));
  if (!found) {
    if (std::optional<std::string> text = ReadLibrary(name)) {
      found = MakeAsset<Shader>(std::string(name));
      found->SetText(*text, "assets/shaders/" + std::string(name) + ".shader");
    } else {
      Log::Warning("There is no shader \"" + std::string(name) + "\"");
    }
  }
  return s_loadedShaders[std::string(name)] = found;
}

void Shaders::SetGlobal(NameHash property, const ShaderValue& value) {
  ++s_globalsVersion;
  for (GlobalValue& known : s_globals) {
    if (known.Property != property) continue;
    known.Value = value;
    return;
  }
  s_globals.push_back({property, value});
}

const ShaderValue* Shaders::Global(NameHash property) {
  for (const GlobalValue& known : s_globals)
    if (known.Property == property) return &known.Value;
  return nullptr;
}

void Shaders::RemoveGlobal(NameHash property) {
  ++s_globalsVersion;
  std::erase_if(s_globals, [&](const GlobalValue& known) { return known.Property == property; });
}

void Shaders::DescribeGlobals(Fingerprint& into) {
  for (const GlobalValue& known : s_globals) {
    into << known.Property;
    known.Value.Describe(into);
  }
}

uint32_t Shaders::GlobalsVersion() { return s_globalsVersion; }
