#pragma once
// InterpolationAnimation: takes one object to another place, turn and size. Tweens stop with the game's pause and run
// in its time; this one need not.
//
//   Pose open = drawer.LocalPose();
//   open.Position.x = 0;
//   Ref<InterpolationAnimation> slide = InterpolationAnimation::InterpolateObject(drawer, open, 0.3f);
//   slide->InterpolationCompleted.Add(this, &Drawer::OnOpen);
//   slide->StartAnimation();
//
// It lives on a child of the object, and ends with it. If the object is off when it begins, or is switched off
// meanwhile, it arrives at once.
#include "object/event.h"
#include "scene/component.h"

enum class InterpolationEaseInOutType { Linear = 0, Quad = 1, Expo = 2, Cubique = 3, QuadEaseOut = 4 };

class InterpolationAnimation : public Component {
 public:
  // Local, or place and turn in the world. The scale is always local.
  static Ref<InterpolationAnimation> InterpolateObject(SceneObject& animated, const Pose& target, float duration,
                                                       bool isLocal = true);

  Event<Ref<SceneObject>> InterpolationCompleted;  // once, with the animated object
  InterpolationEaseInOutType EaseInOutType = InterpolationEaseInOutType::Linear;
  bool CanPause = false;  // holds while the whole game is paused
  bool UseUnscaledTime = false;

  void StartAnimation();
  void StopAnimation(bool callsCompleted);  // where it is

  // Quad is the half cosine, Expo the square.
  static float GetInterpolationRatio(float elapsed, float duration, InterpolationEaseInOutType ease);

 protected:
  void OnUpdate() override;
  void OnDisabled() override;

 private:
  void Arrive();
  void ShowPose(const Pose& pose);
  void End(bool callsCompleted);

  Ref<SceneObject> _animated;
  Pose _from, _to;
  bool _isLocal = true;
  float _duration = 0, _elapsed = 0;
  int _startFrame = 0;
  bool _isRunning = false;
};
