#pragma once
// Where the child plays now: the stage of the room that is open, and the layers that it is made of.
//
//   const auto theatre = CoreServices::Get<ITheatreService>();
//   if (const Ref<IStageLayer> props = theatre ? theatre->TryGetLayerByID("Props") : nullptr) props->Add(*mug);
//
// IDs are told apart without regard to case; what is not there is an empty reference.
#include <string>
#include <string_view>
#include <vector>

#include "assets/asset_ref.h"
#include "object/event.h"
#include "object/maths.h"

class IProxyProbe;
class IStageSpawnPoint;
class ObjectProxy;
class SceneObject;
class StageLayer;
enum class Keep;

// Carries the probes of all layers: things near it are there, things far away are not.
class IStageProbe {
 public:
  virtual ~IStageProbe() = default;
  virtual Vec3 Position() const = 0;  // in the world
  virtual void SetPosition(Vec3 position) = 0;
  virtual void SetChild(SceneObject& child, Keep pose) = 0;
  virtual void SetParent(Ref<SceneObject> parent, Keep pose) = 0;
};

// A part of a room that is loaded by itself, and the list of what stands in it.
class IStageLayer {
 public:
  virtual ~IStageLayer() = default;
  Event<Ref<IStageLayer>> Loaded, Saved, Unloaded;

  virtual const std::string& ID() const = 0;
  virtual const AssetRef<>& AssetReference() const = 0;  // its scene
  virtual void SetAssetReference(AssetRef<> scene) = 0;
  virtual const std::vector<Ref<IProxyProbe>>& Probes() const = 0;
  virtual void SetStageProbe(Ref<IStageProbe> probe) = 0;

  virtual void Load() = 0;
  virtual void SaveData(bool isRecursive) = 0;
  virtual void Unload() = 0;
  virtual void Clear() = 0;       // destroys all that stands in it
  virtual void DeleteData() = 0;  // the files of all that stands in it

  virtual void Add(ObjectProxy& proxy) = 0;  // things that stand on others belong to those, not to a layer
  virtual void Remove(ObjectProxy& proxy) = 0;
  virtual std::vector<Ref<ObjectProxy>> Proxies() const = 0;  // of things that stand by themselves
  virtual Ref<ObjectProxy> TryGetProxyByID(std::string_view id) const = 0;
};

class IStage {
 public:
  virtual ~IStage() = default;
  Event<Ref<IStage>> Loaded, Saved, Unloaded;

  virtual const std::string& Guid() const = 0;
  virtual Ref<IStageProbe> Probe() const = 0;

  virtual void Load() = 0;
  virtual void Save(bool isRecursive) = 0;  // recursive: also the state of each thing, not only which there are
  virtual void Unload() = 0;

  // A layer that comes and goes while one plays. It belongs to the caller, who loads it.
  virtual void Add(StageLayer& layer) = 0;
  virtual void Remove(StageLayer& layer) = 0;
  virtual void Add(IStageSpawnPoint& spawnPoint) = 0;
  virtual void Remove(IStageSpawnPoint& spawnPoint) = 0;
  virtual Ref<IStageLayer> TryGetLayerByID(std::string_view id) const = 0;
  virtual Ref<IStageSpawnPoint> TryGetSpawnPoint(std::string_view id) const = 0;
};

class ITheatreService {
 public:
  virtual ~ITheatreService() = default;
  virtual Ref<IStage> ActiveStage() const = 0;
  virtual void SetActiveStage(Ref<IStage> stage) = 0;

  // Of the active stage.
  Ref<IStageLayer> TryGetLayerByID(std::string_view id) const {
    const Ref<IStage> stage = ActiveStage();
    return stage ? stage->TryGetLayerByID(id) : Ref<IStageLayer>();
  }
  Ref<IStageSpawnPoint> TryGetSpawnPointByID(std::string_view id) const {
    const Ref<IStage> stage = ActiveStage();
    return stage ? stage->TryGetSpawnPoint(id) : Ref<IStageSpawnPoint>();
  }
};

class TheatreService : public Object, public ITheatreService {
 public:
  Ref<IStage> ActiveStage() const override { return _activeStage; }
  void SetActiveStage(Ref<IStage> stage) override { _activeStage = stage; }

 private:
  Ref<IStage> _activeStage;
};
