/*
 * Switches the canvas on the same object to screen space and gives it the main or the GUI camera
 * each time it is enabled. Without a canvas it does nothing.
 */
#include "canvas/canvas.h"
#include "game/visuals/cameras/camera_manager.h"
#include "object/type.h"

enum class CameraTypes { Main = 0, GUI = 1 };

// Shows the canvas beside it through one of the two cameras that live for the whole run.
class VantorUICanvasSetup : public Component {
  DESCRIBED;

 protected:
  void OnEnabled() override;

 private:
  CameraTypes _cameraToAttachTo = CameraTypes::GUI;
};

TYPE(CameraTypes, "Vantor.UI.Components.CameraTypes") {
  type.Member("Main", CameraTypes::Main);
  type.Member("GUI", CameraTypes::GUI);
}
TYPE(VantorUICanvasSetup, "Vantor.UI.Components.VantorUICanvasSetup") {
  type.Base<Component>();
  type.Field("CameraToAttachTo", &VantorUICanvasSetup::_cameraToAttachTo);
}

void VantorUICanvasSetup::OnEnabled() {
  const Ref<Canvas> canvas = GetComponent<Canvas>();
  if (!canvas) return;
  const CameraManager& cameras = CameraManager::Instance();
  canvas->SetMode(CanvasMode::ScreenSpaceCamera);
  // A camera set on the canvas before is replaced. Each value other than GUI leads to the main
  // camera, so a new kind of camera needs its own case here.
  canvas->SetWorldCamera(_cameraToAttachTo == CameraTypes::GUI ? cameras.GUICamera() : cameras.MainCamera());
}
