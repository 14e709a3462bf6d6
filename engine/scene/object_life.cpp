#include "scene/object_life.h"

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/guard.h"
#include "scene/deactivation_listener.h"
#include "scene/frame_calls.h"
#include "scene/moved_list.h"
#include "scene/object_tree.h"

namespace {
std::vector<Component*> s_turns;
uint32_t s_enablings = 0;

// Destroyed, but still in memory: somewhere one of their functions may be running.
std::vector<std::unique_ptr<SceneObject>> s_deadObjects;
std::vector<std::unique_ptr<Component>> s_deadComponents;

struct Death {
  Ref<Object> Target;
  double Due;
};
std::vector<Death> s_deaths;
}  // namespace

// The components that a change concerns, as they stood when it began. Turns nest: a callback's own change stacks its
// list on top.
class ObjectLife::Turn {
 public:
  Turn() : _begin(s_turns.size()) {}
  ~Turn() { s_turns.resize(_begin); }
  void Add(Component& component) { s_turns.push_back(&component); }
  void Add(SceneObject& object) {
    ObjectTree::ForEachComponent(object, [&](Component& component) { Add(component); });
  }
  bool IsEmpty() const { return s_turns.size() == _begin; }
  template <class F>
  void ForEach(F&& call) const {
    const size_t end = s_turns.size();
    for (size_t i = _begin; i < end; ++i) call(*s_turns[i]);
  }

 private:
  size_t _begin;
};

void ObjectLife::Call(Component& component, Callback callback, Method method) {
  if (ComponentClass::Of(component).Overrides(callback)) Guarded(component, [&] { (component.*method)(); });
}

void ObjectLife::Update(std::span<SceneObject* const> tops) {
  Turn turn;
  for (SceneObject* top : tops)
    UpdateBelow(*top, top->_parent ? top->_parent->_isActiveInTree : top->_scene != nullptr, turn);
  turn.ForEach(&Settle);
}

void ObjectLife::UpdateBelow(SceneObject& object, bool isParentActive, Turn& turn) {
  const bool isActive = isParentActive && object._isActive && !object._isDying;
  if (isActive == object._isActiveInTree) return;
  object._isActiveInTree = isActive;
  turn.Add(object);
  for (const auto& child : object._children) UpdateBelow(*child, isActive, turn);
}

void ObjectLife::Settle(Component& component) {
  if (component.IsRetired() || component._isWaking) return;
  if (component._object->_isActiveInTree && !component._hasWoken && !component._isDying) {
    component._hasWoken = component._isWaking = true;
    Call(component, Callback::Wake, &Component::OnWake);
    component._isWaking = false;
    if (component.IsRetired()) return;
  }
  if (!component._hasWoken) return;
  const bool isOn = component._enabling != 0;
  if (component.IsActiveAndEnabled() != isOn) {
    isOn ? SwitchOff(component) : SwitchOn(component);
  } else if (!component._object->_isActiveInTree) {
    if (auto* listener = dynamic_cast<IDeactivationListener*>(&component))
      Guarded(component, [&] { listener->OnDeactivatedWhileOff(); });
  }
  if (component._hasRoutines && !component.IsRetired() && !component._object->_isActiveInTree)
    Routines::StopAll(component);
}

void ObjectLife::SwitchOn(Component& component) {
  component._enabling = ++s_enablings;
  FrameCalls::Join(component);
  Call(component, Callback::Enabled, &Component::OnEnabled);
}

void ObjectLife::SwitchOff(Component& component) {
  component._enabling = 0;
  Call(component, Callback::Disabled, &Component::OnDisabled);
}

void ObjectLife::Destroy(SceneObject& top) {
  if (top.IsRetired() || top._isDying) return;
  if (!ObjectTree::Siblings(top)) throw InvalidOperationError(top.Name() + " belongs to a template");
  Destroy(std::array{&top});
}

void ObjectLife::Destroy(std::span<SceneObject* const> tops) {
  for (SceneObject* top : tops) top->_isDying = true;
  Update(tops);
  for (;;) {  // callbacks may hand them new children, or destroy them and their parents meanwhile
    Turn turn;
    for (SceneObject* top : tops)
      if (!top->IsRetired()) Undestroyed(*top, turn);
    if (turn.IsEmpty()) break;
    turn.ForEach(&Farewell);
  }
  for (auto top = tops.rbegin(); top != tops.rend(); ++top) {
    if ((*top)->IsRetired()) continue;
    Retire(**top);
    s_deadObjects.push_back(ObjectTree::Take(**top));
    TellChildrenChanged((*top)->_parent);
  }
}

void ObjectLife::Undestroyed(SceneObject& object, Turn& turn) {
  object._isDying = true;
  ObjectTree::ForEachComponent(object, [&](Component& component) {
    if (!component._isDestroyed) turn.Add(component);
  });
  for (const auto& child : object._children) Undestroyed(*child, turn);
}

void ObjectLife::Farewell(Component& component) {
  if (component._isDestroyed) return;
  component._isDying = true;
  if (component._enabling != 0) SwitchOff(component);
  if (component._isDestroyed) return;
  component._isDestroyed = true;
  if (component._hasWoken) Call(component, Callback::Destroyed, &Component::OnDestroyed);
  if (component._hasRoutines) Routines::StopAll(component);
}

void ObjectLife::Retire(SceneObject& top) {
  ObjectTree::ForEachComponent(top, [](Component& component) { component.Retire(); });
  for (const auto& child : top._children) Retire(*child);
  top.Retire();
}

void ObjectLife::Destroy(Component& component) {
  if (component.IsRetired() || component._isDying) return;
  Farewell(component);
  if (component.IsRetired()) return;
  component.Retire();
  std::unique_ptr<Component>* place = &component._object->_components;
  while (place->get() != &component) place = &(*place)->_next;
  s_deadComponents.push_back(std::move(*place));
  *place = std::move(component._next);
}

void ObjectLife::TellParentChanged(SceneObject& moved) {
  if (!ObjectTree::IsInScene(moved)) return;
  Turn turn;
  turn.Add(moved);
  turn.ForEach([](Component& component) {
    if (!component.IsRetired()) Call(component, Callback::ParentChanged, &Component::OnParentChanged);
  });
}

void ObjectLife::TellChildrenChanged(SceneObject* parent) {
  if (!parent || parent->IsRetired() || parent->_isDying || !ObjectTree::IsInScene(*parent)) return;
  Turn turn;
  turn.Add(*parent);
  turn.ForEach([](Component& component) {
    if (!component.IsRetired()) Call(component, Callback::ChildrenChanged, &Component::OnChildrenChanged);
  });
}

void ObjectLife::TellFieldsAnimated(Component& component) {
  Call(component, Callback::FieldsAnimated, &Component::OnFieldsAnimated);
}

void DestroyLater(Ref<Object> target, float delay) {
  if (target) s_deaths.push_back({target, delay > 0 ? Time::ExactNow() + double(delay) : 0});
}

void DestroyNow(Ref<Object> target) {
  if (!target) return;
  if (auto object = target.As<SceneObject>()) return ObjectLife::Destroy(*object);
  auto component = target.As<Component>();
  if (!component) throw ArgumentError("target", "Only scene objects and components can be destroyed");
  ObjectLife::Destroy(*component);
}

namespace {
void RunDeaths() {
  const auto isDue = [](const Death& death) { return death.Due <= Time::ExactNow(); };
  for (size_t i = 0; i < s_deaths.size(); ++i) {  // more may join meanwhile
    if (!isDue(s_deaths[i])) continue;
    const Ref<Object> target = s_deaths[i].Target;
    Guarded(target, [&] { DestroyNow(target); });
  }
  std::erase_if(s_deaths, isDue);
  const auto objects = std::exchange(s_deadObjects, {});
  const auto components = std::exchange(s_deadComponents, {});
}

void ForgetAll() {
  FrameCalls::ForgetAll();
  s_deaths.clear();
  s_deadObjects.clear();
  s_deadComponents.clear();
}

const EngineEntry s_deathsEntry(typeid(Phases::Destruction), EngineOrder::DestroyObjects, typeid(SceneObject),
                                &RunDeaths);
const EngineEntry s_lastDeathsEntry(typeid(Phases::EndOfFrame), EngineOrder::LastDestruction, typeid(SceneObject),
                                    &RunDeaths);
const EnginePart s_objectLifePart(PartOrder::Objects, nullptr, &ForgetAll);
}  // namespace
