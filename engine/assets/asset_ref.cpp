#include "assets/asset_ref.h"

#include <thread>

#include "assets/assets.h"
#include "loop/tasks.h"
#include "scene/scenes.h"

namespace {
const std::thread::id s_mainThread = std::this_thread::get_id();
}

struct detail::SharedReference {
  std::optional<std::string> Text;
  Guid Id;
  Request<> Held;

  ~SharedReference() {
    if (!Held.IsValid()) return;
    if (std::this_thread::get_id() == s_mainThread) {
      Held.Release();
    } else {
      Post([held = std::move(Held)] { held.Release(); });
    }
  }
};

AssetRef<void>::AssetRef(std::optional<std::string> guid) : _shared(std::make_shared<detail::SharedReference>()) {
  if (guid) _shared->Id = Guid::Parse(*guid).value_or(Guid());
  _shared->Text = std::move(guid);
}

AssetRef<void>::AssetRef(const Guid& id) : AssetRef(id.Digits()) {}

const std::optional<std::string>& AssetRef<void>::Text() const {
  static const std::optional<std::string> s_none;
  return _shared ? _shared->Text : s_none;
}

Guid AssetRef<void>::Id() const { return _shared ? _shared->Id : Guid(); }
Request<> AssetRef<void>::Held() const { return _shared ? _shared->Held : Request<>(); }

void AssetRef<void>::Hold(const Request<>& load) const {
  _shared->Held.Release();
  _shared->Held = load;
}

void AssetRef<void>::Release() const {
  if (_shared) std::exchange(_shared->Held, {}).Release();
}

Request<Scene> AssetRef<void>::LoadScene(int priority) const {
  if (!HasKey()) return {};
  Request<Scene> load = Held().As<Scene>();
  if (load.IsValid()) return load;
  load = Scenes::LoadByKey(*Text(), priority);
  Hold(load);
  return load;
}

Request<Ref<SceneObject>> AssetRef<void>::Instantiate() const {
  return HasKey() ? Assets::Instantiate(*Text()) : Request<Ref<SceneObject>>();
}
Request<Ref<SceneObject>> AssetRef<void>::Instantiate(const Placement& at) const {
  return HasKey() ? Assets::Instantiate(*Text(), at) : Request<Ref<SceneObject>>();
}
