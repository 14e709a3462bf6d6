#pragma once
// The room camera: a real camera that shows what a virtual one sees, which may ride along a path.
//
//   dolly->Position = std::clamp(dolly->Position + way, 0.0f, dolly->Path->Length());
//
// The CameraDriver stands on the real camera and follows the enabled VirtualCamera of highest priority in its scene.
#include <vector>

#include "object/maths.h"
#include "scene/component.h"

class CameraDriver;

class DollyPath : public Component {
 public:
  std::vector<Vec3> Points;          // in the space of its object
  float Length() const;              // in metres of the world
  Vec3 PointAt(float metres) const;  // in the world; its ends hold beyond them
};

// Beside a VirtualCamera: puts it on the path, that many metres from the start.
class TrackedDolly : public Component {
 public:
  Ref<DollyPath> Path;
  float Position = 0;
};

class VirtualCamera : public Component {
 public:
  int Priority = 0;
  Ref<CameraDriver> Driver() const;  // the one that would show it
  bool IsLive() const;               // that one does

 private:
  DESCRIBED;
  void OnEnabled() override;
  void OnDisabled() override;
};

// The camera must move in the phase that moves what a finger drags, or that would tremble at the screen's edge.
enum class CameraPhase {
  PhysicsStep,
  LateFrame,  // before components update late
  Smart,      // the same
  Manual      // only UpdateNow
};

class CameraDriver : public Component {
 public:
  CameraPhase Phase = CameraPhase::Smart;
  CameraPhase BlendPhase = CameraPhase::LateFrame;  // only kept: cameras change at once
  Ref<VirtualCamera> Live() const;
  void UpdateNow();  // in any phase, also before it or the virtual camera has woken

 private:
  DESCRIBED;
  void Show(VirtualCamera& camera);
  static void Run(bool isPhysics);
  friend struct CameraRig;
  void OnEnabled() override;
  void OnDisabled() override;
};
