#pragma once
// SceneProxy: stands for a whole scene that comes and goes by distance, like a thing. It keeps no record.
#include "assets/scene_source.h"
#include "game/scene/proxies/object_proxy.h"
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
