// Shaders are packed as their text. The build compiles them, so that it tells their mistakes: each one plain and with
// all its keywords, and with every set of keywords that a material switches on.
#include "render/models/shader_compile.h"

#include <charconv>

#include "loop/session.h"
#include "render/shader.h"
#include "tools/asset_compiler/source_kind.h"

namespace {
constexpr const char* ShaderType = "Vantor.Engine.Shader";

std::set<std::pair<std::string, uint32_t>> s_sound;  // files, with their keywords
const SessionReset s_shaderCompileReset([] { s_sound.clear(); });

// "shaders/felt.shader:12: what", perhaps with more such lines
void Tell(SourceFile& file, const std::string& path, std::string_view text) {
  int line = 1;
  if (text.starts_with(path + ':')) {
    text.remove_prefix(path.size() + 1);
    std::from_chars(text.data(), text.data() + text.size(), line);
    text.remove_prefix(std::min(text.find(' ') + 1, text.size()));
  }
  Mistakes mistake;
  mistake.Add(path, std::max(line, 1), std::string(text.substr(0, text.find('\n'))));
  file.Mistake(mistake);
}

void CompileShader(SourceFile& file) {
  const Handle<Shader> shader = ReadShader(file, file.Path());
  if (!shader) return;
  CompileKeywords(file, *shader, 0);
  CompileKeywords(file, *shader, uint32_t((uint64_t(1) << shader->Keywords().size()) - 1));
  file.Add(ShaderType, {file.Data().begin(), file.Data().end()});
}

const SourceKind s_shaders({.Suffix = ".shader", .Types = {ShaderType}, .Compile = &CompileShader});
}  // namespace

Handle<Shader> ReadShader(SourceFile& file, const std::string& path) {
  const std::optional<std::string_view> text = file.TextOf(path);
  if (!text) return nullptr;
  try {
    Handle<Shader> shader = MakeAsset<Shader>();
    shader->SetText(*text, path);
    return shader;
  } catch (const FormatError& error) {
    Tell(file, path, error.what());
    return nullptr;
  }
}

void CompileKeywords(SourceFile& file, Shader& shader, uint32_t keywords) {
  if (s_sound.count({shader.File(), keywords})) return;
  try {
    shader.Compile(keywords);
    s_sound.insert({shader.File(), keywords});
  } catch (const FormatError& error) {
    Tell(file, shader.File(), error.what());
  }
}
