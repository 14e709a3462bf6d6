#include "render/painter.h"

#include <algorithm>
#include <cstring>

#include <glm/gtc/matrix_access.hpp>
#include <glm/gtc/matrix_transform.hpp>

#include "loop/session.h"
#include "render/frame/plain_materials.h"
#include "render/frame/shadow_map.h"
#include "render/frame/world.h"
#include "render/light.h"
#include "render/material.h"
#include "render/mesh.h"
#include "render/models/mesh_store.h"
#include "render/models/shader_programs.h"
#include "render/models/texture_store.h"
#include "render/pass_times.h"
#include "render/quality.h"
#include "render/renderer.h"
#include "scene/scene_object.h"

namespace {
// As the Frame block in the shaders.
struct FrameBlock {
  Mat4 ViewProjection;
  Vec4 Eye, Forward, Sun, SunColor, ShadowRows[3];
  float MoreOcclusion, Unused[3];
  Vec4 LightPlace[ViewLight::MaxOthers], LightColor[ViewLight::MaxOthers], LightForward[ViewLight::MaxOthers];
};
constexpr size_t s_poseBytes = 768 * sizeof(Vec4);
constexpr NameHash s_mainTexture("_MainTex");
const EnginePart s_posedPart(
    PartOrder::RenderTargets, [] {}, [] { Painter::Get().Posed.Clear(); });

// Nine coefficients a colour, in the order in which the vertex stage wants them.
void PackHarmonics(const Harmonics& light, Vec4* to) {
  for (int c = 0; c < 3; ++c) {
    const float* k = light.C[c];
    to[c] = {k[3], k[1], k[2], k[0] - k[6]};
    to[3 + c] = {k[4], k[5], 3 * k[6], k[7]};
  }
  to[6] = {light.C[0][8], light.C[1][8], light.C[2][8], 0};
}

const ShaderValue* Look(NameHash property, const PropertyBlock* block, const Material& material) {
  const ShaderValue* value = block ? block->Find(property) : nullptr;
  if (!value) value = material.Values().Find(property);
  if (!value) value = Shaders::Global(property);
  return value;
}

bool HasTriangles(const DrawItem& item) {
  return item.Shape && item.SubMesh >= 0 && item.SubMesh < item.Shape->SubMeshCount();
}

bool HasPicture(const DrawItem& item, const Material& material) {
  const ShaderValue* value = Look(s_mainTexture, item.Extras.Block, material);
  const Handle<Texture>* picture = value ? std::get_if<Handle<Texture>>(&value->Held) : nullptr;
  return item.Extras.MainTexture || (picture && *picture);
}

bool IsMirrored(const DrawItem& item) {
  return glm::determinant(glm::mat3(item.Bones ? item.Bones->front() : item.Pose)) < 0;
}
}  // namespace

Painter& Painter::Get() {
  static Painter s_painter;
  return s_painter;
}

bool Painter::IsWithin(const PixelBox& place) const {
  return Within.empty() ||
         std::ranges::any_of(Within, [&](const PixelBox& part) { return !part.Within(place).IsEmpty(); });
}

void Painter::SetView(const ViewPoint& view, const ViewLight& light) {
  Gl::Need();
  if (!_frameBlock) {
    glGenBuffers(1, &_frameBlock);
    glGenBuffers(1, &_poseBlock);
  }
  _view = view;
  FrameBlock frame{};
  frame.ViewProjection = view.Projection * view.View;
  frame.Eye = Vec4(view.Eye, view.IsPerspective ? 1 : 0);
  frame.Forward = Vec4(view.Forward, 0);
  frame.Sun = Vec4(light.Sun, light.ShadowMap ? 1 : 0);
  frame.SunColor = Vec4(light.SunColor, light.ShadowTexel);
  if (light.ShadowMap)
    for (int row = 0; row < 3; ++row) frame.ShadowRows[row] = glm::row(light.ShadowFromWorld, row);
  frame.MoreOcclusion = light.MoreOcclusion;
  for (size_t i = 0; i < light.Others.size(); ++i) {
    frame.LightPlace[i] = light.Others[i].Place;
    frame.LightColor[i] = light.Others[i].Color;
    frame.LightForward[i] = light.Others[i].Forward;
  }
  glBindBuffer(GL_UNIFORM_BUFFER, _frameBlock);
  glBufferData(GL_UNIFORM_BUFFER, sizeof frame, &frame, GL_STREAM_DRAW);
  glBindBufferBase(GL_UNIFORM_BUFFER, Gl::FrameBlock, _frameBlock);
  Gl::BindTexture(Gl::ShadowUnit, light.ShadowMap ? light.ShadowMap : ShadowMap::Empty().Texture);
  _ambient = light.Ambient;
}

void Painter::Prepare(std::span<const DrawItem* const> items) {
  static const GLint s_alignment = [] {
    GLint bytes = 256;
    glGetIntegerv(GL_UNIFORM_BUFFER_OFFSET_ALIGNMENT, &bytes);
    return bytes;
  }();
  _poses.clear();
  _poseRows.clear();
  for (const DrawItem* item : items) {
    if (!item->Bones || _poses.contains(item->Bones) || (HasTriangles(*item) && Posed.ArraysFor(*item))) continue;
    while (_poseRows.size() * sizeof(Vec4) % size_t(s_alignment)) _poseRows.emplace_back(0);
    _poses[item->Bones] = GLintptr(_poseRows.size() * sizeof(Vec4));
    for (const Mat4& bone : *item->Bones)
      for (int row = 0; row < 3; ++row) _poseRows.push_back(glm::row(bone, row));
  }
  if (_poses.empty()) return;
  _poseRows.resize(_poseRows.size() + 768);  // the last one's block must fit, too
  glBindBuffer(GL_UNIFORM_BUFFER, _poseBlock);
  glBufferData(GL_UNIFORM_BUFFER, GLsizeiptr(_poseRows.size() * sizeof(Vec4)), _poseRows.data(), GL_STREAM_DRAW);
}

FixedState Painter::StateOf(const Shader& shader, const Material& material, const DrawExtras& extras) {
  auto value = [&](const StateValue& setting) -> float {
    if (setting.Property == NameHash()) return setting.Number;
    const ShaderValue* held = Look(setting.Property, extras.Block, material);
    if (held) return held->Get<float>();
    const ShaderProperty* property = shader.Find(setting.Property);
    return property ? property->Default.x : 0;
  };
  const DrawState& from = shader.State();
  FixedState state;
  state.Cull = uint8_t(value(from.Cull));
  state.DepthWrite = uint8_t(value(from.DepthWrite));
  state.DepthTest = uint8_t(value(from.DepthTest));
  state.SrcBlend = uint8_t(value(from.SrcBlend));
  state.DstBlend = uint8_t(value(from.DstBlend));
  state.ColorWrite = uint8_t(extras.ColorWrite ? *extras.ColorWrite : value(from.ColorWrite));
  state.DepthOffset = value(from.DepthOffset);
  if (extras.Stencil) {
    state.UsesStencil = 1;
    state.StencilTest = uint8_t(extras.Stencil->Test);
    state.StencilReference = uint8_t(extras.Stencil->Reference);
    state.StencilReadMask = uint8_t(extras.Stencil->ReadMask);
    state.StencilWriteMask = uint8_t(extras.Stencil->WriteMask);
    state.StencilPass = uint8_t(extras.Stencil->Pass);
  } else if (from.UsesStencil) {
    state.UsesStencil = 1;
    state.StencilTest = uint8_t(value(from.StencilTest));
    state.StencilReference = uint8_t(value(from.StencilReference));
    state.StencilReadMask = uint8_t(value(from.StencilReadMask));
    state.StencilWriteMask = uint8_t(value(from.StencilWriteMask));
    state.StencilPass = uint8_t(value(from.StencilPass));
    state.StencilFail = uint8_t(value(from.StencilFail));
  }
  return state;
}

void Painter::Bind(const DrawItem& item, ShaderProgram& program, const Shader& shader, const Material& material) {
  Gl::UseProgram(program.Name);
  if (_program != &program) ++Frame.ProgramChanges;
  _program = &program;
  const DrawExtras& extras = item.Extras;
  bool hasExtras = extras.Block || extras.MainTexture;
  bool isKnown = program.Material == material.InstanceId() && program.MaterialVersion == material.Version() &&
                 program.GlobalsVersion == Shaders::GlobalsVersion() && !program.HasExtras && !hasExtras;
  program.Material = material.InstanceId();
  program.MaterialVersion = material.Version();
  program.GlobalsVersion = Shaders::GlobalsVersion();
  program.HasExtras = hasExtras;

  for (const ShaderProgram::Use& use : program.Uses) {
    if (isKnown && use.Unit < 0) continue;
    const ShaderProperty& property = shader.Properties()[use.Property];
    const ShaderValue* value = Look(property.Hash, extras.Block, material);
    if (use.Unit >= 0) {
      const Handle<Texture>* held = value ? std::get_if<Handle<Texture>>(&value->Held) : nullptr;
      const Texture* texture = held ? held->Get() : nullptr;
      if (extras.MainTexture && property.Hash == s_mainTexture) texture = extras.MainTexture;
      if (texture && texture->IsBeingDrawn()) texture = nullptr;  // a mirror in its own picture
      Gl::BindTexture(use.Unit, texture ? texture->DeviceTexture() : PlainTexture(property.Default));
      if (isKnown || use.Tiling < 0) continue;
      const Vec4* tiling = extras.Block ? extras.Block->FindTiling(property.Hash) : nullptr;
      Vec4 own = tiling ? *tiling : material.Tiling(property.Hash);
      glUniform4fv(use.Tiling, 1, &own.x);
    } else if (property.Kind == ShaderPropertyKind::Float) {
      const float* number = value ? std::get_if<float>(&value->Held) : nullptr;
      glUniform1f(use.Location, number ? *number : property.Default.x);
    } else {
      const Vec4* vector = value ? std::get_if<Vec4>(&value->Held) : nullptr;
      glUniform4fv(use.Location, 1, vector ? &vector->x : &property.Default.x);
    }
  }
  if (program.Clip >= 0 && extras.Clip) glUniform4fv(program.Clip, 1, &extras.Clip->x);
}

// A coarse form may have sunk into what it leans on, as a board into a wall: it comes as much nearer to the eye.
Mat4 Painter::Raised(const DrawItem& item, Mat4 pose) const {
  if (item.Form == 0) return pose;
  const float error = item.Shape->Forms()[size_t(item.Form - 1)].Error * LargestScale(item.Pose);
  const Vec3 way = _view.IsPerspective ? Normalized(_view.Eye - Vec3(item.Pose[3])) : -_view.Forward;
  pose[3] += Vec4(way * error, 0);
  return pose;
}

// The CPU takes time for each round of a loop, also for those in which nothing is to do.
static int ListOfBits(int bits) {
  uint32_t list = 0;
  for (uint32_t i = 8; i-- > 0;)
    if (bits >> i & 1) list = list << 4 | 8 | i;
  return int(list);
}

static void SetDraw(const ShaderProgram& program, const DrawItem& item, const Harmonics* ambient, const Mat4& pose) {
  static const Harmonics s_dark;
  Vec4 draw[12];
  for (int row = 0; row < 3; ++row) draw[row] = glm::row(pose, row);
  const Harmonics* around = item.Light ? item.Light : ambient;
  PackHarmonics(around ? *around : s_dark, draw + 3);
  draw[10] = item.LightmapPlace;
  draw[11] = Vec4(1);
  if (!item.Bones)  // normals of a squashed thing lean the other way than its edges
    for (int axis = 0; axis < 3; ++axis)
      draw[11][axis] = 1 / std::max(glm::dot(item.Pose[axis], item.Pose[axis]), 1e-12f);
  glUniform4fv(program.Draw, 12, &draw[0].x);
  if (program.Origin >= 0) glUniform4fv(program.Origin, 1, &item.Pose[3].x);
  if (program.Up >= 0) {
    Vec4 up(Normalized(Vec3(item.Pose[1])), 0);
    glUniform4fv(program.Up, 1, &up.x);
  }
  if (program.DrawLights >= 0) glUniform1i(program.DrawLights, ListOfBits(item.Lights));
}

// Calls back with the first index and the count of each stretch that lies in the view.
template <class F>
static void ForEachSeen(const MeshStore::Part& part, const Frustum& frustum, F call) {
  GLsizei first = 0, count = 0;
  for (const MeshStore::Run& run : part.Runs) {
    if (frustum.Sees(run.Box)) {
      count += run.Count;
      continue;
    }
    if (count) call(first, count);
    first += count + run.Count;
    count = 0;
  }
  if (count) call(first, count);
}

void Painter::SubmitSeen(const DrawItem& item, const MeshStore::Part& part, const Frustum& frustum) {
  const MeshStore& store = item.Shape->Store();
  const size_t indexSize = store.IndexType == GL_UNSIGNED_SHORT ? 2 : 4;
  ForEachSeen(part, frustum, [&](GLsizei from, GLsizei count) {
    const size_t at = part.First + size_t(from) * indexSize;
    glDrawElements(part.Shape, count, store.IndexType, reinterpret_cast<const void*>(at));
    Frame.Triangles += count / 3;
    Frame.Vertices += int(int64_t(part.Vertices) * count / part.Count);
  });
}

// Stretches a part of the picture over all of it.
static Mat4 Enlarged(const PixelBox& part, Int2 picture) {
  if (part.IsEmpty()) return Mat4(1);
  const Vec2 low = Vec2(part.Low) / Vec2(picture) * 2.0f - 1.0f, high = Vec2(part.High) / Vec2(picture) * 2.0f - 1.0f;
  return glm::scale(Mat4(1), Vec3(2.0f / (high - low), 1)) * glm::translate(Mat4(1), Vec3(-(low + high) / 2.0f, 0));
}

// `isPartly`: what lies beside the view may be left out, as most of a room that the camera is gliding past.
void Painter::Submit(const DrawItem& item, int form, GLuint posed, bool isPartly) {
  MeshStore& store = item.Shape->Store();
  const MeshStore::Part& part = store.PartOf(item, form);
  if (part.Count == 0) return;
  Gl::BindVertices(posed ? posed : store.Arrays);
  const void* first = reinterpret_cast<const void*>(part.First);
  if (item.InstanceCount) MeshStore::ReadInstances(item.InstanceBuffer);
  const bool isInRuns = isPartly && !part.Runs.empty() && !item.InstanceCount;
  ForEachPart(item.Place, isInRuns ? 0 : part.Vertices, [&](const PixelBox& pixels) {
    if (isInRuns) {
      const Mat4 toPart = Enlarged(pixels, WithinSize) * _view.Projection * _view.View;
      return SubmitSeen(item, part, Frustum(toPart * item.Pose));
    }
    if (item.InstanceCount) {
      glDrawElementsInstanced(part.Shape, part.Count, store.IndexType, first, item.InstanceCount);
    } else {
      glDrawElements(part.Shape, part.Count, store.IndexType, first);
    }
    Frame.Triangles += part.Count / 3 * std::max(1, item.InstanceCount);
    Frame.Vertices += part.Vertices * std::max(1, item.InstanceCount);
  });
  if (item.InstanceCount) MeshStore::ReadInstances(0);
}

namespace {
uint32_t VerticesOf(const DrawItem& item, const MeshStore& store, bool isPosed) {
  if (isPosed) return ShaderPrograms::Plain;
  if (item.InstanceCount) return ShaderPrograms::Instanced;
  return item.Bones && store.HasSkin ? ShaderPrograms::Skinned : ShaderPrograms::Plain;
}
}  // namespace

void Painter::Draw(const DrawItem& item, const Material& material) {
  // Plain grey, so that the thing can still be seen and touched.
  if (HasTriangles(item) && !TryDraw(item, material)) {
    DrawItem grey = item;
    grey.Extras.Block = nullptr;
    TryDraw(grey, PlainMaterials::Grey());
  }
}

bool Painter::TryDraw(const DrawItem& item, const Material& material) {
  const Shader* shader = material.GetShader().Get();
  if (!shader) return false;
  const MeshStore& store = item.Shape->Store();
  const GLuint posed = Posed.ArraysFor(item);
  uint32_t vertices = VerticesOf(item, store, posed);
  const Texture* lightmap = nullptr;
  if (item.Lightmap >= 0 && size_t(item.Lightmap) < Lighting::Lightmaps().size() && store.HasLightmapUvs)
    lightmap = Lighting::Lightmaps()[item.Lightmap].Colors.Get();
  if (lightmap && shader->IsLit()) {
    vertices |= ShaderPrograms::Lightmapped;
    Gl::BindTexture(Gl::LightmapUnit, lightmap->DeviceTexture());
  } else if (item.IsSmall && shader->HasCoarseForm()) {
    vertices |= ShaderPrograms::Coarse;
  }
  if (item.Extras.Clip) vertices |= ShaderPrograms::Clipped;
  uint32_t keywords = material.KeywordBits();
  if (ShaderPrograms::IsLitAtVertices(*shader, vertices) && ShaderPrograms::Needed(*shader, keywords) == 0 &&
      !HasPicture(item, material)) {
    vertices |= ShaderPrograms::Shaded;
    keywords = 0;
  }
  ShaderProgram* program = shader->Programs().Find(*shader, keywords, vertices);
  if (!program) return false;
  Bind(item, *program, *shader, material);
  SetDraw(*program, item, _ambient, Raised(item, posed ? Mat4(1) : item.Pose));
  if ((vertices & ShaderPrograms::VertexMask) == ShaderPrograms::Skinned) BindPose(item);
  FixedState state = StateOf(*shader, material, item.Extras);
  state.IsMirrored = IsMirrored(item);
  Gl::Apply(state);
  Submit(item, item.Form, posed, !material.MovesVertices());
  ++Frame.Draws;
  return true;
}

void Painter::BindPose(const DrawItem& item) {
  const DrawItem* alone = &item;
  if (!_poses.contains(item.Bones)) Prepare({&alone, 1});
  glBindBufferRange(GL_UNIFORM_BUFFER, Gl::PoseBlock, _poseBlock, _poses.at(item.Bones), s_poseBytes);
}

void Painter::DrawDepth(const DrawItem& item, float error) {
  if (!HasTriangles(item)) return;
  const int before = Frame.Vertices;
  DrawShape(item, item.Shape->FormFor(error / LargestScale(item.Pose)),
            {.Cull = StateOf(*item.Look->GetShader(), *item.Look, item.Extras).Cull, .DepthOffset = -2.5f});
  Frame.ShadowVertices += Frame.Vertices - before;
  ++Frame.ShadowDraws;
}

void Painter::DrawShape(const DrawItem& item, int form, const FixedState& state) {
  static Shader s_depth;
  if (s_depth.Body().empty()) s_depth.SetText("state unlit\nvoid Surface(inout SurfaceData s) {}", "depth");
  const GLuint posed = Posed.ArraysFor(item);
  const uint32_t vertices = VerticesOf(item, item.Shape->Store(), posed);
  ShaderProgram* program = s_depth.Programs().Find(s_depth, 0, vertices | ShaderPrograms::DepthOnly);
  if (!program) return;
  Gl::UseProgram(program->Name);
  SetDraw(*program, item, nullptr, posed ? Mat4(1) : item.Pose);
  if (vertices == ShaderPrograms::Skinned) BindPose(item);
  FixedState full = state;
  full.ColorWrite = 0;
  full.IsMirrored = IsMirrored(item);
  Gl::Apply(full);
  Submit(item, form, posed);
}

void Painter::Fill(const Material& material, const Texture* source, const PropertyBlock* block) {
  DrawItem item;
  item.Shape = FullScreenQuad().Get();
  item.Extras.MainTexture = source;
  item.Extras.Block = block;
  Draw(item, material);
}

void Painter::Copy(const Texture& source, const Rect& part) {
  Vec2 whole(std::max(1, source.Width()), std::max(1, source.Height()));
  PropertyBlock block;
  block.SetTiling(s_mainTexture, Vec2(part.Width, part.Height) / whole, Vec2(part.X, part.Y) / whole);
  Fill(PlainMaterials::Copy(), &source, &block);
}

void Drawing::Prepare(SceneObject& root) {
  std::vector<DrawItem> parts;
  std::vector<const DrawItem*> items, casters;
  for (const Ref<Renderer>& renderer : root.GetAllBelow<Renderer>(Inactive::Include)) {
    size_t first = parts.size();
    RenderWorld::Get().PartsOf(*renderer, parts);
    for (size_t i = first; i < parts.size(); ++i) parts[i].Lightmap = renderer->Lightmap;
  }
  for (const DrawItem& part : parts) {
    if (part.Look) items.push_back(&part);
    if (ShadowMap::Casts(part)) casters.push_back(&part);
  }
  if (items.empty()) return;
  // The same kind of target as the screen's, as small as can be.
  Handle<RenderTexture> target =
      RenderTexture::Temporary({.Width = 4, .Height = 4, .DepthBits = 24, .Samples = Quality::SamplesDrawn()});
  // Everything lies far beside the view, so that no pixel is drawn.
  const ViewPoint away{.View = glm::translate(Mat4(1), Vec3(1e6f, 0, 0))};
  Painter& painter = Painter::Get();
  painter.SetView(away, {});
  Gl::BindTarget(target->DeviceTarget());
  Gl::SetViewport(0, 0, 4, 4);
  painter.Prepare(items);
  for (const DrawItem* item : items) {
    painter.Draw(*item, *item->Look);
    if (item->Bones) continue;
    DrawItem small = *item;
    small.IsSmall = true;
    painter.Draw(small, *small.Look);
  }
  ShadowMap::Draw(ShadowMap::Empty(), away, casters);
}

void Painter::Reset() {
  Get().Frame = {};
  PassTimes::BeginFrame();
}
