#include "render/world.h"

#include <algorithm>

#include <glm/gtc/matrix_access.hpp>

#include "loop/session.h"
#include "loop/time.h"
#include "render/camera.h"
#include "render/instanced_draws.h"
#include "render/probes.h"
#include "render/quality.h"
#include "render/shadow_map.h"
#include "scene/scene_object.h"
#include "scene/scenes.h"

namespace {
std::unique_ptr<RenderWorld> s_world;
const EnginePart s_part(
    70, [] { s_world = std::make_unique<RenderWorld>(); }, &RenderWorld::Reset);

int Frame() { return Session::IsRunning() ? Time::Frame() : 0; }

template <class T>
void Forget(std::vector<T*>& all, T& one) {
  std::erase(all, &one);
}
}  // namespace

RenderWorld::RenderWorld() = default;
RenderWorld::~RenderWorld() = default;
RenderWorld& RenderWorld::Get() {
  if (!s_world) s_world = std::make_unique<RenderWorld>();
  return *s_world;
}
void RenderWorld::Reset() { s_world.reset(); }

InstancedDraws& RenderWorld::Instanced() {
  if (!_instanced) {
    _instanced = std::make_unique<InstancedDraws>();
    Drawn.push_back(_instanced.get());
  }
  return *_instanced;
}

void Drawing::Add(IDrawn& drawn) { RenderWorld::Get().Drawn.push_back(&drawn); }
void Drawing::Remove(IDrawn& drawn) { Forget(RenderWorld::Get().Drawn, drawn); }
void Drawing::Add(IOverlay& overlay) { RenderWorld::Get().Overlays.push_back(&overlay); }
void Drawing::Remove(IOverlay& overlay) { Forget(RenderWorld::Get().Overlays, overlay); }

Frustum::Frustum(const Mat4& m) {
  for (int i = 0; i < 3; ++i) {
    Planes[2 * i] = glm::row(m, 3) + glm::row(m, i);
    Planes[2 * i + 1] = glm::row(m, 3) - glm::row(m, i);
  }
  for (Vec4& plane : Planes) plane /= std::max(glm::length(Vec3(plane)), 1e-20f);
}

bool Frustum::Sees(const Bounds& box, float margin) const {
  for (const Vec4& plane : Planes) {
    Vec3 normal(plane);
    if (glm::dot(normal, box.Center) + plane.w + glm::dot(glm::abs(normal), box.Extents) + margin < 0) return false;
  }
  return true;
}

void RenderWorld::Add(Renderer& renderer) {
  if (renderer._place >= 0) return;
  renderer._place = int(_things.size());
  _things.emplace_back().Owner = &renderer;
  _moved.Watch(renderer.OwnObject());
}

void RenderWorld::Remove(Renderer& renderer) {
  if (renderer._place < 0) return;
  if (size_t(renderer._place) + 1 < _things.size()) {
    _things[renderer._place] = std::move(_things.back());
    _things[renderer._place].Owner->_place = renderer._place;
  }
  _things.pop_back();
  renderer._place = -1;
}

void RenderWorld::LookChanged(Renderer& renderer) {
  if (renderer._place >= 0) _things[renderer._place].IsDirty = true;
}

void RenderWorld::ProbesChanged() {
  for (SeenThing& thing : _things) thing.IsDirty = true;
}

void RenderWorld::Refresh() {
  for (const Ref<SceneObject>& object : _moved.Take()) {
    if (!object) continue;
    for (const Ref<Renderer>& renderer : object->GetComponents<Renderer>()) LookChanged(*renderer);
  }
  for (SeenThing& thing : _things) {
    if (!thing.IsDirty && thing.Owner->IsAtRest()) continue;
    Renew(thing);
  }
}

void RenderWorld::Renew(SeenThing& thing) {
  Renderer& owner = *thing.Owner;
  const SceneObject& object = owner.OwnObject();
  thing.IsDirty = false;
  thing.Layer = 1u << object.Layer();
  thing.Origin = object.Position();
  thing.Box = owner.WorldBounds();
  uint64_t state = owner.State();
  if (state != thing.State) {
    thing.ChangedFrame = thing.State == 0 ? -1000 : Frame();  // what has just come is taken as resting
    thing.State = state;
  }
  thing.Parts.clear();
  if (!IsFinite(thing.Origin) || !IsFinite(thing.Box.Center)) return;
  owner.Parts(thing.Parts);
  Vec3 anchor = owner.ProbeAnchor ? owner.ProbeAnchor->Position() : thing.Box.Center;
  thing.HasOwnLight = owner.UsesProbes && Probes::Blend(anchor, thing.Light);
}

void RenderWorld::Collect(const Camera& camera, const ViewPoint& view, const ViewLight& light, DrawList& list) {
  Frustum frustum(view.Projection * view.View);
  for (SeenThing& thing : _things) {
    if (!(thing.Layer & camera.Mask.Bits) || thing.Parts.empty() || !frustum.Sees(thing.Box)) continue;
    DrawOrder order = list.Order(thing.Owner->SortLayer, thing.Owner->SortOrder, thing.Origin);
    float reach =
        glm::dot(thing.Box.Center - view.Eye, view.Forward) + glm::dot(glm::abs(view.Forward), thing.Box.Extents);
    thing.Owner->Face(view);
    int lights = light.Others.empty() ? 0 : Probes::StrongestLights(light, thing.Box.Center);
    for (DrawItem& part : thing.Parts) {
      part.Light = thing.HasOwnLight ? &thing.Light : nullptr;
      part.Lights = lights;
      list.AddKept(part, order, reach);
    }
  }
  for (IDrawn* drawn : Drawn) drawn->Collect(list, camera);
}

Ref<Light> RenderWorld::FindSun() const {
  Ref<Light> best;
  auto strongestOf = [&](Scene scene) {
    for (const Ref<Light>& light : Lights)
      if (light && light->Kind == LightKind::Directional && light->OwnObject().GetScene() == scene &&
          (!best || light->Intensity > best->Intensity))
        best = light;
    return bool(best);
  };
  if (strongestOf(Scenes::Active())) return best;
  std::vector<Scene> scenes = Scenes::All();
  for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene)
    if (strongestOf(*scene)) break;
  return best;
}

void RenderWorld::FindAmbient() {
  Ref<AmbientLight> found;
  auto newestOf = [&](Scene scene) {
    for (const Ref<AmbientLight>& light : Ambients)
      if (light && light->OwnObject().GetScene() == scene) found = light;
    return bool(found);
  };
  if (!newestOf(Scenes::Active())) {
    std::vector<Scene> scenes = Scenes::All();
    for (auto scene = scenes.rbegin(); scene != scenes.rend() && !newestOf(*scene);) ++scene;
  }
  _ambient = found ? found->AsHarmonics() : AmbientLight().AsHarmonics();
}

void RenderWorld::AddOthers(ViewLight& light, Ref<Light> sun, Vec3 eye) const {
  struct Candidate {
    float Distance;
    Ref<Light> Source;
  };
  std::vector<Candidate> found;
  for (const Ref<Light>& other : Lights) {
    if (!other || other == sun || other->Intensity <= 0) continue;
    if (other->Kind == LightKind::Directional) {
      if (sun && other->OwnObject().GetScene() == sun->OwnObject().GetScene()) found.push_back({0, other});
    } else {
      found.push_back({glm::distance(eye, other->OwnObject().Position()), other});
    }
  }
  std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a.Distance < b.Distance; });
  if (found.size() > ViewLight::MaxOthers) found.resize(ViewLight::MaxOthers);
  for (const Candidate& one : found) light.Others.push_back(one.Source->ForView());
}

ViewLight RenderWorld::LightFor(const Camera& camera, const ViewPoint& view) {
  ViewLight light;
  FindAmbient();
  light.Ambient = &_ambient;
  Ref<Light> sun = FindSun();
  if (Quality::PixelLights > 0) AddOthers(light, sun, view.Eye);
  if (!sun) return light;
  light.Sun = sun->OwnObject().Rotation() * Vec3(0, 0, -1);
  light.SunColor = sun->LinearColor();
  if (sun->Shadow == ShadowKind::None || Quality::Shadow.Shadows == 0) return light;

  std::erase_if(_shadows, [](auto& map) { return map->IsForgotten(); });
  auto known = std::find_if(_shadows.begin(), _shadows.end(), [&](auto& map) { return map->Sun() == sun; });
  if (known == _shadows.end()) {
    _shadows.push_back(std::make_unique<ShadowMap>(sun));
    known = _shadows.end() - 1;
  }
  (*known)->Update(*this, camera, view);
  (*known)->Tell(light);
  return light;
}
