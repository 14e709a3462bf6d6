/*
 * Helpers that reach through a virtual camera to its driver or its dolly, and do nothing if that
 * is missing.
 */
#include "game/visuals/cameras/camera_extensions.h"

#include <algorithm>

void CameraExtensions::SetCameraBrainUpdateMethod(const VirtualCamera& camera, CameraPhase update, CameraPhase blend) {
  const Ref<CameraDriver> driver = camera.Driver();
  if (!driver) return;
  driver->Phase = update;
  driver->BlendPhase = blend;
}

void CameraExtensions::Glide(const VirtualCamera& camera, float metres) {
  const Ref<TrackedDolly> dolly = camera.GetComponent<TrackedDolly>();
  // At 9.5 on a path of 10, gliding by 2 stops at 10.
  if (dolly && dolly->Path) dolly->Position = std::clamp(dolly->Position + metres, 0.0f, dolly->Path->Length());
}
