#include "render/particles.h"

#include <algorithm>
#include <cmath>

#include "loop/time.h"
#include "object/random.h"
#include "object/type.h"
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

static Handle<Texture> SoftDot() {
  constexpr int size = 32;
  Picture dot{size, size, 4, Bytes(size * size * 4, 255)};
  for (int i = 0; i < size * size; ++i) {
    Vec2 way = (Vec2(i % size, i / size) + 0.5f) * (2.0f / size) - 1.0f;
    float inside = std::clamp(1.1f - glm::length(way), 0.0f, 1.0f);
    dot.Pixels[size_t(i) * 4 + 3] = uint8_t(255 * inside * inside * (3 - 2 * inside));
  }
  Handle<Texture> texture = Texture::Make(size, size, true);
  texture->SetPicture(dot);
  return texture;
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
  _isPlaying = false;
}

template <class F>
void ParticleSystem::ForAllBelow(bool below, F call) {
  if (!below) return;
  for (const Ref<ParticleSystem>& system : OwnObject().GetAllBelow<ParticleSystem>())
    if (system != this) call(*system);
}

void ParticleSystem::Play(bool below) {
  if (!_isPlaying && (!Loops && _time >= Duration)) _time = 0;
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
  float wave = 6.2831853f / std::max(NoiseSize, 1e-3f), now = Time::Now();
  size_t alive = 0;
  for (Particle& one : _particles) {
    one.Age += seconds;
    if (one.Age >= one.Life) continue;
    one.Speed = (one.Speed + pull) * keep;
    one.Place += one.Speed * seconds;
    if (Noise != 0) {
      Vec3 at = one.Place * wave + now;
      one.Place += Vec3(std::sin(at.y + at.z * 0.7f), std::sin(at.z + at.x * 0.7f), std::sin(at.x + at.y * 0.7f)) *
                   (Noise * seconds);
    }
    one.Turn += one.Spin * seconds;
    _particles[alive++] = one;
  }
  _particles.resize(alive);
}

void ParticleSystem::Advance(float seconds) {
  if (seconds < 0) throw RangeError("seconds");
  Move(seconds);
  if (_isPlaying) {
    float before = _time;
    _time += seconds;
    for (const ParticleBurst& burst : Bursts)
      if ((burst.Time >= before && burst.Time < _time) || (burst.Time == 0 && before == 0 && seconds == 0))
        for (int i = 0; i < burst.Count && Count() < MaxCount; ++i) Bear(0);
    _due += EmissionRate * seconds;
    int due = int(_due);
    _due -= float(due);
    for (int i = 0; i < due && Count() < MaxCount; ++i) Bear(seconds * float(i) / float(due));
    if (_time >= Duration) {
      if (Loops) {
        _time = Duration > 0 ? std::fmod(_time, Duration) : 0;
      } else {
        _isPlaying = false;
      }
    }
  }
  Updated();
  if (_isPlaying || !_particles.empty() || !_tellsStop) return;
  _tellsStop = false;
  Stopped();
}

void ParticleSystem::OnLateUpdate() { Advance(Time::Delta()); }

Bounds ParticleSystem::WorldBounds() const {
  if (_particles.empty()) return {OwnObject().Position(), {}};
  Vec3 low = _particles[0].Place, high = low;
  float largest = 0;
  for (const Particle& one : _particles) {
    low = glm::min(low, one.Place);
    high = glm::max(high, one.Place);
    largest = std::max(largest, one.Size + glm::length(one.Speed) * Stretch);
  }
  Bounds bounds = Bounds::FromCorners(low - Vec3(largest), high + Vec3(largest));
  return InWorldSpace ? bounds : BoundsThrough(bounds, OwnObject().ToWorld());
}

void ParticleSystem::Parts(std::vector<DrawItem>& into) {
  _hadParticles = !_particles.empty();
  if (_particles.empty()) return;
  if (!_mesh) {
    _mesh = MakeAsset<Mesh>("Particles");
    _mesh->StreamQuads({}, {});  // filled once a camera is known
  }
  DrawItem common;
  if (!InWorldSpace) common.Pose = OwnObject().ToWorld();
  if (Materials().empty()) {
    if (!_plain) {
      _plain = Material::Make("particle");
      _plain->Set("_MainTex", SoftDot());
    }
    common.Shape = _mesh.Get();
    common.Look = _plain.Get();
    into.push_back(common);
  } else {
    MeshParts(*_mesh, common, into);
  }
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
  int pictures = std::max(1, SheetColumns * SheetRows);
  Vec2 cell(1.0f / float(std::max(1, SheetColumns)), 1.0f / float(std::max(1, SheetRows)));

  _vertices.resize(_particles.size() * 4);
  StreamVertex* to = _vertices.data();
  for (const Particle& one : _particles) {
    float life = one.Age / one.Life;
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
      low = {cell.x * float(picture % SheetColumns), 1 - cell.y * float(picture / SheetColumns + 1)};
      high = low + cell;
    }
    to[0] = {one.Place - x - y, packed, low};
    to[1] = {one.Place - x + y, packed, {low.x, high.y}};
    to[2] = {one.Place + x + y, packed, high};
    to[3] = {one.Place + x - y, packed, {high.x, low.y}};
    to += 4;
  }
  _mesh->StreamQuads(_vertices, WorldBounds());
}
