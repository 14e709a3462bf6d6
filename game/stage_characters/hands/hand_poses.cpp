#include "game/stage_characters/hands/hand_poses.h"

#include <algorithm>

#include "animation/animator.h"
#include "game/scene/attachments/attachment_graph.h"
#include "game/visuals/animators/animator_handler.h"
#include "object/type.h"

TYPE(HandPoses, "Vantor.VIX.Characters.Rig.HandPoses") {
  type.Base<Component>();
  type.Field("AnimationBlendDuration", &HandPoses::_animationBlendDuration).NonNegative();
}

void HandPoses::OnDisabled() {
  _reaching = {};
  ShowReaching();
}

// ---- Reaching ----

void HandPoses::Reach(const IAttachment& thing, const HandChoice& choice, float pose) {
  for (const HandSide side : {HandSide::Left, HandSide::Right}) {
    Reaching& hand = _reaching[int(side)];
    if (hand.Thing && hand.Thing.Get() != &thing) continue;  // the first that came
    const bool isUsed = side == HandSide::Left ? choice.UsesLeft : choice.UsesRight;
    hand = isUsed ? Reaching{thing, pose} : Reaching();
  }
  ShowReaching();
}

bool HandPoses::IsReaching(HandSide side, const IAttachment& thing) const {
  return _reaching[int(side)].Thing.Get() == &thing;
}

void HandPoses::ShowReaching() {
  const Reaching &left = _reaching[0], &right = _reaching[1];
  Show(LeftReach, bool(left.Thing));
  Show(RightReach, bool(right.Thing));
  if (!left.Thing && !right.Thing) return;
  const float pose = left.Pose != 0 ? left.Pose : right.Pose;  // there is one mouth for both
  if (std::exchange(_reachPose, pose) == pose || !_body) return;
  static constexpr NameHash Pose = "HandPreviewAnimationIndex";
  _poseFade.Stop();
  _poseFade = Tweens::Value(_body->GetFloat(Pose), pose, _animationBlendDuration,
                            {this, [this](float now) { _body->SetFloat(Pose, now); }});
}

// ---- Holding ----

void HandPoses::Hold(Grip grip, bool blends) {
  Show(BothHold, grip.Both, blends);
  Show(RightHold, grip.Right, blends);
  Show(LeftHold, grip.Left, blends);
}

bool HandPoses::HaveSomething() const {
  return _isEating || _isPlaying || _isShown[RightHold] || _isShown[LeftHold] || _isShown[BothHold];
}

void HandPoses::SetEating(bool isEating) {
  _isEating = isEating;
  TellBusy();
}

void HandPoses::SetPlaying(bool isPlaying) {
  _isPlaying = isPlaying;
  TellBusy();
  if (const auto animators = GetComponent<AnimatorHandler>()) animators->SetBool("IsPlaying", isPlaying);
}

void HandPoses::SetGesturing(bool isGesturing) {
  _isGesturing = isGesturing;
  TellBusy();
}

void HandPoses::Show(Layer layer, bool isShown, bool blends) {
  if (!_body || (_isShown[layer] == isShown && blends)) return;
  _isShown[layer] = isShown;
  _fades[layer].Stop();
  constexpr NameHash Names[NumLayers] = {"Right Hand Preview", "Left Hand Preview", "Right Hand", "Left Hand",
                                         "Both Hands"};
  const int index = _body->FindLayer(Names[layer]);
  if (blends) {
    _fades[layer] = Tweens::Value(_body->LayerWeight(index), float(isShown), _animationBlendDuration,
                                  {this, [this, index](float weight) { _body->SetLayerWeight(index, weight); }});
  } else {
    _body->SetLayerWeight(index, float(isShown));
  }
  TellBusy();
}

// A seated doll takes its mittens off its lap.
void HandPoses::TellBusy() {
  const bool isBusy = _isEating || _isPlaying || _isGesturing || std::ranges::count(_isShown, true) > 0;
  if (const auto animators = GetComponent<AnimatorHandler>()) animators->SetBool("HandsBusy", isBusy);
}
