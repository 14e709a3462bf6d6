#pragma once
// Light. Ambient and directional lights come from the active scene; if it has none, from the newest scene that has.
#include <optional>
#include <vector>

#include "assets/asset.h"
#include "object/maths.h"
#include "render/frame/view_light.h"
#include "scene/component.h"

class Texture;

// Light from all around a point, as nine coefficients for each of red, green and blue.
struct Harmonics {
  float C[3][9] = {};
  void AddAmbient(Color color);
  // A surface facing it gets 1.06 times its intensity, one facing away 0.06.
  void AddLight(Vec3 towards, Color color, float intensity);
  Vec3 At(Vec3 direction) const;  // linear
  bool operator==(const Harmonics&) const = default;
};

enum class LightKind { Directional, Point, Spot };
enum class ShadowKind { None, Soft };

// Shines along +z of its object. The strongest directional light of the scene casts the shadow; the strongest others
// reach each renderer, up to Quality::PixelLights.
class Light : public Component {
 public:
  LightKind Kind = LightKind::Point;
  Color Tint;
  float Intensity = 1;
  float Range = 10;  // points and spots fade to nothing there
  float Angle = 30;  // of a spot's cone
  ShadowKind Shadow = ShadowKind::None;
  int ShadowSize = 0;  // 0: as Quality::Shadow says

  Vec3 LinearColor() const;
  ViewLight::Other ForView() const;

 private:
  DESCRIBED;
  void OnEnabled() override;
  void OnDisabled() override;
};

// Light from all around, as an artist tells it.
struct LightAround {
  Color Sky{0.94f, 0.92f, 0.95f}, Front{0.97f, 0.93f, 0.89f}, Ground{0.94f, 0.84f, 0.75f};
  float Intensity = 1;

  Harmonics AsHarmonics() const;
};

// One in each scene that has its own mood.
class AmbientLight : public Component, public LightAround {
 private:
  DESCRIBED;
  void OnEnabled() override;
  void OnDisabled() override;
};

// The light at its object's position, for the renderers near it, once Lighting::RebuildProbes has found it. In data:
// "Coefficients", 27 baked numbers, or "Around": { "Sky": ..., "Intensity": ... }; both add up.
class LightProbe : public Component {
 public:
  Harmonics Light;
  std::optional<LightAround> Around;

 private:
  DESCRIBED;
  std::vector<float> Coefficients() const;
  void SetCoefficients(std::vector<float> numbers);
};

struct LightmapSet {
  Handle<Texture> Colors, Directions;  // a colour of 186 leaves the light as it is; directions are only kept
};

// A scene's baked light. When it wakes, those of its maps that Lighting::Lightmaps() lacks are appended, and the
// renderers below it, whose Lightmap counts within Maps, learn where theirs stands.
class SceneLightmaps : public Component {
 public:
  std::vector<LightmapSet> Maps;

 private:
  DESCRIBED;
  void OnWake() override;
};

namespace Lighting {
std::vector<LightmapSet>& Lightmaps();  // one list; scenes append to it, the stage clears it

// Of the probes in all loaded scenes, as collected by RebuildProbes.
std::vector<Harmonics> Probes();
void SetProbes(std::vector<Harmonics> light);
void RebuildProbes();
void RemoveProbes();
}  // namespace Lighting
