#pragma once
// RigHandlerVIX: how a doll answers to what a child holds out: it reaches for that, takes it, eats it or refuses it.
// Stands on the doll's root; the solver of the held thing asks it.
//
//   if (hands->ValidateInteraction(apple, zones)) ...     // each frame while it hovers: a hand reaches for it
//   hands->ConfirmInteraction(apple, zones);              // let go: it is held, or the doll begins to eat
//
// A reach ends with EndPreview, whatever ends the hover. Beside it stand HeldThings, HandPoses and DollMeals, which
// carry out what it decides.
#include <span>

#include "game/stage_characters/character_root_state.h"
#include "game/stage_characters/hands/hand_choice.h"
#include "game/stage_characters/rig_handler.h"

class CharacterHandler;
class CharacterLookAt;
class Collider;
class DollMeals;
class HandPoses;
class HeldThings;
class IAttachment;

using CharacterZones = std::span<const Ref<Collider>>;  // of one doll, that a held thing is over; the nearest first

class RigHandlerVIX : public RigHandler {
  DESCRIBED;

 public:
  bool IsCompatible(IAttachment& thing, const Collider& zone) const;  // it takes such things there
  bool ValidateInteraction(IAttachment& thing, CharacterZones zones);
  bool ConfirmInteraction(IAttachment& thing, CharacterZones zones);
  void EndPreview(const IAttachment& thing);  // no hand reaches for it any more
  bool IsMouth(const Collider& zone) const { return _mouthZone.Get() == &zone; }
  float HighestPlace(const IAttachment& thing) const;  // of its middle: eyes look into an empty cup from above
  // How far before its zones a thing is held that reaches up to `top`: a face sticks out further than a belly.
  float FaceDepthAt(float top) const;

  void Initialize() override;
  void SetupContent(ICharacterInstance& character) override;
  void SetupContent(RigContents&) override {}
  bool IsHoldingAnything() const override;
  bool IsHoldingAnimatedItem() const override;
  void IdleToAnimated() override { SetPlaying(true); }
  void AnimatedToIdle() override { SetPlaying(false); }
  void ToggleRigHandAnchors(bool isOn) override;
  void RestoreHandStates() override { ShowHeld(false); }
  void ReleaseHands() override;
  void DetachAll() override;
  void SetLookAtEnabled(bool isEnabled) override;

 protected:
  void OnLateUpdate() override;

 private:
  HeldThings& Things() const;
  HandPoses& Poses() const;
  DollMeals& Meals() const;
  CharacterInteractions Allows() const;
  static bool IsEmptyAtMouth(const IAttachment& thing, const HandOffer& offer);
  HandOffer OfferOf(IAttachment& thing, CharacterZones zones) const;
  InHand Holding(HandSide side) const;
  Ref<IAttachment> EmptyDish(HandSide side) const;
  bool IsOverDish(const IAttachment& food, const HandOffer& offer) const;
  bool LayOnDish(const HandChoice& choice, IAttachment& food);
  void MakeRoom(const HandChoice& choice, const IAttachment& thing);
  void OnTapped(Ref<IAttachment> thing);
  void SetPlaying(bool isPlaying);
  void ShowHeld(bool blends);

  Ref<Collider> _leftZone, _rightZone, _mouthZone;
  float _faceDepth = 0.12f;

  Ref<CharacterHandler> _character;
  Ref<CharacterLookAt> _look;
};
