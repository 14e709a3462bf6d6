/*
 * Clears the room's doll away by unloading the assets of its root ObjectProxy, and later lets it
 * return. BringBack goes through PutAway, so a doll comes back only after it has gone. Without a
 * proxy nothing happens and IsBack is true at once.
 */
#include "game/characters/dress_up/stage_doll.h"

#include <algorithm>

#include "game/scene/things.h"

StageDoll::StageDoll(Ref<SceneObject> doll) : _doll(doll) {
  if (!doll) return;
  _pose = doll->WorldPose();
  _isHeld = bool(HolderOf(*doll));
  const Ref<ObjectProxy> proxy = doll->GetAbove<ObjectProxy>();
  if (proxy) _root = proxy->GetRoot() ? proxy->GetRoot() : proxy;
}

StageDoll::~StageDoll() {
  if (_root && _isLeaving && !_isWanted) _root->SetIsAutonomous(false);
}

// The room leaves it alone until it is wanted again.
void StageDoll::PutAway() {
  // The exchange lets only the first call through. A BringBack during unloading just sets
  // _isWanted, and OnUnloaded does the rest.
  if (!_root || std::exchange(_isLeaving, true)) return;
  _root->SetIsAutonomous(true);
  if (!_root->IsLoaded()) return OnUnloaded();
  _root->AssetsUnloaded.Add(this, &StageDoll::OnUnloaded);
  _root->UnloadAssets();
}

void StageDoll::OnUnloaded() {
  _root->AssetsUnloaded.Remove(this, &StageDoll::OnUnloaded);
  _isAway = true;
  if (_isWanted) _root->SetIsAutonomous(false);
}

void StageDoll::BringBack() {
  _isWanted = true;
  PutAway();
  if (_isAway && _root) _root->SetIsAutonomous(false);
}

static bool IsThere(const ObjectProxy& proxy) {
  return proxy.IsActive() && !proxy.IsUnloading() &&
         std::ranges::all_of(proxy.Children(), [](auto& child) { return !child || IsThere(*child); });
}

bool StageDoll::IsBack() const { return !_root || (_isWanted && _isAway && IsThere(*_root)); }
