#pragma once
// HandPoses: how a doll's hands look: they reach out, close round what they have, and leave its lap when they are busy.
// It tells the animator, and knows nothing of what it is all for.
//
//   poses->Reach(*apple, choice, -1);       // again when it has moved on
//   poses->Hold({.Left = true});
#include <array>

#include "animation/tween.h"
#include "game/stage_characters/hands/hand_choice.h"
#include "scene/component.h"

class Animator;
class IAttachment;

class HandPoses : public Component {
  DESCRIBED;

 public:
  void SetBody(Ref<Animator> body) { _body = body; }

  // Those hands reach for the thing. -1: the mouth opens, 0: only the mitten, 1: the lips are pursed.
  void Reach(const IAttachment& thing, const HandChoice& choice, float pose);
  bool IsReaching(HandSide side, const IAttachment& thing) const;

  struct Grip {
    bool Left = false, Right = false, Both = false;
  };
  void Hold(Grip grip, bool blends = true);

  // What else they do, in clips.
  void SetEating(bool isEating);
  void SetPlaying(bool isPlaying);  // with a toy
  bool IsPlaying() const { return _isPlaying; }
  void SetGesturing(bool isGesturing);  // it waves, claps, counts
  bool HaveSomething() const;

 protected:
  void OnDisabled() override;

 private:
  // Animator layers with one pose each, which fade in and out.
  enum Layer { RightReach, LeftReach, RightHold, LeftHold, BothHold, NumLayers };

  void ShowReaching();
  void Show(Layer layer, bool isShown, bool blends = true);
  void TellBusy();

  float _animationBlendDuration = 0.25f;  // seconds

  Ref<Animator> _body;
  std::array<bool, NumLayers> _isShown{};  // or fades in
  std::array<Tween, NumLayers> _fades;
  struct Reaching {
    Ref<const IAttachment> Thing;
    float Pose = 0;
  };
  std::array<Reaching, 2> _reaching;  // of each hand: two fingers may hold out something
  float _reachPose = 0;
  Tween _poseFade;
  bool _isEating = false, _isPlaying = false, _isGesturing = false;
};
