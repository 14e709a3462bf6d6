#include "render/models/shader_programs.h"

#include <sstream>

#include "object/error.h"
#include "object/log.h"
#include "render/models/shader_text.h"
#include "render/quality.h"

namespace {
// Mesa drops the file number of #line, so the words around Surface count from a number no file reaches.
constexpr int s_engineLines = 100000;

std::string Message(const Shader& shader, const std::string& log) {
  // "0:17(5): error: ..." -> "assets/shaders/felt.shader:17: error: ..."
  std::ostringstream text;
  std::istringstream lines(log);
  for (std::string line; std::getline(lines, line);) {
    size_t colon = line.find(':'), bracket = line.find('(');
    if (colon != std::string::npos && bracket != std::string::npos && colon < bracket) {
      int number = std::atoi(line.c_str() + colon + 1);
      bool isOwn = number < s_engineLines;
      line = (isOwn ? shader.File() + ":" : std::string("engine shader text:")) +
             std::to_string(isOwn ? number : number - s_engineLines) + line.substr(line.find(')') + 1);
    }
    text << (text.tellp() > 0 ? "\n" : "") << line;
  }
  return text.str();
}

GLuint Compile(const Shader& shader, GLenum kind, const std::string& text) {
  GLuint name = glCreateShader(kind);
  const char* source = text.c_str();
  glShaderSource(name, 1, &source, nullptr);
  glCompileShader(name);
  GLint isGood = 0;
  glGetShaderiv(name, GL_COMPILE_STATUS, &isGood);
  if (isGood) return name;
  std::string log(4096, 0);
  GLsizei length = 0;
  glGetShaderInfoLog(name, GLsizei(log.size()), &length, log.data());
  log.resize(length);
  glDeleteShader(name);
  throw FormatError(Message(shader, log));
}

bool IsPlain(const Shader& shader) { return shader.Detail() > Quality::MaxShaderDetail; }

std::string Head(const Shader& shader, uint32_t keywords, uint32_t vertices) {
  std::string text = "#version 300 es\nprecision highp float;\nprecision highp int;\n";
  for (size_t i = 0; i < shader.Keywords().size(); ++i)
    if (keywords >> i & 1) text += "#define " + shader.Keywords()[i] + "\n";
  if (vertices & ShaderPrograms::DepthOnly)
    text += "#define DEPTH_ONLY\n";
  else if (shader.IsLit())
    text += "#define LIT\n";
  if (shader.IsFullScreen()) text += "#define SCREEN\n";
  if (shader.IsTinted()) text += "#define TINTED\n";
  if (!shader.HasCoarseForm()) text += "#define OWN_NORMAL\n";
  const bool isShaded = vertices & ShaderPrograms::Shaded;
  if (isShaded) text += "#define SHADED_AT_VERTICES\n";
  if (!isShaded && shader.Find(NameHash("_MainTex")) && !shader.IsFullScreen()) text += "#define PICTURED\n";
  if (IsPlain(shader)) text += "#define PLAIN\n";
  if ((vertices & ShaderPrograms::VertexMask) == ShaderPrograms::Skinned) text += "#define SKINNED\n";
  if ((vertices & ShaderPrograms::VertexMask) == ShaderPrograms::Instanced) text += "#define INSTANCED\n";
  if (vertices & ShaderPrograms::Lightmapped) text += "#define LIGHTMAPPED\n";
  if (vertices & ShaderPrograms::Clipped) text += "#define CLIPPED\n";
  if (vertices & ShaderPrograms::Coarse) text += "#define COARSE\n";
  if (ShaderPrograms::IsLitAtVertices(shader, vertices)) text += "#define LIT_AT_VERTICES\n";
  return text;
}

std::string Line(int line) { return "#line " + std::to_string(line) + "\n"; }

std::string SurfaceText(const Shader& shader) {
  return Line(shader.BodyLine()) + shader.Body() + "\n" + Line(s_engineLines);
}

std::string FragmentText(const Shader& shader, const std::string& head, bool isShaded) {
  std::string text = head;
  text += ShaderText::Fragment;
  if (isShaded) return text += ShaderText::FragmentMain;
  for (const ShaderProperty& property : shader.Properties()) {
    const std::string& name = property.Name;
    switch (property.Kind) {
      case ShaderPropertyKind::Float: text += "uniform float " + name + ";\n"; break;
      case ShaderPropertyKind::Texture:
        text += "uniform sampler2D " + name + ";\nuniform vec4 " + name + "Tiling;\n";
        text += "vec4 Read" + name + "(vec2 uv) { return ReadTiled(" + name + ", " + name + "Tiling, uv); }\n";
        if (name == "_MainTex") text += "vec4 Read_MainTex() { return texture(_MainTex, v_MainUv); }\n";
        break;
      default: text += "uniform vec4 " + name + ";\n";
    }
  }
  text += SurfaceText(shader);
  text += ShaderText::FragmentMain;
  return text;
}

std::string VertexText(const Shader& shader, const std::string& head, bool isShaded) {
  std::string text = head;
  if (isShaded) {
    for (const ShaderProperty& property : shader.Properties())
      if (property.Kind != ShaderPropertyKind::Texture)
        text +=
            (property.Kind == ShaderPropertyKind::Float ? "uniform float " : "uniform vec4 ") + property.Name + ";\n";
    text += "vec4 Read_MainTex() { return vec4(1.0); }\n" + SurfaceText(shader);
  }
  return text += ShaderText::Vertex;
}

std::unique_ptr<ShaderProgram> Link(const Shader& shader, uint32_t keywords, uint32_t vertices) {
  Gl::Need();
  std::string head = Head(shader, keywords, vertices) + Line(s_engineLines) + std::string(ShaderText::Common);
  const bool isDepthOnly = vertices & ShaderPrograms::DepthOnly, isShaded = vertices & ShaderPrograms::Shaded;
  // First the one that may be wrong, so that nothing is left behind.
  GLuint fragment = Compile(shader, GL_FRAGMENT_SHADER,
                            isDepthOnly ? head + "void main() {}\n" : FragmentText(shader, head, isShaded));
  GLuint vertex = Compile(shader, GL_VERTEX_SHADER, VertexText(shader, head, isShaded));
  auto made = std::make_unique<ShaderProgram>();
  made->Name = glCreateProgram();
  glAttachShader(made->Name, vertex);
  glAttachShader(made->Name, fragment);
  glLinkProgram(made->Name);
  for (const GLuint shaderPart : {vertex, fragment}) {  // while it is attached, the driver keeps all that it has read
    glDetachShader(made->Name, shaderPart);
    glDeleteShader(shaderPart);
  }
  GLint isGood = 0;
  glGetProgramiv(made->Name, GL_LINK_STATUS, &isGood);
  if (!isGood) {
    std::string log(4096, 0);
    GLsizei length = 0;
    glGetProgramInfoLog(made->Name, GLsizei(log.size()), &length, log.data());
    log.resize(length);
    throw FormatError(Message(shader, log));
  }

  Gl::UseProgram(made->Name);
  auto at = [&](const std::string& name) { return glGetUniformLocation(made->Name, name.c_str()); };
  auto block = [&](const char* name, GLuint place) {
    GLuint index = glGetUniformBlockIndex(made->Name, name);
    if (index != GL_INVALID_INDEX) glUniformBlockBinding(made->Name, index, place);
  };
  block("Frame", Gl::FrameBlock);
  block("Pose", Gl::PoseBlock);
  made->Draw = at("Draw");
  made->DrawLights = at("DrawLights");
  made->Clip = at("Clip");
  made->Origin = at("Origin");
  made->Up = at("Up");
  if (GLint map = at("ShadowMap"); map >= 0) glUniform1i(map, Gl::ShadowUnit);
  if (GLint map = at("Lightmap"); map >= 0) glUniform1i(map, Gl::LightmapUnit);
  if (isDepthOnly) return made;

  int unit = 0;
  for (size_t i = 0; i < shader.Properties().size(); ++i) {
    const ShaderProperty& property = shader.Properties()[i];
    ShaderProgram::Use use{int(i), at(property.Name)};
    if (use.Location < 0) continue;
    if (property.Kind == ShaderPropertyKind::Texture) {
      if (unit == Gl::LightmapUnit) throw FormatError(shader.File() + ": a shader reads at most 6 textures");
      use.Unit = unit++;
      use.Tiling = at(property.Name + "Tiling");
      glUniform1i(use.Location, use.Unit);
    }
    made->Uses.push_back(use);
  }
  return made;
}
}  // namespace

ShaderProgram::~ShaderProgram() {
  if (!Name) return;
  Gl::UseProgram(0);  // the next one may get this name
  glDeleteProgram(Name);
}

// A plain thing reads only the sun's shadow at each pixel.
bool ShaderPrograms::IsLitAtVertices(const Shader& shader, uint32_t vertices) {
  return vertices & Coarse || (IsPlain(shader) && shader.HasCoarseForm() && !(vertices & Lightmapped));
}

uint32_t ShaderPrograms::Needed(const Shader& shader, uint32_t keywords) {
  return IsPlain(shader) ? keywords & ~shader.FineKeywords() : keywords;
}

ShaderProgram& ShaderPrograms::Of(const Shader& shader, uint32_t keywords, uint32_t vertices) {
  uint64_t key = uint64_t(keywords) << 32 | vertices;
  if (IsPlain(shader)) key |= 1u << 31;
  auto& known = _programs[key];
  if (!known) known = Link(shader, keywords, vertices);
  return *known;
}

ShaderProgram* ShaderPrograms::Find(const Shader& shader, uint32_t keywords, uint32_t vertices) {
  if (_isBroken) return nullptr;
  try {
    return &Of(shader, keywords, vertices);
  } catch (const FormatError& error) {
    Log::Error(error.what(), shader);
    _isBroken = true;
    return nullptr;
  }
}
