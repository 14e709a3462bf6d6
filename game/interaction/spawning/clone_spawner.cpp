#include "game/interaction/spawning/clone_spawner.h"

#include "authored/authoring.h"
#include "game/interaction/spawning/spawnable_provider.h"
#include "game/visuals/tweens/landing.h"
#include "loop/time.h"
#include "object/type.h"

void CloneSpawner::OnDisplayItemTrigger(Ref<PointerTrigger> trigger, const PointerPtr& event) {
  if (!trigger) throw NullArgumentError("trigger");
  if (!event) throw NullArgumentError("eventData");
  Spawn(event, true);
}

void CloneSpawner::Spawn(const PointerPtr& event, bool isDragged) {
  if (_delivery || Time::Now() < _readyAt || !_spawnableProvider) return;
  const ISpawnable* next = _spawnableProvider->TryGetNext();
  if (!next) return;
  event->Dragging |= isDragged;
  const SceneObject& origin = _originTransform ? *_originTransform : OwnObject();
  ComingThing clone = next->Spawn(origin.Position(), _resetRotation ? Quat() : origin.Rotation(), {});
  _delivery = StartRoutine(Deliver(std::move(clone), next->StageLayerID(), event));
}

void CloneSpawner::OnLoaded(SceneObject& clone) {
  if (const Ref<ISpawnedItem> item = clone.GetComponent<ISpawnedItem>(); item && _spawnerParent)
    item->SetSpawner(_spawnerParent);
}

void CloneSpawner::PutDown(SceneObject& clone) {
  const Ref<SceneObject> thing = clone;  // a bin may take it
  ThingSpawner::PutDown(clone);
  const auto landing = thing ? thing->GetComponent<Landing>() : nullptr;
  if (landing) landing->HopFrom(OwnObject().Position());
}

void CloneSpawner::OnShown(SceneObject& clone, const PointerPtr&) {
  _readyAt = Time::Now() + _spawnCooldown;
  ObjectSpawned(clone);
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
  type.Method("OnTapped", &CloneSpawner::OnTapped);
  type.Authoring(&CloneSpawner::Author);
}
