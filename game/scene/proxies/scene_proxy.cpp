// SceneProxy: stands for a whole scene that comes and goes by distance, like a thing. It keeps no record.
#include "assets/scene_source.h"
#include "game/scene/proxies/asset_load_queue.h"
#include "game/scene/proxies/object_proxy.h"
#include "object/type.h"
#include "scene/scenes.h"

class SceneProxy : public ObjectProxy {
  DESCRIBED;

 public:
  SceneProxy();

 protected:
  void LoadContent() override;
  bool IsContentLoading() override;
  bool HasContent() const override { return _scene.IsLoaded(); }
  void SwitchContent(bool isActive) override;
  void UnloadContent() override;

 private:
  AssetRef<SceneSource> Content() const { return AssetRef<SceneSource>(AssetReference().Text()); }
  void SetContent(const AssetRef<SceneSource>& content) { SetAssetReference(AssetRef<>(content.Text())); }

  Request<Scene> _load;
  Scene _scene;
};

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
