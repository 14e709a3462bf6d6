#pragma once
#include <span>

#include "render/light.h"

// The light around a place with that of more lights, which must be points or directional.
Harmonics WithLights(Harmonics light, std::span<const Ref<Light>> lights, Vec3 probePosition);
