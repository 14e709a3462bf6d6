#include "game/scene/spawning/clone_spawner.h"

#include "authored/authoring.h"
#include "game/core/scene/scene_objects.h"
#include "game/core/services/free_later.h"
#include "game/scene/proxies/object_proxy.h"
#include "game/scene/spawning/proxy_spawn_operation.h"
#include "game/scene/spawning/spawnable_provider.h"
#include "loop/time.h"
#include "object/type.h"

CloneSpawner::CloneSpawner() = default;
CloneSpawner::~CloneSpawner() = default;

void CloneSpawner::OnDisplayItemTrigger(Ref<PointerTrigger> trigger, const PointerPtr& event) {
  if (!trigger) throw NullArgumentError("trigger");
  if (!event) throw NullArgumentError("eventData");
  if (_spawn || _delivery || Time::Now() < _readyAt || !_spawnableProvider) return;
  const Spawnable* next = _spawnableProvider->TryGetNext();
  if (!next) return;
  _event = event;
  _event->Dragging = true;
  const SceneObject& origin = _originTransform ? *_originTransform : OwnObject();
  _spawn = std::make_unique<ProxySpawnOperation>(ProxyDescriptor{{}, AssetRef<>(next->TemplateReference.Text())},
                                                 next->StageLayerID);
  _spawn->Settings = {{}, origin.Position(), _resetRotation ? Quat() : origin.Rotation()};
  _spawn->Completed.Add(this, &CloneSpawner::OnSpawned);
  _spawn->Execute();
}

void CloneSpawner::OnSpawned(Ref<IProxySpawnOperation>, Ref<ObjectProxy> proxy) {
  FreeLater(std::move(_spawn));
  if (proxy) _delivery = StartRoutine(Deliver(proxy));
}

Routine CloneSpawner::Deliver(Ref<ObjectProxy> proxy) {
  proxy->LoadAssets();
  RoutineWait isLoaded = Until([proxy] { return !proxy || proxy->IsLoaded(); });
  co_await isLoaded;
  if (!proxy) co_return;
  const Ref<SceneObject> clone = proxy->AssetInstance();
  if (!clone) {  // the log knows why; what nobody can see must not stay in the room
    proxy->DeleteData();
    proxy->Destroy();
    co_return;
  }
  proxy->SetDirty(true, false);
  if (const Ref<ISpawnedItem> item = clone->GetComponent<ISpawnedItem>(); item && _spawnerParent)
    item->SetSpawner(_spawnerParent);

  proxy->Activate();
  RoutineWait isActive = Until([proxy] { return !proxy || proxy->IsActive(); });
  co_await isActive;
  _readyAt = Time::Now() + _spawnCooldown;
  if (clone) HandOver(clone);
  if (clone) ObjectSpawned(clone);
}

void CloneSpawner::HandOver(Ref<SceneObject> clone) const {
  if (!_event->Dragging) return SimulateEventSystemDragAndDrop(clone);
  _event->Dragged = clone;
  Send<IPointerDown>(clone, _event);
  if (clone) Send<IBeginDrag>(clone, _event);
}

void CloneSpawner::Author(Authoring& authoring) {
  authoring.Default(_spawnableProvider, GetComponent<SpawnableProvider>());
  if (!_spawnableProvider) authoring.Mistake("SpawnableProvider", "there is none");
}

TYPE(CloneSpawner, "Vantor.Game.Spawning.CloneSpawner") {
  type.Base<Component>();
  type.Field("OriginTransform", &CloneSpawner::_originTransform);
  type.Field("ResetRotation", &CloneSpawner::_resetRotation);
  type.Field("SpawnableProvider", &CloneSpawner::_spawnableProvider);
  type.Field("SpawnerParent", &CloneSpawner::_spawnerParent);
  type.Field("SpawnCooldown", &CloneSpawner::_spawnCooldown).NonNegative();
  type.Event("ObjectSpawned", &CloneSpawner::ObjectSpawned);
  type.Method("OnDisplayItemTrigger", &CloneSpawner::OnDisplayItemTrigger);
  type.Authoring(&CloneSpawner::Author);
}
