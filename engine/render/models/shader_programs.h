#pragma once
// The compiled programs of one shader: one for each set of keywords and kind of vertices.
#include <map>
#include <memory>
#include <vector>

#include "render/gl.h"
#include "render/shader.h"

struct ShaderProgram {
  struct Use {
    int Property = 0;  // of the shader
    GLint Location = -1, Tiling = -1;
    int Unit = -1;  // of a texture
  };
  GLuint Name = 0;
  GLint Draw = -1, DrawLights = -1, Clip = -1, Origin = -1, Up = -1;
  std::vector<Use> Uses;

  // What its uniforms hold now.
  int32_t Material = 0;
  uint32_t MaterialVersion = 0, GlobalsVersion = 0;
  bool HasExtras = false;
  ~ShaderProgram();
};

struct ShaderPrograms {
  enum Vertices : uint32_t {
    Plain = 0,
    Skinned = 1,
    Instanced = 2,
    VertexMask = 3,
    Lightmapped = 4,
    DepthOnly = 8,
    Coarse = 16,
    Clipped = 32,
    Shaded = 64  // at its vertices, too: only the sun's shadow is left for the pixels
  };
  static bool IsLitAtVertices(const Shader& shader, uint32_t vertices);
  // Without those that change nothing at this level of detail.
  static uint32_t Needed(const Shader& shader, uint32_t keywords);

  ShaderProgram& Of(const Shader& shader, uint32_t keywords, uint32_t vertices);  // throws a FormatError
  // The same while drawing: null for a shader that does not compile, which is told once.
  ShaderProgram* Find(const Shader& shader, uint32_t keywords, uint32_t vertices);

 private:
  bool _isBroken = false;
  std::map<uint64_t, std::unique_ptr<ShaderProgram>> _programs;
};
