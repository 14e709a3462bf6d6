#include "game/scene/theatre/stage_layer.h"

#include <algorithm>

#include "assets/scene_source.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/asset_load_queue.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/proxies/proxy_group_instantiation.h"
#include "game/scene/theatre/layer_list.h"
#include "game/scene/theatre/proxy_culling_group.h"
#include "game/scene/theatre/proxy_probe.h"
#include "loop/time.h"
#include "object/log.h"
#include "object/type.h"

TYPE(StageLayerDescriptor, "Vantor.Theatre.StageLayerDescriptor") {
  type.Field("ID", &StageLayerDescriptor::ID);
  type.Field("Guid", &StageLayerDescriptor::Guid);
  type.Field("AssetReference", &StageLayerDescriptor::AssetReference);
  type.Field("LoadPriority", &StageLayerDescriptor::LoadPriority);
}

namespace {
constexpr const char *ClearingProxies = "StageLayerClearingProxiesState",
                     *CreatingProxies = "StageLayerCreatingProxiesState", *DeletingData = "StageLayerDeletingDataState",
                     *LoadingData = "StageLayerLoadingDataState", *LoadingProxies = "StageLayerLoadingProxiesState",
                     *LoadingScene = "StageLayerLoadingSceneState", *SavingData = "StageLayerSavingDataState",
                     *UnloadingProxies = "StageLayerUnloadingProxiesState",
                     *UnloadingScene = "StageLayerUnloadingSceneState";
constexpr float LongestStandstill = 10;  // seconds
}  // namespace

StageLayer::StageLayer(StageLayerDescriptor descriptor)
    : _descriptor(std::move(descriptor)),
      _scene(_descriptor.AssetReference.Text()),
      _work(Ref<const Object>(this), "StageLayerIdleState") {
  _work.SetName("StageLayer (" + _descriptor.ID + ")");
  const auto add = [this](Work work) {
    work.IsRepeated = true;
    _work.Add(std::move(work));
  };
  add({.Name = LoadingData, .Begin = [this] { ReadList(); }});
  add({.Name = LoadingScene,
       .Begin = [this] { Prepare(); },
       .IsDone = [this] { return _loadedScene.IsDone(); },
       .End = [this] { OnSceneLoaded(); }});
  add({.Name = CreatingProxies,
       .Begin = [this] { BeginCreating(); },
       .IsDone = [this] { return !_creating || _creating->IsDone(); },
       .End = [this] { EndCreating(); }});
  add({.Name = LoadingProxies,
       .Begin = [this] { BeginLoadingProxies(); },
       .IsDone = [this] { return AreProxiesLoaded(); },
       .End = [this] { Loaded(this); }});
  add({.Name = SavingData,
       .Begin =
           [this] {
             PutList();
             if (!_isSavingRecursive) return;
             for (const Ref<ObjectProxy>& proxy : Proxies())
               if (proxy) proxy->SaveData();
           },
       .IsDone = [this] { return std::ranges::none_of(Proxies(), [](auto& p) { return p && p->IsSaving(); }); },
       .End = [this] { Saved(this); }});
  add({.Name = UnloadingProxies,
       .Begin = [this] { BeginUnloadingProxies(); },
       .IsDone = [this] { return AreProxiesUnloaded(); }});
  add({.Name = UnloadingScene,
       .Begin = [this] { BeginUnloadingScene(); },
       .IsDone = [this] { return AssetLoadQueueSettings::IsEnabled() || _unloading.IsDone(); },
       .End = [this] { EndUnloadingScene(); }});
  add({.Name = ClearingProxies,
       .Begin = [this] { BeginClearing(); },
       .IsDone =
           [this] { return std::none_of(_leaving.begin(), _leaving.end(), [](auto& proxy) { return bool(proxy); }); }});
  add({.Name = DeletingData, .Begin = [this] {
         for (const Ref<ObjectProxy>& proxy : Proxies())
           if (proxy) proxy->DeleteData();
       }});
  RecordStore::Committing.Add(this, &StageLayer::PutList);
}

StageLayer::~StageLayer() = default;

void StageLayer::SetProbePosition(Vec3 position) {
  _probePosition = position;
  for (const Ref<IProxyProbe>& probe : _probes)
    if (probe) probe->SetPosition(position);
}

// ---- Requests ----

void StageLayer::Prepare() {
  if (_loadedScene.IsValid()) return;
  _loadedScene = _scene.HasKey() ? _scene.LoadScene(_descriptor.LoadPriority) : Request<Scene>();
}

void StageLayer::Load() {
  for (const char* step : {LoadingData, LoadingScene, CreatingProxies, LoadingProxies}) _work.Ask(step);
}

void StageLayer::SaveData(bool isRecursive) {
  _isSavingRecursive = isRecursive;
  _work.Ask(SavingData);
}

void StageLayer::Unload() {
  // What goes with the room stays in its list.
  if (_group) _group->ProxyDestroyed.Remove(this, &StageLayer::OnProxyDestroyed);
  _work.Ask(UnloadingProxies);
  _work.Ask(UnloadingScene);
}

void StageLayer::Clear() { _work.Ask(ClearingProxies); }
void StageLayer::DeleteData() { _work.Ask(DeletingData); }

// ---- The list ----

void StageLayer::ReadList() {
  _list = ReadLayerList(ProxyDescriptorList::GetFilePath(_descriptor.Guid)).value_or(ProxyDescriptorList());
  _savedList = ToBytes(*_list);
}

void StageLayer::PutList() {
  if (!_list || _descriptor.Guid.empty()) return;
  // What has just been used up takes a few frames to go, and has no record any more.
  for (const Ref<ObjectProxy>& proxy : Proxies())
    if (proxy && proxy->IsDestroyed()) _list->Remove(proxy->ToDescriptor());
  Bytes bytes = ToBytes(*_list);
  if (bytes == _savedList) return;
  RecordStore::Put(ProxyDescriptorList::GetFilePath(_descriptor.Guid), bytes);
  _savedList = std::move(bytes);
}

bool StageLayer::WasListed(const ObjectProxy& proxy) const {
  return !_savedList.empty() && ParseLayerList(_savedList)->TryGetByID(proxy.ID());
}

void StageLayer::Add(ObjectProxy& proxy) {
  if (!_list || !_group || _creating) return _early.push_back(proxy);
  _list->Add(proxy.ToDescriptor());
  _group->Add(proxy);
}

void StageLayer::Remove(ObjectProxy& proxy) {
  std::erase(_early, Ref<ObjectProxy>(proxy));
  if (_list) _list->Remove(proxy.ToDescriptor());
  if (_group) _group->Remove(proxy);
}

void StageLayer::OnProxyDestroyed(Ref<ProxyCullingGroup>, Ref<ObjectProxy> proxy) { Remove(*proxy); }

Ref<ObjectProxy> StageLayer::TryGetProxyByID(std::string_view id) const {
  return _group ? _group->TryGetProxyByID(id) : Ref<ObjectProxy>();
}

std::vector<Ref<ObjectProxy>> StageLayer::Proxies() const {
  return _group ? _group->Proxies() : std::vector<Ref<ObjectProxy>>();
}

// ---- Loading ----

void StageLayer::OnSceneLoaded() {
  const Scene scene = _loadedScene.Result();
  if (!scene) {
    Log::Error("The scene of the layer " + ID() + " can't be loaded" +
               (_loadedScene.Error() ? ": " + ErrorText(_loadedScene.Error()) : ""));
    return;
  }
  for (const Ref<SceneObject>& root : scene.Roots()) {
    if (!root->IsActiveItself()) continue;
    for (const Ref<IProxyProbe>& probe : root->GetAllBelow<IProxyProbe>()) _probes.push_back(probe);
    if (!_group) _group = root->GetBelow<ProxyCullingGroup>();
  }
  if (_group) _group->ProxyDestroyed.Add(this, &StageLayer::OnProxyDestroyed);
}

// What the scene itself brings stands there at the first visit, and later as long as the list names it: it may have
// been thrown away since, or stand on something else.
void StageLayer::SettleOwnThings() {
  for (const Ref<ObjectProxy>& proxy : Proxies()) {
    if (!proxy || proxy->GetOrigin() == ObjectProxy::Origin::Made) continue;
    if (proxy->GetOrigin() == ObjectProxy::Origin::NewInScene) _list->Add(proxy->ToDescriptor());
    _list->TryGetByID(proxy->ID()) ? proxy->Settle() : proxy->Dispose();
  }
}

// Without a group there is nobody to look after them: they stay in the list.
void StageLayer::BeginCreating() {
  if (!_group || !_list || !_list->Items) return;
  SettleOwnThings();
  _creating = std::make_unique<ProxyGroupInstantiationOperation>(*_list->Items);
}

void StageLayer::EndCreating() {
  const std::vector<Ref<ObjectProxy>> made = _creating ? _creating->Output() : std::vector<Ref<ObjectProxy>>();
  _creating.reset();
  for (const Ref<ObjectProxy>& proxy : made) {
    if (!proxy) continue;
    if (proxy->Parent()) {  // it stands on another one, which knows it
      _list->Remove(proxy->ToDescriptor());
      continue;
    }
    if (proxy->IsValid()) {
      if (!proxy->OwnObject().Parent()) Scenes::MoveTo(_loadedScene.Result(), proxy->OwnObject());
      _group->Add(*proxy);
      continue;
    }
    Log::Warning("Destroying invalid proxy (" + proxy->Name() + ").");
    Remove(*proxy);
    proxy->Dispose();
  }
  for (const Ref<ObjectProxy>& proxy : std::exchange(_early, {}))
    if (proxy && !proxy->Parent()) Add(*proxy);
}

void StageLayer::BeginLoadingProxies() {
  for (const Ref<IProxyProbe>& probe : _probes) {
    if (!probe) continue;
    if (const Ref<Component> component = probe.As<Component>(); component && _stageProbe)
      _stageProbe->SetChild(component->OwnObject(), Keep::Local);
    probe->SetIsEnabled(true);
  }
  _lastProgress = Time::Now();
}

bool StageLayer::AreProxiesLoaded() {
  int ready = 0;
  bool areLoaded = true;
  for (const Ref<IProxyProbe>& probe : _probes) {
    if (!probe) continue;
    const ProxyProbeStatus& status = probe->Status();
    ready += status.ActiveCount + status.LoadedCount;
    areLoaded &= status.IsLoaded();
  }
  return areLoaded || IsStuck(ready, [](const ObjectProxy& proxy) { return proxy.IsLoaded() || !proxy.IsLoading(); });
}

// The last resort, so that no child waits before a curtain for ever.
bool StageLayer::IsStuck(int progress, const std::function<bool(const ObjectProxy&)>& isReady) {
  if (std::exchange(_progress, progress) != progress) _lastProgress = Time::Now();
  if (Time::Now() - _lastProgress < LongestStandstill) return false;
  std::string names;
  for (const Ref<ObjectProxy>& proxy : Proxies())
    if (proxy && !isReady(*proxy)) names += (names.empty() ? "" : ", ") + proxy->Name();
  Log::Error("The layer " + ID() + " has waited in vain for " + (names.empty() ? "its probes" : names));
  return true;
}

// ---- Unloading ----

void StageLayer::BeginUnloadingProxies() {
  for (const Ref<IProxyProbe>& probe : _probes)
    if (probe) probe->SetIsEnabled(false);
  for (const Ref<ObjectProxy>& proxy : Proxies())
    if (proxy) proxy->UnloadAssets();
  _lastProgress = Time::Now();
}

bool StageLayer::AreProxiesUnloaded() {
  const auto isReady = [](const ObjectProxy& proxy) { return !proxy.IsUnloading() && !proxy.IsSaving(); };
  int busy = 0;
  for (const Ref<ObjectProxy>& proxy : Proxies()) busy += proxy && !isReady(*proxy);
  return busy == 0 || IsStuck(busy, isReady);
}

// What has joined the layer meanwhile goes with it.
void StageLayer::BeginUnloadingScene() {
  const Scene scene = _loadedScene.Result();
  _unloading = {};
  if (!scene) return;
  for (const Ref<ObjectProxy>& proxy : Proxies())
    if (proxy && !proxy->OwnObject().Parent()) Scenes::MoveTo(scene, proxy->OwnObject());
  _unloading = Scenes::Unload(scene);
}

void StageLayer::EndUnloadingScene() {
  PutList();
  _list.reset();
  // They travelled with the view, outside of their scene.
  for (const Ref<IProxyProbe>& probe : std::exchange(_probes, {}))
    if (const Ref<Component> component = probe.As<Component>()) DestroyLater(component->OwnObject());
  _group = {};
  _loadedScene = {};
  _early.clear();
  _work.Clear();
  Unloaded(this);
}

void StageLayer::BeginClearing() {
  _leaving = Proxies();
  std::reverse(_leaving.begin(), _leaving.end());
  for (const Ref<ObjectProxy>& proxy : _leaving) {
    if (!proxy) continue;
    Remove(*proxy);
    proxy->Destroy();
  }
}
