#pragma once
// StageView: the screen of a room. It opens the stage on its own object when the flow has loaded the scene, and has
// closed when the stage has left. Meanwhile the camera behind everything is off.
#include "game/ui/flow/view.h"

class IStage;
class Stage;

class StageView : public View {
  DESCRIBED;

 public:
  // The parameter that says where the view begins.
  static constexpr const char* InitialSpawnPointKey = "InitialSpawnPointID";

  void OnViewLoaded(const FlowParameters& parameters) override;
  void OnViewClosed() override;

 protected:
  Ref<Stage> OwnStage() const { return _stage; }
  void OnWake() override;
  void OnStart() override;

 private:
  void OnStageLoaded();
  void OnStageUnloaded();

  bool _hasLeft = false;  // the flow closes it once more after that
  Ref<Stage> _stage;      // that on its own object, unless data names another
};
