#include "loop/session.h"

#include <algorithm>
#include <string>
#include <vector>

#include "loop/clock.h"
#include "loop/loop_parts.h"
#include "object/guard.h"
#include "object/random.h"

namespace {
struct Part {
  int Order;
  void (*Begin)();
  void (*End)();
};
std::vector<Part>& Parts() {
  static std::vector<Part> parts;
  return parts;
}

struct Hook {
  std::string Name;
  StartHook::When Moment;
  void (*Run)();
};
std::vector<Hook>& Hooks() {
  static std::vector<Hook> hooks;
  return hooks;
}

std::vector<void (*)()>& Resets() {
  static std::vector<void (*)()> resets;
  return resets;
}

bool s_isRunning = false, s_isStepped = true;
}  // namespace

Session::Session(const SessionOptions& options) {
  if (s_isRunning) throw InvalidOperationError("One session at a time");
  s_isRunning = true;
  s_isStepped = options.Stepped;
  Random::Seed(options.Seed ? *options.Seed : Random::FreshSeed());
  if (options.Seed) Random::FixFreshSeeds(*options.Seed);
  Clock::Reset();
  LoopParts::BuildPhases();
  std::stable_sort(Parts().begin(), Parts().end(), [](auto& a, auto& b) { return a.Order < b.Order; });
  for (const Part& part : Parts())
    if (part.Begin) part.Begin();
}

Session::~Session() {
  LoopParts::FinishTasks();
  for (auto reset = Resets().rbegin(); reset != Resets().rend(); ++reset) Guarded({}, *reset);
  LoopParts::ForgetRoutines();
  for (auto part = Parts().rbegin(); part != Parts().rend(); ++part)
    if (part->End) Guarded({}, part->End);
  LoopParts::ForgetPhases();
  LoopParts::ForgetRequests();
  s_isRunning = false;
  s_isStepped = true;
}

bool Session::IsRunning() { return s_isRunning; }
bool Session::IsStepped() { return s_isStepped; }

void Session::AtEnd(void (*reset)()) {
  if (std::find(Resets().begin(), Resets().end(), reset) == Resets().end()) Resets().push_back(reset);
}

EnginePart::EnginePart(int order, void (*begin)(), void (*end)()) { Parts().push_back({order, begin, end}); }

StartHook::StartHook(const char* name, When when, void (*run)()) { Hooks().push_back({name, when, run}); }

void StartHook::Run(When when) {
  std::stable_sort(Hooks().begin(), Hooks().end(), [](auto& a, auto& b) { return a.Name < b.Name; });
  for (const Hook& hook : Hooks())
    if (hook.Moment == when) Guarded({}, hook.Run);
}
