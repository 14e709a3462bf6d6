#pragma once
// CloneSpawner: a dispenser. Whoever pulls at what it shows holds a new thing of his own.
//
//   "components": {
//     "PointerTrigger": { "EventMask": ["DragStarted"] },
//     "SpawnableProvider": { "Spawnables": ["props/apple/apple"] },
//     "CloneSpawner": {}
//   },
//   "wire": [{ "on": "PointerTrigger.DragStarted", "call": "CloneSpawner.OnDisplayItemTrigger" }]
//
// The new thing takes over the finger's drag; if the finger has lifted before it is there, it falls where it appears.
#include "game/interaction/spawning/thing_spawner.h"
#include "game/touch/pointer_trigger.h"

class Authoring;
class SpawnableProvider;

// A thing that belongs to its dispenser: a ladle, which goes back into its pot.
class ISpawnedItem {
 public:
  virtual ~ISpawnedItem() = default;
  virtual void SetSpawner(Ref<SceneObject> spawner) = 0;
};

class CloneSpawner : public ThingSpawner {
  DESCRIBED;

 public:
  ::Event<Ref<SceneObject>> ObjectSpawned;  // before the finger has it
  void OnDisplayItemTrigger(Ref<PointerTrigger> trigger, const PointerPtr& event);
  void OnTapped(Ref<PointerTrigger>, const PointerPtr& event) { Spawn(event, false); }  // one jumps out

 private:
  void Spawn(const PointerPtr& event, bool isDragged);
  void OnLoaded(SceneObject& clone) override;
  void OnShown(SceneObject& clone, const PointerPtr& finger) override;
  void PutDown(SceneObject& clone) override;
  void Author(Authoring& authoring);

  Ref<SceneObject> _originTransform, _spawnerParent;
  Ref<SpawnableProvider> _spawnableProvider;
  bool _resetRotation = false;
  float _spawnCooldown = 0.3f;  // from the end of one spawn to the next

  RunningRoutine _delivery;
  float _readyAt = 0;
};
