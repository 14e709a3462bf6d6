// DollhouseCameras: the view begins before the stage's probe, which travels with it from then on. It is switched on
// when the probe has been placed.
#include <algorithm>

#include "animation/camera_rig.h"
#include "game/core/services/core_services.h"
#include "game/scene/theatre/theatre_service.h"
#include "object/type.h"

class DollhouseCameras : public Component {
  DESCRIBED;

 protected:
  void OnWake() override {
    const Ref<IStageProbe> probe = Probe();
    const Ref<TrackedDolly> dolly = _dollyVirtualCamera ? _dollyVirtualCamera->GetComponent<TrackedDolly>() : nullptr;
    if (!probe || !dolly) return;
    const float x = probe->Position().x;
    if (dolly->Path) dolly->Position = std::clamp(x - dolly->Path->PointAt(0).x, 0.0f, dolly->Path->Length());
    if (!_cameraTransform) return;
    const Vec3 camera = _cameraTransform->Position();
    _cameraTransform->SetPosition({x, camera.y, camera.z});
    if (const Ref<CameraDriver> driver = _cameraTransform->GetComponent<CameraDriver>()) driver->UpdateNow();
  }

  void OnLateUpdate() override {
    if (std::exchange(_hasSetProbeParent, true)) return;
    if (const Ref<IStageProbe> probe = Probe()) probe->SetParent(_probesParent, Keep::World);
  }

 private:
  static Ref<IStageProbe> Probe() {
    const auto theatre = CoreServices::Get<ITheatreService>();
    const Ref<IStage> stage = theatre ? theatre->ActiveStage() : nullptr;
    return stage ? stage->Probe() : nullptr;
  }

  Ref<SceneObject> _probesParent, _cameraTransform;
  Ref<VirtualCamera> _dollyVirtualCamera;
  bool _hasSetProbeParent = false;
};

TYPE(DollhouseCameras, "Vantor.VIX.DollhouseCameras") {
  type.Base<Component>();
  type.Field("ProbesParent", &DollhouseCameras::_probesParent);
  type.Field("DollyVirtualCamera", &DollhouseCameras::_dollyVirtualCamera);
  type.Field("CameraTransform", &DollhouseCameras::_cameraTransform);
}
