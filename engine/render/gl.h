#pragma once
// The device: one OpenGL ES 3.0 context for the process, and a memory of its state, so that what is already set is not
// set again. Everything in this folder draws through it.
#include <epoxy/gl.h>

#include <string_view>

#include "object/maths.h"

// The state of one draw, worked out from a shader's DrawState and the values in force.
struct FixedState {
  uint8_t Cull = 2, DepthWrite = 1, DepthTest = 3, SrcBlend = 1, DstBlend = 0, ColorWrite = 15;
  uint8_t UsesStencil = 0, StencilTest = 7, StencilReference = 0, StencilReadMask = 255, StencilWriteMask = 255,
          StencilPass = 0, StencilFail = 0;
  float DepthOffset = 0;
  bool operator==(const FixedState&) const = default;
};

namespace Gl {
void Need();  // a context without a window, unless a window has brought one; nothing if it is there
bool Has(std::string_view extension);
int MaxTextureSize();

void UseProgram(GLuint program);
void BindTexture(int unit, GLuint texture);
void BindTextureForChange(GLuint texture);  // on a unit that no shader reads
void BindVertices(GLuint vertexArray);
void DeleteVertices(GLuint vertexArray);  // another one stays bound
void BindTarget(GLuint framebuffer);
void SetViewport(int x, int y, int width, int height);
void Apply(const FixedState& state);
// Clears ignore what draws have masked out.
void Clear(const Color* color, const float* depth);
void Deleted(GLuint texture, GLuint framebuffer);
// After foreign code has drawn.
void Forget();

// What the device holds for us at present, and what it was given in this frame.
struct Holdings {
  int Textures = 0, Targets = 0, Buffers = 0;
  size_t TextureBytes = 0, TargetBytes = 0, BufferBytes = 0;
  int Uploads = 0, TargetChanges = 0;
  size_t UploadedBytes = 0;
};
extern Holdings Held;

constexpr int ChangeUnit = 8, ShadowUnit = 7, LightmapUnit = 6;
constexpr GLuint FrameBlock = 0, PoseBlock = 1;
}  // namespace Gl
