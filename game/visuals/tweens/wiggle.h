#pragma once
// Wiggle: a prop squats and hops for joy, and tells the rest of the game. It comes down as what it is made of
// (Landing); what hangs on a hook swings there instead.
#include "game/visuals/tweens/tween_animation.h"

struct WiggleGameEvent {
  Ref<SceneObject> WiggledRootObject;
};

class Wiggle : public BaseTweenAnimation {
  DESCRIBED;

 public:
  void OnWiggleStart(Ref<SceneObject> root);  // for things that wiggle by other means

 protected:
  Tween DoAnimation(SceneObject& target) override;
  void OnCalledAgain(SceneObject& target) override;

 private:
  struct SquishSettings {
    float StartTime = 0, Scale = 0.9f, Duration = 0.3f;  // down and up again
  };
  struct JumpSettings {
    float StartTime = 0.1f, Height = 0.055f, Duration = 0.3f;
  };
  void Tell(const SceneObject& target);
  Tween Swing(SceneObject& target, Vec3 hook) const;

  bool _hangs = false;         // by its own object, though on no hook
  bool _soundsItself = false;  // at the same tap; the game is not told, for it would make a second sound
  SquishSettings _squish;
  JumpSettings _jump;
  float _toldAt = 0;  // seconds
};
