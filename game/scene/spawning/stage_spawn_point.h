#pragma once
// StageSpawnPoint: a place of a room where things arrive, known by its ID.
//
//   const Ref<IStageSpawnPoint> place = theatre->TryGetSpawnPointByID("Dollhouse");
//   operation->Position = place->GetSettings().Position;
//
// It belongs to the stage above it, else to the one that is open when it is switched on.
#include <string>

#include "game/scene/spawning/spawn_settings.h"
#include "scene/component.h"

class IStage;

class IStageSpawnPoint {
 public:
  virtual ~IStageSpawnPoint() = default;
  virtual const std::string& ID() const = 0;
  virtual const std::string& StageLayerID() const = 0;
  virtual SpawnSettings GetSettings() const = 0;
};

class StageSpawnPoint : public Component, public IStageSpawnPoint {
  DESCRIBED;

 public:
  const std::string& ID() const override { return _id; }
  const std::string& StageLayerID() const override { return _stageLayerID; }
  SpawnSettings GetSettings() const override;

 protected:
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  std::string _id;
  bool _isGrounded = false;             // on the ground below it
  std::string _stageLayerID = "Props";  // that things join here
  Ref<IStage> _stage;
};
