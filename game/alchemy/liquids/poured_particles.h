#pragma once
// PouredParticles: a stream, a splash or a drip in the colour of what flows.
#include "object/described.h"
#include "object/maths.h"
#include "object/object.h"

class ParticleSystem;

struct PouredParticles {
  PouredParticles() = default;
  explicit PouredParticles(Ref<ParticleSystem> system);  // as it is authored

  // The liquid's hue, as dark as the particles were authored. White ones take its colour as it is.
  void Tint(Color color);
  void SetFlowing(bool isFlowing);  // plays on, without new particles

  Ref<ParticleSystem> System;
  float StartingEmissionRate = 0;  // a second
  float StartingColorValue = 1;    // the brightness of its authored colour: that of its strongest part
};
