#include "game/content/loading/sync_asset_loader.h"

#include <map>

#include "assets/template.h"
#include "loop/session.h"
#include "object/log.h"

namespace {
Request<> s_initialization;
std::map<std::string, Request<>> s_handlesByKey;
const SessionReset s_syncAssetLoaderReset([] {
  s_initialization = {};
  s_handlesByKey.clear();
});
const StartHook s_hook("Synchronous loads", StartHook::AfterFirstScene, &SyncAssetLoader::Initialize);
}  // namespace

Request<> detail::FindHeld(const std::string& key) {
  if (key.empty()) throw ArgumentError("key");
  if (!SyncAssetLoader::Ready()) throw InvalidOperationError("SyncAssetLoader is not yet initialized");
  const auto held = s_handlesByKey.find(key);
  return held == s_handlesByKey.end() ? Request<>() : held->second;
}

void detail::Hold(const std::string& key, const Request<>& load) {
  load.Wait();
  if (load.State() == RequestState::Failed) Log::Exception(load.Error());
  s_handlesByKey[key] = load;
}

void SyncAssetLoader::Initialize() {
  if (!s_initialization.IsValid()) s_initialization = Assets::Initialize();
}

bool SyncAssetLoader::Ready() { return s_initialization.IsValid() && s_initialization.IsDone(); }

Ref<SceneObject> SyncAssetLoader::Instantiate(const std::string& key, Ref<SceneObject> parent,
                                              bool instantiateInWorldSpace) {
  if (detail::FindHeld(key).IsValid()) throw ArgumentError("key", key + " is held already");
  const Request<Ref<SceneObject>> made =
      Assets::Instantiate(key, {.Parent = parent, .Pose = instantiateInWorldSpace ? Keep::World : Keep::Local});
  detail::Hold(key, made);
  return made.Result();
}

void SyncAssetLoader::Release(const std::string& key) {
  if (key.empty()) throw ArgumentError("key");
  if (const auto held = s_handlesByKey.extract(key)) held.mapped().Release();
}
