/*
 * Keeps the journeys under way in one list and looks at each once a frame. Warp sets copies of the
 * probes down at the destination, and Look asks whether they are loaded. If so, the subject and
 * then its own probes move, and Completed is told; if not, WaitFor measures how long nothing has
 * changed and in the end tells Failed. Probes must be added before each Warp, since End drops
 * them.
 */
#include "game/scene/spawning/stage_warp_operation.h"

#include <algorithm>

#include "game/core/services/format.h"
#include "game/core/time/frame_loop_hooks.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/guard.h"
#include "object/log.h"
#include "scene/component.h"
#include "scene/copy.h"

namespace {
std::vector<Ref<StageWarpOperation>> s_running;
const SessionReset s_reset([] { s_running.clear(); });
const StartHook s_hook("Stage warps", StartHook::BeforeFirstScene, [] {
  FrameLoopHooks::AddSubsystem<Phases::PostLateUpdate>(typeid(StageWarpOperation), &StageWarpOperation::LookForAll);
});
}  // namespace

void StageWarpOperation::Add(Ref<IProxyProbe> probe) {
  if (!probe) throw NullArgumentError("probe");
  // A probe entered twice would get two copies at the destination.
  if (std::ranges::find(_probes, probe) == _probes.end()) _probes.push_back(probe);
}

void StageWarpOperation::Warp(Ref<SceneObject> subject, const SpawnSettings& settings) {
  if (!subject) throw NullArgumentError("subject");
  if (!_loadingProbes.empty()) throw InvalidOperationError("Operation is already in progress.");
  _settings = settings;
  _subject = subject;
  _waited = 0;
  // A probe that is no component gets no copy, so nothing waits for it. Without copies the next
  // look finds all ready.
  for (const Ref<IProxyProbe>& probe : _probes)
    if (const Ref<Component> component = probe.As<Component>())
      _loadingProbes.push_back(
          Copy(component->OwnObject(), {.Position = settings.Position}).GetComponent<IProxyProbe>());
  s_running.push_back(this);
}

// Stops the journey without telling either event.
void StageWarpOperation::Dispose() {
  End();
  Completed.Clear();
  Failed.Clear();
  _subject = {};
}

void StageWarpOperation::LookForAll() {
  // Walks a copy of the list, since a look may end its journey and a handler may begin another,
  // both of which change the list.
  for (const Ref<StageWarpOperation>& operation : std::vector(s_running))
    if (operation) Guarded(operation, [&] { operation->Look(); });
}

// Any other order, and a thing that both the old and the new place need would be put away for a frame.
void StageWarpOperation::Look() {
  bool isReady = true;
  int arrived = 0;
  for (const Ref<IProxyProbe>& probe : _loadingProbes) {
    if (!probe) continue;
    isReady = isReady && probe->Status().IsLoaded();
    arrived += probe->Status().ActiveCount + probe->Status().LoadedCount;
  }
  if (!isReady) return WaitFor(arrived);
  if (_subject) {
    _subject->SetPosition(_settings.Position);
    _subject->SetRotation(_settings.Rotation);
    if (_settings.Parent) _subject->SetParent(_settings.Parent, Keep::Local);
  }
  for (const Ref<IProxyProbe>& probe : _probes)
    if (probe) probe->SetPosition(_settings.Position);
  // Comes before the event, so that a handler may add probes and warp again at once; afterwards,
  // it would wipe out the new journey.
  End();
  Completed(this);
}

void StageWarpOperation::WaitFor(int arrived) {
  // A change in the count starts the time anew: if 4 things have stood for 9 seconds and a fifth
  // comes, the wait is 0 again, not 9.
  _waited = arrived == _arrived ? _waited + Time::RawDelta() : 0;
  _arrived = arrived;
  if (_waited < Patience) return;
  Log::Warning(Format("{0} stays where it is: at the place where it should go, something never came",
                      _subject ? _subject->Name() : "Somebody"));
  End();
  Failed(this);
}

void StageWarpOperation::End() {
  std::erase(s_running, Ref<StageWarpOperation>(this));
  // The member is empty before the copies go, which lets Warp be called again.
  for (const Ref<IProxyProbe>& probe : std::exchange(_loadingProbes, {}))
    if (const Ref<Component> component = probe.As<Component>()) DestroyLater(component->OwnObject());
  _probes.clear();
}
