// SceneObjectProxyLightmapping: baked light for the content of a placeholder, each time it is loaded.
//
//   "SceneObjectProxyLightmapping": { "Proxy": "CompositeObjectProxy",
//                                     "LightmapDatas": [{ "RendererName": "Shelf", "TextureName": "kitchen_light",
//                                                         "ScaleOffset": [0.5, 0.5, 0, 0] }] }
#include <algorithm>

#include "data/text.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/serialization/records/proxies.h"
#include "object/type.h"
#include "render/light.h"
#include "render/renderer.h"
#include "render/texture.h"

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

TYPE(SceneObjectProxyLightmapping, "Vantor.Proxies.SceneObjects.SceneObjectProxyLightmapping") {
  type.Base<Component>();
  type.Field("Proxy", &SceneObjectProxyLightmapping::_proxy);
  type.Field("LightmapDatas", &SceneObjectProxyLightmapping::_lightmapDatas);
}

namespace {
bool IsNamed(const std::string& name, const std::optional<std::string>& wanted) {
  return wanted && Compare(name, *wanted, TextOrder::IgnoreCase) == 0;
}

int GetLightmapIndex(const std::optional<std::string>& textureName) {
  const std::vector<LightmapSet>& maps = Lighting::Lightmaps();
  const auto found = std::find_if(maps.begin(), maps.end(), [&](const LightmapSet& map) {
    return (map.Colors && IsNamed(map.Colors->Name(), textureName)) ||
           (map.Directions && IsNamed(map.Directions->Name(), textureName));
  });
  return found == maps.end() ? -1 : int(found - maps.begin());
}
}  // namespace

void SceneObjectProxyLightmapping::OnWake() {
  if (!_proxy) return;
  _proxy->AssetsLoaded.Add(this, &SceneObjectProxyLightmapping::OnProxyLoaded);
  if (_proxy->IsLoaded()) OnProxyLoaded();
}

void SceneObjectProxyLightmapping::OnDestroyed() {
  if (_proxy) _proxy->AssetsLoaded.Remove(this, &SceneObjectProxyLightmapping::OnProxyLoaded);
}

void SceneObjectProxyLightmapping::OnProxyLoaded() {
  const Ref<SceneObject> content = _proxy->AssetInstance();
  if (!content) return;
  const std::vector<Ref<Renderer>> renderers = content->GetAllBelow<Renderer>(Inactive::Include);
  for (const ObjectProxyLightmapData& data : _lightmapDatas)
    for (const Ref<Renderer>& renderer : renderers) {
      if (!IsNamed(renderer->OwnObject().Name(), data.RendererName)) continue;
      renderer->Lightmap = GetLightmapIndex(data.TextureName);
      renderer->LightmapPlace = data.ScaleOffset;
    }
}
