#include "game/alchemy/liquids/poured_particles.h"

#include "render/particles/particles.h"

static float BrightnessOf(Color color) { return std::max({color.R, color.G, color.B}); }

PouredParticles::PouredParticles(Ref<ParticleSystem> system)
    : System(system),
      StartingEmissionRate(system->EmissionRate),
      StartingColorValue(BrightnessOf(system->StartColor.A)) {}

void PouredParticles::Tint(Color color) {
  if (!System) return;
  const float brightness = BrightnessOf(color), wanted = StartingColorValue;
  if (wanted != 1) {
    const float factor = brightness > 0 ? wanted / brightness : 0;
    color =
        brightness > 0 ? Color{color.R * factor, color.G * factor, color.B * factor} : Color{wanted, wanted, wanted};
  }
  color.A = System->StartColor.A.A;
  System->StartColor = ParticleColor::Of(color);
}

void PouredParticles::SetFlowing(bool isFlowing) {
  if (System) System->EmissionRate = isFlowing ? StartingEmissionRate : 0;
}
