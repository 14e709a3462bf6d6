#include "scene/frame_calls.h"

#include <algorithm>

#include "loop/frame_loop.h"
#include "scene/object_life.h"

namespace {
// Counts only while the component is in the same stretch of being on in which it was listed.
struct Listed {
  Ref<Component> Target;
  uint32_t Enabling;
  int Order;
  bool operator<(const Listed& other) const { return Order < other.Order; }
};

struct Pass {
  std::vector<Listed> Standing;
  std::vector<Listed> Joining;  // since the last pass
};
Pass s_steps, s_updates, s_lateUpdates;
std::vector<Listed> s_starts;
}  // namespace

void FrameCalls::Join(Component& component) {
  const ComponentClass& type = ComponentClass::Of(component);
  const Listed listed{&component, component._enabling, type.Order()};
  if (!component._hasStarted && type.Overrides(Callback::Start)) s_starts.push_back(listed);
  if (type.Overrides(Callback::PhysicsStep)) s_steps.Joining.push_back(listed);
  if (type.Overrides(Callback::Update)) s_updates.Joining.push_back(listed);
  if (type.Overrides(Callback::LateUpdate)) s_lateUpdates.Joining.push_back(listed);
}

void FrameCalls::RunStarts() {
  while (!s_starts.empty()) {
    std::vector<Listed> starts = std::exchange(s_starts, {});
    std::stable_sort(starts.begin(), starts.end());
    for (const Listed& listed : starts) {
      Component* component = listed.Target.Get();
      if (!component || component->_enabling != listed.Enabling || component->_hasStarted) continue;
      component->_hasStarted = true;
      ObjectLife::Call(*component, Callback::Start, &Component::OnStart);
    }
  }
}

void FrameCalls::Run(Callback callback) {
  Pass& pass = callback == Callback::PhysicsStep ? s_steps : callback == Callback::Update ? s_updates : s_lateUpdates;
  const ObjectLife::Method method = callback == Callback::PhysicsStep ? &Component::OnPhysicsStep
                                    : callback == Callback::Update    ? &Component::OnUpdate
                                                                      : &Component::OnLateUpdate;
  RunStarts();
  if (!pass.Joining.empty()) {
    std::stable_sort(pass.Joining.begin(), pass.Joining.end());
    const auto middle = pass.Standing.insert(pass.Standing.end(), pass.Joining.begin(), pass.Joining.end());
    std::inplace_merge(pass.Standing.begin(), middle, pass.Standing.end());
    pass.Joining.clear();
  }
  size_t kept = 0;
  for (size_t i = 0; i < pass.Standing.size(); ++i) {
    const Listed listed = pass.Standing[i];
    Component* component = listed.Target.Get();
    if (!component || component->_enabling != listed.Enabling) continue;
    pass.Standing[kept++] = listed;
    ObjectLife::Call(*component, callback, method);
  }
  pass.Standing.resize(kept);
}

void FrameCalls::ForgetAll() {
  s_starts.clear();
  for (Pass* pass : {&s_steps, &s_updates, &s_lateUpdates}) *pass = {};
}

namespace {
const EngineEntry s_stepEntry(typeid(Phases::Physics), EngineOrder::ComponentSteps, typeid(Component),
                              [] { FrameCalls::Run(Callback::PhysicsStep); });
const EngineEntry s_updateEntry(typeid(Phases::Update), EngineOrder::Components, typeid(Component),
                                [] { FrameCalls::Run(Callback::Update); });
const EngineEntry s_lateEntry(typeid(Phases::LateUpdate), EngineOrder::LateComponents, typeid(Component),
                              [] { FrameCalls::Run(Callback::LateUpdate); });
}  // namespace
