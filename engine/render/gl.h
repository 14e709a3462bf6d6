#pragma once
// The device: one OpenGL ES 3.0 context for the process, and a memory of its state, so that what is already set is not
// set again. Everything in this folder draws through it.
#include <epoxy/gl.h>

#include <string>
#include <string_view>
#include <vector>

#include "object/maths.h"
#include "render/processor/picture_parts.h"

// The state of one draw, worked out from a shader's DrawState and the values in force.
struct FixedState {
  uint8_t Cull = 2, DepthWrite = 1, DepthTest = 3, SrcBlend = 1, DstBlend = 0, ColorWrite = 15;
  uint8_t UsesStencil = 0, StencilTest = 7, StencilReference = 0, StencilReadMask = 255, StencilWriteMask = 255,
          StencilPass = 0, StencilFail = 0;
  bool IsMirrored = false;  // by a negative scale: front faces wind the other way
  float DepthOffset = 0;
  bool operator==(const FixedState&) const = default;
};

namespace Gl {
void Need();  // a context without a window, unless a window has brought one; nothing if it is there
bool Has(std::string_view extension);
int MaxTextureSize();
int MaxSamples();  // 1: this driver knows no others
bool IsOnCpu();    // there is no graphics chip

void UseProgram(GLuint program);
void BindTexture(int unit, GLuint texture);
void BindTextureForChange(GLuint texture);  // on a unit that no shader reads
void BindVertices(GLuint vertexArray);
void DeleteVertices(GLuint vertexArray);  // another one stays bound
void BindTarget(GLuint framebuffer);
GLuint BoundTarget();
// What is drawn into the bound one is lost if the driver refuses it: the log says so, once for each size and format.
void CheckTarget(Int2 size, const std::string& format);
// Colours or depth of a part of one framebuffer, unscaled, into the lower left of another. What is bound stays.
void Copy(GLuint from, GLuint to, Int2 corner, Int2 size, GLbitfield what = GL_COLOR_BUFFER_BIT);
void CopyInPlace(GLuint from, GLuint to, const PixelBox& pixels);  // colours of the same place
std::vector<uint16_t> ReadDepths(GLuint from, int size);           // of a square of 16 bits; with "GL_NV_read_depth"
void SetViewport(const Rect& pixels);
void SetViewport(int x, int y, int width, int height);
void Apply(const FixedState& state);
void Stretch(GLuint from, Int2 size, Int2 over);  // softly, colours over this much of the bound target
void DrawOnlyWithin(const PixelBox& pixels);      // until DrawEverywhere, a clear or a copy
void DrawEverywhere();
// Clears ignore what draws have masked out.
void Clear(const Color* color, const float* depth);
void Clear(const Color* color, const float* depth, const Rect& pixels);  // only there
void Deleted(GLuint texture, GLuint framebuffer);
// After foreign code has drawn.
void Forget();

// For work on other framebuffers between two draws: binds the former one again when it ends.
class KeptTarget {
 public:
  KeptTarget() = default;
  KeptTarget(const KeptTarget&) = delete;
  ~KeptTarget();

 private:
  GLuint _target = BoundTarget();
};

// What the device holds for us at present, and what it was given in this frame.
struct Holdings {
  int Textures = 0, Targets = 0, Buffers = 0;
  size_t TextureBytes = 0, TargetBytes = 0, BufferBytes = 0;
  int Uploads = 0, TargetChanges = 0;  // a mesh or a texture is one upload
  int VertexUploads = 0, IndexUploads = 0;
  size_t VertexBytes = 0, IndexBytes = 0;
};
extern Holdings Held;

constexpr int ChangeUnit = 8, ShadowUnit = 7, LightmapUnit = 6;
constexpr GLuint FrameBlock = 0, PoseBlock = 1;
}  // namespace Gl
