#pragma once
// SceneObjectProxy: stands for a thing that is made from a template. The content lies under the placeholder, switched
// off until it is activated.
//
//   "SceneObjectProxy": { "AssetReference": "props/mug/mug_content" }
//
// The content may be carried anywhere, onto other things too: its placeholder follows, and belongs to whatever it
// stands on then.
#include "assets/template.h"
#include "game/scene/proxies/object_proxy.h"

class SceneObjectProxy : public ObjectProxy {
  DESCRIBED;

 public:
  SceneObjectProxy() : SceneObjectProxy(std::make_shared<ObjectProxyData>()) {}

  Ref<SceneObject> AssetInstance() const override { return _instance; }
  Pose GetPose() const override { return _instance ? _instance->WorldPose() : ObjectProxy::GetPose(); }

 protected:
  explicit SceneObjectProxy(std::shared_ptr<ObjectProxyData> data) : ObjectProxy(std::move(data)) {}

  void LoadContent() override;
  bool IsContentLoading() override;
  bool HasContent() const override { return bool(_instance); }
  void SwitchContent(bool isActive) override;
  void UnloadContent() override;

  void OnEnabled() override;
  void OnDisabled() override;
  void OnParentChanged() override;
  void OnChildrenChanged() override;

 private:
  AssetRef<Template> Content() const { return AssetRef<Template>(AssetReference().Text()); }
  void SetContent(const AssetRef<Template>& content) { SetAssetReference(AssetRef<>(content.Text())); }

  AssetRef<Template> _template;  // holds what the content was made from
  Request<Handle<Template>> _load;
  Ref<SceneObject> _instance;
};
