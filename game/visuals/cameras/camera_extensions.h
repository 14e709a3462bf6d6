#pragma once
// What the game does with the rig of a floor's camera.
#include "animation/camera_rig.h"

namespace CameraExtensions {
// When the camera that shows this view follows it: in the phase that moves what a finger holds.
void SetCameraBrainUpdateMethod(const VirtualCamera& camera, CameraPhase update, CameraPhase blend);
void Glide(const VirtualCamera& camera, float metres);  // along its path, up to its ends
}  // namespace CameraExtensions
