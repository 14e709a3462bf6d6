#pragma once
// CompositeObjectProxy: the placeholder of a prop. The prop's parts keep their fill levels, colours and switches in its
// record: each IGenericDataReceiver of its CompositeObject gets it before the prop wakes, and is told to write its
// values before the record is saved.
//
//   "CompositeObjectProxy": { "AssetReference": "props/mug/mug.content", "PrefabReference": "props/mug/mug" }
#include "game/scene/proxies/scene_object_proxy.h"

class CompositeObject;

class CompositeObjectProxy : public SceneObjectProxy {
  DESCRIBED;

 public:
  CompositeObjectProxy();

 protected:
  explicit CompositeObjectProxy(std::shared_ptr<ObjectProxyData> data) : SceneObjectProxy(std::move(data)) {}

  bool CanKeep(const ObjectProxyData& data) const override;
  void OnDataRead(const ObjectProxyData& before, const Pose& place) override;
  void OnContentLoaded() override;
  void CollectData() override;

 private:
  Ref<CompositeObject> _prop;
  // What counts when a record has been read: its values, or those that the placeholder had.
  bool _useLoadedBoundsData = true, _useLoadedTransformData = true;
  bool _useSerializedAssetReference = false;  // the placeholder's template and name
};
