#pragma once
// ObjectProxy: the placeholder of a thing that the child can move, change or throw away. It is cheap and always there;
// the thing itself, its content, is loaded and put away on request, and its record keeps what is to be found again.
//
//   if (Ref<ObjectProxy> mug = ObjectProxy::TryGetInstance(id)) mug->LoadAssets(), mug->Activate();
//   mug->Activated.Add(this, &Tray::OnShown);          // in a later frame
//
// Requests wait for one another and are served one at a time. The opposite of one that still waits takes that back;
// what no longer fits when its turn comes, such as switching on what is not loaded, is dropped. One that cannot be
// done, for want of a template or of room on the disk, is logged and counts as done: nobody waits for ever.
//
// Things that stand on another one are its children: they are saved in its file, and come and go with it.
#include <climits>
#include <memory>

#include "game/core/time/work_queue.h"
#include "game/scene/proxies/object_proxy_data.h"
#include "object/event.h"
#include "scene/component.h"

class SceneObjectTags;

struct BoundingSphere {
  Vec3 Center;
  float Radius = 0;
};

class ObjectProxy : public Component {
  DESCRIBED;

 public:
  using ProxyEvent = Event<Ref<ObjectProxy>>;
  ProxyEvent Activated, AssetsLoaded, AssetsUnloaded, DataDeleted, DataLoaded, DataSaved, Deactivated, Destroyed;

  static Ref<ObjectProxy> TryGetInstance(const SerializableGuid& id);

  void Activate();
  void Deactivate();
  void LoadAssets();            // reads the record first
  virtual void UnloadAssets();  // saves first
  void LoadData();
  void SaveData();    // of the whole tree that it belongs to: into the store, whose next commit puts it on disk
  void DeleteData();  // inside the call
  void Destroy();     // with content and children; the record stays
  void Dispose();     // the same at once

  bool IsActive() const { return _isActive; }
  virtual bool IsLoaded() const { return _isLoaded; }
  bool IsLoading() const;
  bool IsLoadingData() const;
  bool IsSaving() const;
  bool IsUnloading() const;
  bool IsDestroyed() const;  // it is about to go
  bool IsValid() const { return _data && _data->IsValid(); }
  // Left alone by the probes: it stands on another thing, or somebody else looks after it.
  bool IsAutonomous() const;
  void SetIsAutonomous(bool isAutonomous);

  const SerializableGuid& ID() const { return _id; }
  // Throws an ArgumentError when another living thing has it.
  void SetID(const SerializableGuid& id);
  const std::string& Name() const { return OwnObject().Name(); }
  void SetName(std::string name) { OwnObject().SetName(std::move(name)); }
  Ref<SceneObjectTags> Tags() const { return _tags; }
  void SetTags(Ref<SceneObjectTags> tags) { _tags = tags; }
  int32_t Priority() const { return _priority; }
  virtual void SetPriority(int32_t priority) { _priority = priority; }

  // The content's template, and that of the placeholder itself: whoever makes a placeholder tells it.
  const AssetRef<>& AssetReference() const { return _assetReference; }
  void SetAssetReference(const AssetRef<>& content);
  const AssetRef<>& PrefabReference() const { return _prefabReference; }
  void SetPrefabReference(const AssetRef<>& placeholder) { _prefabReference = placeholder; }
  ProxyDescriptor ToDescriptor() const { return {_id, _prefabReference}; }

  // The content, as long as it is loaded.
  virtual Ref<SceneObject> AssetInstance() const { return {}; }

  // In the world: where the content stands, else the placeholder.
  virtual Pose GetPose() const { return OwnObject().WorldPose(); }
  BoundingSphere CreateBoundingSphere() const;

  // The tree of things that stand on one another.
  Ref<ObjectProxy> Parent() const { return _parent; }
  void SetParent(Ref<ObjectProxy> parent);
  const std::vector<Ref<ObjectProxy>>& Children() const { return _children; }
  Ref<ObjectProxy> GetRoot() const;  // none for one without a parent

  // Never null. One of another class than DataType() is refused.
  const std::shared_ptr<ObjectProxyData>& GetData() const { return _data; }
  bool SetData(std::shared_ptr<ObjectProxyData> data);
  void SetDirty(bool isDirty, bool includeChildren);

 private:
  SerializableGuid _id;
  AssetRef<> _assetReference, _prefabReference;
  Ref<SceneObjectTags> _tags;
  std::shared_ptr<ObjectProxyData> _data;
  Ref<ObjectProxy> _parent;
  std::vector<Ref<ObjectProxy>> _children;
  int32_t _priority = INT_MIN;
  bool _isActive = false, _isLoaded = false;
  WorkQueue _work{this};
};
