#include "render/shadow_map.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include <glm/gtc/matrix_transform.hpp>

#include "loop/session.h"
#include "loop/time.h"
#include "render/camera.h"
#include "render/light.h"
#include "render/material.h"
#include "render/painter.h"
#include "render/quality.h"
#include "render/world.h"
#include "scene/scene_object.h"

namespace {
int CurrentFrame() { return Session::IsRunning() ? Time::Frame() : 0; }

size_t BytesOf(int size) { return size_t(size) * size_t(size) * 2; }

ShadowMap::Depths MakeMap(int size) {
  Gl::KeptTarget kept;
  GLuint map, target;
  glGenTextures(1, &map);
  Gl::BindTextureForChange(map);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT16, size, size);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_FUNC, GL_LEQUAL);
  glGenFramebuffers(1, &target);
  Gl::BindTarget(target);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, map, 0);
  const GLenum none = GL_NONE;
  glDrawBuffers(1, &none);
  return {map, target, size};
}

uint64_t Signature(const std::vector<const SeenThing*>& casters) {
  uint64_t sum = casters.size() + 1;
  for (const SeenThing* caster : casters)  // whatever their order
    sum += (uint64_t(caster->Owner->InstanceId()) * 0x9E3779B97F4A7C15u) ^ (caster->State * 0xC2B2AE3D27D4EB4Fu);
  return sum;
}
}  // namespace

const ShadowMap::Depths& ShadowMap::Empty() {
  static const Depths s_empty = MakeMap(4);
  return s_empty;
}

bool ShadowMap::Casts(const DrawItem& part) {
  const Shader* shader = part.Look ? part.Look->GetShader().Get() : nullptr;
  return shader && shader->GetQueue() == Queue::Opaque && shader->IsLit();
}

ShadowMap::~ShadowMap() { Free(); }

void ShadowMap::Free() {
  for (const Depths& map : {_resting, _all}) {
    if (!map.Size) continue;
    glDeleteFramebuffers(1, &map.Target);
    glDeleteTextures(1, &map.Texture);
    Gl::Deleted(map.Texture, map.Target);
    --Gl::Held.Targets;
    Gl::Held.TargetBytes -= BytesOf(map.Size);
  }
}

bool ShadowMap::IsForgotten() const { return !_sun || !_camera || CurrentFrame() - _usedInFrame > 300; }

void ShadowMap::Allocate(int size) {
  if (_all.Size == size) return;
  Free();
  _resting = MakeMap(size);
  _all = MakeMap(size);
  Gl::Held.Targets += 2;
  Gl::Held.TargetBytes += 2 * BytesOf(size);
  _low = _high = Vec3(0);  // all is drawn anew
  _drawnMoving = 0;
}

// Chooses what the map covers: it changes seldom, because then everything is drawn anew.
bool ShadowMap::Frame(const Casters& casters, Vec3 sun, bool isFresh) {
  constexpr float step = 0.5f;
  Quat turn = glm::inverse(LookRotation(-sun));
  Mat4 intoView = glm::mat4_cast(turn);
  Bounds box = BoundsThrough(casters[0]->Box, intoView);
  for (const SeenThing* caster : casters) box.Include(BoundsThrough(caster->Box, intoView));
  Vec3 low = glm::floor(box.Min() / step) * step - step / 2, high = glm::ceil(box.Max() / step) * step + step / 2;
  bool isInside = glm::all(glm::greaterThan(box.Min(), _low)) && glm::all(glm::lessThan(box.Max(), _high));
  bool isTight = (_high.x - _low.x) * (_high.y - _low.y) < 2 * (high.x - low.x) * (high.y - low.y);
  if (turn == _turn && (isFresh ? low == _low && high == _high : isInside && isTight)) return false;
  _turn = turn;
  _low = low;
  _high = high;
  return true;
}

void ShadowMap::Draw(const Depths& into, const ViewPoint& view, std::span<const DrawItem* const> casters, float error,
                     PixelBox only) {
  if (casters.empty()) return;
  Painter& painter = Painter::Get();
  painter.SetView(view, {});
  Gl::BindTarget(into.Target);
  Gl::SetViewport(0, 0, into.Size, into.Size);
  // The outermost pixels stay empty: beyond the map everything is lit.
  const PixelBox inner{Int2(1), Int2(into.Size - 1)};
  Gl::DrawOnlyWithin(only.IsEmpty() ? inner : only.Within(inner));
  painter.Prepare(casters);
  for (const DrawItem* item : casters) painter.DrawDepth(*item, error);
  Gl::DrawEverywhere();
}

void ShadowMap::Draw(const Depths& into, const Casters& casters, PixelBox only) const {
  ViewPoint view;
  view.View = glm::mat4_cast(_turn);
  view.Projection = glm::orthoLH_NO(_low.x, _high.x, _low.y, _high.y, _low.z, _high.z);
  view.IsPerspective = false;
  std::vector<const DrawItem*> items;
  for (const SeenThing* caster : casters)
    for (const DrawItem& part : caster->Parts)
      if (Casts(part) && (&part == &caster->Parts[0] || part.SubMesh > 0)) items.push_back(&part);  // no stickers
  const Vec3 texel = (_high - _low) / float(into.Size);
  Draw(into, view, items, std::max(texel.x, texel.y) * 0.9f, only);
}

// Nobody promises where bones carry a mesh.
PixelBox ShadowMap::PlaceOf(const SeenThing& caster) const {
  constexpr int margin = 3;  // pixels: a coarse form lies a little beside the true one
  if (caster.Parts[0].Bones || caster.Box.Extents == Vec3(0)) return {Int2(0), Int2(_resting.Size)};
  const Bounds box = BoundsThrough(caster.Box, glm::mat4_cast(_turn));
  const Vec2 perMetre = float(_resting.Size) / Vec2(_high - _low);
  const Vec2 low = Vec2(box.Min() - _low) * perMetre, high = Vec2(box.Max() - _low) * perMetre;
  return PixelBox{Int2(glm::floor(low)), Int2(glm::ceil(high))}.Grown(margin);
}

bool ShadowMap::IsKept(const SeenThing& caster) {
  const auto known = _kept.find(caster.Owner->InstanceId());
  if (known == _kept.end() || known->second.State != caster.State) return false;
  known->second.Look = _looks;
  return true;
}

void ShadowMap::DrawResting(const Casters& casters) {
  Draw(_resting, casters);
  for (const SeenThing* caster : casters)
    _kept[caster->Owner->InstanceId()] = {caster->State, PlaceOf(*caster), _looks};
}

bool ShadowMap::RenewResting(const Casters& kept, const Casters& fresh) {
  PictureParts left(Int2(_resting.Size));
  const size_t erased = std::erase_if(_kept, [&](const auto& one) {
    if (one.second.Look == _looks) return false;
    left.Mark(one.second.Place);
    return true;
  });
  for (const PixelBox& part : left.Boxes()) {
    const float far = 1;
    Gl::BindTarget(_resting.Target);
    Gl::Clear(nullptr, &far, part.AsRect());
    Casters there;
    for (const SeenThing* caster : kept)
      if (!part.Within(_kept[caster->Owner->InstanceId()].Place).IsEmpty()) there.push_back(caster);
    Draw(_resting, there, part);
  }
  DrawResting(fresh);
  return erased > 0 || !fresh.empty();
}

void ShadowMap::Update(std::span<const SeenThing> things, LayerMask layers, const ViewPoint& view, ViewLight& light) {
  constexpr int framesUntilRest = 10;
  _usedInFrame = CurrentFrame();

  // While the camera glides along, the same things cast for a while, or the resting ones would be drawn all the time.
  // A single picture owes nothing to those before it.
  constexpr float glide = 0.75f;
  const bool isSingle = !_camera->IsActiveAndEnabled();
  if (isSingle || glm::distance(view.Eye, _chosenFrom.Eye) > glide ||
      glm::dot(view.Forward, _chosenFrom.Forward) < 0.996f || view.Projection != _chosenFrom.Projection)
    _chosenFrom = view;
  Frustum frustum(_chosenFrom.Projection * _chosenFrom.View);
  ++_looks;
  Casters all, resting, moving, kept, fresh;
  for (const SeenThing& thing : things) {
    if (!(thing.Layer & layers.Bits) || !thing.Owner->CastsShadows) continue;
    if (std::none_of(thing.Parts.begin(), thing.Parts.end(), &Casts)) continue;
    const bool isResting = CurrentFrame() - thing.ChangedFrame > framesUntilRest, isKept = isResting && IsKept(thing);
    if (isKept) kept.push_back(&thing);
    // Something outside the view may still throw its shadow into it.
    if (!frustum.Sees(thing.Box, 1.5f + glide) ||
        glm::distance(thing.Box.Center, _chosenFrom.Eye) > Quality::Shadow.Distance)
      continue;
    all.push_back(&thing);
    (isResting ? resting : moving).push_back(&thing);
    if (isResting && !isKept) fresh.push_back(&thing);
  }
  if (all.empty()) return;

  const int size = _sun->ShadowSize > 0 ? std::clamp(_sun->ShadowSize, 16, 2048)
                                        : 256 << std::clamp(Quality::Shadow.Resolution, 0, 3);
  Allocate(size);
  const bool hasOthers = isSingle && kept.size() + fresh.size() > resting.size();  // out of view
  const bool isAnew = Frame(all, light.Sun, isSingle) || hasOthers;
  if (isAnew) {
    const float far = 1;
    Gl::BindTarget(_resting.Target);
    Gl::Clear(nullptr, &far);
    _kept.clear();
    DrawResting(resting);
  }
  const bool isChanged = isAnew || RenewResting(kept, fresh);
  const uint64_t movingNow = Signature(moving);
  if (isChanged || movingNow != _drawnMoving) {
    Gl::Copy(_resting.Target, _all.Target, {0, 0}, {size, size}, GL_DEPTH_BUFFER_BIT);
    Draw(_all, moving);
    static uint64_t s_drawn = 0;
    _version = ++s_drawn;
    if (Gl::IsOnCpu()) glFlush();  // the other cores begin with it while this one looks for what is seen
  }
  _drawnMoving = movingNow;

  light.ShadowFromWorld =
      glm::scale(Mat4(1), 1.0f / (_high - _low)) * glm::translate(Mat4(1), -_low) * glm::mat4_cast(_turn);
  light.ShadowMap = _all.Texture;
  light.ShadowTexel = 1.0f / float(size);
  light.ShadowTarget = _all.Target;
  light.ShadowVersion = _version;
}
