#include "game/stage_characters/hands/rig_handler_vix.h"

#include <algorithm>

#include "game/characters/character_instance.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/placing/placement_lock_service.h"
#include "game/interaction/proximity/proximity_zone.h"
#include "game/scene/tags/prop_tags.h"
#include "game/scene/things.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/hands/hand_poses.h"
#include "game/stage_characters/held/held_things.h"
#include "game/stage_characters/looks/character_look_at.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/stage_characters/meals/doll_meals.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(RigHandlerVIX, "Vantor.VIX.Characters.Rig.RigHandlerVIX") {
  type.Base<Component>();
  type.Field("LeftHandCollider", &RigHandlerVIX::_leftZone);
  type.Field("RightHandCollider", &RigHandlerVIX::_rightZone);
  type.Field("EatCollider", &RigHandlerVIX::_mouthZone);
  type.Field("FaceDepth", &RigHandlerVIX::_faceDepth);
}

namespace {
constexpr HandSide BothSides[] = {HandSide::Left, HandSide::Right};

float ReachPoseFor(ConsumableAnimationType meal) { return meal == ConsumableAnimationType::Drinking ? 1 : -1; }
}  // namespace

// ---- The doll ----

// Not kept: the doll's seat may wake before the doll, and asks.
HeldThings& RigHandlerVIX::Things() const { return *GetComponent<HeldThings>(); }
HandPoses& RigHandlerVIX::Poses() const { return *GetComponent<HandPoses>(); }
DollMeals& RigHandlerVIX::Meals() const { return *GetComponent<DollMeals>(); }

void RigHandlerVIX::SetupContent(ICharacterInstance& character) {
  Poses().SetBody(character.GetAnimator());
  Things().HangOn(character);
}

void RigHandlerVIX::Initialize() {
  if (_character) return;
  _character = GetComponent<CharacterHandler>();
  _look = GetComponent<CharacterLookAt>();
  Things().Taken.Add(this, [this] { ShowHeld(true); });
  Things().Gone.Add(this, [this] { ShowHeld(true); });
  Things().Tapped.Add(this, &RigHandlerVIX::OnTapped);
  Meals().Changed.Add(this, [this] { ShowHeld(true); });
  Things().Begin();
  RestoreHandStates();
}

CharacterInteractions RigHandlerVIX::Allows() const {
  const Ref<CharacterRootState> state = _character ? _character->CurrentState() : nullptr;
  return state ? state->Allows() : CharacterInteractions();
}

void RigHandlerVIX::SetLookAtEnabled(bool isEnabled) {
  if (_look) _look->SetLookAtEnabled(isEnabled);
}

// ---- What a child holds out ----

bool RigHandlerVIX::IsCompatible(IAttachment& thing, const Collider& zone) const {
  const CharacterInteractions allowed = Allows();
  if (!allowed.HoldItems && !allowed.PreviewReach) return false;
  const auto is = [&](const Ref<Collider>& one) { return one.Get() == &zone; };
  if (!is(_leftZone) && !is(_rightZone) && !is(_mouthZone)) return false;
  return Consumables::AnimationOf(thing) || Things().CanTake(thing, HandSide::Left) ||
         Things().CanTake(thing, HandSide::Right);
}

HandOffer RigHandlerVIX::OfferOf(IAttachment& thing, CharacterZones zones) const {
  const auto reached = [&](const Ref<Collider>& zone, HandSide side) {
    const auto found = std::ranges::find(zones, zone);
    return HandOffer::Hand{.IsReached = zone && found != zones.end() && Things().CanTake(thing, side),
                           // In the middle, where both could, the doll does not waver.
                           .Order = Poses().IsReaching(side, thing) ? -1 : int(found - zones.begin()),
                           .Holds = Holding(side)};
  };
  HandOffer offer{.Left = reached(_leftZone, HandSide::Left),
                  .Right = reached(_rightZone, HandSide::Right),
                  .IsTwoHanded = Things().IsTwoHanded(thing),
                  .IsAnimated = Things().IsAnimated(thing),
                  .IsEdible = Meals().CanEat(thing),
                  .IsAtMouth = std::ranges::count(zones, _mouthZone) > 0,
                  .MayHold = Allows().HoldItems && !_character->CurrentProximityZone()};
  if (offer.IsAtMouth && IsOverDish(thing, offer)) offer.IsAtMouth = false;
  if (!offer.IsAnimated) return offer;
  if (HasTag(*thing.Root(), PropTags::LeftHanded)) offer.OnlyHand = HandSide::Left;
  if (HasTag(*thing.Root(), PropTags::RightHanded)) offer.OnlyHand = HandSide::Right;
  return offer;
}

bool RigHandlerVIX::IsEmptyAtMouth(const IAttachment& thing, const HandOffer& offer) {
  return offer.IsAtMouth && Consumables::AnimationOf(thing) && !Consumables::IsReady(thing);
}

bool RigHandlerVIX::ValidateInteraction(IAttachment& thing, CharacterZones zones) {
  const HandOffer offer = OfferOf(thing, zones);
  const HandChoice choice = ChooseHands(offer);
  if (choice.Result == HandChoice::Refused) {
    EndPreview(thing);
    return false;
  }
  _character->CurrentState()->OnOffered();
  const bool isEmpty = IsEmptyAtMouth(thing, offer);
  if (_look) _look->SetWondering(isEmpty);
  if (!isEmpty && Allows().PreviewReach && !IsHoldingAnimatedItem()) {
    Poses().Reach(thing, choice,
                  choice.Result == HandChoice::Eaten ? ReachPoseFor(*Consumables::AnimationOf(thing)) : 0);
  } else {
    Poses().Reach(thing, {}, 0);
  }
  return true;
}

// What falls does not land on a plate that is just being taken.
void RigHandlerVIX::MakeRoom(const HandChoice& choice, const IAttachment& thing) {
  if (!choice.LeftGivesWay && !choice.RightGivesWay) return;
  const AssumedPlace inHand(*thing.Root(), thing.Root()->Position());
  if (choice.LeftGivesWay) Things().Drop(HandSide::Left);
  if (choice.RightGivesWay) Things().Drop(HandSide::Right);
}

Ref<IAttachment> RigHandlerVIX::EmptyDish(HandSide side) const {
  const Ref<IAttachment> held = Things().Held(side);
  const bool isDish = held && HasTag(*held->Root(), PropTags::ContainerConsumable);
  return isDish && AttachmentsExtensions::GetChildren(*held, false).empty() ? held : nullptr;
}

// A doll lifts its plate to what is held out, up to its chin: then the nearer of both counts, plate or mouth.
bool RigHandlerVIX::IsOverDish(const IAttachment& food, const HandOffer& offer) const {
  if (!offer.MayHold || !HasTag(*food.Root(), PropTags::Food)) return false;
  const Vec3 place = food.Root()->Position();
  const float toMouth = glm::distance(place, _mouthZone->WorldBounds().Center);
  return std::ranges::any_of(BothSides, [&](HandSide side) {
    const Ref<IAttachment> dish =
        (side == HandSide::Left ? offer.Left : offer.Right).IsReached ? EmptyDish(side) : nullptr;
    return dish && glm::distance(place, dish->Root()->Position()) < toMouth;
  });
}

// A cupcake that is let go over the empty plate in its hand lies there. Nobody drops a plate for that.
bool RigHandlerVIX::LayOnDish(const HandChoice& choice, IAttachment& food) {
  if (choice.Result != HandChoice::Held || !HasTag(*food.Root(), PropTags::Food)) return false;
  const Ref<IAttachment> dish = EmptyDish(choice.Anchor());
  if (!dish || !PutThingOnto(*food.Root(), *dish->Root())) return false;
  SceneObject& root = *food.Root();
  const SceneObject& top = *food.CurrentAnchor()->Root();
  const auto shape = top.GetComponent<BoxCollider>();
  const Vec3 middle = shape ? shape->Center() + Vec3(0, shape->Size().y / 2, 0) : Vec3();
  root.SetPosition(Vec3(top.ToWorld() * Vec4(middle, 1)));
  root.SetRotation(TurnBetween({0, 1, 0}, top.Rotation() * Vec3(0, 1, 0)) * root.Rotation());
  return true;
}

bool RigHandlerVIX::ConfirmInteraction(IAttachment& thing, CharacterZones zones) {
  const CharacterInteractions allowed = Allows();  // another finger may have lifted it in this frame
  if (!allowed.HoldItems && !allowed.PreviewReach) return false;
  HandOffer offer = OfferOf(thing, zones);
  const bool isRefused = Meals().Refuses(thing);
  if (isRefused) offer.IsEdible = false;
  const HandChoice choice = ChooseHands(offer);
  EndPreview(thing);
  if (choice.Result == HandChoice::Refused) return false;
  const bool isEmpty = IsEmptyAtMouth(thing, offer);
  if (LayOnDish(choice, thing)) return true;
  MakeRoom(choice, thing);
  // What lies on a cushion would be before its face.
  std::vector<Ref<SceneObject>> pile;
  if (HasTag(*thing.Root(), PropTags::Cushion)) pile = UnloadThing(*thing.Root());
  Things().Take(thing, choice.Anchor());
  DropThings(pile, true);
  if (Meals().Current() && offer.IsEdible && offer.IsAtMouth) Meals().SetNext(thing);
  if (isRefused) {
    if (!Meals().Current()) _character->ChangeState("CharacterVeganState");  // else it eats up first
  } else if (choice.Result == HandChoice::Eaten) {
    Meals().Start(thing);
  } else if (isEmpty && allowed.PreviewReach) {
    _character->ChangeState("CharacterDecliningState");  // it keeps the mug all the same
  } else if (_character->CanGoToHoldingAnimationState()) {
    _character->ChangeState("CharacterIdleState");  // from there it begins to play, also if it has just played
  }
  return true;
}

float RigHandlerVIX::FaceDepthAt(float top) const {
  constexpr float Cheek = 0.06f;
  const float chin = _mouthZone ? _mouthZone->WorldBounds().Min().y : top;
  return _faceDepth * std::clamp((top - chin) / Cheek, 0.0f, 1.0f);
}

void RigHandlerVIX::EndPreview(const IAttachment& thing) {
  Poses().Reach(thing, {}, 0);
  if (_look) _look->SetWondering(false);
}

float RigHandlerVIX::HighestPlace(const IAttachment& thing) const {
  constexpr float OverChin = 0.03f;
  const bool isEmpty = _mouthZone && Consumables::AnimationOf(thing) && !Consumables::IsReady(thing);
  return isEmpty ? _mouthZone->WorldBounds().Min().y + OverChin : Unlimited;
}

// ---- What it holds ----

bool RigHandlerVIX::IsHoldingAnything() const {
  return std::ranges::any_of(BothSides, [&](HandSide side) { return bool(Things().Held(side)); });
}
bool RigHandlerVIX::IsHoldingAnimatedItem() const {
  return std::ranges::any_of(BothSides, [&](HandSide side) {
    const Ref<IAttachment> thing = Things().Held(side);
    return thing && Things().IsAnimated(*thing);
  });
}

InHand RigHandlerVIX::Holding(HandSide side) const {
  const Ref<IAttachment> thing = Things().Held(side);
  if (!thing) return InHand::Nothing;
  if (Meals().Current() && Meals().Current()->Root() == thing->Root()) return InHand::Meal;
  if (Things().IsAnimated(*thing)) return InHand::AnimatedThing;
  return Things().IsTwoHanded(*thing) ? InHand::HalfOfThing : InHand::Thing;
}

void RigHandlerVIX::ToggleRigHandAnchors(bool isOn) { Things().SetVisible(isOn); }
void RigHandlerVIX::ReleaseHands() { Poses().Hold({}); }
void RigHandlerVIX::DetachAll() {
  Meals().End();
  for (const HandSide side : BothSides) Things().Drop(side);
}

void RigHandlerVIX::SetPlaying(bool isPlaying) {
  if (Poses().IsPlaying() == isPlaying) return;
  Poses().SetPlaying(isPlaying);
  ShowHeld(true);
}

void RigHandlerVIX::ShowHeld(bool blends) {
  const auto holds = [&](HandSide side) {
    const InHand what = Holding(side);
    if (what == InHand::AnimatedThing) return !Poses().IsPlaying();
    return what != InHand::Nothing && (what != InHand::Meal || Meals().Current()->PersistsAfterConsumption());
  };
  const Ref<IAttachment> right = Things().Held(HandSide::Right);
  const bool isShared = right && Things().IsTwoHanded(*right);
  const bool holdsLeft = holds(HandSide::Left), holdsRight = holds(HandSide::Right);
  Poses().SetEating(bool(Meals().Current()));
  Poses().Hold({.Left = !isShared && holdsLeft, .Right = !isShared && holdsRight, .Both = isShared && holdsRight},
               blends);
}

void RigHandlerVIX::OnTapped(Ref<IAttachment> thing) {
  if (Meals().Current() || !Allows().HoldItems) return;
  if (!Meals().CanEat(*thing)) return _character->OnClicked();  // it lifts its trophy once more
  return Meals().Refuses(*thing) ? _character->ChangeState("CharacterVeganState") : Meals().Start(*thing);
}

// A drink tips over, and toys are swung.
void RigHandlerVIX::OnLateUpdate() {
  if (!Poses().HaveSomething()) return;
  Things().KeepUpright(!Poses().IsPlaying() && !Meals().IsDrinking());
  Things().LiftBags(_character->IsSitting());
  Meals().TipBottle();
}
