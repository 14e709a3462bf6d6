#pragma once
// InterpolationAnimation: takes one object to another place, turn and size, or a camera nearer. Tweens stop with the
// game's pause and run in its time; this one need not.
//
//   Pose open = drawer.LocalPose();
//   open.Position.x = 0;
//   Ref<InterpolationAnimation> slide = InterpolationAnimation::InterpolateObject(drawer, open, 0.3f);
//   slide->InterpolationCompleted.Add(this, &Drawer::OnOpen);
//   slide->StartAnimation();
//
// It lives on a child of the object, and ends with it. If the object is off when it begins, or is switched off
// meanwhile, it arrives at once.
#include <optional>

#include "object/event.h"
#include "scene/component.h"

class Camera;

enum class InterpolationEaseInOutType { Linear = 0, Quad = 1, Expo = 2, Cubique = 3, QuadEaseOut = 4 };

class InterpolationAnimation : public Component {
 public:
  // Local, or place and turn in the world. The scale is always local.
  static Ref<InterpolationAnimation> InterpolateObject(SceneObject& animated, const Pose& target, float duration,
                                                       bool isLocal = true);
  // `newSize`: half the height of what it sees, and its field of view; a camera heeds one of them.
  static Ref<InterpolationAnimation> InterpolateCamera(Camera& animated, const Pose& target, float newSize,
                                                       float duration, bool isLocal = true);

  Event<Ref<SceneObject>> InterpolationCompleted;  // once, with the animated object
  InterpolationEaseInOutType EaseInOutType = InterpolationEaseInOutType::Linear;
  bool CanPause = false;  // holds while the whole game is paused, and may be told to
  bool UseUnscaledTime = false;

  void StartAnimation();
  void StopAnimation(bool callsCompleted);  // where it is
  void Pause(bool paused) { _isPaused = paused && (CanPause || _isPaused); }

  // Quad is the half cosine, Expo the square.
  static float GetInterpolationRatio(float elapsed, float duration, InterpolationEaseInOutType ease);

 protected:
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  struct View {
    ::Pose Pose;
    float OrthographicSize = 0, FieldOfView = 0;  // of a camera
    bool operator==(const View&) const = default;
  };
  static Ref<InterpolationAnimation> Make(SceneObject& animated, const Pose& target, float duration, bool isLocal);
  bool IsHeld() const;
  View Now() const;
  void Arrive();
  void Show(const View& view);
  void End(bool callsCompleted);

  Ref<SceneObject> _animated;
  Ref<Camera> _camera;
  std::optional<View> _from;  // as it is when the first step comes
  View _to;
  bool _isLocal = true;
  float _duration = 0, _elapsed = 0;
  int _startFrame = 0;
  bool _isRunning = false, _isPaused = false;
};
