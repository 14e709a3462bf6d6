#include "game/interaction/solvers/stage_services.h"

#include "game/core/services/core_services.h"
#include "game/scene/registry/registry_service.h"
#include "game/visuals/cameras/camera_extensions.h"

void StageServices::SetCameraPhase(CameraPhase phase) {
  const auto registry = CoreServices::Get<IRegistryService>();
  const Ref<SceneObject> stage = registry ? registry->Get<SceneObject>("StageVirtualCamera") : nullptr;
  const Ref<VirtualCamera> camera = stage ? stage->GetComponent<VirtualCamera>() : nullptr;
  if (camera) CameraExtensions::SetCameraBrainUpdateMethod(*camera, phase, phase);
}

void StageServices::SetHintsEnabled(bool isEnabled) {
  if (const auto hints = CoreServices::Get<IGlobalHintService>()) hints->SetEnabled(isEnabled);
}
