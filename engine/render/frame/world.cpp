#include "render/frame/world.h"

#include <algorithm>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "render/camera.h"
#include "render/effects.h"
#include "render/enclosure.h"
#include "render/frame/instanced_draws.h"
#include "render/frame/shadow_map.h"
#include "render/models/mesh_store.h"
#include "render/quality.h"
#include "scene/scene_object.h"
#include "scene/scenes.h"

namespace {
std::unique_ptr<RenderWorld> s_world;
const EnginePart s_worldPart(
    PartOrder::RenderWorld, [] { s_world = std::make_unique<RenderWorld>(); }, &RenderWorld::Reset);

const EngineEntry s_letGo(typeid(Phases::EndOfFrame), EngineOrder::LetGoOfDrawn, typeid(RenderWorld),
                          [] { RenderWorld::Get().LetGo(); });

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

void RenderWorld::PartsOf(Renderer& renderer, std::vector<DrawItem>& into) {
  renderer.Parts(into);
  LookChanged(renderer);  // it now takes its changes as told
}

void RenderWorld::LetGo() {
  std::erase_if(_shadows, [](auto& map) { return map->IsForgotten(); });
  if (_instanced) _instanced->LetGo();
}

void RenderWorld::Refresh() {
  for (const Ref<SceneObject>& object : _moved.Take()) {
    if (!object) continue;
    for (const Ref<Renderer>& renderer : object->GetComponents<Renderer>()) LookChanged(*renderer);
  }
  for (SeenThing& thing : _things) {
    bool isChanging = !thing.Owner->IsAtRest();
    if (!thing.IsDirty && !isChanging) continue;
    Renew(thing);
    thing.IsDirty = isChanging;  // the last particle goes without a word
  }
}

void RenderWorld::Renew(SeenThing& thing) {
  Renderer& owner = *thing.Owner;
  const SceneObject& object = owner.OwnObject();
  thing.Layer = 1u << object.Layer();
  thing.Origin = object.Position();
  thing.Box = owner.WorldBounds();
  thing.Diagonal = glm::length(thing.Box.Size());
  uint64_t state = owner.State();
  if (state != thing.State) {
    thing.ChangedFrame = thing.State == 0 ? -1000 : Frame();  // what has just come is taken as resting
    thing.State = state;
  }
  thing.Parts.clear();
  if (IsFinite(thing.Origin) && IsFinite(thing.Box.Center) && IsFinite(thing.Box.Extents)) owner.Parts(thing.Parts);
}

// Never the parts of a doll: they must all be lit alike.
static bool IsSmall(const DrawItem& part, float pixelsAcross) {
  constexpr float largest = 128;
  const float pixelsPerVertex = Quality::SparesPixels() ? 50 : 24;
  if (pixelsAcross > largest || part.Bones) return false;
  const int vertices =
      part.Form == 0 ? part.Shape->VertexCount() : part.Shape->Store().PartOf(part, part.Form).Vertices;
  return pixelsAcross * pixelsAcross < pixelsPerVertex * float(vertices);
}

// What counts as small does not depend on the render scale: else furniture changes its look with it.
static float ScaleOf(const Camera& camera) {
  return float(camera.ScaledPixelSize().y) / std::max(1.0f, camera.PixelRect().Height);
}

// Only for what is small on the screen: walls and furniture need their corners for lamps and baked shade, and icons are
// looked at closely.
void RenderWorld::ChooseForms(std::span<DrawItem> parts, const Camera& camera, const ViewPoint& view) {
  // Pixels. With more, a pattern would sink into what it lies on, and a doll's mouth into its face or its skin through
  // its dress.
  constexpr float visible = 0.6f, visibleOnDolls = 0.5f, largest = 280;
  const float scale = ScaleOf(camera);
  const float pixelsPerMetre = view.Projection[1][1] * float(camera.ScaledPixelSize().y) / 2;  // at a depth of 1
  for (DrawItem& part : parts) {
    if (part.Shape->Forms().empty()) continue;
    const Bounds box = BoundsThrough(part.Shape->LocalBounds(), part.Pose);
    const float size = glm::length(box.Size());
    const float depth = glm::dot(box.Center - view.Eye, view.Forward) - size / 2;
    const float pixels = pixelsPerMetre / (view.IsPerspective ? std::max(depth, 0.1f) : 1);
    part.Form = camera.Target() || size * pixels > largest * scale
                    ? 0
                    : part.Shape->FormFor((part.Bones ? visibleOnDolls : visible) / pixels / LargestScale(part.Pose));
  }
}

std::function<bool(const Bounds&)> RenderWorld::WhatIsHidden(const ViewPoint& view) const {
  std::vector<Enclosure::Walls> shut;
  for (const Ref<Enclosure>& one : Enclosures)
    if (const auto walls = one->Shut()) shut.push_back(*walls);
  std::vector<Partition::Shade> shades;
  for (const Ref<Partition>& one : Partitions)
    if (const auto shade = view.IsPerspective ? one->From(view.Eye) : std::nullopt) shades.push_back(*shade);
  return [shut = std::move(shut), shades = std::move(shades)](const Bounds& box) {
    return std::ranges::any_of(shut, [&](const Enclosure::Walls& walls) { return walls.Hide(box); }) ||
           std::ranges::any_of(shades, [&](const Partition::Shade& shade) { return Partition::Hides(shade, box); });
  };
}

void RenderWorld::Collect(const Camera& camera, const ViewPoint& view, const ViewLight& light, DrawList& list) {
  Frustum frustum(view.Projection * view.View);
  const float pixelsPerMetre = view.Projection[1][1] * float(camera.ScaledPixelSize().y) / 2;  // at a depth of 1
  const float scale = ScaleOf(camera);
  const bool hasProbes = ProbedLight::AreThere();
  const auto isHidden = WhatIsHidden(view);
  for (SeenThing& thing : _things) {
    if (!(thing.Layer & camera.Mask.Bits) || thing.Parts.empty() || !frustum.Sees(thing.Box) || isHidden(thing.Box))
      continue;
    // Its public fields change without a word, and are read here.
    Renderer& owner = *thing.Owner;
    owner.Face(view);
    const Harmonics* around = nullptr;
    if (hasProbes && owner.UsesProbes)
      around = &thing.Light.At(owner.ProbeAnchor ? owner.ProbeAnchor->Position() : thing.Box.Center);
    int lights = light.Others.empty() ? 0 : StrongestLights(light, thing.Box);
    const float depth = glm::dot(thing.Box.Center - view.Eye, view.Forward);
    const float pixels = thing.Diagonal * pixelsPerMetre / (view.IsPerspective ? std::max(depth, 1e-3f) : 1);
    ChooseForms(thing.Parts, camera, view);
    for (DrawItem& part : thing.Parts) {
      part.Across = pixels;
      part.IsSmall = IsSmall(part, pixels / scale);
      part.Light = around;
      part.Lights = lights;
      part.Lightmap = owner.Lightmap;
      if (owner.Lightmap >= 0) part.LightmapPlace = owner.LightmapPlace;
    }
    const float reach = depth + glm::dot(glm::abs(view.Forward), thing.Box.Extents);
    list.AddKept(thing.Parts, list.Order(owner.SortLayer, owner.SortOrder, thing.Origin), reach);
  }
  for (IDrawn* drawn : Drawn) drawn->Collect(list, camera);
}

// Those of the active scene; if it has none, of the newest scene that has.
template <class T>
static std::vector<Ref<T>> OfLeadingScene(std::vector<Ref<T>> all) {
  std::vector<Scene> scenes = Scenes::All();
  scenes.push_back(Scenes::Active());
  for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene) {
    auto isElsewhere = [&](const Ref<T>& one) { return one->OwnObject().GetScene() != *scene; };
    if (std::all_of(all.begin(), all.end(), isElsewhere)) continue;
    std::erase_if(all, isElsewhere);
    break;
  }
  return all;
}

void RenderWorld::AddOthers(ViewLight& light, Ref<Light> sun, const ViewPoint& view) const {
  Frustum frustum(view.Projection * view.View);
  std::vector<std::pair<float, Ref<Light>>> found;  // by distance
  for (const Ref<Light>& other : Lights) {
    if (!other || other == sun || other->Intensity <= 0) continue;
    const SceneObject& object = other->OwnObject();
    if (other->Kind == LightKind::Directional) {
      if (sun && object.GetScene() == sun->OwnObject().GetScene()) found.emplace_back(0, other);
    } else if (frustum.Sees({object.Position(), {}}, other->Range)) {
      found.emplace_back(glm::distance(view.Eye, object.Position()), other);
    }
  }
  std::stable_sort(found.begin(), found.end(), [](auto& a, auto& b) { return a.first < b.first; });
  if (found.size() > ViewLight::MaxOthers) found.resize(ViewLight::MaxOthers);
  for (const auto& [distance, other] : found) light.Others.push_back(other->ForView());
}

static bool LookAlike(const Camera& a, const Camera& b) {
  return a.Target() == b.Target() && Same(a.OwnObject().Position(), b.OwnObject().Position()) &&
         Same(a.OwnObject().Rotation(), b.OwnObject().Rotation()) && a.IsOrthographic == b.IsOrthographic;
}

// Cameras that draw layers of one view share one shadow: a prop that is lifted above the trays still darkens the floor.
void RenderWorld::AddShadow(ViewLight& light, Ref<Light> sun, const Camera& camera, const ViewPoint& view) {
  const Camera* first = &camera;
  LayerMask layers = camera.Mask;
  for (const Ref<Camera>& other : Cameras) {
    if (!other || !camera.IsActiveAndEnabled() || !LookAlike(camera, *other)) continue;
    layers = layers | other->Mask;
    if (std::pair(other->Depth, other->InstanceId()) < std::pair(first->Depth, first->InstanceId()))
      first = other.Get();
  }
  auto known = std::find_if(_shadows.begin(), _shadows.end(), [&](auto& map) { return map->IsOf(sun, *first); });
  if (known == _shadows.end()) known = _shadows.insert(_shadows.end(), std::make_unique<ShadowMap>(sun, first));
  ViewPoint shared = view;
  shared.Projection = first->Projection();
  (*known)->Update(_things, layers, shared, light);
}

ViewLight RenderWorld::LightFor(const Camera& camera, const ViewPoint& view) {
  ViewLight light;
  std::erase_if(Ambients, [](const Ref<AmbientLight>& ambient) { return !ambient; });
  const std::vector<Ref<AmbientLight>> ambients = OfLeadingScene(Ambients);
  _ambient = ambients.empty() ? LightAround().AsHarmonics() : ambients.back()->AsHarmonics();
  light.Ambient = &_ambient;
  if (Ref<PostProcess> post = camera.OwnObject().GetComponent<PostProcess>()) light.MoreOcclusion = post->Occlusion();

  std::vector<Ref<Light>> suns = Lights;
  std::erase_if(suns, [](const Ref<Light>& one) { return !one || one->Kind != LightKind::Directional; });
  Ref<Light> sun;
  for (const Ref<Light>& one : OfLeadingScene(std::move(suns)))
    if (!sun || one->Intensity > sun->Intensity) sun = one;
  if (Quality::PixelLights > 0) AddOthers(light, sun, view);
  light.Sun = {0, 1, 0};
  if (!sun) return light;

  const ShaderValue* turned = Shaders::Global("_LightDirOverride");
  light.Sun = Normalized(turned ? Vec3(turned->Get<Vec4>()) : Vec3(0));
  if (light.Sun == Vec3(0)) light.Sun = sun->OwnObject().Rotation() * Vec3(0, 0, -1);
  light.SunColor = sun->LinearColor();
  if (sun->Shadow != ShadowKind::None && Quality::Shadow.Shadows != 0) AddShadow(light, sun, camera, view);
  return light;
}
