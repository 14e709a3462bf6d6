#pragma once
// ServingSource: a pot or a bar, whose SegmentedAnchor holds food. SpawnedServer: the ladle or the tongs that somebody
// has taken out of it.
//
// A server hangs in its place again as soon as it is let go; only one of a kind is out at a time, and its likeness in
// the pot is hidden meanwhile. It serves what is in the pot now, whatever it shows.
#include "game/alchemy/recipes/transfer.h"
#include "game/interaction/spawning/clone_spawner.h"

class Anchor;
class Authoring;
class IDestructionZone;
class Template;

class ServingSource : public Component, public ITransferInput {
  DESCRIBED;

 public:
  std::shared_ptr<const TransferData> GetTransferData() override;

 protected:
  void OnWake() override;
  Ref<Anchor> SegmentedAnchor() const { return _segmentedAnchor; }

 private:
  void Author(Authoring& authoring);
  void OnContentChanged();
  Ref<Anchor> _segmentedAnchor;
};

// Where a server rests: in the room's registry under a key of its own.
class RestingServer : public Component {
  DESCRIBED;

 public:
  void OnServerSpawned() { Show(false); }
  void OnServerDestroyed() { Show(true); }

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  void Show(bool isShown);
  std::string _registryKey;    // its own
  std::string _serverKey;      // of the one that is out
  Ref<SceneObject> _likeness;  // what hangs there, below the object that hands it out
};

class SpawnedServer : public Component, public ITransferInput, public ISpawnedItem {
  DESCRIBED;

 public:
  std::shared_ptr<const TransferData> GetTransferData() override;
  void SetSpawner(Ref<SceneObject> spawner) override { _spawner = spawner; }
  Ref<RestingServer> Place() const;  // where it hangs again

 protected:
  void OnWake() override;
  void OnDestroyed() override;
  virtual Ref<SceneObject> VfxPlace() const { return OwnObject(); }

 private:
  void OnObjectDestroyed(Ref<SceneObject> object, Ref<IDestructionZone> zone);
  void GoBack();

  std::string _registryKey, _restingKey;  // its own, and that of its RestingServer
  Handle<Template> _destructionVFX;       // a puff
  Ref<SceneObject> _spawner;
  bool _isOut = false;
};
