/*
 * Connects the parts of a loaded prop with the placeholder's record. Once the content is there,
 * the receivers get one shared bag, and CollectData has them write into it whenever ObjectProxy
 * fills the record. OnDataRead runs after a record was applied and puts back those values of the
 * placeholder that are to win over it.
 */
#include "game/scene/proxies/composite_object_proxy.h"

#include "game/scene/composites/composite_object.h"
#include "game/scene/proxies/proxy_generic_data.h"
#include "object/guard.h"
#include "object/type.h"

TYPE(CompositeObjectProxy, "Vantor.VIX.Proxies.CompositeObjectProxy") {
  type.Base<SceneObjectProxy>();
  type.Field("UseLoadedBoundsData", &CompositeObjectProxy::_useLoadedBoundsData);
  type.Field("UseLoadedTransformData", &CompositeObjectProxy::_useLoadedTransformData);
  type.Field("UseSerializedAssetReference", &CompositeObjectProxy::_useSerializedAssetReference);
}

namespace {
template <class F>
void ForEachReceiver(const Ref<CompositeObject>& prop, F call) {
  if (!prop) return;
  prop->ForEachCachedComponent<IGenericDataReceiver>(
      [&](Ref<IGenericDataReceiver> part) { Guarded(part.As<Object>(), [&] { call(*part); }); });
}
}  // namespace

CompositeObjectProxy::CompositeObjectProxy() : CompositeObjectProxy(std::make_shared<ProxyGenericData>()) {}

bool CompositeObjectProxy::CanKeep(const ObjectProxyData& data) const {
  // SetData refuses what this rejects, so a record that is read cannot replace the bag with one
  // that the parts could not use.
  return dynamic_cast<const ProxyGenericData*>(&data) != nullptr;
}

void CompositeObjectProxy::OnDataRead(const ObjectProxyData& before, const Pose& place) {
  // The record has been applied by now, so each switch that is off means undoing one of its
  // values.
  if (!_useLoadedBoundsData) SetBounds(before.Bounds);
  if (!_useLoadedTransformData) OwnObject().SetWorldPose(place);
  if (!_useSerializedAssetReference) return;
  SetAssetReference(before.AssetReference);
  // IsDataLoaded sets this name just before the call, so it is there to be read.
  SetName(*before.Name);
}

void CompositeObjectProxy::OnContentLoaded() {
  // Content without a CompositeObject leaves this null, and both passes over the receivers then do
  // nothing.
  _prop = AssetInstance()->GetComponent<CompositeObject>();
  const auto bag = std::dynamic_pointer_cast<ProxyGenericData>(GetData());
  ForEachReceiver(_prop, [&](IGenericDataReceiver& part) { part.SetData(bag); });
}

// Parts that have never woken have not read their values yet, and would write others over them.
void CompositeObjectProxy::CollectData() {
  if (_prop && _prop->HasWoken()) ForEachReceiver(_prop, [](IGenericDataReceiver& part) { part.DataOutOfScope(); });
}
