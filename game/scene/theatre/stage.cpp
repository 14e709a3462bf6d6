#include "game/scene/theatre/stage.h"

#include <algorithm>

#include "assets/data_asset.h"
#include "data/text.h"
#include "game/core/services/core_services.h"
#include "game/persistence/records/record_store.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/spawning/proxy_spawn_operation.h"
#include "game/scene/spawning/stage_spawn_point.h"
#include "game/scene/things.h"
#include "object/guard.h"
#include "object/type.h"
#include "render/light.h"

TYPE(StageProbe, "Vantor.Theatre.StageProbe") { type.Base<Component>(); }
TYPE(Stage, "Vantor.Theatre.Stage") {
  type.Base<Component>();
  type.Field("DefaultSaveFiles", &Stage::_defaultSaveFiles);
  type.Field("Guid", &Stage::_guid);
  type.Field("Layers", &Stage::_layerDescriptors);
  type.Field("InitialSpawnPointID", &Stage::InitialSpawnPointID);
}

namespace {
constexpr const char *Importing = "StageImportingSaveState", *Loading = "StageLoadingState",
                     *Saving = "StageSavingState", *Unloading = "StageUnloadingState";

bool IsSame(std::string_view a, std::string_view b) { return Compare(a, b, TextOrder::IgnoreCase) == 0; }
}  // namespace

Stage::Stage() : _work(Ref<const Object>(this), "StageIdleState") {
  const auto isWalked = [this] { return !_walk.Current && _walk.Left.empty(); };
  const auto add = [this](Work work) {
    work.IsRepeated = true;
    _work.Add(std::move(work));
  };
  add({.Name = Importing, .Begin = [this] { BeginImport(); }, .IsDone = [this] { return _import.IsDone(); }});
  add({.Name = Loading,
       .Begin = [this] { Walk(InOrder(), &IStageLayer::Loaded, [](StageLayer& layer) { layer.Load(); }); },
       .IsDone = isWalked,
       .End = [this] { Loaded(this); }});
  add({.Name = Saving,
       .Begin =
           [this] {
             _committing = {};
             Walk(InOrder(), &IStageLayer::Saved, [this](StageLayer& layer) { layer.SaveData(_isSavingRecursive); });
           },
       .IsDone =
           [this, isWalked] {
             if (!isWalked()) return false;
             if (!_committing.IsValid()) _committing = RecordStore::Commit();
             return _committing.IsDone();
           },
       .End = [this] { Saved(this); }});
  add({.Name = Unloading,
       .Begin =
           [this] {
             std::vector<Ref<StageLayer>> layers = InOrder();
             std::reverse(layers.begin(), layers.end());
             Walk(std::move(layers), &IStageLayer::Unloaded, [](StageLayer& layer) { layer.Unload(); });
           },
       .IsDone = isWalked,
       .End =
           [this] {
             Lighting::Lightmaps().clear();
             RecordStore::Commit();
             Unloaded(this);
           }});
}

Stage::~Stage() = default;

void Stage::OnWake() {
  if (!CoreServices::Get<ITheatreService>()) CoreServices::Own<ITheatreService>(std::make_unique<TheatreService>());
  _work.SetName(OwnObject().Name());
  SceneObject& probe = SceneObject::Create("StageProbe");
  Scenes::MoveTo(OwnObject().GetScene(), probe);
  _probe = probe.AddComponent<StageProbe>();
  for (const StageLayerDescriptor& descriptor : _layerDescriptors) {
    StageLayer& layer = *_layers.emplace_back(std::make_unique<StageLayer>(descriptor));
    layer.SetStageProbe(_probe);
    layer.Loaded.Add(this, &Stage::PlaceProbe);
  }
}

void Stage::OnDestroyed() {
  _spawnPoints.clear();
  RecordStore::SetOriginals({});
}

// ---- Requests ----

void Stage::Load() {
  for (const auto& layer : _layers) layer->Prepare();
  _work.Ask(Importing);
  _work.Ask(Loading);
}

void Stage::Save(bool isRecursive) {
  _isSavingRecursive = isRecursive;
  _work.Ask(Saving);
}

void Stage::Unload() { _work.Ask(Unloading); }

void Stage::BeginImport() {
  RecordStore::SetOriginals(
      [files = _defaultSaveFiles](const std::string& name) { return StageSaveImport::FindOriginal(files, name); });
  std::vector<std::string> layers;
  for (const auto& layer : _layers)
    if (!layer->Guid().empty()) layers.push_back(layer->Guid());
  _import.Begin(_guid, _defaultSaveFiles, std::move(layers));
}

// ---- Layers, one after another ----

std::vector<Ref<StageLayer>> Stage::InOrder() const {
  std::vector<Ref<StageLayer>> layers(_layers.begin(), _layers.end());
  std::ranges::copy_if(_guests, std::back_inserter(layers), [](const Ref<StageLayer>& layer) { return bool(layer); });
  return layers;
}

void Stage::Add(StageLayer& layer) {
  layer.SetStageProbe(_probe);
  _guests.push_back(layer);
}

void Stage::Remove(StageLayer& layer) {
  layer.SetStageProbe({});
  std::erase(_guests, Ref<StageLayer>(layer));
}

void Stage::Walk(std::vector<Ref<StageLayer>> layers, LayerEvent ended, std::function<void(StageLayer&)> ask) {
  std::reverse(layers.begin(), layers.end());
  _walk = {std::move(layers), ended, std::move(ask), {}};
  GoOn();
}

void Stage::GoOn() {
  while (!_walk.Left.empty()) {
    _walk.Current = _walk.Left.back();
    _walk.Left.pop_back();
    (_walk.Current.Get()->*_walk.Ended).Add(this, &Stage::OnLayerEnded);
    if (Guarded(this, [&] { _walk.Ask(*_walk.Current); })) return;
    (_walk.Current.Get()->*_walk.Ended).Remove(this, &Stage::OnLayerEnded);
  }
  _walk.Current = {};
}

void Stage::OnLayerEnded(Ref<IStageLayer> layer) {
  if (layer != _walk.Current) return;
  (layer.Get()->*_walk.Ended).Remove(this, &Stage::OnLayerEnded);
  _walk.Current = {};
  GoOn();
}

Ref<IStageLayer> Stage::TryGetLayerByID(std::string_view id) const {
  for (const Ref<StageLayer>& layer : InOrder())
    if (IsSame(layer->ID(), id)) return layer;
  return {};
}

// ---- Places ----

void Stage::Add(IStageSpawnPoint& spawnPoint) {
  if (TryGetSpawnPoint(spawnPoint.ID()))
    throw ArgumentError("spawnPoint", OwnObject().Name() + " has a spawn point " + spawnPoint.ID() + " already");
  _spawnPoints.push_back(spawnPoint);
}

void Stage::Remove(IStageSpawnPoint& spawnPoint) { std::erase(_spawnPoints, Ref<IStageSpawnPoint>(spawnPoint)); }

Ref<IStageSpawnPoint> Stage::TryGetSpawnPoint(std::string_view id) const {
  for (const Ref<IStageSpawnPoint>& point : _spawnPoints)
    if (point && IsSame(point->ID(), id)) return point;
  return {};
}

void Stage::PlaceProbe() {
  const Ref<IStageSpawnPoint> point = TryGetSpawnPoint(InitialSpawnPointID);
  if (!point || !_probe) return;
  const SpawnSettings place = point->GetSettings();
  _probe->SetPosition(place.Position);
  _probe->SetParent(place.Parent, Keep::World);
}

// ---- Furnishing ----

std::string Stage::LayerGuid(const std::string& layer) const {
  for (const auto& own : _layers)
    if (own->ID() == layer) return own->Guid();
  return {};
}

Request<> Stage::Spawn(const ArrangedObject& object, const Place& place) {
  const Promise<> done;
  StartRoutine(Furnish(object, place, done));
  return done.Get();
}

Request<> Stage::SaveAll() {
  _furnished.emplace();
  const Request<> done = _furnished->Get();
  Saved.Add(this, &Stage::OnFurnished);
  Save(true);
  return done;
}

void Stage::OnFurnished() {
  Saved.Remove(this, &Stage::OnFurnished);
  RecordStore::Finish();
  _furnished->Succeed();
}

// A towel comes onto its hook. What has no place for it carries it as a part.
static void PutOnto(SceneObject& holder, SceneObject& thing, Vec3 place) {
  if (!PutThingOnto(thing, holder, place)) thing.SetParent(holder, Keep::World);
}

Routine Stage::Furnish(ArrangedObject object, Place place, Promise<> done) {
  RoutineWait ready = Until([this] { return _work.IsIdle() && _probe; });
  co_await ready;
  ProxySpawnOperation spawning({place.ID, AssetRef<>(object.Placeholder.Text())}, place.Layer);
  spawning.Position = object.Position;
  spawning.Rotation = object.Rotation;
  bool hasEnded = false;
  Ref<ObjectProxy> made;
  spawning.Completed.Add(this, [&](Ref<IProxySpawnOperation>, Ref<ObjectProxy> proxy) {
    hasEnded = true;
    made = proxy;
  });
  spawning.Execute();
  RoutineWait spawned = Until([&] { return hasEnded; });
  co_await spawned;
  if (!made) {
    done.Fail(std::make_exception_ptr(InvalidOperationError("it can't be made")));
    co_return;
  }
  made->SetName(object.Name);
  RoutineWait shown = Until([&] { return !made || made->IsActive(); });
  co_await shown;
  const Ref<ObjectProxy> below = place.Parent ? ObjectProxy::TryGetInstance(*place.Parent) : nullptr;
  if (made && below) PutOnto(*below->AssetInstance(), *made->AssetInstance(), object.Position);
  RoutineWait settled = NextFrame();
  co_await settled;
  if (made && made->Parent())  // which knows it
    for (const auto& layer : _layers)
      if (layer->TryGetProxyByID(made->ID().Value())) layer->Remove(*made);
  done.Succeed();
}
