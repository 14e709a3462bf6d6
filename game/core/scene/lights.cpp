/*
 * Adds point and directional lights to a copy of the given harmonics and returns it; empty
 * references are skipped, and other kinds throw.
 */
#include "game/core/scene/lights.h"

#include "object/type.h"

Harmonics WithLights(Harmonics light, std::span<const Ref<Light>> lights, Vec3 probePosition) {
  for (const Ref<Light>& added : lights) {
    if (!added) continue;
    const SceneObject& source = added->OwnObject();
    switch (added->Kind) {
      case LightKind::Point: {
        const Vec3 towards = source.Position() - probePosition;
        // Fades with the squared distance: 1 at the light itself, 1/7.25 at half the range and
        // 1/26 at the full range, so it never quite ends.
        const float fading = 1 / (1 + 25 * glm::dot(towards, towards) / (added->Range * added->Range));
        light.AddLight(towards, added->Tint, fading * added->Intensity);
        break;
      }
      case LightKind::Directional:
        light.AddLight(source.Rotation() * Vec3(0, 0, -1), added->Tint, added->Intensity);
        break;
      default: throw NotSupportedError(std::string(Types::NameOf(added->Kind)));
    }
  }
  return light;
}
