/*
 * Runs the life of a placeholder: reading its record, loading and showing its content, saving, and
 * putting it away. Requests enter the _work queue, whose steps are set up in the constructor and
 * may take several frames. Placeholders that stand on one another form a tree, and the lowest one
 * writes a single file for its whole tree. When loading, that one also makes the placeholders for
 * what its record lists, and links them once they are done. The Registry finds living placeholders
 * by ID and saves them at each commit of the store.
 */
#include "game/scene/proxies/object_proxy.h"

#include <algorithm>
#include <unordered_map>

#include "assets/template.h"
#include "authored/authoring.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/format.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/proxy_group_instantiation.h"
#include "game/scene/proxies/record_tree.h"
#include "game/scene/tags/character_tags.h"
#include "game/scene/tags/scene_object_tags.h"
#include "game/scene/things.h"
#include "loop/session.h"
#include "object/guard.h"
#include "object/type.h"

TYPE(ObjectProxy, "Vantor.Proxies.ObjectProxy") {
  type.Base<Component>();
  type.Field("PrefabReference", &ObjectProxy::Placeholder, &ObjectProxy::SetPlaceholder);
  type.Field("Tags", &ObjectProxy::_tags);
  type.Field("Bounds", &ObjectProxy::Bounds, &ObjectProxy::SetBounds);
  type.Field("IsPersistent", &ObjectProxy::IsPersistent, &ObjectProxy::SetIsPersistent);
  type.Field("IsSerializationForced", &ObjectProxy::IsSerializationForced, &ObjectProxy::SetIsSerializationForced);
  type.Field("ID", &ObjectProxy::_authoredID);
  type.Authoring(&ObjectProxy::Author);
}

namespace {
constexpr const char *Activating = "ActivatingState", *Deactivating = "DeactivatingState",
                     *Destroying = "DestroyingState", *LoadingAssets = "LoadingAssetsState",
                     *LoadingData = "LoadingDataState", *SavingData = "SavingDataState",
                     *UnloadingAssets = "UnloadingAssetsState";

template <class F>
void ForEachChild(const std::vector<Ref<ObjectProxy>>& children, F call) {
  for (const Ref<ObjectProxy>& child : std::vector(children))  // they may come and go meanwhile
    if (child) call(*child);
}

// The last first, as they were piled up.
void DisposeAll(std::vector<Ref<ObjectProxy>> proxies) {
  // The list is a copy because Dispose takes a proxy off its parent's _children, which is often
  // the very list that was passed in.
  for (auto proxy = proxies.rbegin(); proxy != proxies.rend(); ++proxy)
    if (*proxy) (*proxy)->Dispose();
}
}  // namespace

// All that live. Each commit of the store saves them, so that it never has half of what the child did.
class ObjectProxy::Registry : public Object {
 public:
  std::unordered_map<SerializableGuid, ObjectProxy*> Living;
  bool IsFurnishing = false;

  static Registry& Instance() {
    if (!s_instance) {
      // Made on first use, which also hooks SaveAll to the store's commits; after a session reset
      // the next use makes a new one.
      s_instance = std::make_unique<Registry>();
      RecordStore::Committing.Add(s_instance.get(), &Registry::SaveAll);
    }
    return *s_instance;
  }

 private:
  void SaveAll() {
    // Collected before anything is written, so that a change to Living during a write cannot upset
    // the walk. Proxies with a parent are left out, as their root writes them.
    std::vector<Ref<ObjectProxy>> roots;
    for (const auto& [id, proxy] : Living)
      if (!proxy->_parent) roots.push_back(proxy);
    for (const Ref<ObjectProxy>& root : roots)
      if (root) Guarded(root, [&] { root->Write(); });
  }

  static std::unique_ptr<Registry> s_instance;
  static const SessionReset s_objectProxyReset;
};
std::unique_ptr<ObjectProxy::Registry> ObjectProxy::Registry::s_instance;
const SessionReset ObjectProxy::Registry::s_objectProxyReset([] { s_instance.reset(); });

// ---- Life ----

ObjectProxy::ObjectProxy(std::shared_ptr<ObjectProxyData> data) : _data(std::move(data)) {
  // Makes an End step that only raises the given event, with this proxy as its argument.
  const auto tell = [this](ProxyEvent ObjectProxy::*event) { return [this, event] { (this->*event)(this); }; };
  _work.Add({.Name = Activating,
             .Begin = [this] { SwitchContent(true); },
             .End = [this] { EndActivating(); },
             .Fits = [this] { return !_isActive && IsLoaded(); },
             .Opposite = Deactivating});
  _work.Add({.Name = Deactivating,
             .Begin = [this] { BeginDeactivating(); },
             .End = tell(&ObjectProxy::Deactivated),
             .Fits = [this] { return _isActive; },
             .Opposite = Activating});
  // It has no End: Dispose destroys the object that this proxy and its queue belong to.
  _work.Add({.Name = Destroying, .Begin = [this] { Dispose(); }});
  _work.Add({.Name = LoadingAssets,
             .Begin = [this] { BeginLoadingAssets(); },
             .IsDone = [this] { return AreAssetsLoaded(); },
             .End = [this] { EndLoadingAssets(); },
             .Fits = [this] { return !IsLoaded(); },
             .Opposite = UnloadingAssets});
  _work.Add({.Name = LoadingData,
             .Begin = [this] { BeginLoadingData(); },
             .IsDone = [this] { return IsDataLoaded(); },
             .End = tell(&ObjectProxy::DataLoaded)});
  // There is nothing to begin, since SaveData writes before it asks. The step only raises
  // DataSaved in its turn among the other work.
  _work.Add({.Name = SavingData, .End = tell(&ObjectProxy::DataSaved)});
  _work.Add({.Name = UnloadingAssets,
             .Begin = [this] { BeginUnloadingAssets(); },
             .IsDone = [this] { return AreAssetsUnloaded(); },
             .End = [this] { EndUnloadingAssets(); },
             .Fits = [this] { return IsLoaded(); },
             .Opposite = LoadingAssets});
}

ObjectProxy::~ObjectProxy() = default;

void ObjectProxy::OnWake() {
  _work.SetName(Name());
  const std::optional<SerializableGuid> id = SerializableGuid::TryParse(_authoredID);
  // Another living placeholder may hold the authored ID already, for instance when the thing was
  // carried here from where it used to stand.
  const bool isElsewhere = id && TryGetInstance(*id);
  if (!SerializableGuid::IsNullOrEmpty(id)) {
    const bool isKnown = isElsewhere || RecordStore::Exists(ObjectProxyData::GetFilePath(*id));
    _origin = isKnown ? Origin::KnownInScene : Origin::NewInScene;
    SetIsSerializationForced(true);  // its own file tells later visits that it was here
  }
  // The authored ID is taken only while it is free, as SetID throws for one in use. An origin
  // other than Made means that id holds a value, so reading it here is valid.
  SetID(_origin == Origin::Made || isElsewhere ? SerializableGuid::NewGuid() : *id);
  if (_origin == Origin::NewInScene) _data->ID = _id;  // it has no record that would make it valid
}

void ObjectProxy::Author(Authoring& authoring) {
  if (!_authoredID.empty() && !SerializableGuid::TryParse(_authoredID)) authoring.Mistake("ID", "it is no GUID");
}

void ObjectProxy::OnDestroyed() {
  auto& living = Registry::Instance().Living;
  // The entry is removed only if it points here; an ID that belongs to another proxy must stay
  // findable.
  if (const auto own = living.find(_id); own != living.end() && own->second == this) living.erase(own);
  // These are not in _children until loading ends, so disposing of the children would miss them.
  if (_placeholders) DisposeAll(_placeholders->Output());
  _placeholders.reset();
  Destroyed(this);
}

Ref<ObjectProxy> ObjectProxy::TryGetInstance(const SerializableGuid& id) {
  const auto& living = Registry::Instance().Living;
  const auto found = living.find(id);
  return found == living.end() ? nullptr : found->second;
}

void ObjectProxy::BeginFurnishing() { Registry::Instance().IsFurnishing = true; }
bool ObjectProxy::IsFurnishing() { return Registry::Instance().IsFurnishing; }

// Tells whether a placeholder that is not active lies somewhere under the thing, so that what
// should carry it may not be there yet.
bool ObjectProxy::SleepsBelow(const ::Bounds& thing) {
  if (IsFurnishing()) return false;
  const Vec3 foot = thing.Center - Vec3(0, thing.Extents.y, 0);
  return std::ranges::any_of(Registry::Instance().Living, [&](const auto& entry) {
    const ObjectProxy& other = *entry.second;
    // What stands on another placeholder is autonomous, through AddChild, and is passed over here.
    if (other._isActive || other._isLeaving || other._data->IsAutonomous) return false;
    const BoundingSphere there = other.CreateBoundingSphere();
    // Only the sideways distance is measured; below, any depth under the foot counts. With a
    // radius of 0.4 and an extent of 0.1, a centre less than 0.5 away in both x and z is a hit.
    const Vec3 way = glm::abs(there.Center - foot);
    return there.Center.y < foot.y && way.x < there.Radius + thing.Extents.x && way.z < there.Radius + thing.Extents.z;
  });
}

void ObjectProxy::SetID(const SerializableGuid& id) {
  auto& living = Registry::Instance().Living;
  // The new ID is claimed before the old one is let go, so when this throws, the proxy keeps its
  // old ID and entry. Setting the same ID again changes nothing.
  const auto [place, isFree] = living.try_emplace(id, this);
  if (isFree) {
    living.erase(_id);
  } else if (place->second != this) {
    throw ArgumentError("id", place->second->Name() + " has the ID " + id.Value());
  }
  _id = id;
}

void ObjectProxy::Dispose() {
  // Set first, so that Write and Ask do nothing from here on and SetParent does not mark a
  // vanishing record as changed.
  _isLeaving = true;
  DisposeAll(_children);
  SetParent({});
  DestroyNow(OwnObject());
}

void ObjectProxy::Destroy() {
  if (_isLeaving) return;
  // Without loaded content there is nothing to put away, so it goes at once and not through the
  // queue.
  if (!_isLoaded) return Dispose();
  // Set before the unloading is asked for. BeginUnloadingAssets calls Write, which then returns
  // early, so a record that was just deleted is not written again.
  _isLeaving = true;
  SetIsAutonomous(true);
  SetParent({});
  _work.Clear();
  // Asked of the queue directly, because Ask turns down requests once _isLeaving is set. The
  // content is put away before Dispose runs.
  _work.Ask(UnloadingAssets);
  _work.Ask(Destroying);
}

// ---- Requests ----

void ObjectProxy::Ask(const char* work) {
  if (!_isLeaving) _work.Ask(work);
}
void ObjectProxy::Activate() { Ask(Activating); }
void ObjectProxy::Deactivate() { Ask(Deactivating); }

void ObjectProxy::LoadAssets() {
  // The record comes first, since it may name other content and list what stands on the thing.
  // While loading is under way or asked for, it is not read again.
  if (!IsLoading()) LoadData();
  Ask(LoadingAssets);
}

void ObjectProxy::UnloadAssets() {
  // Saves right away, although the unloading step writes as well: that step may have to wait for
  // its turn, and things can change until then.
  SaveData();
  Ask(UnloadingAssets);
}

void ObjectProxy::LoadData() {
  if (IsPersistent()) Ask(LoadingData);
}

void ObjectProxy::SaveData() {
  if (!IsPersistent()) return;
  Write();
  Ask(SavingData);
}

void ObjectProxy::DeleteData() {
  const std::string file = ObjectProxyData::GetFilePath(_id);
  // Here the file stays, but without content and with an empty list of children, so a later visit
  // can tell that the thing was here and is gone.
  if (_data->LeavesTrace()) {
    _data->AssetReference = {};
    _data->Children.emplace();
    _data->ChildrenData.clear();
    RecordStore::Put(file, ObjectProxyData::Serialize(*_data));
  } else {
    RecordStore::Remove(file);
  }
  DataDeleted(this);
}

// True while the work is running and also while it still waits in the queue.
bool ObjectProxy::IsAt(const char* work) const { return _work.IsIn(work) || _work.IsAskedFor(work); }
bool ObjectProxy::IsLoading() const { return IsAt(LoadingAssets); }
bool ObjectProxy::IsLoadingData() const { return IsAt(LoadingData); }
bool ObjectProxy::IsSaving() const { return IsAt(SavingData); }
bool ObjectProxy::IsUnloading() const { return IsAt(UnloadingAssets); }

void ObjectProxy::EndActivating() {
  // The children are only asked; each switches its content on through its own queue, so they need
  // not be active when Activated is raised.
  ForEachChild(_children, [](ObjectProxy& child) { child.Activate(); });
  _isActive = true;
  Activated(this);
}

void ObjectProxy::BeginDeactivating() {
  ForEachChild(_children, [](ObjectProxy& child) { child.Deactivate(); });
  SwitchContent(false);
  _isActive = false;
}

BoundingSphere ObjectProxy::CreateBoundingSphere() const {
  // The largest half side is the radius, so corners may lie outside. Extents of 0.1, 0.3 and 0.2
  // give 0.3.
  const ::Bounds& bounds = Bounds();
  return {GetPose().Position + bounds.Center, std::max({bounds.Extents.x, bounds.Extents.y, bounds.Extents.z})};
}

// ---- Things that stand on one another ----

Ref<ObjectProxy> ObjectProxy::GetRoot() const {
  // Null for a proxy that stands on nothing, not the proxy itself. Write relies on this to end its
  // way down to the root.
  Ref<ObjectProxy> root = _parent;
  while (root && root->_parent) root = root->_parent;
  return root;
}

void ObjectProxy::SetParent(Ref<ObjectProxy> parent) {
  if (parent.Get() == this) throw ArgumentError("parent", Name() + " cannot stand on itself");
  // It fell onto that while the room was left: the other's record is written, and would never tell of it.
  if (parent && parent->_isPuttingAway) parent = nullptr;
  if (parent == _parent) return;
  // The old parent lets go before the new one takes it: RemoveChild switches autonomy off and
  // AddChild switches it on, so the other order would leave a child that is not autonomous.
  if (_parent) _parent->RemoveChild(*this);
  _parent = parent;
  // What stands on it is marked too, as its place in the tree and its root may have changed.
  if (!_isLeaving) SetDirty(true, true);
  if (parent) parent->AddChild(*this);
}

void ObjectProxy::AddChild(ObjectProxy& child) {
  child.SetIsAutonomous(true);
  _children.push_back(child);
  SetDirty(true, false);
}

void ObjectProxy::RemoveChild(ObjectProxy& child) {
  std::erase(_children, Ref<ObjectProxy>(child));
  if (_isPuttingAway) return;  // its record stays as it is, for the next visit
  child.SetIsAutonomous(false);
  SetDirty(true, false);
}

void ObjectProxy::SetDirty(bool isDirty, bool includeChildren) {
  _data->IsDirty = isDirty;
  if (includeChildren) ForEachChild(_children, [&](ObjectProxy& child) { child.SetDirty(isDirty, true); });
}

// ---- The record ----

void ObjectProxy::SetAssetReference(const AssetRef<>& content) {
  // The same reference again must not count as a change, or the file would be written for nothing.
  if (!content.HasKey() || content.Text() == AssetReference().Text()) return;
  _data->AssetReference = content;
  _data->IsDirty = true;
}

// The record is shared, not copied. A child made from its root's record therefore works on the
// same object that hangs in the root's tree. A refused record leaves the old one in place.
bool ObjectProxy::SetData(std::shared_ptr<ObjectProxyData> data) {
  if (!data || !CanKeep(*data)) return false;
  _data = std::move(data);
  if (_data->Name) SetName(*_data->Name);
  if (_tags && _data->Tags) _tags->FromStrings(*_data->Tags);
  return true;
}

void ObjectProxy::BeginLoadingData() {
  if (_isExpected || _parent || IsLoaded()) return;  // a child's record is in its root's file
  if (!RecordStore::Exists(ObjectProxyData::GetFilePath(_id))) {
    _data->IsDirty = true;  // a thing without a file wants one
  } else if (_file.HasNews(_id) && (!_data->IsDirty || !_file.IsKnown())) {
    // Read only if the file has news and nothing here would be lost by it: unsaved changes win
    // over a file that is already known, but not over one that was never read.
    _file.BeginReading(_id);
  }
}

bool ObjectProxy::IsDataLoaded() {
  // Polled until reading ends; with nothing to read, the step is done at once.
  if (!_file.IsReading()) return true;
  if (!_file.HasArrived()) return false;
  const std::shared_ptr<ObjectProxyData> data =
      _file.Take(_id, [this](const ObjectProxyData& read) { return CanKeep(read); });
  if (!data) {
    _data->AssetReference = {};  // it is not valid any more, and its layer lets it go
    return true;
  }
  // A record without a content key takes the placeholder's own, so the thing still has something
  // to load.
  if (!data->AssetReference.HasKey()) data->AssetReference = _data->AssetReference;
  ObjectProxyData::RemoveInvalidChildren(*data);
  const std::shared_ptr<ObjectProxyData> before = _data;
  // Name and place are taken down before SetData and Restore overwrite them, as OnDataRead may
  // want to put them back.
  before->Name = Name();
  const Pose place = OwnObject().WorldPose();
  SetData(data);
  Restore();
  OnDataRead(*before, place);
  return true;
}

// The placeholder as the record has it.
void ObjectProxy::Restore() {
  // Placed before it is hung under its parent, which then keeps the world pose.
  OwnObject().SetPosition(_data->Position);
  OwnObject().SetRotation(_data->Rotation);
  if (!_parent) return;
  const std::string path = _data->ParentTransformPath.value_or("");
  Ref<SceneObject> place = _parent->OwnObject().Find(path);
  if (!place) {  // its parts have changed since
    // Falls back to the parent's content and, if that is not there either, to the parent's own
    // object, so the thing stays on its parent in any case.
    place = _parent->AssetInstance();
    if (place && !path.empty())
      Log::Warning(Name() + " stood on " + path + ", which " + _parent->Name() + " lacks", this);
  }
  OwnObject().SetParent(place ? place : _parent->OwnObject(), Keep::World);
}

void ObjectProxy::Write() {
  // A child has no file of its own, so a request to write it saves the whole tree it stands in.
  if (const Ref<ObjectProxy> root = GetRoot()) return root->Write();
  // In these states the record is incomplete, on its way out or about to be replaced, and writing
  // it would spoil what the file has.
  if (_isLeaving || _isPuttingAway || _isExpected || !IsPersistent() || _file.IsReading()) return;
  if (_origin != Origin::Made) return;  // with its file it counts as known, and its layer has not listed it yet
  const bool isChanged = _data->IsDirty && _file.IsKnown();
  if (!_isLoaded && !isChanged && _file.HasNews(_id)) return;  // what it holds is older
  // Comes before the test for changes, because filling the record is what finds most of them.
  FillRecord();
  if (!IsValid() || !RecordTree::IsDirty(*_data)) return;
  _file.Write(*_data);
  RecordTree::MarkClean(*_data);
}

std::optional<std::string> ObjectProxy::PathInParent() const {
  // No value means that it stands on nothing; an empty path means the parent's own object and not
  // a part of it.
  const Ref<SceneObject> place = _parent ? OwnObject().Parent() : nullptr;
  if (!place) return {};
  return place.Get() == &_parent->OwnObject() ? "" : GetRelativePath(*place, _parent->OwnObject());
}

// Still where a doll had it when it was last written down.
bool ObjectProxy::IsInHand() const {
  const Ref<SceneObject> holder = _parent ? _parent->AssetInstance() : nullptr;
  return holder && HasTag(*holder, CharacterTags::Character) && _data->ParentTransformPath == PathInParent();
}

// What a doll holds moves with each of its breaths, and what lies on that as well. That is no news.
Pose ObjectProxy::PoseToKeep(bool isInHand) const {
  const Pose now = GetPose();
  if (!_parent) return now;
  // The recorded place stays, but the scale is taken as it is now, since growing or shrinking is a
  // real change.
  if (isInHand) return {_data->Position, _data->Rotation, now.Scale};
  const ObjectProxyData& carrier = *_parent->_data;
  const Pose seen = _parent->GetPose(), kept{carrier.Position, carrier.Rotation, seen.Scale};
  // The carrier is where its record has it, so the pose needs no correction.
  if (Same(seen.Position, kept.Position) && Same(seen.Rotation, kept.Rotation)) return now;
  // Keeps the place relative to the carrier and applies it to the carrier's recorded pose. If the
  // carrier is recorded at x = 1 but seen at 1.2, a cup seen at 1.3 is kept at 1.1, with no
  // rotation and a scale of 1.
  return {kept.ToWorld(seen.ToLocal(now.Position)), kept.Rotation * glm::inverse(seen.Rotation) * now.Rotation,
          now.Scale};
}

void ObjectProxy::KeepData(bool isKept) {
  // Filled once more and then frozen: FillRecord returns early until KeepData(false), whatever
  // happens to the thing meanwhile.
  if (isKept) FillRecord();
  _isDataKept = isKept;
}

void ObjectProxy::FillRecord() {
  if (_isDataKept) return;
  // The content puts its values into the record first, so that they belong to the same state as
  // the place and children below.
  CollectData();
  ObjectProxyData& data = *_data;
  const auto keep = [&](auto& field, auto now) {
    // Only a real difference marks the record as changed, so a room where nothing happened writes
    // no files.
    if (field == now) return;
    field = std::move(now);
    data.IsDirty = true;
  };
  // What is the same but for rounding stays as it was, or a room would drift from visit to visit.
  const auto keepPlace = [&](auto& field, const auto& now) {
    if (!Same(field, now)) keep(field, now);
  };
  keep(data.ID, std::optional(_id));
  keep(data.Name, std::optional(Name()));
  if (_tags) keep(data.Tags, std::optional(_tags->ToStrings()));
  const Ref<ObjectProxy> root = GetRoot();
  // A record without a root ID is left alone while there is no root, as replacing an empty ID by
  // none would count as a change.
  if (root || !SerializableGuid::IsNullOrEmpty(data.RootID))
    keep(data.RootID, root ? std::optional(root->_id) : std::nullopt);
  // Asked before the path is overwritten: IsInHand compares the recorded path with the present
  // one, and afterwards the two would agree for anything a doll carries.
  const bool isInHand = IsInHand();
  keep(data.ParentTransformPath, PathInParent());
  // The old pose is held back here, because FillChildren needs both to move the records of what
  // stands on this thing.
  const Pose before{data.Position, data.Rotation, data.Scale}, now = PoseToKeep(isInHand);
  keepPlace(data.Position, now.Position);
  keepPlace(data.Rotation, now.Rotation);
  keepPlace(data.Scale, now.Scale);
  // Comes last, since each child's PoseToKeep reads the position and rotation that this record has
  // just been given.
  FillChildren(before, now);
}

void ObjectProxy::FillChildren(const Pose& before, const Pose& now) {
  const bool hasMoved = !Same(before.Position, now.Position) || !Same(before.Rotation, now.Rotation);
  // Without its content the thing has no living children to ask, so their records stay and only
  // move along with it.
  if (!IsLoaded() || _isMissing) {  // they are as they were when it was put away
    if (hasMoved)
      for (const auto& child : _data->ChildrenData) RecordTree::Carry(*child, before, now);
    return;
  }
  std::vector<ProxyDescriptor> descriptors;
  std::vector<std::shared_ptr<ObjectProxyData>> records;
  for (const Ref<ObjectProxy>& child : _children) {
    if (!child || !child->IsPersistent()) continue;
    // A held child keeps its recorded place in PoseToKeep, so that place has to follow the holder
    // first. If a doll goes from x = 1 to 3, a cup recorded at 1.2 moves to 3.2.
    if (hasMoved && child->IsInHand()) RecordTree::Carry(*child->_data, before, now);
    child->FillRecord();
    // Both lists grow in step, as loading pairs them by index.
    descriptors.push_back(child->ToDescriptor());
    records.push_back(child->_data);
  }
  // Records whose placeholders could not be made are added again, or the next save would drop
  // these things from the room for good.
  for (const auto& [descriptor, data] : _lost) {
    if (TryGetInstance(*descriptor.ID)) continue;  // it has come up elsewhere
    if (hasMoved) RecordTree::Carry(*data, before, now);
    descriptors.push_back(descriptor);
    records.push_back(data);
  }
  if (_data->Children != descriptors) _data->IsDirty = true;
  _data->Children = std::move(descriptors);
  _data->ChildrenData = std::move(records);
}

// ---- The content, and what stands on it ----

void ObjectProxy::BeginLoadingAssets() {
  std::vector<ProxyDescriptor> descriptors;
  // An expected proxy makes none: the lowest one has already listed whatever stands on it.
  if (!_isExpected) AddDescendants(*_data, descriptors);
  // The callback finds each record by index, which works because AddDescendants fills descriptors
  // and _descendants in the same order.
  if (!descriptors.empty())
    _placeholders = std::make_unique<ProxyGroupInstantiationOperation>(
        std::move(descriptors), [this](size_t index, ObjectProxy& child) { Expect(child, _descendants[index]); });
  _isContentLoading = true;
  LoadContent();
}

// Whatever stands anywhere on a thing is made by the lowest one, at the same time as its own content.
void ObjectProxy::AddDescendants(ObjectProxyData& data, std::vector<ProxyDescriptor>& descriptors) {
  // Goes depth first: for A with B on it, and C beside A, the list is A, B, C. TakeChildren relies
  // on this order. The index stays put when an entry is removed, since the next one moves into its
  // place.
  for (size_t i = 0; i < data.ChildrenData.size();) {
    const std::shared_ptr<ObjectProxyData> child = data.ChildrenData[i];
    const ProxyDescriptor descriptor{child->ID.value(), data.Children->at(i).PrefabReference};
    const bool isTwice = std::find(descriptors.begin(), descriptors.end(), descriptor) != descriptors.end();
    if (isTwice || StandsElsewhere(*descriptor.ID)) {
      const std::string name = child->Name.value_or("A thing"), id = descriptor.ID->Value();
      const auto instances = std::ranges::count(data.ChildrenData, child->ID, &ObjectProxyData::ID);
      Log::Error(
          isTwice ? Format("Attempted to load existing child: (ID: {0}, Name: {1}, IsDuplicate: {2}, Instances: {3}).",
                           id, name, instances > 1, instances)
                  : name + " (" + id + ") would stand on " + Name() + " and elsewhere");
      // The entry leaves both lists, which must keep matching indices, and the record is marked so
      // that the file loses it too.
      data.ChildrenData.erase(data.ChildrenData.begin() + ptrdiff_t(i));
      data.Children->erase(data.Children->begin() + ptrdiff_t(i));
      data.IsDirty = true;
      continue;
    }
    descriptors.push_back(descriptor);
    _descendants.push_back(child);
    AddDescendants(*child, descriptors);
    ++i;
  }
}

bool ObjectProxy::StandsElsewhere(const SerializableGuid& id) {
  const Ref<ObjectProxy> living = TryGetInstance(id);
  // One that was placed with the room gives way to the recorded one, which knows where the thing
  // went.
  if (living && living->_origin != Origin::Made) {
    living->Dispose();
    return false;
  }
  // A living one blocks the child only if it stands on something, is expected by something, or has
  // a file of its own.
  return living &&
         (living->_parent || living->_isExpected || RecordStore::Exists(ObjectProxyData::GetFilePath(living->_id)));
}

void ObjectProxy::Expect(ObjectProxy& child, const std::shared_ptr<ObjectProxyData>& data) {
  if (!child.SetData(data)) {
    Log::Error(data->Name.value_or("A thing") + " on " + Name() + " has become something else");
    return child.Dispose();
  }
  // Set before LoadAssets, so that the child neither looks for a file of its own nor makes
  // placeholders for its descendants a second time.
  child._isExpected = true;
  child.LoadAssets();
}

bool ObjectProxy::AreAssetsLoaded() {
  // Once the content has come, the flag stays false and later polls look only at the placeholders.
  if (_isContentLoading && (_isContentLoading = IsContentLoading())) return false;
  if (!_placeholders) return true;
  const auto& children = _placeholders->Output();
  // The lowest one waits for the whole pile, so nothing above shows up late. A placeholder that
  // could not be made is null and holds nothing up.
  return _placeholders->IsDone() &&
         std::none_of(children.begin(), children.end(), [](const auto& child) { return child && child->IsLoading(); });
}

void ObjectProxy::EndLoadingAssets() {
  _isLoaded = true;
  _isMissing = !HasContent();
  if (!_isMissing) OnContentLoaded();  // an open drawer is where it was before anything stands in it
  // Moved out of the member, so that OnDestroyed does not dispose of the placeholders a second
  // time after they have become children.
  if (const auto placeholders = std::move(_placeholders)) {
    size_t next = 0;
    TakeChildren(placeholders->Output(), next);
    _descendants.clear();
  }
  AssetsLoaded(this);
}

void ObjectProxy::LogMissing(const Request<>& load) const {
  Log::Error(Name() + " (" + _id.Value() +
             ") stays away: " + (load.Error() ? ErrorText(load.Error()) : "its content has no key"));
}

// All placeholders stand in one list, each before those on it.
void ObjectProxy::TakeChildren(const std::vector<Ref<ObjectProxy>>& placeholders, size_t& next) {
  for (size_t i = 0; i < _data->ChildrenData.size(); ++i) {
    const std::shared_ptr<ObjectProxyData> record = _data->ChildrenData[i];
    // The next counter runs through the list in the order that AddDescendants made it, across the
    // recursion, so each record meets its own placeholder.
    const Ref<ObjectProxy> child = placeholders[next++];
    if (child && !_isMissing) {
      child->_isExpected = false;
      // Set directly and not through SetParent, which would mark the records as changed although
      // they have just been read.
      child->_parent = this;
      child->SetIsAutonomous(true);
      _children.push_back(child);
      child->Restore();
      child->TakeChildren(placeholders, next);
      continue;
    }
    // If this thing's own content is missing, nothing is noted as lost, since FillChildren then
    // leaves the child records as they are.
    if (!_isMissing) _lost.emplace_back(_data->Children->at(i), record);
    // What stood on the missing child is skipped and disposed of as well. With next at 4 and 2
    // records below, entries 4 and 5 go and the following record continues at 6.
    const size_t end = next + RecordTree::CountBelow(*record);
    if (child) child->Dispose();
    for (; next < end; ++next)
      if (placeholders[next]) placeholders[next]->Dispose();
  }
}

void ObjectProxy::BeginUnloadingAssets() {
  // Has to come before _isPuttingAway is set, as Write returns early from then on. The flag also
  // keeps the record from losing the children that are now disposed of.
  Write();
  _isPuttingAway = true;
  ForEachChild(_children, [](ObjectProxy& child) { child.UnloadAssets(); });
}

bool ObjectProxy::AreAssetsUnloaded() {
  for (const Ref<ObjectProxy>& child : _children)
    if (child && child->IsUnloading()) return false;
  // The children go only when each has finished unloading, and before the content that they stand
  // on.
  DisposeAll(_children);
  UnloadContent();
  return true;
}

void ObjectProxy::EndUnloadingAssets() {
  // _isPuttingAway falls only now that the children are gone; earlier, their leaving would have
  // been recorded as a change.
  _isActive = _isLoaded = _isMissing = _isPuttingAway = false;
  // Their records are still in _data, so the next loading tries them again.
  _lost.clear();
  AssetsUnloaded(this);
}
