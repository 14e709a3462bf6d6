/*
 * Keeps given-up asset references in a queue and releases a few of them in a step after late
 * update. The step first forgets finished loads, and waits while too many are still running.
 * AddLoad and DequeueUnload take an asset back out of the queue when it is needed again. The
 * settings are read from the preferences on each use, so a change counts from the next step.
 */
#include "game/scene/proxies/asset_load_queue.h"

#include <algorithm>
#include <deque>

#include "data/preferences.h"
#include "game/core/time/frame_loop_hooks.h"
#include "loop/session.h"
#include "loop/time.h"

namespace {
// Cleared with both lists at a session reset, so that the next EnqueueUnload adds the step again.
bool s_isHooked = false;
std::vector<Request<>> s_loads;
std::deque<AssetRef<void>> s_unloads;
const SessionReset s_assetLoadQueueReset([] {
  s_isHooked = false;
  s_loads.clear();
  s_unloads.clear();
});

void Process() {
  // The interval is at least 1, so the division is valid. With 3, the step works in frames 0, 3, 6
  // and so on.
  if (Time::Frame() % AssetLoadQueueSettings::UpdateInterval() != 0) return;
  std::erase_if(s_loads, [](const Request<>& load) { return load.IsDone(); });
  // With a priority of 1, a single running load holds back the releases.
  if (int(s_loads.size()) >= AssetLoadQueueSettings::LoadPriority()) return;
  for (int left = AssetLoadQueueSettings::UnloadsPerProcess(); left > 0 && !s_unloads.empty(); --left) {
    s_unloads.front().Release();
    s_unloads.pop_front();
  }
}

struct AssetLoadQueueStep {};
void Hook() {
  if (!std::exchange(s_isHooked, true))
    FrameLoopHooks::AddSubsystem<Phases::PostLateUpdate>(typeid(AssetLoadQueueStep), &Process);
}
}  // namespace

void AssetLoadQueue::AddLoad(const Request<>& load, const AssetRef<void>& asset) {
  // Done even for a load that has finished already, or the queue would later release what was just
  // loaded.
  DequeueUnload(asset);
  if (!load.IsDone()) s_loads.push_back(load);
}

void AssetLoadQueue::EnqueueUnload(const AssetRef<void>& asset) {
  if (!AssetLoadQueueSettings::IsEnabled()) return asset.Release();
  Hook();
  s_unloads.push_back(asset);
}

void AssetLoadQueue::DequeueUnload(const AssetRef<void>& asset) {
  std::erase_if(s_unloads, [&](const AssetRef<void>& queued) {
    if (queued.Id() != asset.Id()) return false;
    // The reference handed in leaves the queue unreleased, as its holder goes on using it.
    if (!queued.IsSame(asset)) queued.Release();
    return true;
  });
}

namespace {
// A missing number reads as 1, and a stored 0 or -5 does too.
int Read(const char* key) { return std::max(1, Preferences::Get(key, 1)); }
void Write(const char* key, int number) { Preferences::Set(key, std::max(1, number)); }
}  // namespace

namespace AssetLoadQueueSettings {
bool IsEnabled() { return Preferences::Get("AssetLoadQueue.Enabled", 0) == 1; }
void SetIsEnabled(bool isEnabled) { Preferences::Set("AssetLoadQueue.Enabled", int32_t(isEnabled)); }
int LoadPriority() { return Read("AssetLoadQueue.LoadPriority"); }
void SetLoadPriority(int loads) { Write("AssetLoadQueue.LoadPriority", loads); }
int UnloadsPerProcess() { return Read("AssetLoadQueue.UnloadsPerProcess"); }
void SetUnloadsPerProcess(int count) { Write("AssetLoadQueue.UnloadsPerProcess", count); }
int UpdateInterval() { return Read("AssetLoadQueue.UpdateInterval"); }
void SetUpdateInterval(int frames) { Write("AssetLoadQueue.UpdateInterval", frames); }
}  // namespace AssetLoadQueueSettings
