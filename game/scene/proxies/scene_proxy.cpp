#include "game/scene/proxies/scene_proxy.h"

#include "game/scene/proxies/asset_load_queue.h"
#include "object/type.h"

TYPE(SceneProxy, "Vantor.Proxies.Scenes.SceneProxy") {
  type.Base<ObjectProxy>();
  type.Field("AssetReference", &SceneProxy::Content, &SceneProxy::SetContent);
}

SceneProxy::SceneProxy() : ObjectProxy(std::make_shared<ObjectProxyData>()) { SetIsPersistent(false); }

void SceneProxy::LoadContent() {
  _load = AssetReference().LoadScene(Priority());
  AssetLoadQueue::AddLoad(_load, AssetReference());
}

bool SceneProxy::IsContentLoading() {
  if (!_load.IsDone()) return true;
  const Request<Scene> load = std::exchange(_load, {});
  _scene = load.Result();
  if (!_scene) {
    LogMissing(load);
    AssetReference().Release();  // the next visit tries again
  }
  SwitchContent(false);  // until somebody activates it
  return false;
}

void SceneProxy::SwitchContent(bool isActive) {
  for (const Ref<SceneObject>& root : _scene.Roots()) root->SetActive(isActive);
}

void SceneProxy::UnloadContent() {
  SwitchContent(false);  // it may stay in the queue for a while
  _scene = {};
  AssetLoadQueue::EnqueueUnload(AssetReference());
}
