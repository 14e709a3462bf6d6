#pragma once
// Particles: steam, sparks, confetti, smoke.
//
//   Ref<ParticleSystem> steam = cup->GetBelow<ParticleSystem>();
//   steam->StartColor = ParticleColor::Of({1, 0.9f, 0.8f, 1});
//   steam->Play();
//   steam->Stopped.Add(this, &Cup::OnSteamGone);         // once, when the last particle is gone
//
// New settings act on particles born later, ColorOverLife and the other settings "over life" on all.
#include <vector>

#include "object/event.h"
#include "render/gradient.h"
#include "render/renderer.h"
#include "scene/layers.h"

enum class ParticleColorMode { OneColor, OneGradient, TwoColors, TwoGradients, RandomColor };

// Read back as it was set. Gradients run over the system's Duration at birth, and over each particle's life later.
struct ParticleColor {
  ParticleColorMode Mode = ParticleColorMode::OneColor;
  Color A, B;  // anything between the two
  Gradient First, Second;
  static ParticleColor Of(Color color) { return {ParticleColorMode::OneColor, color}; }
  Color At(float time, float chance) const;  // chance: 0 to 1, which of all possible ones
  bool operator==(const ParticleColor&) const = default;
};

enum class ParticleShape { Point, Sphere, Box, Circle, Cone };  // along +y, where it has a direction

struct ParticleBurst {
  float Time = 0;
  int Count = 10;
};

class ParticleSystem : public Renderer {
 public:
  ParticleSystem();

  // Birth. A spread of 0.2 means up to 20 % more or less.
  float EmissionRate = 10;  // a second; 0 keeps it playing
  std::vector<ParticleBurst> Bursts;
  float Duration = 5;
  bool Loops = true;
  bool PlayOnActivation = true;
  int MaxCount = 1000;
  ParticleShape Shape = ParticleShape::Cone;
  Vec3 ShapeSize{0.1f};  // half of it; for a cone its radius, and in z the opening in degrees
  float StartLife = 1, LifeSpread = 0;
  float StartSpeed = 1, SpeedSpread = 0;
  float StartSize = 0.1f, SizeSpread = 0;
  float StartTurn = 0, TurnSpread = 0;  // degrees, and how many more or less
  ParticleColor StartColor;

  // Life
  ParticleColor ColorOverLife;
  std::vector<RampKey> SizeOverLife;  // none: stays the same
  float TurnSpeed = 0;                // degrees a second
  float Gravity = 0;                  // 1: falls like a stone
  float Drag = 0;                     // part of the speed that is lost in a second
  float Noise = 0;                    // metres a second in wandering directions
  float NoiseSize = 0.5f;
  bool InWorldSpace = true;             // particles stay behind when the object moves
  int SheetColumns = 1, SheetRows = 1;  // pictures on one texture, played over life from the upper left
  float Stretch = 0;                    // seconds of flight that a particle is long
  float Nearer = 0;                     // metres to the eye, though it looks as large: the floor cuts no cloud then

  // Particles bounce off the solid colliders of these layers, and notice their triggers. Costs a ray for each.
  LayerMask Touches{0};
  float Bounce = 0.3f;  // part of the speed that comes back

  // `below`: also all systems below this object.
  void Play(bool below = true);   // starts, or goes on
  void Stop(bool below = true);   // no new particles; those alive end by themselves
  void Clear(bool below = true);  // removes them
  void Emit(int count);           // at once, up to MaxCount
  int Count() const { return int(_particles.size()); }
  bool IsPlaying() const { return _isPlaying; }
  void Advance(float seconds);

  Event<> Stopped;    // once nothing is left of it, nor of the systems below it that will end
  Event<> Destroyed;  // with whatever was left of it
  Event<> Updated;
  Event<> Triggered;                 // a particle entered a trigger; once a frame
  Event<Ref<SceneObject>> Collided;  // once a frame for each thing that was hit

  static size_t BytesOfEach() { return sizeof(Particle); }

  Bounds WorldBounds() const override;
  void Parts(std::vector<DrawItem>& into) override;
  bool IsAtRest() const override { return _particles.empty(); }
  void Face(const ViewPoint& view) override;

 private:
  DESCRIBED;
  struct Particle {
    Vec3 Place, Speed;
    float Age, Life, Size, Turn, Spin;
    uint32_t Seed;
    Color Tint;
  };
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override { Destroyed(); }
  void OnLateUpdate() override;
  Bounds OwnBounds() const;  // where its particles move: in the world or in its object's space
  void Bear(float age);
  void BearFor(float seconds);
  void Move(float seconds);
  void Touch(Particle& particle, Vec3 from);
  bool IsAnyEndingBelow() const;
  void PlayAll() { Play(); }
  void StopAll() { Stop(); }
  void ClearAll() { Clear(); }
  float Chance();
  template <class F>
  void ForAllBelow(bool below, F call);

  std::vector<Particle> _particles;
  std::vector<StreamVertex> _vertices;
  Handle<Mesh> _mesh;
  std::vector<Ref<SceneObject>> _hit;  // in this step
  bool _isTriggered = false;
  bool _isPlaying = false, _tellsStop = false;
  float _time = 0, _due = 0;
  uint32_t _chance = 1;
};
