#include "game/alchemy/liquids/poured_particles.h"

#include "render/particles.h"

static float BrightnessOf(Color color) { return std::max({color.R, color.G, color.B}); }

PouredParticles::PouredParticles(Ref<ParticleSystem> system)
    : System(system),
      StartingEmissionRate(system->EmissionRate),
      StartingColorValue(BrightnessOf(system->StartColor.A)) {}

void PouredParticles::Tint(Color color) {
  if (!System) return;
  color.A = System->StartColor.A.A;
  System->StartColor = ParticleColor::Of(color);
}

void PouredParticles::TintInOwnShade(Color color) {
  const float brightness = BrightnessOf(color), wanted = StartingColorValue;
  if (brightness <= 0) return Tint({wanted, wanted, wanted, 1});
  const float factor = wanted / brightness;
  Tint({color.R * factor, color.G * factor, color.B * factor, 1});
}

void PouredParticles::SetFlowing(bool isFlowing) {
  if (System) System->EmissionRate = isFlowing ? StartingEmissionRate : 0;
}
