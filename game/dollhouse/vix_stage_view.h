#pragma once
// VIXStageView: the screen of a floor. Its parameters say where the view begins, and who comes by elevator.
//
//   { "SPAWN_POINT": "MainFloor_Kitchen" }          // a spawn point below the view
//   { "RELOAD_PROBE_POSITION": true }               // where the last floor was left
//
// Cameras and contexts of the floor stand below PlayMode, which is off in the data: it is switched on when the stage is
// active and the probe stands.
#include "game/scene/theatre/stage_view.h"

class VIXStageView : public StageView {
  DESCRIBED;

 public:
  // What the elevator asks: whose doll travels in it.
  const std::string& ElevatorAttachedCharacterID() const { return _elevatorAttachedCharacterID; }
  const std::string& ElevatorAttachedCharacterProxieGUID() const { return _elevatorAttachedCharacterProxieGUID; }
  bool IsElevatorArriving() const { return _isElevatorArriving; }
  void OnElevatorArrived();

  void SetSpawnPosition(std::string_view spawnId);  // the last one of that id; without any the probe stays
  void OnViewLoaded(const FlowParameters& parameters) override;
  void CloseView(const FlowParameters& parameters) override;

 private:
  void BeginWithDoll();

  Ref<SceneObject> _playMode;
  std::string _elevatorAttachedCharacterID, _elevatorAttachedCharacterProxieGUID;
  bool _isElevatorArriving = false;
};
