/*
 * Holds a session's phases and runs them once a frame, each entry guarded and each phase timed.
 * EngineEntry objects register what every session needs; BuildPhases sorts copies of them into new
 * phases and must run before the first frame. RunFrame and RunMeasuredFrame differ in where the
 * length comes from and share RunPhases, which turns it into physics steps and carries the
 * remainder over in s_stepsDue.
 */
#include "loop/frame_loop.h"

#include <algorithm>
#include <chrono>
#include <cmath>

#include "loop/clock.h"
#include "loop/loop_parts.h"
#include "loop/time.h"
#include "object/guard.h"

namespace {
constexpr float LongestCountedFrame = 1.0f / 3;

struct Standing {
  std::type_index Phase;
  int Order;
  LoopEntry Entry;
};
// Built on first use, since static EngineEntry objects of other files may register before this
// file's statics exist.
std::vector<Standing>& EngineEntries() {
  static std::vector<Standing> entries;
  return entries;
}

std::vector<LoopPhase> s_phases;
double s_stepsDue = 0;
double s_lastMeasured = -1;

void Run(std::type_index identity) {
  LoopPhase* phase = FrameLoop::Find(identity);
  if (!phase) return;
  auto start = std::chrono::steady_clock::now();
  std::vector<LoopEntry> entries = phase->Entries;  // what changes them now counts from the next time
  for (const LoopEntry& entry : entries) Guarded({}, entry.Run);
  std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
  // Looked up again, as an entry may have changed the list of phases. Added up, because Physics
  // can run several times in a frame.
  if ((phase = FrameLoop::Find(identity))) phase->Milliseconds += taken.count();
}

// Screens show frames evenly, but clocks read them a millisecond early or late. Taken at their word, now and then a
// frame would have no step and another two, and what a finger holds would stutter.
double StepsOf(float frame) {
  constexpr double Unevenness = 0.15;
  const double steps = double(frame) / double(FrameLoop::PhysicsStep), whole = std::round(steps);
  // A frame of 0.0175 s is 1.05 steps and counts as 1; one of 0.01 s is 0.6, too far from 1, and
  // stays 0.6.
  return whole >= 1 && std::abs(steps - whole) < Unevenness ? whole : steps;
}

void RunPhysics(float counted) {
  constexpr double Rounding = 1e-4;
  s_stepsDue += StepsOf(counted) * double(Time::Scale);
  // Sums of fractions may end just short: 0.99995 due still runs a step and carries -0.00005 over.
  while (s_stepsDue >= 1 - Rounding) {
    s_stepsDue -= 1;
    Clock::BeginPhysicsStep(FrameLoop::PhysicsStep);
    Run(typeid(Phases::Physics));
    Clock::EndPhysicsStep();
  }
}

void RunPhases(float raw, float counted) {
  Clock::BeginFrame(raw, counted);
  for (LoopPhase& phase : s_phases) phase.Milliseconds = 0;
  // Identities, not references, since entries may alter s_phases during the frame; Run passes over
  // a phase that has gone.
  std::vector<std::type_index> order;
  for (const LoopPhase& phase : s_phases) order.push_back(phase.Identity);
  for (std::type_index phase : order) {
    if (phase == typeid(Phases::Physics)) {
      RunPhysics(counted);
    } else {
      Run(phase);
    }
  }
}
}  // namespace

EngineEntry::EngineEntry(std::type_index phase, int order, std::type_index identity, void (*run)()) {
  EngineEntries().push_back({phase, order, {identity, run}});
}

namespace FrameLoop {
std::vector<LoopPhase>& Phases() { return s_phases; }

LoopPhase* Find(std::type_index phase) {
  auto found = std::find_if(s_phases.begin(), s_phases.end(), [&](auto& known) { return known.Identity == phase; });
  return found == s_phases.end() ? nullptr : &*found;
}

void RunFrame(float seconds) { RunPhases(seconds, seconds); }

void RunMeasuredFrame() {
  double now = Time::RealTime();
  float raw = s_lastMeasured < 0 ? PhysicsStep : float(now - s_lastMeasured);
  s_lastMeasured = now;
  // After a stall of 2 s, raw stays 2 but counted is 1/3, which is 20 steps at a scale of 1.
  RunPhases(raw, std::min(raw, LongestCountedFrame));
}
}  // namespace FrameLoop

namespace LoopParts {
void BuildPhases() {
  using namespace Phases;
  s_phases.clear();
  for (std::type_index phase : std::initializer_list<std::type_index>{
           typeid(Events), typeid(Completions), typeid(Physics), typeid(Update), typeid(Routines), typeid(Animation),
           typeid(LateUpdate), typeid(PostLateUpdate), typeid(Destruction), typeid(Canvas), typeid(Render),
           typeid(EndOfFrame)})
    s_phases.push_back({phase, {}});
  auto entries = EngineEntries();
  // Stable, so that entries of equal order run as they registered.
  std::stable_sort(entries.begin(), entries.end(), [](auto& a, auto& b) { return a.Order < b.Order; });
  for (const Standing& entry : entries) FrameLoop::Find(entry.Phase)->Entries.push_back(entry.Entry);
  s_stepsDue = 0;
  s_lastMeasured = -1;
}

void ForgetPhases() { s_phases.clear(); }
}  // namespace LoopParts
