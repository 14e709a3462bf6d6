/*
 * Follows what is attached to the two hand anchors of a doll and sets how it lies there. The
 * anchors' events drive this, so a thing that others attach is treated like one that comes through
 * Take: OnTaken balances it, softens its colliders and listens for taps, and OnGone undoes the
 * last two. What comes onto a held thing or leaves it only has its touches changed. The per-frame
 * methods then correct the grips on top of the pose that the clips wrote, blending by shares that
 * they keep between frames.
 */
#include "game/stage_characters/held/held_things.h"

#include <algorithm>

#include "game/characters/character_instance.h"
#include "game/core/scene/scene_objects.h"
#include "game/interaction/attachments/anchor.h"
#include "game/interaction/attachments/attachments_extensions.h"
#include "game/interaction/dragdrop/dollhouse_drag_and_droppable.h"
#include "game/scene/composites/state_toggle.h"
#include "game/scene/things.h"
#include "game/stage_characters/meals/consumable.h"
#include "game/touch/pointer_trigger.h"
#include "loop/time.h"
#include "object/type.h"
#include "physics/collider.h"

TYPE(HeldThings, "Vantor.VIX.Characters.Rig.HeldThings") {
  type.Base<Component>();
  type.Field("LeftHandAnchor", &HeldThings::_leftAnchor);
  type.Field("RightHandAnchor", &HeldThings::_rightAnchor);
  type.Field("TwoHandTags", &HeldThings::_twoHandTags);
  type.Field("AnimatedTags", &HeldThings::_animatedTags);
  type.Field("HoldOffsetDuration", &HeldThings::_holdOffsetDuration).NonNegative();
}

namespace {
// Its own, and those of what lies on it: a tap on a cupcake means the plate that it hides.
std::vector<Ref<PointerTrigger>> TriggersOf(const IAttachment& thing) {
  // Inactive ones count too, so a trigger that is hidden while held still loses its handler when
  // the thing goes.
  std::vector<Ref<PointerTrigger>> triggers = thing.Root()->GetAllBelow<PointerTrigger>(Inactive::Include);
  std::erase_if(triggers, [](const Ref<PointerTrigger>& trigger) { return !trigger->GetComponent<IAttachment>(); });
  return triggers;
}
// A tap on a cup that a doll holds means a drink, and leaves its lid alone.
void SwitchTaps(const IAttachment& thing, bool isOn) {
  const auto toggle = thing.Root()->GetComponent<StateToggle>();
  // Both are needed: a toggle on a thing without such an animation still answers taps in the hand.
  if (toggle && Consumables::AnimationOf(thing)) toggle->SetEnabled(isOn);
}
}  // namespace

// A hand whose bone is missing keeps the root that its anchor had.
void HeldThings::HangOn(ICharacterInstance& character) {
  if (_leftAnchor && character.Bone("Prop_L_jnt")) _leftAnchor->SetRoot(character.Bone("Prop_L_jnt"));
  if (_rightAnchor && character.Bone("Prop_R_jnt")) _rightAnchor->SetRoot(character.Bone("Prop_R_jnt"));
}

void HeldThings::Begin() {
  for (const Ref<Anchor>& anchor : {_leftAnchor, _rightAnchor}) {
    if (!anchor) continue;
    // Comes before the subscription, so that each thing is reported once. It raises Taken, so
    // whoever wants to hear of these things must listen before Begin is called.
    for (const Ref<IAttachment>& thing : anchor->Attachments()) OnTaken(anchor, thing);
    anchor->AttachmentAdded.Add(this, &HeldThings::OnTaken);
    anchor->AttachmentRemoved.Add(this, &HeldThings::OnGone);
    anchor->ChildAdded.Add(this, [this](Ref<IAnchor>, Ref<IAttachment> thing) { TakeTouches(*thing); });
    anchor->ChildRemoved.Add(this, [this](Ref<IAnchor>, Ref<IAttachment> thing) { ReturnTouches(*thing); });
  }
}

// ---- What it has ----

Ref<IAttachment> HeldThings::Held(HandSide side) const {
  const auto first = [](const Ref<Anchor>& anchor) { return anchor ? anchor->OldestAttachment() : nullptr; };
  // A thing for both hands hangs on the right anchor, and an empty left hand reports it too. With
  // a cup tagged for one hand on the right, the left one gives null.
  if (const Ref<IAttachment> own = first(AnchorOf(side)); own || side == HandSide::Right) return own;
  const Ref<IAttachment> other = first(_rightAnchor);
  return other && IsTwoHanded(*other) ? other : nullptr;
}

bool HeldThings::IsTwoHanded(const IAttachment& thing) const {
  return _twoHandTags.AreTagsMatching(AttachmentsExtensions::GetTags(thing));
}
bool HeldThings::IsAnimated(const IAttachment& thing) const {
  return _animatedTags.AreTagsMatching(AttachmentsExtensions::GetTags(thing));
}
bool HeldThings::CanTake(IAttachment& thing, HandSide side) const {
  return AnchorOf(side) && AnchorOf(side)->IsAttachable(thing);
}

HandSide HeldThings::SideOf(const IAnchor& anchor) const {
  return &anchor == _leftAnchor.Get() ? HandSide::Left : HandSide::Right;
}

void HeldThings::SetVisible(bool isVisible) {
  for (const Ref<Anchor>& anchor : {_leftAnchor, _rightAnchor})
    if (anchor) AttachmentsExtensions::ToggleAttachmentRoots(*anchor, isVisible);
}

// ---- It comes and goes ----

// It glides into the mitten from where it was let go.
void HeldThings::Take(IAttachment& thing, HandSide side) {
  // The hand must have an anchor, which CanTake tells.
  SceneObject& root = *thing.Root();
  const Pose before = root.WorldPose();
  AnchorOf(side)->AddAttachment(thing);
  // Read only after attaching, since Balance may have shifted the thing in answer to that. This is
  // the pose to glide to.
  const Pose grip = root.LocalPose();
  // Back to where it was let go, but in the scale that it has in the hand, so that it does not
  // jump before the glide.
  root.SetWorldPose({before.Position, before.Rotation, root.Scale()});
  _settling[int(side)] = Sequence()
                             .Append(Tweens::MoveLocal(root, grip.Position, _holdOffsetDuration))
                             .Join(Tweens::TurnLocal(root, ToAngles(grip.Rotation), _holdOffsetDuration));
}

void HeldThings::Drop(HandSide side) {
  const Ref<IAttachment> thing = Held(side);
  if (!thing) return;
  TakeOffThing(*thing);
  // Checked again because taking it off runs the listeners of Gone.
  if (thing) SimulateEventSystemDragAndDrop(thing->Root(), true);
}

void HeldThings::OnTaken(Ref<IAnchor> anchor, Ref<IAttachment> thing) {
  // Balance measures the box of the thing, and TakeTouches may enlarge that box, so the order
  // matters. Taken comes last, when all is set.
  Balance(SideOf(*anchor), *thing);
  TakeTouches(*thing);
  SwitchTaps(*thing, false);
  Taken(thing);
}

void HeldThings::OnGone(Ref<IAnchor> anchor, Ref<IAttachment> thing) {
  // Else the glide would go on pulling the thing towards a hand that it has left.
  _settling[int(SideOf(*anchor))].Stop();
  ReturnTouches(*thing);
  SwitchTaps(*thing, true);
  Gone(thing);
}

// ---- Fingers ----

void HeldThings::TakeTouches(const IAttachment& thing) {
  _touchOnly.Add(*thing.Root());
  for (const Ref<PointerTrigger>& trigger : TriggersOf(thing)) trigger->Clicked.Add(this, &HeldThings::OnTapped);
}

void HeldThings::ReturnTouches(const IAttachment& thing) {
  _touchOnly.Remove(*thing.Root());
  for (const Ref<PointerTrigger>& trigger : TriggersOf(thing)) trigger->Clicked.Remove(this, &HeldThings::OnTapped);
}

void HeldThings::OnTapped(Ref<PointerTrigger> trigger, const PointerPtr&) {
  if (trigger->GetAbove<HeldThings>().Get() != this) return;  // another doll on its cake, or what that has
  for (const HandSide side : {HandSide::Left, HandSide::Right}) {
    const Ref<IAttachment> thing = Held(side);
    // The trigger may sit on something that lies on the held thing, but the held thing is
    // reported. Returning at the first match keeps one that both hands give from being reported
    // twice.
    if (thing && trigger->OwnObject().IsBelow(*thing->Root())) return Tapped(thing);
  }
}

// ---- How it lies in the hand ----

// Wide things lie on the mitten, which would stick out of a plate. Slim ones are held round the middle. What is tall
// all the same leans away from the face. Toys have their places in clips.
void HeldThings::Balance(HandSide side, const IAttachment& thing) {
  constexpr float Palm = 0.17f, Plate = 0.26f, Thickness = 0.05f, Mug = 0.15f, Waist = 0.09f, Basket = 0.2f;
  constexpr float Chin = 0.17f, Crown = 0.4f, Furthest = 28;  // metres above the mitten; degrees
  SceneObject& root = *thing.Root();
  const auto box = root.GetComponent<BoxCollider>();
  // Cleared before the early return, so that a thing without a box does not inherit the values of
  // the one before.
  _lean[int(side)] = 0;
  _lift[int(side)] = Vec3();
  if (!box || IsTwoHanded(thing)) return;
  const Vec3 size = box->Size();
  const float width = std::min(size.x, size.z);
  const Ref<SceneObject> handle = thing.GetAlignment(AnchorOf(side)->ID());
  if (handle && !IsAnimated(thing)) {
    // From the thing's origin up to its handle: raised by this much, its origin comes to where the
    // handle was. Wide ones also move sideways, mirrored for each hand, and a little down.
    const Vec3 hangs(0, glm::distance(handle->Position(), root.Position()), 0);
    const Vec3 onLap(side == HandSide::Left ? 0.06f : -0.06f, -0.08f, 0);  // with the mitten in it
    _lift[int(side)] = width > Basket ? hangs + onLap : hangs;
  }
  const bool isFree = !handle && !IsAnimated(thing);
  // A plate 0.215 wide rises by half of Thickness, 0.025, and from 0.26 on by all of it. A slim
  // bottle 0.2 tall sinks by 0.05, and from 0.24 on by 0.09; a slim thing up to 0.15 tall stays
  // where it is.
  const float lift = width > Palm ? std::min((width - Palm) / (Plate - Palm), 1.0f) * Thickness
                                  : -std::clamp(size.y - Mug, 0.0f, Waist);
  // Things with a handle or a clip of their own keep the place that the anchor gave them.
  if (isFree) root.SetLocalPosition(root.LocalPosition() + Vec3(0, lift, 0));
  const float top = root.LocalPosition().y + box->Center().y + size.y / 2;
  // A top at 0.285 is half way between Chin and Crown and gives 14 degrees. Up to 0.17 it is none,
  // from 0.4 on the full 28. The shift above is already counted in.
  const float lean = std::clamp((top - Chin) / (Crown - Chin), 0.0f, 1.0f) * Furthest;
  _lean[int(side)] = side == HandSide::Left ? lean : -lean;
}

// Whatever the doll's posture does to the mittens.
void HeldThings::KeepUpright(bool isUpright) {
  // The change takes _holdOffsetDuration in all: at 0.25 seconds and frames of 0.05 each step is
  // 0.2. A duration shorter than the frame gives a step of 1, a switch at once.
  const float step = Time::Delta() / std::max(_holdOffsetDuration, Time::Delta());
  _upright = std::clamp(_upright + (isUpright ? step : -step), 0.0f, 1.0f);
  for (const HandSide side : {HandSide::Left, HandSide::Right}) {
    if (!Held(side)) continue;
    SceneObject& grip = *AnchorOf(side)->Root();
    const Quat upright = OwnObject().Rotation() * FromAngles({0, 0, _lean[int(side)]});
    // Starts from what the clip wrote in this frame: at 0 the clip is seen unchanged, at 1 the
    // grip stands as the doll's root does, plus its lean.
    grip.SetRotation(glm::slerp(grip.Rotation(), upright, _upright));
  }
}

void HeldThings::LiftBags(bool areLifted) {
  const float step = Time::Delta() / std::max(_holdOffsetDuration, Time::Delta());
  _lifted = std::clamp(_lifted + (areLifted ? step : -step), 0.0f, 1.0f);
  for (const HandSide side : {HandSide::Left, HandSide::Right}) {
    if (!Held(side) || _lifted <= 0) continue;
    SceneObject& grip = *AnchorOf(side)->Root();
    // Along the grip's own axes as they are now, so any turn of the grip has to come before this.
    // Things that do not hang have a lift of zero and stay in place.
    grip.SetPosition(grip.Position() + grip.Rotation() * _lift[int(side)] * _lifted);
  }
}

// Cups meet the lips as the clip tips them. A bottle must turn its neck to them.
void HeldThings::TipToLips(const IAttachment& bottle, float share) {
  constexpr float Tip = 62, Neck = 0.11f;  // degrees; metres above its middle
  for (const HandSide side : {HandSide::Left, HandSide::Right}) {
    if (share <= 0 || Held(side).Get() != &bottle) continue;
    SceneObject& grip = *AnchorOf(side)->Root();
    // Against the sign of the lean in Balance: that one turns a thing away from the face, this one
    // towards it.
    const Quat tipped = OwnObject().Rotation() * FromAngles({0, 0, side == HandSide::Left ? -Tip : Tip});
    grip.SetRotation(glm::slerp(grip.Rotation(), tipped, share));
    // Uses the rotation just set, so the shift runs along the tipped bottle. At a share of 0.5 it
    // is 0.055.
    grip.SetPosition(grip.Position() - grip.Rotation() * Vec3(0, Neck * share, 0));  // held by its neck
  }
}
