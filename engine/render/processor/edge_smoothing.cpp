#include "render/processor/edge_smoothing.h"

#include <algorithm>
#include <cmath>

#include "object/error.h"
#include "render/material.h"
#include "render/mesh.h"

namespace {
// What is the same for all pixels is handed on from here: the CPU reads a uniform anew for each of them.
const char* const Corner = R"(#version 300 es
uniform vec4 Known;
flat out vec4 v_Known;  // size of a pixel; how much is still flat: z, less w times the depth
void main() {
  v_Known = Known;
  gl_Position = vec4(gl_VertexID == 1 ? 3.0 : -1.0, gl_VertexID == 2 ? 3.0 : -1.0, 0.0, 1.0);
}
)";

// Along a flat surface the depth rises evenly: where it does not, there is an edge. The four pixels of a block know
// each other's depths; from there the next one outside is foretold.
const char* const FindEdges = R"(#version 300 es
precision highp float;
uniform highp sampler2D Pixels;
flat in vec4 v_Known;
void main() {
  vec2 outwards = fract(gl_FragCoord.xy * 0.5) * 4.0 - 2.0;
  float depth = textureLod(Pixels, gl_FragCoord.xy * v_Known.xy, 0.0).r;
  float beyond = textureLod(Pixels, (gl_FragCoord.xy + outwards) * v_Known.xy, 0.0).r;
  float foretold = depth + dot(vec2(dFdx(depth), dFdy(depth)), outwards);
  if (abs(beyond - foretold) < v_Known.z - v_Known.w * depth) discard;
}
)";

// An edge that runs nearly level has steps, some pixels long. How far this pixel lies from both ends of its step tells
// how much of it the other side covers.
const char* const SmoothEdges = R"(#version 300 es
precision highp float;
precision highp int;
uniform highp sampler2D Pixels, Picture;  // the same; the second one also between its pixels
flat in vec4 v_Known;
out vec4 o_Color;
float Bright(vec3 color) { return dot(color, vec3(0.3, 0.59, 0.11)); }
float Light(vec2 uv) { return Bright(textureLod(Pixels, uv, 0.0).rgb); }
float Between(vec2 uv) { return Bright(textureLod(Picture, uv, 0.0).rgb); }
void main() {
  vec2 pixel = v_Known.xy;
  vec2 uv = gl_FragCoord.xy * pixel;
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
  for (int i = 0; i < 5; ++i) {
    if (goesBack) atBack = Between(seam - along * back) - border;
    if (goesOn) atOn = Between(seam + along * on) - border;
    goesBack = goesBack && abs(atBack) < 0.25 * contrast;
    goesOn = goesOn && abs(atOn) < 0.25 * contrast;
    if (!goesBack && !goesOn) break;
    float stride = i == 0 ? 1.5 : i < 2 ? 2.0 : 4.0;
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
  o_Color = textureLod(Picture, uv + across * max(covered, 0.75 * alone * alone), 0.0);
}
)";

GLuint Compile(GLenum kind, const char* text) {
  const GLuint name = glCreateShader(kind);
  glShaderSource(name, 1, &text, nullptr);
  glCompileShader(name);
  return name;
}

constexpr int s_pixelUnit = 0, s_pictureUnit = 1;

struct Program {
  GLuint Name = glCreateProgram();
  GLint Known = -1;

  explicit Program(const char* fragment) {
    for (const GLuint part : {Compile(GL_VERTEX_SHADER, Corner), Compile(GL_FRAGMENT_SHADER, fragment)}) {
      glAttachShader(Name, part);
      glDeleteShader(part);
    }
    glLinkProgram(Name);
    GLint isGood = 0;
    glGetProgramiv(Name, GL_LINK_STATUS, &isGood);
    if (!isGood) throw FormatError("The device does not take the program that smooths edges");
    Gl::UseProgram(Name);
    glUniform1i(glGetUniformLocation(Name, "Pixels"), s_pixelUnit);
    glUniform1i(glGetUniformLocation(Name, "Picture"), s_pictureUnit);
    Known = glGetUniformLocation(Name, "Known");
  }
};

GLuint MakePointSampler() {
  GLuint name;
  glGenSamplers(1, &name);
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glSamplerParameteri(name, filter, GL_NEAREST);
  for (const GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glSamplerParameteri(name, way, GL_CLAMP_TO_EDGE);
  return name;
}

// With one sample they are a texture.
GLuint DepthsOf(RenderTexture& image) {
  GLint name = 0;
  Gl::BindTarget(image.DeviceTarget());
  glGetFramebufferAttachmentParameteriv(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_FRAMEBUFFER_ATTACHMENT_OBJECT_NAME,
                                        &name);
  return GLuint(name);
}

// In perspective the depth is (a + 1 - b / z) / 2, and grows by ((a + 1) / 2 - depth) / z with each metre. What juts
// out by a third of a pixel's width is an edge: a spoke before its window, a panel in a wall, the smile of a bin.
Vec2 UnevenFrom(const ViewPoint& view, float height) {
  constexpr float turn = 0.35;                               // pixel
  const float pixel = 2 / (view.Projection[1][1] * height);  // metres; at a depth of 1 in perspective
  const float a = std::abs(view.Projection[2][2]);           // seen along -z
  if (!view.IsPerspective) return {turn * pixel * a / 2, 0};
  return {turn * pixel * (a + 1) / 2, turn * pixel};
}
}  // namespace

// Where a thing that a finger holds is drawn above the trays, the rest of the screen is left alone.
static Rect PixelsOf(std::span<const DrawItem> drawn, const Rect& pixels, const ViewPoint& view) {
  constexpr size_t few = 16;
  if (drawn.size() > few) return pixels;
  Vec2 low(pixels.Right(), pixels.Top()), high(pixels.X, pixels.Y);
  for (const DrawItem& item : drawn) {
    if (!item.Shape || item.Bones || item.InstanceCount) return pixels;
    const Bounds box = item.Shape->LocalBounds();
    for (int corner = 0; corner < 8; ++corner) {
      const Vec3 side(corner & 1 ? 1 : -1, corner & 2 ? 1 : -1, corner & 4 ? 1 : -1);
      const Vec4 seen = view.Projection * view.View * item.Pose * Vec4(box.Center + side * box.Extents, 1);
      if (seen.w <= 0) return pixels;
      const Vec2 place =
          Vec2(pixels.X, pixels.Y) + (Vec2(seen) / seen.w * 0.5f + 0.5f) * Vec2(pixels.Width, pixels.Height);
      low = glm::min(low, place), high = glm::max(high, place);
    }
  }
  low = glm::max(glm::floor(low) - 2.0f, Vec2(pixels.X, pixels.Y));
  high = glm::min(glm::ceil(high) + 2.0f, Vec2(pixels.Right(), pixels.Top()));
  return {low.x, low.y, std::max(0.0f, high.x - low.x), std::max(0.0f, high.y - low.y)};
}

void EdgeSmoothing::Run(RenderTexture& image, const Rect& pixels, const ViewPoint& view,
                        std::span<const DrawItem> drawn) {
  static const Program s_find(FindEdges), s_smooth(SmoothEdges);
  static const GLuint s_points = MakePointSampler();
  static const GLuint s_noVertices = [] {
    GLuint name;
    glGenVertexArrays(1, &name);
    return name;
  }();
  const TargetInfo size{.Width = image.Width(), .Height = image.Height()};
  // The depths of the image cannot be read while its stencil is in use: marks have one of their own.
  TargetInfo marked = size;
  marked.DepthBits = 24, marked.Format = PixelFormat::R8;
  const Handle<RenderTexture> marks = RenderTexture::Temporary(marked), picture = RenderTexture::Temporary(size);
  const GLuint depths = DepthsOf(image);
  Painter& painter = Painter::Get();
  Gl::BindTarget(marks->DeviceTarget());
  const float far = 1;
  if (painter.Within.empty()) Gl::Clear(nullptr, &far);
  for (const PixelBox& part : painter.Within) Gl::Clear(nullptr, &far, part.AsRect());

  const FixedState mark{.Cull = 0,
                        .DepthWrite = 0,
                        .DepthTest = 7,
                        .ColorWrite = 0,
                        .UsesStencil = 1,
                        .StencilTest = 7,
                        .StencilReference = 1,
                        .StencilPass = 2};
  Gl::SetViewport(pixels);
  for (const DrawItem& item : drawn)  // no depth tells the edges of a face
    if (item.IsOnFace()) painter.DrawShape(item, item.Form, mark);
  const Rect touched = PixelsOf(drawn, pixels, view);
  Gl::SetViewport(touched);
  Gl::BindVertices(s_noVertices);
  const Vec4 known(1.0f / float(image.Width()), 1.0f / float(image.Height()), UnevenFrom(view, pixels.Height));
  glBindSampler(s_pixelUnit, s_points);
  const auto draw = [&](const Program& program, GLuint texture, const FixedState& state) {
    Gl::UseProgram(program.Name);
    Gl::BindTexture(s_pixelUnit, texture);
    glUniform4fv(program.Known, 1, &known.x);
    Gl::Apply(state);
    const PixelBox place = PixelBox::Around(touched);
    painter.ForEachPart(place, 0, [&](const PixelBox& part) {
      glDrawArrays(GL_TRIANGLES, 0, 3);
      if (&program == &s_find)
        painter.Frame.SmoothedPixels += int((part.IsEmpty() ? place : part.Within(place)).Pixels());
    });
  };
  draw(s_find, depths, mark);
  glFlush();  // meanwhile this thread copies
  painter.Within.empty() ? image.CopyInto(*picture) : image.CopyInPlace(*picture, painter.Within);
  Gl::BindTarget(image.DeviceTargetWithDepthOf(*marks));
  Gl::BindTexture(s_pictureUnit, picture->DeviceTexture());
  FixedState smooth = mark;
  smooth.ColorWrite = 15, smooth.StencilTest = 2, smooth.StencilPass = 0;
  draw(s_smooth, picture->DeviceTexture(), smooth);
  glBindSampler(s_pixelUnit, 0);
  Gl::BindTarget(image.DeviceTarget());
}
