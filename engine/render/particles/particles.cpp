#include "render/particles/particles.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "loop/time.h"
#include "object/random.h"
#include "object/type.h"
#include "physics/collider.h"
#include "physics/physics.h"
#include "render/frame/plain_materials.h"
#include "render/painter.h"
#include "scene/scene_object.h"

TYPE(ParticleColorMode, "Vantor.Engine.ParticleColorMode") {
  type.Member("OneColor", ParticleColorMode::OneColor);
  type.Member("OneGradient", ParticleColorMode::OneGradient);
  type.Member("TwoColors", ParticleColorMode::TwoColors);
  type.Member("TwoGradients", ParticleColorMode::TwoGradients);
  type.Member("RandomColor", ParticleColorMode::RandomColor);
}
TYPE(ParticleColor, "Vantor.Engine.ParticleColor") {
  type.Field("Mode", &ParticleColor::Mode);
  type.Field("A", &ParticleColor::A);
  type.Field("B", &ParticleColor::B);
  type.Field("First", &ParticleColor::First);
  type.Field("Second", &ParticleColor::Second);
}
TYPE(ParticleShape, "Vantor.Engine.ParticleShape") {
  type.Member("Point", ParticleShape::Point);
  type.Member("Sphere", ParticleShape::Sphere);
  type.Member("Box", ParticleShape::Box);
  type.Member("Circle", ParticleShape::Circle);
  type.Member("Cone", ParticleShape::Cone);
}
TYPE(ParticleBurst, "Vantor.Engine.ParticleBurst") {
  type.Field("Time", &ParticleBurst::Time);
  type.Field("Count", &ParticleBurst::Count);
}
TYPE(ParticleSystem, "Vantor.Engine.ParticleSystem") {
  type.Base<Renderer>();
  type.Field("EmissionRate", &ParticleSystem::EmissionRate);
  type.Field("Bursts", &ParticleSystem::Bursts);
  type.Field("Duration", &ParticleSystem::Duration);
  type.Field("Loops", &ParticleSystem::Loops);
  type.Field("PlayOnActivation", &ParticleSystem::PlayOnActivation);
  type.Field("MaxCount", &ParticleSystem::MaxCount);
  type.Field("Shape", &ParticleSystem::Shape);
  type.Field("ShapeSize", &ParticleSystem::ShapeSize);
  type.Field("StartLife", &ParticleSystem::StartLife);
  type.Field("LifeSpread", &ParticleSystem::LifeSpread);
  type.Field("StartSpeed", &ParticleSystem::StartSpeed);
  type.Field("SpeedSpread", &ParticleSystem::SpeedSpread);
  type.Field("StartSize", &ParticleSystem::StartSize);
  type.Field("SizeSpread", &ParticleSystem::SizeSpread);
  type.Field("StartTurn", &ParticleSystem::StartTurn);
  type.Field("TurnSpread", &ParticleSystem::TurnSpread);
  type.Field("StartColor", &ParticleSystem::StartColor);
  type.Field("ColorOverLife", &ParticleSystem::ColorOverLife);
  type.Field("SizeOverLife", &ParticleSystem::SizeOverLife);
  type.Field("TurnSpeed", &ParticleSystem::TurnSpeed);
  type.Field("Gravity", &ParticleSystem::Gravity);
  type.Field("Drag", &ParticleSystem::Drag);
  type.Field("Noise", &ParticleSystem::Noise);
  type.Field("NoiseSize", &ParticleSystem::NoiseSize);
  type.Field("InWorldSpace", &ParticleSystem::InWorldSpace);
  type.Field("SheetColumns", &ParticleSystem::SheetColumns);
  type.Field("SheetRows", &ParticleSystem::SheetRows);
  type.Field("Stretch", &ParticleSystem::Stretch);
  type.Field("Nearer", &ParticleSystem::Nearer);
  type.Field("Touches", &ParticleSystem::Touches);
  type.Field("Bounce", &ParticleSystem::Bounce);
  type.Method("Play", &ParticleSystem::PlayAll);
  type.Method("Stop", &ParticleSystem::StopAll);
  type.Method("Clear", &ParticleSystem::ClearAll);
  type.Method("Emit", &ParticleSystem::Emit);
  type.Event("Stopped", &ParticleSystem::Stopped);
  type.Event("Triggered", &ParticleSystem::Triggered);
  type.Event("Updated", &ParticleSystem::Updated);
  type.Event("Collided", &ParticleSystem::Collided);
}

Color ParticleColor::At(float time, float chance) const {
  switch (Mode) {
    case ParticleColorMode::OneGradient: return First.At(time);
    case ParticleColorMode::TwoColors: return Mix(A, B, chance);
    case ParticleColorMode::TwoGradients: return Mix(First.At(time), Second.At(time), chance);
    case ParticleColorMode::RandomColor: return First.At(chance);
    default: return A;
  }
}

ParticleSystem::ParticleSystem() { CastsShadows = false; }

void ParticleSystem::OnEnabled() {
  Renderer::OnEnabled();
  _chance = Random::FreshSeed() | 1;
  if (PlayOnActivation) Play(false);
}

void ParticleSystem::OnDisabled() {
  Renderer::OnDisabled();
  _particles.clear();
  Stop(false);
}

template <class F>
void ParticleSystem::ForAllBelow(bool below, F call) {
  if (!below) return;
  for (const Ref<ParticleSystem>& system : OwnObject().GetAllBelow<ParticleSystem>())
    if (system != this) call(*system);
}

void ParticleSystem::Play(bool below) {
  _isPlaying = _tellsStop = true;
  ForAllBelow(below, [](ParticleSystem& system) { system.Play(false); });
}

void ParticleSystem::Stop(bool below) {
  _isPlaying = false;
  _time = _due = 0;
  ForAllBelow(below, [](ParticleSystem& system) { system.Stop(false); });
}

void ParticleSystem::Clear(bool below) {
  _particles.clear();
  ForAllBelow(below, [](ParticleSystem& system) { system.Clear(false); });
}

void ParticleSystem::Emit(int count) {
  if (count < 0) throw RangeError("count");
  count = std::min(count, MaxCount - Count());
  for (int i = 0; i < count; ++i) Bear(0);
  _tellsStop = true;
}

float ParticleSystem::Chance() {
  _chance ^= _chance << 13;
  _chance ^= _chance >> 17;
  _chance ^= _chance << 5;
  return float(_chance >> 8) / float(1 << 24);
}

void ParticleSystem::Bear(float age) {
  auto spread = [&](float value, float part) { return value * (1 + part * (2 * Chance() - 1)); };
  auto onSphere = [&] {
    float z = 2 * Chance() - 1, turn = 6.2831853f * Chance(), r = std::sqrt(1 - z * z);
    return Vec3(r * std::cos(turn), z, r * std::sin(turn));
  };
  Vec3 place, direction(0, 1, 0);
  switch (Shape) {
    case ParticleShape::Point: direction = onSphere(); break;
    case ParticleShape::Sphere:
      direction = onSphere();
      place = direction * ShapeSize * std::cbrt(Chance());
      break;
    case ParticleShape::Box: place = (2.0f * Vec3(Chance(), Chance(), Chance()) - 1.0f) * ShapeSize; break;
    case ParticleShape::Circle:
    case ParticleShape::Cone: {
      float turn = 6.2831853f * Chance(), r = std::sqrt(Chance());
      Vec3 out(std::cos(turn), 0, std::sin(turn));
      place = out * r * ShapeSize.x;
      if (Shape == ParticleShape::Circle) {
        direction = out;
      } else {
        float opening = glm::radians(ShapeSize.z) * r;
        direction = Vec3(0, std::cos(opening), 0) + out * std::sin(opening);
      }
      break;
    }
  }
  Particle made;
  made.Speed = direction * spread(StartSpeed, SpeedSpread);
  made.Size = spread(StartSize, SizeSpread);
  if (InWorldSpace) {
    const Pose& pose = OwnObject().WorldPose();
    place = pose.ToWorld(place);
    made.Speed = pose.Rotation * made.Speed;
    made.Size *= pose.Scale.x;
  }
  made.Place = place + made.Speed * age;
  made.Age = age;
  made.Life = std::max(spread(StartLife, LifeSpread), 1e-3f);
  made.Turn = glm::radians(StartTurn + TurnSpread * (2 * Chance() - 1));
  made.Spin = glm::radians(TurnSpeed) * (Chance() < 0.5f && TurnSpread > 0 ? -1.0f : 1.0f);
  made.Tint = StartColor.At(Duration > 0 ? _time / Duration : 0, Chance());
  made.Seed = _chance;
  _particles.push_back(made);
}

void ParticleSystem::Move(float seconds) {
  Vec3 pull = Vec3(0, -9.8f * Gravity, 0) * seconds;
  if (!InWorldSpace && Gravity != 0) pull = glm::inverse(OwnObject().Rotation()) * pull;
  float keep = std::max(0.0f, 1 - Drag * seconds);
  constexpr double Period = 20 * std::numbers::pi;  // of all three waves below
  float wave = 6.2831853f / std::max(NoiseSize, 1e-3f), now = float(std::fmod(Time::ExactNow(), Period));
  size_t alive = 0;
  for (Particle& one : _particles) {
    one.Age += seconds;
    if (one.Age >= one.Life) continue;
    Vec3 from = one.Place;
    one.Speed = (one.Speed + pull) * keep;
    one.Place += one.Speed * seconds;
    if (Noise != 0) {
      Vec3 at = one.Place * wave + now;
      one.Place += Vec3(std::sin(at.y + at.z * 0.7f), std::sin(at.z + at.x * 0.7f), std::sin(at.x + at.y * 0.7f)) *
                   (Noise * seconds);
    }
    if (Touches.Bits) Touch(one, from);
    one.Turn += one.Spin * seconds;
    _particles[alive++] = one;
  }
  _particles.resize(alive);
}

void ParticleSystem::Touch(Particle& particle, Vec3 from) {
  const Mat4 toWorld = InWorldSpace ? Mat4(1) : OwnObject().ToWorld();
  const Vec3 start(toWorld * Vec4(from, 1)), end(toWorld * Vec4(particle.Place, 1));
  RayHit hit = Physics::Linecast(start, end, {Touches});
  if (hit && hit.Hit->IsTrigger()) {
    _isTriggered = true;
    hit = Physics::Linecast(start, end, {Touches, Triggers::Skip});
  }
  if (!hit) return;
  const Vec3 normal = InWorldSpace ? hit.Normal : glm::inverse(OwnObject().Rotation()) * hit.Normal;
  particle.Speed = glm::reflect(particle.Speed, normal) * Bounce;
  particle.Place = from;
  if (std::find(_hit.begin(), _hit.end(), hit.Target()) == _hit.end()) _hit.push_back(hit.Target());
}

void ParticleSystem::BearFor(float seconds) {
  auto burstsUntil = [&](float end) {
    for (const ParticleBurst& burst : Bursts)
      if (burst.Time >= _time && burst.Time < end) Emit(std::max(burst.Count, 0));
    _time = end;
  };
  const float end = _time + seconds;
  if (!Loops) seconds = std::clamp(Duration - _time, 0.0f, seconds);
  burstsUntil(end);
  _due += std::max(EmissionRate, 0.0f) * seconds;
  const float due = std::floor(_due);
  _due -= due;
  for (int i = 0; float(i) < due && Count() < MaxCount; ++i) Bear(seconds * float(i) / due);
  if (end < Duration) return;
  if (!Loops) return Stop(false);
  _time = 0;
  if (Duration > 0) burstsUntil(std::fmod(end, Duration));
}

bool ParticleSystem::IsAnyEndingBelow() const {
  for (const Ref<ParticleSystem>& system : OwnObject().GetAllBelow<ParticleSystem>())
    if (system->IsActiveAndEnabled() && (system->_isPlaying ? !system->Loops : system->Count() > 0)) return true;
  return false;
}

void ParticleSystem::Advance(float seconds) {
  if (!(seconds >= 0)) throw RangeError("seconds");
  Move(seconds);
  if (_isPlaying && seconds > 0) BearFor(seconds);
  const Ref<ParticleSystem> alive(this);
  for (const Ref<SceneObject>& other : std::exchange(_hit, {}))
    if (alive && other) Collided(other);
  if (alive && std::exchange(_isTriggered, false)) Triggered();
  if (alive) Updated();
  if (!alive || _isPlaying || !_particles.empty() || !_tellsStop || IsAnyEndingBelow()) return;
  _tellsStop = false;
  Stopped();
}

void ParticleSystem::OnLateUpdate() { Advance(Time::Delta()); }

Bounds ParticleSystem::WorldBounds() const {
  if (_particles.empty()) return {OwnObject().Position(), {}};
  return InWorldSpace ? OwnBounds() : BoundsThrough(OwnBounds(), OwnObject().ToWorld());
}

Bounds ParticleSystem::OwnBounds() const {
  Vec3 low = _particles[0].Place, high = low;
  float largest = 0, fastest = 0, growth = 1;
  for (const Particle& one : _particles) {
    low = glm::min(low, one.Place);
    high = glm::max(high, one.Place);
    largest = std::max(largest, std::abs(one.Size));
    if (Stretch > 0) fastest = std::max(fastest, glm::length(one.Speed));
  }
  for (const RampKey& key : SizeOverLife) growth = std::max(growth, key.Value);
  Vec3 margin(largest * growth + fastest * Stretch);
  return Bounds::FromCorners(low - margin, high + margin);
}

void ParticleSystem::Parts(std::vector<DrawItem>& into) {
  if (_particles.empty()) return;
  if (!_mesh) {
    _mesh = MakeAsset<Mesh>("Particles");
    _mesh->StreamQuads({}, {});  // filled once a camera is known
  }
  DrawItem common;
  if (!InWorldSpace) common.Pose = OwnObject().ToWorld();
  MeshParts(*_mesh, PlainMaterials::Dot(), common, into);
}

// Quads that turn to the eye, oldest first.
void ParticleSystem::Face(const ViewPoint& view) {
  if (_particles.empty()) return;
  Vec3 right = Vec3(view.View[0][0], view.View[1][0], view.View[2][0]);
  Vec3 up = Vec3(view.View[0][1], view.View[1][1], view.View[2][1]);
  if (!InWorldSpace) {
    Quat back = glm::inverse(OwnObject().Rotation());
    right = back * right;
    up = back * up;
  }
  const Vec3 eye = InWorldSpace ? view.Eye : Vec3(glm::inverse(OwnObject().ToWorld()) * Vec4(view.Eye, 1));
  constexpr int steps = 64;
  bool isTinted = ColorOverLife != ParticleColor{}, isSized = !SizeOverLife.empty();
  Color tints[2][steps + 1];
  float sizes[steps + 1];
  for (int i = 0; i <= steps; ++i) {
    float life = float(i) / steps;
    tints[0][i] = ColorOverLife.At(life, 0);
    tints[1][i] = ColorOverLife.At(life, 1);
    sizes[i] = RampAt(SizeOverLife, life);
  }
  const int columns = std::max(1, SheetColumns), rows = std::max(1, SheetRows), pictures = columns * rows;
  Vec2 cell(1.0f / float(columns), 1.0f / float(rows));

  _vertices.resize(_particles.size() * 4);
  StreamVertex* to = _vertices.data();
  for (const Particle& one : _particles) {
    float life = std::min(one.Age / one.Life, 1.0f);
    int step = int(life * steps);
    float size = one.Size * 0.5f * (isSized ? sizes[step] : 1);
    Color tint = one.Tint;
    if (isTinted) {
      Color over = Mix(tints[0][step], tints[1][step], float(one.Seed >> 8) / float(1 << 24));
      tint = {tint.R * over.R, tint.G * over.G, tint.B * over.B, tint.A * over.A};
    }
    uint32_t packed = StreamVertex::Pack(tint);
    Vec3 x = right * size, y = up * size;
    if (Stretch > 0) {
      Vec2 flight(glm::dot(one.Speed, right), glm::dot(one.Speed, up));
      float speed = glm::length(flight);
      Vec2 along = speed > 1e-4f ? flight / speed : Vec2(0, 1);
      y = (right * along.x + up * along.y) * (size + speed * Stretch * 0.5f);
      x = (right * along.y - up * along.x) * size;
    } else if (one.Turn != 0) {
      float c = std::cos(one.Turn), s = std::sin(one.Turn);
      Vec3 turned = x * c + y * s;
      y = y * c - x * s;
      x = turned;
    }
    Vec2 low(0), high(1);
    if (pictures > 1) {
      int picture = std::min(int(life * float(pictures)), pictures - 1);
      low = {cell.x * float(picture % columns), 1 - cell.y * float(picture / columns + 1)};
      high = low + cell;
    }
    to[0] = {one.Place - x - y, packed, low};
    to[1] = {one.Place - x + y, packed, {low.x, high.y}};
    to[2] = {one.Place + x + y, packed, high};
    to[3] = {one.Place + x - y, packed, {high.x, low.y}};
    if (Nearer > 0) {
      const float way = std::min(Nearer / glm::distance(eye, one.Place), 0.5f);
      for (int i = 0; i < 4; ++i) to[i].Position = glm::mix(to[i].Position, eye, way);
    }
    to += 4;
  }
  _mesh->StreamQuads(_vertices, OwnBounds());
}
