#pragma once
// ObjectProxy: the placeholder of a thing that the child can move, change or throw away. It is cheap and always there;
// the thing itself, its content, is loaded and put away on request, and its record keeps what is to be found again.
//
//   if (const Ref<ObjectProxy> mug = ObjectProxy::TryGetInstance(id)) mug->LoadAssets(), mug->Activate();
//   mug->Activated.Add(this, &Tray::OnShown);                   // in a later frame
//
// Requests wait for one another and are served one at a time. The opposite of one that still waits takes that back;
// what no longer fits when its turn comes, such as switching on what is not loaded, is dropped. One that cannot be
// done, for want of a template, is logged and counts as done for this visit: nobody waits for ever.
//
// Things that stand on another one are its children: they are saved in its file, and come and go with it.
#include <climits>
#include <memory>
#include <vector>

#include "game/core/time/work_queue.h"
#include "game/scene/proxies/record_file.h"
#include "object/event.h"
#include "scene/component.h"

class Authoring;
class ProxyGroupInstantiationOperation;
class SceneObjectTags;
class Template;

struct BoundingSphere {
  Vec3 Center;
  float Radius = 0;
};

class ObjectProxy : public Component {
  DESCRIBED;

 public:
  ~ObjectProxy() override;

  using ProxyEvent = Event<Ref<ObjectProxy>>;
  ProxyEvent Activated, AssetsLoaded, AssetsUnloaded, DataDeleted, DataLoaded, DataSaved, Deactivated, Destroyed;

  static Ref<ObjectProxy> TryGetInstance(const SerializableGuid& id);

  // As the view comes to a room, its things wake one by one, and as it leaves, they fall asleep so. Does something that
  // may carry what fills this box still sleep? Until it wakes, whatever lies there stays where it is.
  static bool SleepsBelow(const ::Bounds& thing);
  // For a room that is being furnished: whatever comes finds its place at once, and has never been there before. Holds
  // until the session ends.
  static void BeginFurnishing();
  static bool IsFurnishing();

  void Activate();
  void Deactivate();
  void LoadAssets();    // reads the record first
  void UnloadAssets();  // saves first
  void LoadData();      // only what somebody else has written since, and never over a change
  void SaveData();      // also its children's, and at once: the next commit of the RecordStore puts it on disk
  void DeleteData();    // at once
  void Destroy();       // puts it away without saving; the record stays as it was
  void Dispose();       // destroys placeholder, content and children at once

  bool IsActive() const { return _isActive; }
  bool IsLoaded() const { return _isLoaded && (_isMissing || HasContent()); }
  bool IsLoading() const;  // or it will be, and so for the next three
  bool IsLoadingData() const;
  bool IsSaving() const;
  bool IsUnloading() const;
  bool IsDestroyed() const { return _isLeaving; }
  bool IsValid() const { return _data->IsValid(); }
  bool IsPersistent() const { return _data->IsPersistent; }  // else it is neither saved nor loaded
  void SetIsPersistent(bool isPersistent) { _data->IsPersistent = isPersistent; }
  // Left alone by the probes: it stands on another thing, or somebody else looks after it.
  bool IsAutonomous() const { return IsActiveAndEnabled() && _data->IsAutonomous; }
  void SetIsAutonomous(bool isAutonomous) { _data->IsAutonomous = isAutonomous; }

  // A thing that its layer's scene brings at each visit has an "ID" there. Until the layer has settled whether it is
  // still to stand there, it gives way to whoever has that ID elsewhere.
  enum class Origin { Made, NewInScene, KnownInScene };
  Origin GetOrigin() const { return _origin; }
  void Settle() { _origin = Origin::Made; }
  bool HasAuthoredID() const { return !_authoredID.empty(); }

  const SerializableGuid& ID() const { return _id; }
  void SetID(const SerializableGuid& id);  // an ArgumentError when another living thing has it
  const std::string& Name() const { return OwnObject().Name(); }
  void SetName(std::string name) { OwnObject().SetName(std::move(name)); }
  Ref<SceneObjectTags> Tags() const { return _tags; }
  void SetTags(Ref<SceneObjectTags> tags) { _tags = tags; }
  int32_t Priority() const { return _priority; }  // of loading; the probes set it
  void SetPriority(int32_t priority) { _priority = priority; }

  const AssetRef<>& AssetReference() const { return _data->AssetReference; }  // the content
  void SetAssetReference(const AssetRef<>& content);                          // one without a key changes nothing
  // The placeholder's own template. Without it the thing is saved, and can never be made again.
  const AssetRef<>& PrefabReference() const { return _prefabReference; }
  void SetPrefabReference(const AssetRef<>& placeholder) { _prefabReference = placeholder; }
  ProxyDescriptor ToDescriptor() const { return {_id, _prefabReference}; }

  // The content, while it is loaded.
  virtual Ref<SceneObject> AssetInstance() const { return {}; }

  // In the world: where the content stands, else the placeholder.
  virtual Pose GetPose() const { return OwnObject().WorldPose(); }
  const ::Bounds& Bounds() const { return _data->Bounds; }  // around its position
  void SetBounds(const ::Bounds& bounds) { _data->Bounds = bounds; }
  BoundingSphere CreateBoundingSphere() const;

  // The things that stand on one another.
  Ref<ObjectProxy> Parent() const { return _parent; }
  void SetParent(Ref<ObjectProxy> parent);
  const std::vector<Ref<ObjectProxy>>& Children() const { return _children; }
  Ref<ObjectProxy> GetRoot() const;  // none for one without a parent

  // Never null.
  const std::shared_ptr<ObjectProxyData>& GetData() const { return _data; }
  bool SetData(std::shared_ptr<ObjectProxyData> data);  // false: not a record for this class
  void SetDirty(bool isDirty, bool includeChildren);
  // While it is kept, it stays as the thing is now, whatever happens to that: a recipe has taken it, and may fail.
  void KeepData(bool isKept);

 protected:
  explicit ObjectProxy(std::shared_ptr<ObjectProxyData> data);
  void OnWake() override;
  void OnDestroyed() override;

  // What the content is, and how it comes and goes. Loading has ended when IsContentLoading says no; without content
  // then, it is missing.
  virtual void LoadContent() = 0;
  virtual bool IsContentLoading() = 0;
  virtual bool HasContent() const = 0;
  virtual void SwitchContent(bool isActive) = 0;
  virtual void UnloadContent() = 0;
  virtual void OnContentLoaded() {}
  // The record has been read, and the placeholder stands as it says; `before` and `place` are what it had until then.
  virtual void OnDataRead(const ObjectProxyData& before, const Pose& place) {}
  virtual void CollectData() {}  // the record is about to be saved: bring it up to date
  void LogMissing(const Request<>& load) const;
  virtual bool CanKeep(const ObjectProxyData& data) const { return true; }

 private:
  class Registry;
  using Record = std::shared_ptr<ObjectProxyData>;

  void Author(Authoring& authoring);
  bool IsSerializationForced() const { return _data->IsSerializationForced(); }
  void SetIsSerializationForced(bool isForced) { _data->SetIsSerializationForced(isForced); }
  AssetRef<Template> Placeholder() const { return AssetRef<Template>(_prefabReference.Text()); }
  void SetPlaceholder(const AssetRef<Template>& placeholder) { _prefabReference = AssetRef<>(placeholder.Text()); }

  void Ask(const char* work);
  bool IsAt(const char* work) const;  // or soon
  void EndActivating();
  void BeginDeactivating();
  void AddChild(ObjectProxy& child);
  void RemoveChild(ObjectProxy& child);

  // The record and its file.
  void BeginLoadingData();
  bool IsDataLoaded();
  void Restore();
  void Write();  // the root's, with all that stands on it
  void FillRecord();
  std::optional<std::string> PathInParent() const;
  bool IsInHand() const;
  Pose PoseToKeep(bool isInHand) const;
  void FillChildren(const Pose& before, const Pose& now);

  // The content, and what stands on it: all is loaded at the same time, and takes its places when all is there.
  void BeginLoadingAssets();
  void AddDescendants(ObjectProxyData& data, std::vector<ProxyDescriptor>& descriptors);
  static bool StandsElsewhere(const SerializableGuid& id);
  void Expect(ObjectProxy& child, const Record& data);
  bool AreAssetsLoaded();
  void EndLoadingAssets();
  void TakeChildren(const std::vector<Ref<ObjectProxy>>& placeholders, size_t& next);
  void BeginUnloadingAssets();
  bool AreAssetsUnloaded();
  void EndUnloadingAssets();

  SerializableGuid _id;
  std::string _authoredID;
  Origin _origin = Origin::Made;
  AssetRef<> _prefabReference;
  Ref<SceneObjectTags> _tags;
  Record _data;
  RecordFile _file;
  Ref<ObjectProxy> _parent;
  std::vector<Ref<ObjectProxy>> _children;
  int32_t _priority = INT_MIN;
  bool _isActive = false, _isLoaded = false, _isLeaving = false, _isPuttingAway = false;
  bool _isContentLoading = false;
  bool _isMissing = false;   // the content, as long as it counts as loaded
  bool _isExpected = false;  // by the thing that it stands on, which is still being loaded
  bool _isDataKept = false;

  std::vector<Record> _descendants;
  std::unique_ptr<ProxyGroupInstantiationOperation> _placeholders;
  std::vector<std::pair<ProxyDescriptor, Record>> _lost;  // children that could not be made; they stay in the record

  WorkQueue _work{*this};
};
