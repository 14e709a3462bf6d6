#pragma once
// Stage: a row of rooms that opens as one, and all that stands in it. On the root object of the view's scene.
//
//   "Stage": {
//     "Guid": "6f0e...",                                    // for ever: it names what is saved
//     "Layers": [{ "ID": "Scenery", "Guid": "...", "AssetReference": "floors/main_floor/Scenery" }, ...],
//     "DefaultSaveFiles": [{ "AssetReference": "generated/MainFloor.tar", "Version": "1.0.0" }]
//   }
//
// Default saves are rarely written by hand: game/scene/arrangement.h. Layers load in this order, since things stand on
// furniture, and leave the other way round. Requests are served one at a time, in the order of asking. Saved means:
// safe on disk.
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/core/time/work_queue.h"
#include "game/scene/arrangement.h"
#include "game/scene/theatre/stage_layer.h"
#include "game/scene/theatre/stage_save_import.h"
#include "game/scene/theatre/theatre_service.h"
#include "scene/component.h"

class ProxySpawnOperation;

// Stands where the probes of all layers are. It moves with the view.
class StageProbe : public Component, public IStageProbe {
  DESCRIBED;

 public:
  Vec3 Position() const override { return OwnObject().Position(); }
  void SetPosition(Vec3 position) override { OwnObject().SetPosition(position); }
  void SetChild(SceneObject& child, Keep pose) override { child.SetParent(OwnObject(), pose); }
  void SetParent(Ref<SceneObject> parent, Keep pose) override { OwnObject().SetParent(parent, pose); }
};

class Stage : public Component, public IStage, public IArrangedRoom {
  DESCRIBED;

 public:
  Stage();
  ~Stage() override;

  const std::string& Guid() const override { return _guid; }
  Ref<IStageProbe> Probe() const override { return _probe; }
  std::string InitialSpawnPointID = "Default";  // where the probe goes when a layer has been loaded

  void Load() override;
  void Save(bool isRecursive) override;
  void Unload() override;

  void Add(StageLayer& layer) override;
  void Remove(StageLayer& layer) override;
  void Add(IStageSpawnPoint& spawnPoint) override;
  void Remove(IStageSpawnPoint& spawnPoint) override;
  Ref<IStageLayer> TryGetLayerByID(std::string_view id) const override;
  Ref<IStageSpawnPoint> TryGetSpawnPoint(std::string_view id) const override;

  // For the build, which furnishes it.
  std::string LayerGuid(const std::string& layer) const override;
  Request<> Spawn(const ArrangedObject& object, const Place& place) override;
  Request<> SaveAll() override;

 protected:
  void OnWake() override;
  void OnDestroyed() override;

 private:
  using LayerEvent = Event<Ref<IStageLayer>> IStageLayer::*;
  void Walk(std::vector<Ref<StageLayer>> layers, LayerEvent ended, std::function<void(StageLayer&)> ask);
  void GoOn();
  void OnLayerEnded(Ref<IStageLayer> layer);
  void PlaceProbe();
  std::vector<Ref<StageLayer>> InOrder() const;
  void BeginImport();
  Routine Furnish(ArrangedObject object, Place place, Promise<> done);
  void OnFurnished();

  std::string _guid;
  std::vector<StageLayerDescriptor> _layerDescriptors;
  std::vector<StageSaveFile> _defaultSaveFiles;

  std::vector<std::unique_ptr<StageLayer>> _layers;
  std::vector<Ref<StageLayer>> _guests;  // layers of others
  std::vector<Ref<IStageSpawnPoint>> _spawnPoints;
  Ref<StageProbe> _probe;
  StageSaveImport _import;

  struct {
    std::vector<Ref<StageLayer>> Left;  // the next one is the last
    LayerEvent Ended = nullptr;
    std::function<void(StageLayer&)> Ask;
    Ref<StageLayer> Current;
  } _walk;
  bool _isSavingRecursive = true;
  Request<> _committing;
  std::optional<Promise<>> _furnished;
  WorkQueue _work;
};
