#include "physics/simulation.h"

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/guard.h"
#include "physics/body.h"
#include "physics/listeners.h"
#include "physics/physics.h"
#include "physics/world.h"
#include "physics/world_2d.h"

namespace {
constexpr Vec3 EarthGravity{0, -9.8f, 0};
Simulation s_simulation;
const EnginePart s_simulationPart(PartOrder::Physics, nullptr, [] {
  s_simulation = {};
  Physics::Gravity = EarthGravity;
});
const EngineEntry s_simulationEntry(typeid(Phases::Physics), EngineOrder::Simulation, typeid(Simulation),
                                    &Physics::Step);
static_assert(Physics::StepLength == FrameLoop::PhysicsStep);
}  // namespace

Vec3 Physics::Gravity = EarthGravity;
float Physics::Now() { return s_simulation.Now(); }
void Physics::Step() { s_simulation.Step(); }

Simulation& Simulation::Get() { return s_simulation; }

void Simulation::Step() {
  if (_isStepping) throw InvalidOperationError("A physics step cannot begin inside another one");
  struct Stepping {
    explicit Stepping(bool& is) : Is(is) { Is = true; }
    ~Stepping() { Is = false; }
    bool& Is;
  } stepping(_isStepping);
  MoveBodies();
  ColliderWorld& world = ColliderWorld::Get();
  ColliderWorld2D& flatWorld = ColliderWorld2D::Get();
  world.RenewContacts();  // first all, so that no handler changes what the others hear
  flatWorld.RenewContacts();
  world.TellContacts();
  flatWorld.TellContacts();
  BreakJoints();
  _now += Physics::StepLength;
  ++_step;
}

void Simulation::MoveBodies() {
  for (const Ref<Body>& body : _movers) {
    if (!body || !body->_wantedPosition) continue;
    const Vec3 position = *std::exchange(body->_wantedPosition, std::nullopt);
    if (!body->Frozen && body->OwnObject().IsActive()) body->OwnObject().SetPosition(position);
  }
  _movers.clear();
}

void Simulation::BreakJoints() {
  if (_breaks.empty()) return;
  for (const JointBreak& wanted : std::exchange(_breaks, {})) {
    if (!wanted.Joint) continue;
    for (const Ref<IJointListener>& listener : wanted.Joint->OwnObject().GetComponents<IJointListener>())
      if (listener) Guarded(listener.As<Component>(), [&] { listener->OnJointBroke(wanted.Force); });
    DestroyNow(wanted.Joint);
  }
}
