#include "render/edge_smoothing.h"

#include <cmath>

#include "loop/session.h"
#include "object/error.h"

namespace {
const char* const Corner = R"(#version 300 es
void main() { gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, 1.0); }
)";

// Along a flat surface the depth rises evenly from pixel to pixel: where it does not, there is an edge.
const char* const FindEdges = R"(#version 300 es
precision highp float;
uniform highp sampler2D Depths;
uniform vec2 Origin;
uniform vec4 Uneven;  // how much is still flat: x, less y times the depth; whether that changes with it
float At(ivec2 pixel) { return texelFetch(Depths, clamp(pixel, ivec2(0), textureSize(Depths, 0) - 1), 0).r; }
void main() {
  ivec2 here = ivec2(gl_FragCoord.xy - Origin);
  float depth = 2.0 * At(here);
  float across = abs(At(here + ivec2(1, 0)) + At(here - ivec2(1, 0)) - depth);
  float up = abs(At(here + ivec2(0, 1)) + At(here - ivec2(0, 1)) - depth);
  if (max(across, up) < Uneven.x - Uneven.y * depth) discard;
}
)";

// An edge that runs nearly level has steps, some pixels long. How far this pixel lies from both ends of its step tells
// how much of it the other side covers.
const char* const SmoothEdges = R"(#version 300 es
precision highp float;
uniform highp sampler2D Picture;
uniform vec2 Origin;
out vec4 o_Color;
float Light(vec2 uv) { return dot(textureLod(Picture, uv, 0.0).rgb, vec3(0.3, 0.59, 0.11)); }
void main() {
  vec2 pixel = 1.0 / vec2(textureSize(Picture, 0));
  vec2 uv = (gl_FragCoord.xy - Origin) * pixel;
  vec2 right = vec2(pixel.x, 0.0), up = vec2(0.0, pixel.y);
  float m = Light(uv), n = Light(uv + up), s = Light(uv - up), e = Light(uv + right), w = Light(uv - right);
  float ne = Light(uv + up + right), nw = Light(uv + up - right);
  float se = Light(uv - up + right), sw = Light(uv - up - right);
  bool isLevel = abs(ne + nw - 2.0 * n) + 2.0 * abs(e + w - 2.0 * m) + abs(se + sw - 2.0 * s) <
                 abs(ne + se - 2.0 * e) + 2.0 * abs(n + s - 2.0 * m) + abs(nw + sw - 2.0 * w);
  float before = isLevel ? s : w, after = isLevel ? n : e;
  bool isAfter = abs(after - m) > abs(before - m);
  float other = isAfter ? after : before, contrast = abs(other - m);
  vec2 across = (isLevel ? up : right) * (isAfter ? 1.0 : -1.0), along = isLevel ? right : up;

  float border = 0.5 * (m + other);
  vec2 seam = uv + 0.5 * across;
  float back = 1.0, on = 1.0, atBack = 0.0, atOn = 0.0;
  bool goesBack = true, goesOn = true;
  for (int i = 0; i < 10; ++i) {
    if (goesBack) atBack = Light(seam - along * back) - border;
    if (goesOn) atOn = Light(seam + along * on) - border;
    goesBack = goesBack && abs(atBack) < 0.25 * contrast;
    goesOn = goesOn && abs(atOn) < 0.25 * contrast;
    if (!goesBack && !goesOn) break;
    float stride = i < 4 ? 1.0 : 2.0;
    if (goesBack) back += stride;
    if (goesOn) on += stride;
  }
  bool endsOtherwise = ((back < on ? atBack : atOn) < 0.0) != (m < border);
  float covered = endsOtherwise ? 0.5 - min(back, on) / (back + on) : 0.0;
  // Thin things and corners have no steps.
  float around = (2.0 * (n + s + e + w) + ne + nw + se + sw) / 12.0;
  float high = max(max(max(n, s), max(e, w)), m), low = min(min(min(n, s), min(e, w)), m);
  float alone = clamp(abs(around - m) / max(high - low, 0.001), 0.0, 1.0);
  alone = alone * alone * (3.0 - 2.0 * alone);
  o_Color = textureLod(Picture, uv + across * max(covered, 0.6 * alone * alone), 0.0);
}
)";

constexpr int s_mark = 64;  // in the stencil; gone again afterwards

GLuint Compile(GLenum kind, const char* text) {
  const GLuint name = glCreateShader(kind);
  glShaderSource(name, 1, &text, nullptr);
  glCompileShader(name);
  return name;
}

struct Program {
  GLuint Name = glCreateProgram();
  GLint Origin = -1, Uneven = -1;

  Program(const char* fragment, const char* texture) {
    for (const GLuint part : {Compile(GL_VERTEX_SHADER, Corner), Compile(GL_FRAGMENT_SHADER, fragment)}) {
      glAttachShader(Name, part);
      glDeleteShader(part);
    }
    glLinkProgram(Name);
    GLint isGood = 0;
    glGetProgramiv(Name, GL_LINK_STATUS, &isGood);
    if (!isGood) throw FormatError("The device does not take the program that smooths edges");
    Gl::UseProgram(Name);
    glUniform1i(glGetUniformLocation(Name, texture), 0);
    Origin = glGetUniformLocation(Name, "Origin");
    Uneven = glGetUniformLocation(Name, "Uneven");
  }
};

// The depths as a texture, since those of the image cannot be read while its stencil is in use.
struct Depths {
  GLuint Texture = 0, Target = 0;
  Int2 Size{0, 0};

  void Resize(Int2 size) {
    if (size == Size) return;
    Free();
    Size = size;
    Gl::KeptTarget kept;
    glGenTextures(1, &Texture);
    Gl::BindTextureForChange(Texture);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH24_STENCIL8, size.x, size.y);
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
      glTexParameteri(GL_TEXTURE_2D, filter, GL_NEAREST);
    glGenFramebuffers(1, &Target);
    Gl::BindTarget(Target);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, Texture, 0);
    ++Gl::Held.Targets;
    Gl::Held.TargetBytes += size_t(size.x) * size_t(size.y) * 4;
  }
  void Free() {
    if (!Texture) return;
    glDeleteFramebuffers(1, &Target);
    glDeleteTextures(1, &Texture);
    Gl::Deleted(Texture, Target);
    --Gl::Held.Targets;
    Gl::Held.TargetBytes -= size_t(Size.x) * size_t(Size.y) * 4;
    *this = {};
  }
};
Depths s_depths;
const EnginePart s_smoothingPart(
    PartOrder::RenderTargets, [] {}, [] { s_depths.Free(); });

// Depth is a - b / z in perspective; an edge turns by more than a third of a pixel's width.
Vec4 UnevenFrom(const ViewPoint& view, float height) {
  constexpr float turn = 0.35f;
  const float pixel = 2 / (view.Projection[1][1] * height);  // metres; at a depth of 1 in perspective
  const float a = std::abs(view.Projection[2][2]);           // seen along -z
  if (!view.IsPerspective) return {turn * pixel * a / 2, 0, 0, 0};
  return {turn * pixel * (a + 1) / 2, turn * pixel / 2, 0, 0};
}
}  // namespace

void EdgeSmoothing::Run(RenderTexture& image, const Rect& pixels, const ViewPoint& view) {
  static const Program s_find(FindEdges, "Depths"), s_smooth(SmoothEdges, "Picture");
  static const GLuint s_noVertices = [] {
    GLuint name;
    glGenVertexArrays(1, &name);
    return name;
  }();
  const Int2 corner(int(pixels.X), int(pixels.Y)), size(int(pixels.Width), int(pixels.Height));
  const Handle<RenderTexture> picture = RenderTexture::Temporary({.Width = size.x, .Height = size.y});
  image.CopyInto(*picture, corner);
  s_depths.Resize(size);
  Gl::Copy(image.DeviceTarget(), s_depths.Target, corner, size, GL_DEPTH_BUFFER_BIT);

  Gl::BindTarget(image.DeviceTarget());
  Gl::SetViewport(pixels);
  Gl::BindVertices(s_noVertices);
  const Vec4 uneven = UnevenFrom(view, pixels.Height);
  const auto draw = [&](const Program& program, GLuint texture, FixedState state) {
    state.Cull = 0, state.DepthWrite = 0, state.DepthTest = 7;
    state.UsesStencil = 1, state.StencilReference = state.StencilReadMask = state.StencilWriteMask = s_mark;
    Gl::UseProgram(program.Name);
    Gl::BindTexture(0, texture);
    glUniform2f(program.Origin, float(corner.x), float(corner.y));
    if (program.Uneven >= 0) glUniform4fv(program.Uneven, 1, &uneven.x);
    Gl::Apply(state);
    glDrawArrays(GL_TRIANGLES, 0, 3);
  };
  draw(s_find, s_depths.Texture, {.ColorWrite = 0, .StencilTest = int(Compare::Always), .StencilPass = 2});
  draw(s_smooth, picture->DeviceTexture(), {.StencilTest = int(Compare::Equal), .StencilPass = 1});
}
