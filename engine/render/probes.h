#pragma once
// The light that reaches one place.
#include "render/light.h"
#include "render/painter.h"

namespace Probes {
bool Blend(Vec3 place, Harmonics& into);                  // false: there are none
int StrongestLights(const ViewLight& light, Vec3 place);  // a bit for each, at most Quality::PixelLights
}  // namespace Probes
