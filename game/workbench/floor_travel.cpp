// For the workbench's floor: what comes and goes while one plays there.
#include <algorithm>

#include "animation/camera_rig.h"
#include "game/core/services/core_services.h"
#include "game/scene/registry/registry_service.h"
#include "game/scene/spawning/stage_warp_operation.h"
#include "game/scene/theatre/stage_layer.h"
#include "object/type.h"
#include "render/camera.h"

static Ref<IStage> OpenStage() {
  const auto theatre = CoreServices::Get<ITheatreService>();
  return theatre ? theatre->ActiveStage() : nullptr;
}

// Brings a layer with all that was left in it, and takes it away again.
class LayerSwitch : public Component {
  DESCRIBED;

 public:
  void Toggle();

 private:
  void OnUnloaded();

  StageLayerDescriptor _descriptor;
  std::unique_ptr<StageLayer> _layer;
  bool _isThere = false;
};

// Takes the view to the floor's other end, once all is ready there.
class FloorJump : public Component {
  DESCRIBED;

 public:
  void Jump();

 private:
  void OnArrived();

  float _end = 0;  // how far from the middle
  StageWarpOperation _warp;
};

TYPE(LayerSwitch, "Vantor.Workbench.LayerSwitch") {
  type.Base<Component>();
  type.Field("Layer", &LayerSwitch::_descriptor);
  type.Method("Toggle", &LayerSwitch::Toggle);
}
TYPE(FloorJump, "Vantor.Workbench.FloorJump") {
  type.Base<Component>();
  type.Field("End", &FloorJump::_end);
  type.Method("Jump", &FloorJump::Jump);
}

void LayerSwitch::Toggle() {
  if (!_layer) {
    _layer = std::make_unique<StageLayer>(_descriptor);
    _layer->Unloaded.Add(this, &LayerSwitch::OnUnloaded);
  }
  _isThere = !_isThere;
  if (_isThere) {
    OpenStage()->Add(*_layer);
    _layer->Load();
  } else {
    _layer->SaveData(true);
    _layer->Unload();
  }
}

void LayerSwitch::OnUnloaded() {
  if (const Ref<IStage> stage = OpenStage(); stage && !_isThere) stage->Remove(*_layer);
}

void FloorJump::Jump() {
  const Ref<IStage> stage = OpenStage();
  const Ref<Component> probe = stage->Probe().As<Component>();
  if (!probe) return;
  for (const char* id : {"Scenery", "Props"})
    for (const Ref<IProxyProbe>& eye : stage->TryGetLayerByID(id)->Probes()) _warp.Add(eye);
  Vec3 place = probe->OwnObject().Position();
  place.x = place.x > 0 ? -_end : _end;
  _warp.Completed.Remove(this, &FloorJump::OnArrived);
  _warp.Completed.Add(this, &FloorJump::OnArrived);
  _warp.Warp(probe->OwnObject(), {{}, place, probe->OwnObject().Rotation()});
}

void FloorJump::OnArrived() {
  const Ref<IStageProbe> probe = OpenStage()->Probe();
  const Vec3 place = probe->Position();
  const auto camera = CoreServices::Get<IRegistryService>()->Get<SceneObject>("StageVirtualCamera");
  const Ref<TrackedDolly> dolly = camera->GetComponent<TrackedDolly>();
  dolly->Position = std::clamp(place.x - dolly->Path->PointAt(0).x, 0.0f, dolly->Path->Length());
  if (const auto driver = RoomCamera()->GetComponent<CameraDriver>()) driver->UpdateNow();
  probe->SetPosition(place);  // it travels with the view
}
