#pragma once
// SyncAssetLoader: assets by key, there when the call returns. For what cannot wait, such as a voice that answers a
// tap.
//
//   Handle<AudioClip> clip = SyncAssetLoader::LoadAsset<AudioClip>("voices/en/hello");
//   SyncAssetLoader::Release("voices/en/hello");             // until then it stays loaded, and is found at once
//
// The frame waits for the load. Before the catalogue is ready, shortly after the first scene, all calls throw an
// InvalidOperationError.
#include <string>

#include "assets/assets.h"

namespace SyncAssetLoader {
void Initialize();  // by itself, after the first scene
bool Ready();

// Empty, and an error in the log, if there is none; asking again is silent until the key is released.
template <class T>
Handle<T> LoadAsset(const std::string& key);
// A copy of a template. Releasing its key destroys it; a key that is held already is refused.
Ref<SceneObject> Instantiate(const std::string& key, Ref<SceneObject> parent = {},
                             bool instantiateInWorldSpace = false);
void Release(const std::string& key);
}  // namespace SyncAssetLoader

namespace detail {
Request<> FindHeld(const std::string& key);  // throws unless the loader can be used
void Hold(const std::string& key, const Request<>& load);
}  // namespace detail

template <class T>
Handle<T> SyncAssetLoader::LoadAsset(const std::string& key) {
  if (const Request<> held = detail::FindHeld(key); held.IsValid()) return held.As<Handle<T>>().Result();
  const Request<Handle<T>> load = Assets::Load<T>(key);
  detail::Hold(key, load);
  return load.Result();
}
