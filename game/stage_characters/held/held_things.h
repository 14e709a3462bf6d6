#pragma once
// HeldThings: what a doll has in its hands. A thing glides into a mitten, hangs or lies there as its shape wants it,
// stays upright, is in nobody's way, and falls beside the doll. Why it is taken, others know.
//
//   things->Take(*apple, HandSide::Left);
//   if (things->IsAnimated(*things->Held(HandSide::Left))) ...      // it has a way of its own to be held
#include <array>

#include "animation/tween.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/stage_characters/hands/hand_choice.h"
#include "game/stage_characters/held/touch_only.h"
#include "input/pointer_event.h"
#include "scene/component.h"

class Anchor;
class IAnchor;
class IAttachment;
class ICharacterInstance;
class PointerTrigger;

class HeldThings : public Component {
  DESCRIBED;

 public:
  Event<Ref<IAttachment>> Taken, Gone;
  Event<Ref<IAttachment>> Tapped;  // it, or what lies on it

  void HangOn(ICharacterInstance& character);  // its bones carry the hands
  void Begin();                                // what it has already counts as taken

  Ref<IAttachment> Held(HandSide side) const;  // what both hands have is in each
  bool IsTwoHanded(const IAttachment& thing) const;
  bool IsAnimated(const IAttachment& thing) const;
  bool CanTake(IAttachment& thing, HandSide side) const;

  void Take(IAttachment& thing, HandSide side);
  void Drop(HandSide side);  // it comes down beside the doll, where it is seen
  void SetVisible(bool isVisible);

  // In each frame, after the clips have moved the hands.
  void KeepUpright(bool isUpright);  // no: the clips tip or swing it
  void LiftBags(bool areLifted);     // what hangs from a hand stands on it, for legs that would be in its way
  void TipToLips(const IAttachment& bottle, float share);

 private:
  const Ref<Anchor>& AnchorOf(HandSide side) const { return side == HandSide::Left ? _leftAnchor : _rightAnchor; }
  HandSide SideOf(const IAnchor& anchor) const;
  void OnTaken(Ref<IAnchor> anchor, Ref<IAttachment> thing);
  void OnGone(Ref<IAnchor> anchor, Ref<IAttachment> thing);
  void TakeTouches(const IAttachment& thing);
  void ReturnTouches(const IAttachment& thing);
  void OnTapped(Ref<PointerTrigger> trigger, const PointerPtr& event);
  void Balance(HandSide side, const IAttachment& thing);

  Ref<Anchor> _leftAnchor, _rightAnchor;
  TagComparison _twoHandTags, _animatedTags;
  float _holdOffsetDuration = 0.25f;  // seconds

  TouchOnly _touchOnly;
  std::array<Tween, 2> _settling;   // what each hand has taken
  std::array<float, 2> _lean{};     // of what each hand has; degrees
  std::array<Vec3, 2> _lift{};      // of what hangs from each hand, until that is below it or in it
  float _upright = 1, _lifted = 0;  // how far
};
