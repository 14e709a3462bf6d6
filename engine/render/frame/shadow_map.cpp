#include "render/frame/shadow_map.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include <glm/gtc/matrix_transform.hpp>

#include "loop/session.h"
#include "loop/time.h"
#include "render/camera.h"
#include "render/frame/world.h"
#include "render/light.h"
#include "render/material.h"
#include "render/painter.h"
#include "render/quality.h"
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
  Gl::CheckTarget({size, size}, "a shadow's depths");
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
  for (const Depths& map : {_resting.Map, _next.Map, _all}) {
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
  for (Depths* map : {&_resting.Map, &_next.Map, &_all}) *map = MakeMap(size);
  Gl::Held.Targets += 3;
  Gl::Held.TargetBytes += 3 * BytesOf(size);
  _resting.Covers = {};  // all is drawn anew
  _isPreparing = false;
  _drawnMoving = 0;
}

// What the map covers changes seldom, because then everything is drawn anew.
std::optional<ShadowMap::Reach> ShadowMap::Needed(const Casters& casters, Vec3 sun, bool isFresh) const {
  constexpr float step = 0.5f;
  const Quat turn = glm::inverse(LookRotation(-sun));
  const Mat4 intoView = glm::mat4_cast(turn);
  Bounds box = BoundsThrough(casters[0]->Box, intoView);
  for (const SeenThing* caster : casters) box.Include(BoundsThrough(caster->Box, intoView));
  const Reach needed{turn, glm::floor(box.Min() / step) * step - step / 2,
                     glm::ceil(box.Max() / step) * step + step / 2};
  const auto& [ownTurn, low, high] = _resting.Covers;
  const bool isInside = glm::all(glm::greaterThan(box.Min(), low)) && glm::all(glm::lessThan(box.Max(), high));
  const Vec3 size = high - low, least = needed.High - needed.Low;
  const bool isTight = size.x * size.y < 2 * least.x * least.y;
  if (turn == ownTurn && (isFresh ? needed == _resting.Covers : isInside && isTight)) return {};
  return needed;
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

void ShadowMap::Draw(const Depths& into, const Reach& covers, const Casters& casters, PixelBox only) {
  const auto& [turn, low, high] = covers;
  ViewPoint view;
  view.View = glm::mat4_cast(turn);
  view.Projection = glm::orthoLH_NO(low.x, high.x, low.y, high.y, low.z, high.z);
  view.IsPerspective = false;
  std::vector<const DrawItem*> items;
  for (const SeenThing* caster : casters)
    for (const DrawItem& part : caster->Parts)
      if (Casts(part) && (&part == &caster->Parts[0] || part.SubMesh > 0)) items.push_back(&part);  // no stickers
  const Vec3 texel = (high - low) / float(into.Size);
  Draw(into, view, items, std::max(texel.x, texel.y) * 0.9f, only);
}

// Nobody promises where bones carry a mesh.
PixelBox ShadowMap::PlaceOf(const SeenThing& caster, const Resting& in) {
  constexpr int margin = 3;  // pixels: a coarse form lies a little beside the true one
  if (caster.Parts[0].Bones || caster.Box.Extents == Vec3(0)) return {Int2(0), Int2(in.Map.Size)};
  const Bounds box = BoundsThrough(caster.Box, glm::mat4_cast(in.Covers.Turn));
  const Vec2 perMetre = float(in.Map.Size) / Vec2(in.Covers.High - in.Covers.Low);
  const Vec2 low = Vec2(box.Min() - in.Covers.Low) * perMetre, high = Vec2(box.Max() - in.Covers.Low) * perMetre;
  return PixelBox{Int2(glm::floor(low)), Int2(glm::ceil(high))}.Grown(margin);
}

bool ShadowMap::IsKept(const SeenThing& caster) {
  const auto known = _resting.Things.find(caster.Owner->InstanceId());
  if (known == _resting.Things.end() || known->second.State != caster.State) return false;
  known->second.Look = _looks;
  return true;
}

void ShadowMap::DrawResting(Resting& into, const Casters& casters) const {
  Draw(into.Map, into.Covers, casters);
  for (const SeenThing* caster : casters)
    into.Things[caster->Owner->InstanceId()] = {caster->State, PlaceOf(*caster, into), _looks};
}

bool ShadowMap::RenewResting(const Casters& kept, const Casters& fresh) {
  PictureParts left(Int2(_resting.Map.Size));
  const size_t erased = std::erase_if(_resting.Things, [&](const auto& one) {
    if (one.second.Look == _looks) return false;
    left.Mark(one.second.Place);
    return true;
  });
  for (const PixelBox& part : left.Boxes()) {
    const float far = 1;
    Gl::BindTarget(_resting.Map.Target);
    Gl::Clear(nullptr, &far, part.AsRect());
    Casters there;
    for (const SeenThing* caster : kept)
      if (!part.Within(_resting.Things[caster->Owner->InstanceId()].Place).IsEmpty()) there.push_back(caster);
    Draw(_resting.Map, _resting.Covers, there, part);
  }
  DrawResting(_resting, fresh);
  return erased > 0 || !fresh.empty();
}

void ShadowMap::BeginAnew(Resting& map, Reach reach) {
  const float far = 1;
  Gl::BindTarget(map.Map.Target);
  Gl::Clear(nullptr, &far);
  map.Covers = reach;
  map.Things.clear();
}

// Casters are chosen well before they come into view: mostly there is time to draw the next map.
bool ShadowMap::MayWait(const Reach& needed, const Casters& casters, const ViewPoint& view) const {
  constexpr float soon = 0.6f;  // metres
  const auto& [turn, low, high] = _resting.Covers;
  if (needed.Turn != turn || low == high) return false;
  const Frustum frustum(view.Projection * view.View);
  const Mat4 intoView = glm::mat4_cast(turn);
  return std::ranges::all_of(casters, [&](const SeenThing* caster) {
    if (!frustum.Sees(caster->Box, soon)) return true;
    const Bounds box = BoundsThrough(caster->Box, intoView);
    return glm::all(glm::greaterThan(box.Min(), low)) && glm::all(glm::lessThan(box.Max(), high));
  });
}

bool ShadowMap::Prepare(const std::optional<Reach>& needed, const Casters& resting) {
  constexpr size_t frames = 6, fewest = 16;
  if (!_isPreparing && !needed) return false;
  if (!_isPreparing) BeginAnew(_next, *needed);
  _isPreparing = true;
  Casters missing;
  for (const SeenThing* caster : resting)
    if (!_next.Things.contains(caster->Owner->InstanceId())) missing.push_back(caster);
  const size_t now = std::max(fewest, resting.size() / frames);
  if (missing.size() > now) missing.resize(now);
  DrawResting(_next, missing);
  if (missing.size() == now) return false;
  _isPreparing = false;
  std::swap(_resting, _next);
  return true;
}

// Of each caster, and where each of its bones carries its middle.
std::vector<Vec3> ShadowMap::PlacesOf(const Casters& casters) {
  std::vector<Vec3> places;
  for (const SeenThing* caster : casters) {
    places.push_back(caster->Box.Center);
    const DrawItem& first = caster->Parts[0];
    if (!first.Bones || !first.Shape) continue;
    for (const Mat4& bone : *first.Bones) places.emplace_back(bone * Vec4(first.Shape->LocalBounds().Center, 1));
  }
  return places;
}

bool ShadowMap::StandStill(const Casters& moving) const {
  const Vec3 size = _resting.Covers.High - _resting.Covers.Low;
  const float pixel = std::max(size.x, size.y) / float(_all.Size);
  return std::ranges::equal(PlacesOf(moving), _places,
                            [&](Vec3 now, Vec3 before) { return glm::distance(now, before) < pixel; });
}

// While the camera glides along, the same things cast for a while, or the resting ones would be drawn all the time. A
// single picture owes nothing to those before it.
ShadowMap::Chosen ShadowMap::Choose(std::span<const SeenThing> things, LayerMask layers, const ViewPoint& view,
                                    bool isSingle) {
  constexpr int framesUntilRest = 10;
  constexpr float glide = 0.75f;
  if (isSingle || glm::distance(view.Eye, _chosenFrom.Eye) > glide ||
      glm::dot(view.Forward, _chosenFrom.Forward) < 0.996f || view.Projection != _chosenFrom.Projection)
    _chosenFrom = view;
  const Frustum frustum(_chosenFrom.Projection * _chosenFrom.View);
  Chosen chosen;
  for (const SeenThing& thing : things) {
    if (!(thing.Layer & layers.Bits) || !thing.Owner->CastsShadows) continue;
    if (std::none_of(thing.Parts.begin(), thing.Parts.end(), &Casts)) continue;
    const bool isResting = CurrentFrame() - thing.ChangedFrame > framesUntilRest;
    // Something outside the view may still throw its shadow into it.
    if (!frustum.Sees(thing.Box, 1.5f + glide) ||
        glm::distance(thing.Box.Center, _chosenFrom.Eye) > Quality::Shadow.Distance) {
      if (isResting) chosen.Away.push_back(&thing);
      continue;
    }
    chosen.All.push_back(&thing);
    (isResting ? chosen.Resting : chosen.Moving).push_back(&thing);
  }
  return chosen;
}

// Tells whether the map of what rests has changed.
bool ShadowMap::UpdateResting(const Chosen& chosen, Vec3 sun, const ViewPoint& view, bool isSingle) {
  const std::optional<Reach> needed = Needed(chosen.All, sun, isSingle);
  bool isAnew = needed && (isSingle || !MayWait(*needed, chosen.All, view));
  if (isAnew) {
    BeginAnew(_resting, *needed);
    _isPreparing = false;
  } else if (!isSingle) {
    isAnew = Prepare(needed, chosen.Resting);
  }
  Casters kept, fresh;
  std::ranges::copy_if(chosen.Away, std::back_inserter(kept), [&](const SeenThing* thing) { return IsKept(*thing); });
  if (isSingle && !kept.empty()) {
    BeginAnew(_resting, _resting.Covers);
    kept.clear();
  }
  for (const SeenThing* thing : chosen.Resting) (IsKept(*thing) ? kept : fresh).push_back(thing);
  return RenewResting(kept, fresh) || isAnew;
}

void ShadowMap::Update(std::span<const SeenThing> things, LayerMask layers, const ViewPoint& view, ViewLight& light) {
  if (std::exchange(_usedInFrame, CurrentFrame()) != CurrentFrame())  // several cameras may ask
    _isGliding = std::exchange(_seenFrom, view.View) != view.View;
  ++_looks;
  const bool isSingle = !_camera->IsActiveAndEnabled();
  const Chosen chosen = Choose(things, layers, view, isSingle);
  if (chosen.All.empty()) return;

  const int size = _sun->ShadowSize > 0 ? std::clamp(_sun->ShadowSize, 16, 2048)
                                        : 256 << std::clamp(Quality::Shadow.Resolution, 0, 3);
  Allocate(size);
  const bool isChanged = UpdateResting(chosen, light.Sun, view, isSingle);
  const Casters& moving = chosen.Moving;
  const uint64_t movingNow = Signature(moving);
  // Where the processor draws, it must wait for each new map, and draw anew where it differs. Nobody sees whether the
  // shadow of who merely breathes is two frames old: not while all glides past, and on a weak machine not at all.
  const bool mayBeOld =
      (_isGliding || Quality::SparesPixels()) && !isSingle && Gl::IsOnCpu() && CurrentFrame() - _drawnInFrame < 3;
  if (isChanged || (movingNow != _drawnMoving && !(mayBeOld && StandStill(moving)))) {
    Gl::Copy(_resting.Map.Target, _all.Target, {0, 0}, {size, size}, GL_DEPTH_BUFFER_BIT);
    Draw(_all, _resting.Covers, moving);
    static uint64_t s_drawn = 0;
    _version = ++s_drawn;
    if (Gl::IsOnCpu()) glFlush();  // the other cores begin with it while this one looks for what is seen
    _drawnMoving = movingNow;
    _drawnInFrame = CurrentFrame();
    _places = PlacesOf(moving);
  }

  const auto& [turn, low, high] = _resting.Covers;
  light.ShadowFromWorld =
      glm::scale(Mat4(1), 1.0f / (high - low)) * glm::translate(Mat4(1), -low) * glm::mat4_cast(turn);
  light.ShadowMap = _all.Texture;
  light.ShadowTexel = 1.0f / float(size);
  light.ShadowTarget = _all.Target;
  light.ShadowVersion = _version;
}
