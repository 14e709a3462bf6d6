#pragma once
// SceneObjectProxyLightmapping: baked light for the content of a placeholder, each time it is loaded.
//
//   "SceneObjectProxyLightmapping": { "Proxy": "CompositeObjectProxy",
//                                     "LightmapDatas": [{ "RendererName": "Shelf", "TextureName": "kitchen_light",
//                                                         "ScaleOffset": [0.5, 0.5, 0, 0] }] }
#include "game/scene/proxies/object_proxy.h"
#include "game/serialization/records/proxies.h"

class SceneObjectProxyLightmapping : public Component {
  DESCRIBED;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void OnProxyLoaded();

  Ref<ObjectProxy> _proxy;
  std::vector<ObjectProxyLightmapData> _lightmapDatas;
};
