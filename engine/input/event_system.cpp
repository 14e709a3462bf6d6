#include "input/event_system.h"

#include <algorithm>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/type.h"

TYPE(EventSystem, "Vantor.Engine.EventSystem") {
  type.Base<Component>();
  type.Field("DragThreshold", &EventSystem::DragThreshold);
  type.Field("FirstSelected", &EventSystem::FirstSelected);
}

namespace {
std::vector<Ref<EventSystem>> s_systems;  // enabled ones; the last is current
std::vector<Ref<Raycaster>> s_raycasters;

const EnginePart s_eventSystemPart(PartOrder::EventSystems, nullptr, [] {
  s_systems.clear();
  s_raycasters.clear();
});

void ProcessCurrent() {
  if (Ref<EventSystem> current = EventSystem::Current())
    if (Ref<PointerModule> module = current->Module(); module && module->IsActiveModule())
      Guarded(module, [&] { module->Process(); });
}
struct PointerEntry {};
const EngineEntry s_eventSystemEntry(typeid(Phases::Update), EngineOrder::PointerEvents, typeid(PointerEntry),
                                     &ProcessCurrent);

void SetModuleActive(Ref<EventSystem> system, bool isActive) {
  Ref<PointerModule> module = system ? system->Module() : nullptr;
  if (!module || module->IsActiveModule() == isActive) return;
  if (!isActive) return module->Deactivate();
  if (module->IsEnabled()) module->Activate();
}

bool IsInFront(const PointerHit& a, const PointerHit& b) {
  if (a.SortLayer != b.SortLayer) return a.SortLayer > b.SortLayer;
  if (a.SortOrder != b.SortOrder) return a.SortOrder > b.SortOrder;
  if (a.CameraDepth != b.CameraDepth) return a.CameraDepth > b.CameraDepth;
  if (a.Source == b.Source && a.DrawOrder != b.DrawOrder) return a.DrawOrder > b.DrawOrder;
  if (a.Distance != b.Distance) return a.Distance < b.Distance;
  if (a.Source != b.Source) return a.Index > b.Index;  // drawn later
  return a.Index < b.Index;
}
}  // namespace

const std::vector<Ref<Raycaster>>& Raycaster::Enabled() { return s_raycasters; }
void Raycaster::OnEnabled() { s_raycasters.push_back(this); }
void Raycaster::OnDisabled() { std::erase(s_raycasters, Ref<Raycaster>(this)); }

Ref<EventSystem> EventSystem::Current() {
  std::erase(s_systems, Ref<EventSystem>());
  return s_systems.empty() ? Ref<EventSystem>() : s_systems.back();
}

void EventSystem::OnEnabled() {
  SetModuleActive(Current(), false);
  s_systems.push_back(this);
  SetModuleActive(this, true);
  if (FirstSelected) Select(FirstSelected);
}

void EventSystem::OnDisabled() {
  const bool wasCurrent = Current() == this;
  SetModuleActive(this, false);
  std::erase(s_systems, Ref<EventSystem>(this));
  if (wasCurrent) SetModuleActive(Current(), true);  // else the current one may be locked, and stays so
}

Ref<PointerModule> EventSystem::Module() const { return GetComponent<PointerModule>(); }

void EventSystem::Select(Ref<SceneObject> object) {
  if (_isSelecting || object == _selected) return;  // handlers of a change cannot change it again
  _isSelecting = true;
  auto event = std::make_shared<BaseEvent>();
  Ref<SceneObject> before = std::exchange(_selected, object);
  if (before) Send<IDeselect>(before, event);
  if (object) Send<ISelect>(object, event);
  _isSelecting = false;
}

void EventSystem::Raycast(const PointerPtr& event, std::vector<PointerHit>& hits) const {
  if (!event) throw NullArgumentError("event");
  hits.clear();
  for (size_t i = 0; i < s_raycasters.size(); ++i)
    if (const Ref<Raycaster> raycaster = s_raycasters[i];
        raycaster && raycaster->IsActiveAndEnabled() && raycaster->CanSee())
      Guarded(raycaster, [&] { raycaster->Raycast(event, hits); });
  for (size_t i = 0; i < hits.size(); ++i) hits[i].Index = float(i);
  if (!std::is_sorted(hits.begin(), hits.end(), IsInFront)) std::stable_sort(hits.begin(), hits.end(), IsInFront);
}
