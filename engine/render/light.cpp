#include "render/light.h"

#include <algorithm>
#include <cmath>

#include "loop/session.h"
#include "object/type.h"
#include "render/probes.h"
#include "render/quality.h"
#include "render/texture.h"
#include "render/world.h"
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
TYPE(AmbientLight, "Vantor.Engine.AmbientLight") {
  type.Base<Component>();
  type.Field("Sky", &AmbientLight::Sky);
  type.Field("Front", &AmbientLight::Front);
  type.Field("Ground", &AmbientLight::Ground);
  type.Field("Intensity", &AmbientLight::Intensity);
}
TYPE(LightProbe, "Vantor.Engine.LightProbe") { type.Base<Component>(); }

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

Harmonics AmbientLight::AsHarmonics() const {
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
std::vector<LightmapSet> s_lightmaps;
const EnginePart s_part(
    75, [] {}, [] { s_probes.clear(), s_lightmaps.clear(); });
}  // namespace

std::vector<LightmapSet>& Lighting::Lightmaps() { return s_lightmaps; }

std::vector<Harmonics> Lighting::Probes() {
  std::vector<Harmonics> light;
  for (const Probe& probe : s_probes) light.push_back(probe.Light);
  return light;
}

void Lighting::SetProbes(std::vector<Harmonics> light) {
  for (size_t i = 0; i < std::min(light.size(), s_probes.size()); ++i) s_probes[i].Light = light[i];
  RenderWorld::Get().ProbesChanged();
}

void Lighting::RebuildProbes() {
  s_probes.clear();
  for (const Ref<LightProbe>& probe : Scenes::FindAll<LightProbe>())
    s_probes.push_back({probe->OwnObject().Position(), probe->Light});
  RenderWorld::Get().ProbesChanged();
}

void Lighting::RemoveProbes() {
  s_probes.clear();
  RenderWorld::Get().ProbesChanged();
}

bool Probes::Blend(Vec3 place, Harmonics& into) {
  if (s_probes.empty()) return false;
  float sum = 0;
  into = {};
  for (const Probe& probe : s_probes) {
    Vec3 way = probe.Place - place;
    float squared = glm::dot(way, way) + 0.01f, weight = 1 / (squared * squared);
    sum += weight;
    for (int c = 0; c < 3; ++c)
      for (int i = 0; i < 9; ++i) into.C[c][i] += probe.Light.C[c][i] * weight;
  }
  for (auto& color : into.C)
    for (float& k : color) k /= sum;
  return true;
}

int Probes::StrongestLights(const ViewLight& light, Vec3 place) {
  std::pair<float, int> found[ViewLight::MaxOthers];
  int count = 0;
  for (size_t i = 0; i < light.Others.size(); ++i) {
    const ViewLight::Other& other = light.Others[i];
    float strength = other.Color.x + other.Color.y + other.Color.z;
    if (other.Place.w > 0) {
      Vec3 way = Vec3(other.Place) - place;
      float part = glm::dot(way, way) * other.Place.w;
      // A large thing may reach into the light from outside its range.
      strength /= 1 + 25 * part;
    }
    if (strength > 0.001f) found[count++] = {strength, int(i)};
  }
  std::sort(found, found + count, [](auto& a, auto& b) { return a.first > b.first; });
  int mask = 0;
  for (int i = 0; i < std::min(count, Quality::PixelLights); ++i) mask |= 1 << found[i].second;
  return mask;
}
