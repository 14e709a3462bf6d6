/*
 * Keeps a layer's list in step with whether a thing's placeholder has a parent. Waking finds the
 * placeholder above and remembers it, later parent changes reuse it, and both end in Sync, which
 * adds or removes.
 */
#include "game/scene/proxies/proxy_asset_sync.h"

#include "game/core/services/core_services.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/theatre/theatre_service.h"
#include "object/type.h"

// Until OnWake has filled the field, each call searches upwards again; the result is not kept.
Ref<ObjectProxy> ProxyAssetSync::Proxy() const { return _proxy ? _proxy : GetAbove<ObjectProxy>(); }

Ref<ObjectProxy> PlaceholderOf(const SceneObject& thing) {
  const auto sync = thing.GetComponent<ProxyAssetSync>();
  return sync ? sync->Proxy() : Ref<ObjectProxy>();
}

void ProxyAssetSync::OnWake() {
  _proxy = GetAbove<ObjectProxy>();
  if (_proxy && _proxy->Parent()) Sync();
}

// While it is carried the placeholder comes after it, and takes it back.
void ProxyAssetSync::OnParentChanged() {
  if (_proxy && OwnObject().Parent().Get() == &_proxy->OwnObject()) Sync();
}

void ProxyAssetSync::Sync() {
  _proxy->OwnObject().SetScale(Vec3(1));  // whatever it stands on
  const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStageLayer> layer = theatre ? theatre->TryGetLayerByID(_layerID) : nullptr;
  if (!layer) return;
  // Two of the four cases act: listed but carried is removed, unlisted but free is added. A
  // placeholder already in the right state is left alone.
  const bool isListed = bool(layer->TryGetProxyByID(_proxy->ID().Value())), isFree = !_proxy->Parent();
  if (isListed && !isFree) layer->Remove(*_proxy);
  if (!isListed && isFree) layer->Add(*_proxy);
}

TYPE(ProxyAssetSync, "Vantor.Theatre.Proxies.ProxyAssetSync") {
  type.Base<Component>();
  type.Field("LayerID", &ProxyAssetSync::_layerID);
}
