#pragma once
// RigHandlerVIX: the hands of a doll. They reach for what a child holds out, take it, hold it, bring it to the mouth,
// and let it go. Stands on the doll's root; the solver of the held thing asks it.
//
//   if (hands->ValidateInteraction(apple, touched)) ...     // each frame while it hovers: a hand reaches for it
//   hands->ConfirmInteraction(apple, touched);              // let go: it is held, or the doll begins to eat
//
// A reach ends with EndPreview, whatever ends the hover. A meal belongs to the eating state, which calls EndMeal.
#include <array>
#include <memory>
#include <span>

#include "animation/tween.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/stage_characters/hands/hand_choice.h"
#include "game/stage_characters/rig_handler.h"

class Anchor;
class Animator;
class Authoring;
class CharacterHandler;
class Collider;
class IAnchor;
class IAttachment;
class IConsumable;

// What of a doll a held thing is over: its zones, the nearest first, or the anchor of something in its hand.
struct TouchedCharacter {
  std::span<const Ref<Collider>> Zones;
  Ref<IAnchor> Anchor;
};

class RigHandlerVIX : public RigHandler {
  DESCRIBED;

 public:
  // ---- What a child holds out ----
  bool IsCompatible(const Collider& zone) const;  // a hand's, the mouth's, or the one in which it only looks
  bool ValidateInteraction(IAttachment& thing, const TouchedCharacter& touched);
  bool ConfirmInteraction(IAttachment& thing, const TouchedCharacter& touched);
  void EndPreview();

  // ---- Meals ----
  bool BeginMeal(IAttachment& thing);  // with what is in a hand already; false: not now
  void EndMeal();                      // what is left of it, such as a cup, stays in the hand; no meal: nothing
  const std::shared_ptr<IConsumable>& CurrentConsumable() const { return _consumable; }  // none: it does not eat

  // ---- What it holds ----
  Ref<IAttachment> Held(HandSide side) const;  // what both hands have is in each
  Ref<Anchor> HandAnchor(HandSide side) const { return Of(side).Anchor; }
  Vec3 EatPosition() const;  // the middle of the mouth's zone

  void Initialize() override;
  void SetupContent(ICharacterInstance& character) override;
  void SetupContent(RigContents&) override {}
  bool IsHoldingAnything() const override { return Held(HandSide::Left) || Held(HandSide::Right); }
  bool IsHoldingAnimatedItem() const override;
  void ToggleRigHandAnchors(bool isOn) override;
  void RestoreHandStates() override;
  void ReleaseHands() override;
  void DetachAll() override;
  void SetLookAtEnabled(bool isEnabled) override;

 protected:
  void OnDisabled() override;

 private:
  struct Hand {
    Ref<::Anchor> Anchor;
    Ref<Collider> Zone;
  };
  // Animator layers of which one pose each fades in and out.
  enum Layer { RightReach = 1, LeftReach = 2, RightHold = 3, LeftHold = 4, BothHold = 5 };

  const Hand& Of(HandSide side) const { return side == HandSide::Left ? _left : _right; }
  HandOffer OfferOf(IAttachment& thing, const TouchedCharacter& touched) const;
  InHand Holding(HandSide side) const;
  bool IsTwoHanded(const IAttachment& thing) const;
  bool IsAnimated(const IAttachment& thing) const;
  void Drop(HandSide side);
  void Reach(bool left, bool right, float pose);
  void Show(Layer layer, float weight, bool blends = true);
  void ShowHeld(bool blends);
  void OnLeft(Ref<IAnchor> anchor, Ref<IAttachment> thing);

  Hand _left, _right;
  Ref<Collider> _mouthZone, _lookZone;
  TagComparison _twoHandTags, _animatedTags;
  float _animationBlendDuration = 0.25f, _holdOffsetDuration = 0.25f;  // seconds

  Ref<CharacterHandler> _character;
  Ref<Animator> _body;
  std::shared_ptr<IConsumable> _consumable;
  std::array<float, 6> _weights{};  // that the layers go to
  std::array<Tween, 6> _fades;
  float _reachPose = 0;  // -1 the mouth opens, 0 the mitten, 1 the lips are pursed
  Tween _poseFade;
};
