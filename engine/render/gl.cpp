#include "render/gl.h"

#include <epoxy/egl.h>

#include <array>
#include <set>
#include <string>

#include "object/error.h"
#include "object/log.h"
#include "render/screen.h"

Gl::Holdings Gl::Held;

namespace {
constexpr GLuint Unknown = ~0u;

struct Known {
  GLuint Program = 0, Vertices = 0, Target = 0;
  std::array<GLuint, Gl::ChangeUnit + 1> Textures{};
  int Unit = 0;
  std::array<int, 4> Viewport{-1, -1, -1, -1};
  PixelBox Only;  // empty: everywhere
  FixedState State;
  bool IsStateKnown = false;
};
Known s_known;
bool s_isReady = false;

void MakeContextWithoutWindow() {
  EGLDisplay display = eglGetPlatformDisplayEXT(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
  if (!display || !eglInitialize(display, nullptr, nullptr)) throw NotSupportedError("No graphics device was found");
  eglBindAPI(EGL_OPENGL_ES_API);
  const EGLint attributes[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_CONTEXT_MINOR_VERSION, 0, EGL_NONE};
  EGLContext context = eglCreateContext(display, EGL_NO_CONFIG_KHR, EGL_NO_CONTEXT, attributes);
  if (!context || !eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context))
    throw NotSupportedError("The graphics device offers no OpenGL ES 3.0");
}

void Switch(GLenum what, bool on) { on ? glEnable(what) : glDisable(what); }

constexpr GLenum s_compare[] = {GL_NEVER, GL_LESS, GL_EQUAL, GL_LEQUAL, GL_GREATER, GL_NOTEQUAL, GL_GEQUAL, GL_ALWAYS};
constexpr GLenum s_blend[] = {GL_ZERO,
                              GL_ONE,
                              GL_DST_COLOR,
                              GL_SRC_COLOR,
                              GL_ONE_MINUS_DST_COLOR,
                              GL_SRC_ALPHA,
                              GL_ONE_MINUS_SRC_COLOR,
                              GL_DST_ALPHA,
                              GL_ONE_MINUS_DST_ALPHA,
                              GL_SRC_ALPHA_SATURATE,
                              GL_ONE_MINUS_SRC_ALPHA};
constexpr GLenum s_stencilPass[] = {GL_KEEP, GL_ZERO, GL_REPLACE, GL_INCR, GL_DECR};
}  // namespace

void Gl::Need() {
  if (s_isReady) return;
  if (!Screen::Window) MakeContextWithoutWindow();
  s_isReady = true;
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  Forget();
}

bool Gl::Has(std::string_view extension) {
  Need();
  static const std::set<std::string, std::less<>> s_extensions = [] {
    std::set<std::string, std::less<>> all;
    GLint count = 0;
    glGetIntegerv(GL_NUM_EXTENSIONS, &count);
    for (GLint i = 0; i < count; ++i) all.insert(reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, i)));
    return all;
  }();
  return s_extensions.contains(extension);
}

int Gl::MaxTextureSize() {
  Need();
  static const int s_size = [] {
    GLint size = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &size);
    return size;
  }();
  return s_size;
}

int Gl::MaxSamples() {
  Need();
  static const int s_samples = [] {
    GLint samples = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &samples);
    return std::max(samples, 1);
  }();
  return s_samples;
}

bool Gl::IsOnCpu() {
  Need();
  static const bool s_isOnCpu =
      std::string_view(reinterpret_cast<const char*>(glGetString(GL_RENDERER))).starts_with("llvmpipe");
  return s_isOnCpu;
}

void Gl::UseProgram(GLuint program) {
  if (s_known.Program == program) return;
  s_known.Program = program;
  glUseProgram(program);
}

void Gl::BindTexture(int unit, GLuint texture) {
  if (s_known.Textures[unit] == texture) return;
  if (s_known.Unit != unit) glActiveTexture(GL_TEXTURE0 + unit);
  s_known.Unit = unit;
  s_known.Textures[unit] = texture;
  glBindTexture(GL_TEXTURE_2D, texture);
}

void Gl::BindTextureForChange(GLuint texture) {
  BindTexture(ChangeUnit, texture);
  if (s_known.Unit == ChangeUnit) return;
  s_known.Unit = ChangeUnit;
  glActiveTexture(GL_TEXTURE0 + ChangeUnit);
}

void Gl::BindVertices(GLuint vertexArray) {
  if (s_known.Vertices == vertexArray) return;
  s_known.Vertices = vertexArray;
  glBindVertexArray(vertexArray);
}

void Gl::DeleteVertices(GLuint vertexArray) {
  if (s_known.Vertices == vertexArray) s_known.Vertices = 0;
  glDeleteVertexArrays(1, &vertexArray);
}

void Gl::BindTarget(GLuint framebuffer) {
  if (s_known.Target == framebuffer) return;
  s_known.Target = framebuffer;
  ++Held.TargetChanges;
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}

GLuint Gl::BoundTarget() { return s_known.Target; }

void Gl::CheckTarget(Int2 size, const std::string& format) {
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) return;
  static std::set<std::string> s_said;
  const std::string what = std::to_string(size.x) + " x " + std::to_string(size.y) + ", " + format;
  if (s_said.insert(what).second)
    Log::Error("The graphics driver refuses a picture, and nothing of it is seen: " + what);
}

Gl::KeptTarget::~KeptTarget() {
  if (_target != Unknown) BindTarget(_target);
}

static void CopyTo(GLuint from, GLuint to, Int2 corner, Int2 size, Int2 into, GLbitfield what) {
  const Gl::KeptTarget kept;
  Gl::DrawEverywhere();
  Gl::BindTarget(to);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  const Int2 end = corner + size, intoEnd = into + size;
  glBlitFramebuffer(corner.x, corner.y, end.x, end.y, into.x, into.y, intoEnd.x, intoEnd.y, what, GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, to);
}

void Gl::Copy(GLuint from, GLuint to, Int2 corner, Int2 size, GLbitfield what) {
  CopyTo(from, to, corner, size, Int2(0), what);
}

void Gl::CopyInPlace(GLuint from, GLuint to, const PixelBox& pixels) {
  CopyTo(from, to, pixels.Low, pixels.High - pixels.Low, pixels.Low, GL_COLOR_BUFFER_BIT);
}

std::vector<uint16_t> Gl::ReadDepths(GLuint from, int size) {
  const KeptTarget kept;
  BindTarget(from);
  std::vector<uint16_t> depths(size_t(size) * size_t(size));
  if (size > 0) glReadPixels(0, 0, size, size, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT, depths.data());
  return depths;
}

void Gl::Stretch(GLuint from, Int2 size, Int2 over) {
  DrawEverywhere();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, over.x, over.y, GL_COLOR_BUFFER_BIT, GL_LINEAR);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, BoundTarget());
}

void Gl::DrawOnlyWithin(const PixelBox& pixels) {
  if (s_known.Only == pixels) return;
  if (s_known.Only.IsEmpty()) glEnable(GL_SCISSOR_TEST);
  s_known.Only = pixels;
  glScissor(pixels.Low.x, pixels.Low.y, pixels.High.x - pixels.Low.x, pixels.High.y - pixels.Low.y);
}

void Gl::DrawEverywhere() {
  if (s_known.Only.IsEmpty()) return;
  s_known.Only = {};
  glDisable(GL_SCISSOR_TEST);
}

void Gl::SetViewport(const Rect& pixels) {
  SetViewport(int(pixels.X), int(pixels.Y), int(pixels.Width), int(pixels.Height));
}

void Gl::SetViewport(int x, int y, int width, int height) {
  std::array<int, 4> viewport{x, y, width, height};
  if (s_known.Viewport == viewport) return;
  s_known.Viewport = viewport;
  glViewport(x, y, width, height);
}

void Gl::Apply(const FixedState& state) {
  FixedState& old = s_known.State;
  bool all = !s_known.IsStateKnown;
  if (!all && old == state) return;
  if (all || old.Cull != state.Cull) {
    Switch(GL_CULL_FACE, state.Cull != 0);
    if (state.Cull) glCullFace(state.Cull == 1 ? GL_FRONT : GL_BACK);
  }
  if (all || old.IsMirrored != state.IsMirrored) glFrontFace(state.IsMirrored ? GL_CCW : GL_CW);
  if (all || old.DepthTest != state.DepthTest || old.DepthWrite != state.DepthWrite) {
    Switch(GL_DEPTH_TEST, state.DepthTest != uint8_t(7) || state.DepthWrite);
    glDepthFunc(s_compare[state.DepthTest & 7]);
    glDepthMask(state.DepthWrite != 0);
  }
  if (all || old.SrcBlend != state.SrcBlend || old.DstBlend != state.DstBlend) {
    Switch(GL_BLEND, state.SrcBlend != 1 || state.DstBlend != 0);
    GLenum source = s_blend[state.SrcBlend % 11], destination = s_blend[state.DstBlend % 11];
    // Alpha adds up to what covers the target, whatever the colours do.
    glBlendFuncSeparate(source, destination, source == GL_SRC_ALPHA ? GL_ONE : source, destination);
  }
  if (all || old.ColorWrite != state.ColorWrite)
    glColorMask(state.ColorWrite & 1, state.ColorWrite & 2, state.ColorWrite & 4, state.ColorWrite & 8);
  if (all || old.DepthOffset != state.DepthOffset) {
    Switch(GL_POLYGON_OFFSET_FILL, state.DepthOffset != 0);
    glPolygonOffset(-state.DepthOffset, -state.DepthOffset);
  }
  if (all || old.UsesStencil != state.UsesStencil) Switch(GL_STENCIL_TEST, state.UsesStencil);
  if (state.UsesStencil) {
    glStencilFunc(s_compare[state.StencilTest & 7], state.StencilReference, state.StencilReadMask);
    glStencilMask(state.StencilWriteMask);
    glStencilOp(s_stencilPass[state.StencilFail % 5], GL_KEEP, s_stencilPass[state.StencilPass % 5]);
  }
  old = state;
  s_known.IsStateKnown = true;
}

static void ClearBound(const Color* color, const float* depth) {
  FixedState state = s_known.State;
  state.ColorWrite = 15;
  state.DepthWrite = 1;
  state.UsesStencil = 0;
  Gl::Apply(state);
  GLbitfield what = 0;
  if (color) {
    glClearColor(color->R, color->G, color->B, color->A);
    what |= GL_COLOR_BUFFER_BIT;
  }
  if (depth) {
    glClearDepthf(*depth);
    glStencilMask(255);
    glClearStencil(0);
    what |= GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
  }
  if (what) glClear(what);
}

void Gl::Clear(const Color* color, const float* depth) {
  DrawEverywhere();
  ClearBound(color, depth);
}

void Gl::Clear(const Color* color, const float* depth, const Rect& pixels) {
  DrawOnlyWithin(PixelBox::Around(pixels));
  ClearBound(color, depth);
  DrawEverywhere();
}

void Gl::Deleted(GLuint texture, GLuint framebuffer) {
  for (GLuint& known : s_known.Textures)
    if (texture && known == texture) known = 0;
  if (framebuffer && s_known.Target == framebuffer) s_known.Target = 0;
}

void Gl::Forget() {
  s_known = {};
  s_known.Program = s_known.Vertices = s_known.Target = Unknown;
  s_known.Textures.fill(Unknown);
  s_known.Unit = -1;
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_DITHER);
}
