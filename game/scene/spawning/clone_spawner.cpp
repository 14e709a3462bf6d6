#include "game/scene/spawning/clone_spawner.h"

#include "authored/authoring.h"
#include "game/core/services/free_later.h"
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
  if (proxy) _delivery = StartRoutine(HandOut(proxy));
}

Routine CloneSpawner::HandOut(Ref<ObjectProxy> proxy) {
  Routine delivery = Deliver(proxy, _event);
  co_await delivery;
  const Ref<SceneObject> clone = proxy ? proxy->AssetInstance() : Ref<SceneObject>();
  if (clone) ObjectSpawned(clone);
}

void CloneSpawner::OnLoaded(SceneObject& clone) {
  if (const Ref<ISpawnedItem> item = clone.GetComponent<ISpawnedItem>(); item && _spawnerParent)
    item->SetSpawner(_spawnerParent);
}

void CloneSpawner::OnShown(SceneObject&, const PointerEvent&) { _readyAt = Time::Now() + _spawnCooldown; }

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
