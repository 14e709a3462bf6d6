#include "render/light.h"

#include <algorithm>
#include <cmath>

#include "loop/session.h"
#include "object/type.h"
#include "render/frame/probes.h"
#include "render/frame/world.h"
#include "render/quality.h"
#include "render/texture.h"
#include "scene/scene_object.h"
#include "scene/scenes.h"

TYPE(LightKind, "Vantor.Engine.LightKind") {
  type.Member("Directional", LightKind::Directional);
  type.Member("Point", LightKind::Point);
  type.Member("Spot", LightKind::Spot);
}
TYPE(ShadowKind, "Vantor.Engine.ShadowKind") {
  type.Member("None", ShadowKind::None);
  type.Member("Soft", ShadowKind::Soft);
}
TYPE(Light, "Vantor.Engine.Light") {
  type.Base<Component>();
  type.Field("Kind", &Light::Kind);
  type.Field("Tint", &Light::Tint);
  type.Field("Intensity", &Light::Intensity);
  type.Field("Range", &Light::Range);
  type.Field("Angle", &Light::Angle);
  type.Field("Shadow", &Light::Shadow);
  type.Field("ShadowSize", &Light::ShadowSize);
}
template <class T>
static void DescribeAround(Description<T>& type) {
  type.Field("Sky", &LightAround::Sky);
  type.Field("Front", &LightAround::Front);
  type.Field("Ground", &LightAround::Ground);
  type.Field("Intensity", &LightAround::Intensity);
}
TYPE(LightAround, "Vantor.Engine.LightAround") { DescribeAround(type); }
TYPE(AmbientLight, "Vantor.Engine.AmbientLight") {
  type.Base<Component>();
  DescribeAround(type);
}
TYPE(LightProbe, "Vantor.Engine.LightProbe") {
  type.Base<Component>();
  type.Field("Coefficients", &LightProbe::Coefficients, &LightProbe::SetCoefficients);
  type.Field("Around", &LightProbe::Around);
}
TYPE(LightmapSet, "Vantor.Engine.LightmapSet") {
  type.Field("Colors", &LightmapSet::Colors);
  type.Field("Directions", &LightmapSet::Directions);
}
TYPE(SceneLightmaps, "Vantor.Engine.SceneLightmaps") {
  type.Base<Component>();
  type.Field("Maps", &SceneLightmaps::Maps);
}

// As the shaders decode.
static Vec3 Decode(const Color& color) {
  Vec3 c(color.R, color.G, color.B);
  return c * (c * (c * 0.3053f + 0.6822f) + 0.0125f);
}

// The basis: 1, y, z, x, xy, yz, 3zz - 1, xz, xx - yy.
void Harmonics::AddAmbient(Color color) {
  Vec3 light = Decode(color);
  for (int c = 0; c < 3; ++c) C[c][0] += light[c];
}

void Harmonics::AddLight(Vec3 towards, Color color, float intensity) {
  // What a cosine lobe leaves in nine coefficients: 1/4 + 1/2 cos + 5/16 (3 cos cos - 1) / 2.
  Vec3 d = Normalized(towards);
  const float lobe[9] = {0.25f,
                         0.5f * d.y,
                         0.5f * d.z,
                         0.5f * d.x,
                         0.9375f * d.x * d.y,
                         0.9375f * d.y * d.z,
                         0.078125f * (3 * d.z * d.z - 1),
                         0.9375f * d.x * d.z,
                         0.234375f * (d.x * d.x - d.y * d.y)};
  Vec3 light = Decode(color) * intensity;
  for (int c = 0; c < 3; ++c)
    for (int i = 0; i < 9; ++i) C[c][i] += light[c] * lobe[i];
}

Vec3 Harmonics::At(Vec3 n) const {
  const float basis[9] = {1, n.y, n.z, n.x, n.x * n.y, n.y * n.z, 3 * n.z * n.z - 1, n.x * n.z, n.x * n.x - n.y * n.y};
  Vec3 light;
  for (int c = 0; c < 3; ++c)
    for (int i = 0; i < 9; ++i) light[c] += C[c][i] * basis[i];
  return light;
}

void Light::OnEnabled() { RenderWorld::Get().Lights.emplace_back(this); }
void Light::OnDisabled() { std::erase(RenderWorld::Get().Lights, Ref<Light>(this)); }
void AmbientLight::OnEnabled() { RenderWorld::Get().Ambients.emplace_back(this); }
void AmbientLight::OnDisabled() { std::erase(RenderWorld::Get().Ambients, Ref<AmbientLight>(this)); }

Vec3 Light::LinearColor() const { return Decode(Tint) * Intensity; }

ViewLight::Other Light::ForView() const {
  const SceneObject& object = OwnObject();
  Vec3 forward = object.Rotation() * Vec3(0, 0, 1);
  ViewLight::Other light;
  light.Color = Vec4(LinearColor(), 0);
  light.Forward = Vec4(forward, Kind == LightKind::Spot ? std::cos(glm::radians(Angle / 2)) : -2);
  light.Place =
      Kind == LightKind::Directional ? Vec4(-forward, 0) : Vec4(object.Position(), 1 / std::max(Range * Range, 1e-6f));
  return light;
}

Harmonics LightAround::AsHarmonics() const {
  Vec3 sky = Decode(Sky) * Intensity, front = Decode(Front) * Intensity, ground = Decode(Ground) * Intensity;
  Vec3 around = (sky + ground) * 0.5f;
  Harmonics light;
  for (int c = 0; c < 3; ++c) {
    light.C[c][0] = around[c];
    light.C[c][1] = (sky[c] - ground[c]) * 0.5f;
    light.C[c][2] = around[c] - front[c];  // the viewer's side is -z
  }
  return light;
}

namespace {
struct Probe {
  Vec3 Place;
  Harmonics Light;
};
std::vector<Probe> s_probes;
uint32_t s_probesVersion = 1;
std::vector<LightmapSet> s_lightmaps;
const EnginePart s_lightPart(
    PartOrder::Lights, [] {}, [] { s_probes.clear(), s_lightmaps.clear(); });

void AddWeighted(Harmonics& sum, const Harmonics& light, float weight) {
  for (int c = 0; c < 3; ++c)
    for (int i = 0; i < 9; ++i) sum.C[c][i] += light.C[c][i] * weight;
}
}  // namespace

std::vector<float> LightProbe::Coefficients() const {
  std::vector<float> numbers;
  for (const auto& color : Light.C) numbers.insert(numbers.end(), std::begin(color), std::end(color));
  return numbers;
}

void LightProbe::SetCoefficients(std::vector<float> numbers) {
  numbers.resize(27);
  for (size_t i = 0; i < numbers.size(); ++i) Light.C[i / 9][i % 9] = numbers[i];
}

void SceneLightmaps::OnWake() {
  std::vector<int> places;
  for (const LightmapSet& map : Maps) {
    auto known = std::find_if(s_lightmaps.begin(), s_lightmaps.end(),
                              [&](const LightmapSet& other) { return other.Colors == map.Colors; });
    places.push_back(int(known - s_lightmaps.begin()));
    if (known == s_lightmaps.end()) s_lightmaps.push_back(map);
  }
  for (const Ref<Renderer>& renderer : OwnObject().GetAllBelow<Renderer>(Inactive::Include))
    if (renderer->OwnObject().GetAbove<SceneLightmaps>() == this)
      renderer->Lightmap = size_t(renderer->Lightmap) < places.size() ? places[size_t(renderer->Lightmap)] : -1;
}

std::vector<LightmapSet>& Lighting::Lightmaps() { return s_lightmaps; }

std::vector<Harmonics> Lighting::Probes() {
  std::vector<Harmonics> light;
  for (const Probe& probe : s_probes) light.push_back(probe.Light);
  return light;
}

void Lighting::SetProbes(std::vector<Harmonics> light) {
  for (size_t i = 0; i < std::min(light.size(), s_probes.size()); ++i) s_probes[i].Light = light[i];
  ++s_probesVersion;
}

void Lighting::RebuildProbes() {
  s_probes.clear();
  for (const Ref<LightProbe>& probe : Scenes::FindAll<LightProbe>()) {
    s_probes.push_back({probe->OwnObject().Position(), probe->Light});
    if (probe->Around) AddWeighted(s_probes.back().Light, probe->Around->AsHarmonics(), 1);
  }
  ++s_probesVersion;
}

void Lighting::RemoveProbes() {
  s_probes.clear();
  ++s_probesVersion;
}

bool ProbedLight::AreThere() { return !s_probes.empty(); }

const Harmonics& ProbedLight::At(Vec3 place) {
  if (_version == s_probesVersion && _place == place) return _light;
  _version = s_probesVersion;
  _place = place;
  auto weight = [&](const Probe& probe) {
    Vec3 way = probe.Place - place;
    float squared = glm::dot(way, way) + 0.01f;
    return 1 / (squared * squared);
  };
  float sum = 0;
  for (const Probe& probe : s_probes) sum += weight(probe);
  _light = {};
  for (const Probe& probe : s_probes) AddWeighted(_light, probe.Light, weight(probe) / sum);
  return _light;
}

int StrongestLights(const ViewLight& light, const Bounds& box) {
  std::pair<float, int> found[ViewLight::MaxOthers];
  int count = 0;
  for (size_t i = 0; i < light.Others.size(); ++i) {
    const ViewLight::Other& other = light.Others[i];
    float strength = other.Color.x + other.Color.y + other.Color.z;
    if (other.Place.w > 0) {
      Vec3 way = Vec3(other.Place) - glm::clamp(Vec3(other.Place), box.Min(), box.Max());
      float part = glm::dot(way, way) * other.Place.w;
      strength = part < 1 ? strength / (1 + 25 * part) : 0;
    }
    if (strength > 0.001f) found[count++] = {strength, int(i)};
  }
  std::stable_sort(found, found + count, [](auto& a, auto& b) { return a.first > b.first; });
  int mask = 0;
  for (int i = 0; i < std::min(count, Quality::PixelLights); ++i) mask |= 1 << found[i].second;
  return mask;
}
