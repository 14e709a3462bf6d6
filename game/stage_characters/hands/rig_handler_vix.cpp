#include "game/stage_characters/hands/rig_handler_vix.h"

#include <algorithm>

#include "animation/animator.h"
#include "animation/curve.h"
#include "game/characters/character_instance.h"
#include "game/core/house_layers.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/interaction/dragdrop/sight.h"
#include "game/interaction/proximity/proximity_zone.h"
#include "game/scene/composites/state_toggle.h"
#include "game/scene/tags/prop_tags.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/looks/character_look_at.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/stage_characters/refusing/vegan_diet.h"
#include "game/touch/pointer_trigger.h"
#include "game/visuals/animators/animator_handler.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"
#include "render/camera.h"

TYPE(RigHandlerVIX, "Vantor.VIX.Characters.Rig.RigHandlerVIX") {
  type.Base<Component>();
  type.Field("LeftHandAnchor", &RigHandlerVIX::_leftAnchor);
  type.Field("RightHandAnchor", &RigHandlerVIX::_rightAnchor);
  type.Field("LeftHandCollider", &RigHandlerVIX::_leftZone);
  type.Field("RightHandCollider", &RigHandlerVIX::_rightZone);
  type.Field("EatCollider", &RigHandlerVIX::_mouthZone);
  type.Field("FaceDepth", &RigHandlerVIX::_faceDepth);
  type.Field("TwoHandTags", &RigHandlerVIX::_twoHandTags);
  type.Field("AnimatedTags", &RigHandlerVIX::_animatedTags);
  type.Field("AnimationBlendDuration", &RigHandlerVIX::_animationBlendDuration).NonNegative();
  type.Field("HoldOffsetDuration", &RigHandlerVIX::_holdOffsetDuration).NonNegative();
}

namespace {
constexpr HandSide BothSides[] = {HandSide::Left, HandSide::Right};

bool HasTag(const IAttachment& thing, const Tag& tag) {
  return std::ranges::count(AttachmentsExtensions::GetTags(thing), tag) > 0;
}
// Its own, and those of what lies on it: a tap on a cupcake means the plate that it hides.
std::vector<Ref<PointerTrigger>> TriggersOf(const IAttachment& thing) {
  std::vector<Ref<PointerTrigger>> triggers = thing.Root()->GetAllBelow<PointerTrigger>(Inactive::Include);
  std::erase_if(triggers, [](const Ref<PointerTrigger>& trigger) { return !trigger->GetComponent<IAttachment>(); });
  return triggers;
}
// A tap on a cup that a doll holds means a drink, and leaves its lid alone.
void SwitchTaps(const IAttachment& thing, bool isOn) {
  const auto toggle = thing.Root()->GetComponent<StateToggle>();
  if (toggle && Consumables::AnimationOf(thing)) toggle->SetEnabled(isOn);
}
float ReachPoseFor(ConsumableAnimationType meal) { return meal == ConsumableAnimationType::Drinking ? 1 : -1; }
int EatingTypeOf(ConsumableAnimationType meal) {
  return meal == ConsumableAnimationType::TwoHandedEating ? int(ConsumableAnimationType::Eating) : int(meal);
}
}  // namespace

// ---- The doll ----

void RigHandlerVIX::SetupContent(ICharacterInstance& character) {
  _body = character.GetAnimator();
  _look = GetComponent<CharacterLookAt>();
  if (_leftAnchor && character.Bone("Prop_L_jnt")) _leftAnchor->SetRoot(character.Bone("Prop_L_jnt"));
  if (_rightAnchor && character.Bone("Prop_R_jnt")) _rightAnchor->SetRoot(character.Bone("Prop_R_jnt"));
}

void RigHandlerVIX::Initialize() {
  if (_character) return;
  _character = GetComponent<CharacterHandler>();
  for (const Ref<Anchor>& anchor : {_leftAnchor, _rightAnchor}) {
    if (!anchor) continue;
    for (const Ref<IAttachment>& thing : anchor->Attachments()) OnTaken(anchor, thing);
    anchor->AttachmentAdded.Add(this, &RigHandlerVIX::OnTaken);
    anchor->AttachmentRemoved.Add(this, &RigHandlerVIX::OnLeft);
    anchor->ChildAdded.Add(this, [this](Ref<IAnchor>, Ref<IAttachment> thing) { TakeTouches(*thing); });
    anchor->ChildRemoved.Add(this, [this](Ref<IAnchor>, Ref<IAttachment> thing) { ReturnTouches(*thing); });
  }
  RestoreHandStates();
}

void RigHandlerVIX::OnDisabled() {
  _reaching = {};
  ShowReaching();
  EndMeal();
}

CharacterInteractions RigHandlerVIX::Allows() const {
  const Ref<CharacterRootState> state = _character ? _character->CurrentState() : nullptr;
  return state ? state->Allows() : CharacterInteractions();
}

// ---- What it holds ----

Ref<IAttachment> RigHandlerVIX::Held(HandSide side) const {
  const auto first = [](const Ref<Anchor>& anchor) { return anchor ? anchor->OldestAttachment() : nullptr; };
  if (const Ref<IAttachment> own = first(AnchorOf(side)); own || side == HandSide::Right) return own;
  const Ref<IAttachment> other = first(_rightAnchor);
  return other && IsTwoHanded(*other) ? other : nullptr;
}

InHand RigHandlerVIX::Holding(HandSide side) const {
  const Ref<IAttachment> thing = Held(side);
  if (!thing) return InHand::Nothing;
  if (_consumable && _consumable->Root() == thing->Root()) return InHand::Meal;
  if (IsAnimated(*thing)) return InHand::AnimatedThing;
  return IsTwoHanded(*thing) ? InHand::HalfOfThing : InHand::Thing;
}

bool RigHandlerVIX::IsTwoHanded(const IAttachment& thing) const {
  return _twoHandTags.AreTagsMatching(AttachmentsExtensions::GetTags(thing));
}
bool RigHandlerVIX::IsAnimated(const IAttachment& thing) const {
  return _animatedTags.AreTagsMatching(AttachmentsExtensions::GetTags(thing));
}
bool RigHandlerVIX::IsHoldingAnimatedItem() const {
  return std::ranges::any_of(BothSides, [&](HandSide side) {
    const Ref<IAttachment> thing = Held(side);
    return thing && IsAnimated(*thing);
  });
}

HandSide RigHandlerVIX::SideOf(const IAnchor& anchor) const {
  return &anchor == _leftAnchor.Get() ? HandSide::Left : HandSide::Right;
}

// It glides into the mitten from where it was let go.
void RigHandlerVIX::Take(IAttachment& thing, Anchor& anchor) {
  SceneObject& root = *thing.Root();
  const Pose before = root.WorldPose();
  anchor.AddAttachment(thing);
  const Pose grip = root.LocalPose();
  root.SetWorldPose({before.Position, before.Rotation, root.Scale()});
  _settling[int(SideOf(anchor))] = Sequence()
                                       .Append(Tweens::MoveLocal(root, grip.Position, _holdOffsetDuration))
                                       .Join(Tweens::TurnLocal(root, ToAngles(grip.Rotation), _holdOffsetDuration));
}

// It comes down beside the doll, where it is seen.
void RigHandlerVIX::Drop(HandSide side) {
  const Ref<IAttachment> thing = Held(side);
  if (!thing) return;
  thing->CurrentAnchor()->RemoveAttachment(*thing);
  if (thing) SimulateEventSystemDragAndDrop(thing->Root(), true);
}

// What falls does not land on a plate that is just being taken.
void RigHandlerVIX::MakeRoom(const HandChoice& choice, const IAttachment& thing) {
  if (!choice.LeftGivesWay && !choice.RightGivesWay) return;
  std::vector<Ref<Collider>> colliders = thing.Root()->GetAllBelow<Collider>();
  std::erase_if(colliders, [](const Ref<Collider>& collider) { return !collider->IsEnabled(); });
  for (const Ref<Collider>& collider : colliders) collider->SetEnabled(false);
  if (choice.LeftGivesWay) Drop(HandSide::Left);
  if (choice.RightGivesWay) Drop(HandSide::Right);
  for (const Ref<Collider>& collider : colliders) collider->SetEnabled(true);
}

void RigHandlerVIX::DetachAll() {
  EndMeal();
  for (const HandSide side : BothSides) Drop(side);
}

void RigHandlerVIX::ToggleRigHandAnchors(bool isOn) {
  for (const Ref<Anchor>& anchor : {_leftAnchor, _rightAnchor})
    if (anchor) AttachmentsExtensions::ToggleAttachmentRoots(*anchor, isOn);
}

void RigHandlerVIX::OnTaken(Ref<IAnchor> anchor, Ref<IAttachment> thing) {
  Balance(SideOf(*anchor), *thing);
  TakeTouches(*thing);
  SwitchTaps(*thing, false);
  ShowHeld(true);
}

void RigHandlerVIX::TakeTouches(const IAttachment& thing) {
  _touchOnly.Add(*thing.Root());
  for (const Ref<PointerTrigger>& trigger : TriggersOf(thing)) trigger->Clicked.Add(this, &RigHandlerVIX::OnTapped);
}

void RigHandlerVIX::ReturnTouches(const IAttachment& thing) {
  _touchOnly.Remove(*thing.Root());
  for (const Ref<PointerTrigger>& trigger : TriggersOf(thing)) trigger->Clicked.Remove(this, &RigHandlerVIX::OnTapped);
}

// Wide things lie on the mitten, which would stick out of a plate. Slim ones are held round the middle. What is tall
// all the same leans away from the face. Toys have their places in clips.
void RigHandlerVIX::Balance(HandSide side, const IAttachment& thing) {
  constexpr float Palm = 0.17f, Plate = 0.26f, Thickness = 0.05f, Mug = 0.15f, Waist = 0.09f;
  constexpr float Chin = 0.17f, Crown = 0.4f, Furthest = 28;  // metres above the mitten; degrees
  SceneObject& root = *thing.Root();
  const auto box = root.GetComponent<BoxCollider>();
  _lean[int(side)] = 0;
  if (!box || IsTwoHanded(thing)) return;
  const Vec3 size = box->Size();
  const float width = std::min(size.x, size.z);
  const bool isFree = !IsAnimated(thing) && !thing.GetAlignment(AnchorOf(side)->ID());
  const float lift = width > Palm ? std::min((width - Palm) / (Plate - Palm), 1.0f) * Thickness
                                  : -std::clamp(size.y - Mug, 0.0f, Waist);
  if (isFree) root.SetLocalPosition(root.LocalPosition() + Vec3(0, lift, 0));
  const float top = root.LocalPosition().y + box->Center().y + size.y / 2;
  const float lean = std::clamp((top - Chin) / (Crown - Chin), 0.0f, 1.0f) * Furthest;
  _lean[int(side)] = side == HandSide::Left ? lean : -lean;
}

void RigHandlerVIX::OnLeft(Ref<IAnchor> anchor, Ref<IAttachment> thing) {
  _settling[int(SideOf(*anchor))].Stop();
  ReturnTouches(*thing);
  SwitchTaps(*thing, true);
  if (_consumable && _consumable->Root() == thing->Root()) EndMeal();
  ShowHeld(true);
}

void RigHandlerVIX::OnTapped(Ref<PointerTrigger> trigger, const PointerPtr&) {
  if (_consumable || !Allows().HoldItems) return;
  if (trigger->GetAbove<CharacterHandler>() != _character) return;  // another doll on its cake, or what that has
  for (const HandSide side : BothSides) {
    const Ref<IAttachment> thing = Held(side);
    if (!thing || !trigger->OwnObject().IsBelow(*thing->Root())) continue;
    if (!IsEdibleNow(*thing)) return _character->OnClicked();  // it lifts its trophy once more
    return Refuses(*thing) ? _character->ChangeState("CharacterVeganState") : StartMeal(*thing);
  }
}

// ---- What a child holds out ----

bool RigHandlerVIX::IsCompatible(IAttachment& thing, const Collider& zone) const {
  const CharacterInteractions allowed = Allows();
  if (!allowed.HoldItems && !allowed.PreviewReach) return false;
  const auto is = [&](const Ref<Collider>& one) { return one.Get() == &zone; };
  if (!is(_leftZone) && !is(_rightZone) && !is(_mouthZone)) return false;
  return Consumables::AnimationOf(thing) || (_leftAnchor && _leftAnchor->IsAttachable(thing)) ||
         (_rightAnchor && _rightAnchor->IsAttachable(thing));
}

bool RigHandlerVIX::IsEdibleNow(const IAttachment& thing) const {
  const bool mustStand = HasTag(thing, PropTags::NonAnchoredConsumable);
  return Consumables::IsReady(thing) && !(mustStand && _character->CurrentAnchor());
}

HandOffer RigHandlerVIX::OfferOf(IAttachment& thing, CharacterZones zones) const {
  const auto reached = [&](const Ref<Collider>& zone, HandSide side) {
    const auto found = std::ranges::find(zones, zone);
    const Ref<Anchor>& anchor = AnchorOf(side);
    return HandOffer::Hand{.IsReached = zone && found != zones.end() && anchor && anchor->IsAttachable(thing),
                           // In the middle, where both could, the doll does not waver.
                           .Order = _reaching[int(side)].Thing.Get() == &thing ? -1 : int(found - zones.begin()),
                           .Holds = Holding(side)};
  };
  HandOffer offer{.Left = reached(_leftZone, HandSide::Left),
                  .Right = reached(_rightZone, HandSide::Right),
                  .IsTwoHanded = IsTwoHanded(thing),
                  .IsAnimated = IsAnimated(thing),
                  .IsEdible = IsEdibleNow(thing),
                  .IsAtMouth = std::ranges::count(zones, _mouthZone) > 0,
                  .MayHold = Allows().HoldItems && !_character->CurrentProximityZone()};
  if (!offer.IsAnimated) return offer;
  if (HasTag(thing, PropTags::LeftHanded)) offer.OnlyHand = HandSide::Left;
  if (HasTag(thing, PropTags::RightHanded)) offer.OnlyHand = HandSide::Right;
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
    Reach(thing, choice, choice.Result == HandChoice::Eaten ? ReachPoseFor(*Consumables::AnimationOf(thing)) : 0);
  } else {
    Reach(thing, {}, 0);
  }
  return true;
}

bool RigHandlerVIX::Refuses(const IAttachment& thing) const {
  const auto diet = GetComponent<VeganDiet>();
  return diet && diet->Refuses(thing);
}

std::optional<HandSide> RigHandlerVIX::HoldsRefused() const {
  for (const HandSide side : BothSides)
    if (const Ref<IAttachment> thing = Held(side); thing && Refuses(*thing)) return side;
  return {};
}

bool RigHandlerVIX::ConfirmInteraction(IAttachment& thing, CharacterZones zones) {
  const CharacterInteractions allowed = Allows();  // another finger may have lifted it in this frame
  if (!allowed.HoldItems && !allowed.PreviewReach) return false;
  HandOffer offer = OfferOf(thing, zones);
  const bool isRefused = Refuses(thing);
  if (isRefused) offer.IsEdible = false;
  const HandChoice choice = ChooseHands(offer);
  EndPreview(thing);
  if (choice.Result == HandChoice::Refused) return false;
  if (IsEmptyAtMouth(thing, offer)) {
    if (allowed.PreviewReach) _character->ChangeState("CharacterDecliningState");
    return false;
  }
  MakeRoom(choice, thing);
  Take(thing, *AnchorOf(choice.Anchor()));
  if (_consumable && offer.IsEdible && offer.IsAtMouth) _nextMeal = thing;
  if (isRefused) {
    if (!_consumable) _character->ChangeState("CharacterVeganState");  // else it eats up first
  } else if (choice.Result == HandChoice::Eaten) {
    StartMeal(thing);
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

void RigHandlerVIX::SetLookAtEnabled(bool isEnabled) {
  if (_look) _look->SetLookAtEnabled(isEnabled);
}

void RigHandlerVIX::EndPreview(const IAttachment& thing) {
  Reach(thing, {}, 0);
  if (_look) _look->SetWondering(false);
}

float RigHandlerVIX::HighestPlace(const IAttachment& thing) const {
  constexpr float OverChin = 0.03f;
  const bool isEmpty = _mouthZone && Consumables::AnimationOf(thing) && !Consumables::IsReady(thing);
  return isEmpty ? _mouthZone->WorldBounds().Min().y + OverChin : Unlimited;
}

// Rather towards the middle of the picture: on its other side there may be a wall.
Vec3 RigHandlerVIX::PlaceBeside(const Collider& thing) const {
  constexpr float Height = 0.3f;
  constexpr Vec2 Ways[] = {
      {0.42f, 0.15f}, {-0.42f, 0.15f}, {0.42f, 0.35f}, {-0.42f, 0.35f}, {0, 0.4f}};  // aside, before
  const Vec3 doll = OwnObject().Position();
  const Ref<Camera> eye = Camera::Main();
  const float inwards = eye && eye->WorldToViewport(doll).x > 0.5f ? -1 : 1;
  const auto beside = [&](Vec2 way) { return doll + Vec3(inwards * way.x, Height, -way.y); };
  const auto found = std::ranges::find_if(Ways, [&](Vec2 way) { return IsWhollySeen(thing, beside(way)); });
  return beside(found == std::end(Ways) ? Ways[0] : *found);
}

// ---- Meals ----

void RigHandlerVIX::StartMeal(IAttachment& thing) {
  _nextMeal = {};
  _consumable = Consumables::Make(thing);
  const Ref<AnimatorHandler> animators = _character->Animators();
  if (animators) {
    animators->SetInt("EatingType", EatingTypeOf(_consumable->AnimationType()));
    animators->SetInt("EatingSide", IsTwoHanded(thing) ? 0 : thing.CurrentAnchor() == _leftAnchor ? -1 : 1);
  }
  _mealTime = 0;
  thing.Root()->SetLayer(HouseLayers::Default);  // no finger takes it from the mouth
  _consumable->OnConsumptionStarted();
  ShowHeld(true);
  _character->ChangeState("CharacterEatingState");
}

bool RigHandlerVIX::EatNext() {
  const Ref<IAttachment> next = std::exchange(_nextMeal, {});
  if (!next || (Held(HandSide::Left) != next && Held(HandSide::Right) != next) || !IsEdibleNow(*next)) return false;
  StartMeal(*next);
  return true;
}

void RigHandlerVIX::EndMeal() {
  const std::shared_ptr<IConsumable> meal = std::exchange(_consumable, nullptr);
  if (!meal) return;
  if (const Ref<SceneObject> root = meal->Root()) {
    root->SetLayer(HouseLayers::Touchable);
    const auto thing = root->GetComponent<IAttachment>();
    if (!meal->PersistsAfterConsumption() && thing && thing->CurrentAnchor())
      thing->CurrentAnchor()->RemoveAttachment(*thing);
  }
  meal->OnConsumptionEnded();
  _lastMeal = meal;
  ShowHeld(true);
}

// ---- Poses ----

void RigHandlerVIX::SetPlaying(bool isPlaying) {
  if (std::exchange(_isPlaying, isPlaying) == isPlaying) return;
  ShowHeld(true);
  TellBusy();
  const Ref<AnimatorHandler> animators = _character ? _character->Animators() : nullptr;
  if (animators) animators->SetBool("IsPlaying", isPlaying);
}

void RigHandlerVIX::Reach(const IAttachment& thing, const HandChoice& choice, float pose) {
  for (const HandSide side : BothSides) {
    Reaching& hand = _reaching[int(side)];
    if (hand.Thing && hand.Thing.Get() != &thing) continue;  // the first that came
    const bool isUsed = side == HandSide::Left ? choice.UsesLeft : choice.UsesRight;
    hand = isUsed ? Reaching{thing, pose} : Reaching();
  }
  ShowReaching();
}

void RigHandlerVIX::ShowReaching() {
  const Reaching &left = _reaching[0], &right = _reaching[1];
  Show(LeftReach, bool(left.Thing));
  Show(RightReach, bool(right.Thing));
  if (!left.Thing && !right.Thing) return;
  const float pose = left.Pose != 0 ? left.Pose : right.Pose;  // there is one mouth for both
  if (std::exchange(_reachPose, pose) == pose || !_body) return;
  constexpr NameHash Pose = "HandPreviewAnimationIndex";
  _poseFade.Stop();
  _poseFade = Tweens::Value(_body->GetFloat(Pose), pose, _animationBlendDuration,
                            {this, [this](float now) { _body->SetFloat(Pose, now); }});
}

void RigHandlerVIX::Show(Layer layer, bool isShown, bool blends) {
  if (!_body || (_isShown[layer] == isShown && blends)) return;
  _isShown[layer] = isShown;
  _fades[layer].Stop();
  if (blends) {
    _fades[layer] = Tweens::Value(_body->LayerWeight(layer), float(isShown), _animationBlendDuration,
                                  {this, [this, layer](float weight) { _body->SetLayerWeight(layer, weight); }});
  } else {
    _body->SetLayerWeight(layer, float(isShown));
  }
  TellBusy();
}

// A seated doll takes its mittens off its lap.
void RigHandlerVIX::TellBusy() {
  const Ref<AnimatorHandler> animators = _character ? _character->Animators() : nullptr;
  if (animators) animators->SetBool("HandsBusy", _consumable || _isPlaying || std::ranges::count(_isShown, true) > 0);
}

void RigHandlerVIX::ShowHeld(bool blends) {
  const auto holds = [&](HandSide side) {
    const InHand what = Holding(side);
    if (what == InHand::AnimatedThing) return !_isPlaying;
    return what != InHand::Nothing && (what != InHand::Meal || _consumable->PersistsAfterConsumption());
  };
  const Ref<IAttachment> right = Held(HandSide::Right);
  const bool isShared = right && IsTwoHanded(*right);
  Show(BothHold, isShared && holds(HandSide::Right), blends);
  Show(RightHold, !isShared && holds(HandSide::Right), blends);
  Show(LeftHold, !isShared && holds(HandSide::Left), blends);
}

// Cups meet the lips as the clip tips them. A bottle must turn its neck to them, for as long as that clip drinks.
float RigHandlerVIX::BottleAtLips(HandSide side) const {
  static const Curve Drinks{{{0.4f, 0}, {0.9f, 1}, {2.2f, 1}, {2.6f, 0}}};
  const bool isBottle = Holding(side) == InHand::Meal && !_consumable->PersistsAfterConsumption() &&
                        _consumable->AnimationType() == ConsumableAnimationType::Drinking;
  return isBottle ? Drinks.At(_mealTime) : 0;
}

// A drink tips over, and toys are swung.
void RigHandlerVIX::OnLateUpdate() {
  if (!_consumable && !_isPlaying && !_isShown[RightHold] && !_isShown[LeftHold] && !_isShown[BothHold]) return;
  constexpr float BottleTip = 62, BottleNeck = 0.11f;  // degrees; metres above its middle
  if (_consumable) _mealTime += Time::Delta();
  const bool tips = _isPlaying || (_consumable && _consumable->AnimationType() == ConsumableAnimationType::Drinking);
  const float step = Time::Delta() / std::max(_animationBlendDuration, Time::Delta());
  _upright = std::clamp(_upright + (tips ? -step : step), 0.0f, 1.0f);
  for (const HandSide side : BothSides) {
    if (!Held(side)) continue;
    SceneObject& grip = *AnchorOf(side)->Root();
    const Quat upright = OwnObject().Rotation() * FromAngles({0, 0, _lean[int(side)]});
    grip.SetRotation(glm::slerp(grip.Rotation(), upright, _upright));
    const float sips = BottleAtLips(side);
    if (sips == 0) continue;
    const Quat tipped = OwnObject().Rotation() * FromAngles({0, 0, side == HandSide::Left ? -BottleTip : BottleTip});
    grip.SetRotation(glm::slerp(grip.Rotation(), tipped, sips));
    grip.SetPosition(grip.Position() - grip.Rotation() * Vec3(0, BottleNeck * sips, 0));  // held by its neck
  }
}

void RigHandlerVIX::RestoreHandStates() { ShowHeld(false); }
void RigHandlerVIX::ReleaseHands() {
  for (const Layer layer : {RightHold, LeftHold, BothHold}) Show(layer, false);
}
