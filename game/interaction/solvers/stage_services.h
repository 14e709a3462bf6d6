#pragma once
// What solvers ask of the room around them; without a room they do without.
enum class CameraPhase;

namespace StageServices {
// The view must follow in the phase that moves the held thing, or that would tremble.
void SetCameraPhase(CameraPhase phase);
void SetHintsEnabled(bool isEnabled);  // of what to do next: not while something is about to happen
}  // namespace StageServices

// Implemented by the hints (dollhouse/hints).
class IGlobalHintService {
 public:
  virtual ~IGlobalHintService() = default;
  virtual void SetEnabled(bool isEnabled) = 0;
};
