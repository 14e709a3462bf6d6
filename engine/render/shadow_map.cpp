#include "render/shadow_map.h"

#include <algorithm>
#include <cmath>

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

GLuint MakeMap(int size, GLuint& target) {
  GLuint map;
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
  return map;
}

bool Casts(const SeenThing& thing) {
  if (!thing.Owner->CastsShadows) return false;
  for (const DrawItem& part : thing.Parts) {
    const Shader* shader = part.Look ? part.Look->GetShader().Get() : nullptr;
    if (shader && shader->GetQueue() == Queue::Opaque && shader->IsLit()) return true;
  }
  return false;
}

uint64_t Signature(const std::vector<SeenThing*>& casters) {
  uint64_t sum = casters.size() + 1;
  for (const SeenThing* caster : casters)  // whatever their order
    sum += (uint64_t(caster->Owner->InstanceId()) * 0x9E3779B97F4A7C15u) ^ (caster->State * 0xC2B2AE3D27D4EB4Fu);
  return sum;
}
}  // namespace

ShadowMap::~ShadowMap() { Free(); }

void ShadowMap::Free() {
  for (GLuint target : {_restingTarget, _allTarget})
    if (target) glDeleteFramebuffers(1, &target), Gl::Deleted(0, target);
  for (GLuint map : {_resting, _all})
    if (map) glDeleteTextures(1, &map), Gl::Deleted(map, 0);
}

bool ShadowMap::IsForgotten() const { return !_sun || CurrentFrame() - _usedInFrame > 300; }

void ShadowMap::Allocate(int size) {
  if (_size == size) return;
  Free();
  _size = size;
  _resting = MakeMap(size, _restingTarget);
  _all = MakeMap(size, _allTarget);
  _drawnResting = _drawnMoving = 0;
}

// Chooses what the map covers: it changes seldom, because then everything is drawn anew.
bool ShadowMap::Frame(const std::vector<SeenThing*>& casters, const ViewPoint& view) {
  constexpr float step = 0.5f;
  Quat turn = glm::inverse(_sun->OwnObject().Rotation());
  Vec3 low(1e9f), high(-1e9f);
  for (const SeenThing* caster : casters) {
    Vec3 center = turn * caster->Box.Center;
    glm::mat3 axes = glm::mat3_cast(turn);
    for (int i = 0; i < 3; ++i) axes[i] = glm::abs(axes[i]);
    Vec3 extents = axes * caster->Box.Extents;
    low = glm::min(low, center - extents);
    high = glm::max(high, center + extents);
  }
  Vec3 newLow = glm::floor(low / step) * step, newHigh = glm::ceil(high / step) * step;
  bool isInside = glm::all(glm::greaterThanEqual(low, _low)) && glm::all(glm::lessThanEqual(high, _high));
  bool isTight = (_high.x - _low.x) * (_high.y - _low.y) < 2 * (newHigh.x - newLow.x) * (newHigh.y - newLow.y) + 1;
  if (turn == _turn && isInside && isTight) return false;
  _turn = turn;
  _low = newLow - Vec3(step / 2);
  _high = newHigh + Vec3(step / 2);
  return true;
}

void ShadowMap::Draw(GLuint target, const std::vector<SeenThing*>& casters, bool clear) {
  Gl::BindTarget(target);
  Gl::SetViewport(0, 0, _size, _size);
  FixedState state;
  state.Cull = 0;
  state.ColorWrite = 0;
  Gl::Apply(state);
  if (clear) {
    const float far = 1;
    glClearDepthf(far);
    glClear(GL_DEPTH_BUFFER_BIT);
  }
  if (casters.empty()) return;
  // The outermost pixels stay empty: beyond the map everything is lit.
  glEnable(GL_SCISSOR_TEST);
  glScissor(1, 1, _size - 2, _size - 2);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(2.5f, 4);
  ViewPoint view;
  view.View = glm::mat4_cast(_turn);
  view.Projection = glm::orthoLH_NO(_low.x, _high.x, _low.y, _high.y, _low.z, _high.z);
  view.IsPerspective = false;
  Painter& painter = Painter::Get();
  painter.SetView(view, ViewLight{});
  std::vector<const DrawItem*> items;
  for (const SeenThing* caster : casters)
    for (const DrawItem& part : caster->Parts)
      if (&part == &caster->Parts[0] || part.SubMesh > 0) items.push_back(&part);  // no stickers
  painter.Prepare(items);
  for (const DrawItem* item : items) painter.DrawDepth(*item);
  glDisable(GL_POLYGON_OFFSET_FILL);
  glDisable(GL_SCISSOR_TEST);
}

void ShadowMap::Update(RenderWorld& world, const Camera& camera, const ViewPoint& view) {
  constexpr int framesUntilRest = 10;
  bool isSecondary = camera.Target() && CurrentFrame() == _usedInFrame && _size;
  _usedInFrame = CurrentFrame();

  // While the camera glides along, the same things cast for a while, or the resting ones would be drawn all the time.
  constexpr float glide = 0.75f;
  if (glm::distance(view.Eye, _chosenFrom.Eye) > glide || glm::dot(view.Forward, _chosenFrom.Forward) < 0.996f ||
      view.Projection != _chosenFrom.Projection)
    _chosenFrom = view;
  Frustum frustum(_chosenFrom.Projection * _chosenFrom.View);
  std::vector<SeenThing*> all, resting, moving;
  for (SeenThing& thing : world.Things()) {
    if (!(thing.Layer & camera.Mask.Bits) || !Casts(thing)) continue;
    // Something outside the view may still throw its shadow into it.
    if (!frustum.Sees(thing.Box, 1.5f + glide) ||
        glm::distance(thing.Box.Center, _chosenFrom.Eye) > Quality::Shadow.Distance)
      continue;
    all.push_back(&thing);
    (CurrentFrame() - thing.ChangedFrame > framesUntilRest ? resting : moving).push_back(&thing);
  }
  if (isSecondary && all.empty()) return;

  int size = _sun->ShadowSize ? _sun->ShadowSize : 256 << std::clamp(Quality::Shadow.Resolution, 0, 3);
  Allocate(size);
  bool isReframed = !all.empty() && !isSecondary && Frame(all, view);
  uint64_t restingNow = Signature(resting), movingNow = Signature(moving);
  if (isSecondary && restingNow != _drawnResting) return;  // the screen's camera decides
  bool drawResting = isReframed || restingNow != _drawnResting;
  if (drawResting) Draw(_restingTarget, resting, true);
  if (!drawResting && movingNow == _drawnMoving) return;
  Gl::BindTarget(_allTarget);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _restingTarget);
  glBlitFramebuffer(0, 0, _size, _size, 0, 0, _size, _size, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, _allTarget);
  Draw(_allTarget, moving, false);
  _drawnResting = restingNow;
  _drawnMoving = movingNow;
}

void ShadowMap::Tell(ViewLight& light) const {
  if (!_size) return;
  Vec3 size = _high - _low;
  Mat4 toMap = glm::scale(Mat4(1), 1.0f / size) * glm::translate(Mat4(1), -_low) * glm::mat4_cast(_turn);
  light.ShadowFromWorld = toMap;
  light.ShadowMap = _all;
  light.ShadowTexel = 1.0f / float(_size);
  light.ShadowDarkness = 1;
}
