#pragma once
// RigHandlerVIX: the hands of a doll. They reach for what a child holds out, take it, hold it, bring it to the mouth,
// and let it go. Stands on the doll's root; the solver of the held thing asks it.
//
//   if (hands->ValidateInteraction(apple, zones)) ...     // each frame while it hovers: a hand reaches for it
//   hands->ConfirmInteraction(apple, zones);              // let go: it is held, or the doll begins to eat
//
// A reach ends with EndPreview, whatever ends the hover. A meal belongs to the eating state, which calls EndMeal.
#include <array>
#include <memory>
#include <span>

#include "animation/tween.h"
#include "game/scene/tags/tag_comparison.h"
#include "game/stage_characters/character_root_state.h"
#include "game/stage_characters/hands/hand_choice.h"
#include "game/stage_characters/held/touch_only.h"
#include "game/stage_characters/rig_handler.h"
#include "input/pointer_event.h"

class Anchor;
class Animator;
class CharacterHandler;
class CharacterLookAt;
class Collider;
class IAnchor;
class IAttachment;
class IConsumable;
class PointerTrigger;

using CharacterZones = std::span<const Ref<Collider>>;  // of one doll, that a held thing is over; the nearest first

class RigHandlerVIX : public RigHandler {
  DESCRIBED;

 public:
  // ---- What a child holds out ----
  bool IsCompatible(IAttachment& thing, const Collider& zone) const;  // it takes such things there
  bool ValidateInteraction(IAttachment& thing, CharacterZones zones);
  bool ConfirmInteraction(IAttachment& thing, CharacterZones zones);
  void EndPreview(const IAttachment& thing);  // no hand reaches for it any more
  bool IsMouth(const Collider& zone) const { return _mouthZone.Get() == &zone; }
  Vec3 PlaceBeside(const Collider& thing) const;       // over a place where what it does not take is seen
  float HighestPlace(const IAttachment& thing) const;  // of its middle: eyes look into an empty cup from above
  // How far before its zones a thing is held that reaches up to `top`: a face sticks out further than a belly.
  float FaceDepthAt(float top) const;

  // ---- Meals ----
  void EndMeal();  // what is left of it, such as a cup, stays in the hand; no meal: nothing
  const std::shared_ptr<IConsumable>& CurrentConsumable() const { return _consumable; }  // none: it does not eat

  bool EatNext();  // what was held to its mouth while it ate; false: nothing was
  std::shared_ptr<IConsumable> TakeLastMeal() { return std::move(_lastMeal); }  // for who speaks of it afterwards

  Ref<IAttachment> Held(HandSide side) const;    // what both hands have is in each
  std::optional<HandSide> HoldsRefused() const;  // food that it does not eat; the left one for what both hands have

  void Initialize() override;
  void SetupContent(ICharacterInstance& character) override;
  void SetupContent(RigContents&) override {}
  bool IsHoldingAnything() const override { return Held(HandSide::Left) || Held(HandSide::Right); }
  bool IsHoldingAnimatedItem() const override;
  void IdleToAnimated() override { SetPlaying(true); }
  void AnimatedToIdle() override { SetPlaying(false); }
  void ToggleRigHandAnchors(bool isOn) override;
  void RestoreHandStates() override;
  void ReleaseHands() override;
  void DetachAll() override;
  void SetLookAtEnabled(bool isEnabled) override;

 protected:
  void OnLateUpdate() override;
  void OnDisabled() override;

 private:
  // Animator layers with one pose each, which fade in and out.
  enum Layer { RightReach = 1, LeftReach = 2, RightHold = 3, LeftHold = 4, BothHold = 5, NumLayers = 6 };

  CharacterInteractions Allows() const;
  const Ref<Anchor>& AnchorOf(HandSide side) const { return side == HandSide::Left ? _leftAnchor : _rightAnchor; }
  HandSide SideOf(const IAnchor& anchor) const;
  bool Refuses(const IAttachment& thing) const;
  bool IsEdibleNow(const IAttachment& thing) const;
  static bool IsEmptyAtMouth(const IAttachment& thing, const HandOffer& offer);
  HandOffer OfferOf(IAttachment& thing, CharacterZones zones) const;
  InHand Holding(HandSide side) const;
  bool IsTwoHanded(const IAttachment& thing) const;
  bool IsAnimated(const IAttachment& thing) const;
  void Take(IAttachment& thing, Anchor& anchor);
  void Drop(HandSide side);
  void MakeRoom(const HandChoice& choice, const IAttachment& thing);
  void OnTaken(Ref<IAnchor> anchor, Ref<IAttachment> thing);
  void OnLeft(Ref<IAnchor> anchor, Ref<IAttachment> thing);
  void TakeTouches(const IAttachment& thing);
  void ReturnTouches(const IAttachment& thing);
  void OnTapped(Ref<PointerTrigger> trigger, const PointerPtr& event);
  void Balance(HandSide side, const IAttachment& thing);
  void StartMeal(IAttachment& thing);
  void SetPlaying(bool isPlaying);
  float BottleAtLips(HandSide side) const;
  void Reach(const IAttachment& thing, const HandChoice& choice, float pose);
  void ShowReaching();
  void Show(Layer layer, bool isShown, bool blends = true);
  void ShowHeld(bool blends);
  void TellBusy();

  Ref<Anchor> _leftAnchor, _rightAnchor;
  Ref<Collider> _leftZone, _rightZone, _mouthZone;
  TagComparison _twoHandTags, _animatedTags;
  float _animationBlendDuration = 0.25f, _holdOffsetDuration = 0.25f;  // seconds
  float _faceDepth = 0.12f;

  Ref<CharacterHandler> _character;
  Ref<CharacterLookAt> _look;
  TouchOnly _touchOnly;
  Ref<Animator> _body;
  std::shared_ptr<IConsumable> _consumable, _lastMeal;
  Ref<IAttachment> _nextMeal;              // in its other hand
  float _mealTime = 0;                     // seconds
  std::array<bool, NumLayers> _isShown{};  // or fades in
  std::array<Tween, NumLayers> _fades;
  struct Reaching {
    Ref<const IAttachment> Thing;
    float Pose = 0;  // -1 the mouth opens, 0 only the mitten, 1 the lips are pursed
  };
  std::array<Reaching, 2> _reaching;  // of each hand: two fingers may hold out something
  float _reachPose = 0;
  Tween _poseFade;
  std::array<Tween, 2> _settling;  // what each hand has taken
  bool _isPlaying = false;         // with a toy
  float _upright = 1;              // how far what it holds stands upright, whatever its posture does to the mitten
  std::array<float, 2> _lean{};    // of what each hand has; degrees
};
