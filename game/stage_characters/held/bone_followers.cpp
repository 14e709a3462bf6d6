/*
 * Finds a named bone of a doll once and lets things follow it. The shared base looks up the
 * handler, through it the character, and through that the bone, which it then keeps. Both
 * followers ask for it anew on each run, so a character that arrives late is no trouble. One
 * follower copies the bone's height or hangs its object on the bone, after the other updates of a
 * frame; the other reshapes a touch box at each physics step.
 */
#include "game/stage_characters/held/bone_followers.h"

#include "authored/authoring.h"
#include "game/characters/character_instance.h"
#include "game/stage_characters/character_handler.h"
#include "game/stage_characters/rig_handler.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"

void BoneFollower::OnStart() {
  if (!Handler()) Log::Error("_characterHandler is unassigned", this);
}

// A handler that was set or authored wins over the one above. While there is none, each call
// searches again.
const Ref<CharacterHandler>& BoneFollower::Handler() {
  if (!_characterHandler) _characterHandler = GetAbove<CharacterHandler>();
  return _characterHandler;
}

Ref<ICharacterInstance> BoneFollower::Character() {
  return Handler() ? Handler()->CharacterInstance() : Ref<ICharacterInstance>();
}

// No character yet is no failure: _isMissed stays false and the next call tries again. Only a
// character that lacks the bone sets it, so the error is logged once and the search ends for good.
const Ref<SceneObject>& BoneFollower::Bone() {
  if (_isMissed || Find(_bone, _boneName)) return _bone;
  const Ref<ICharacterInstance> character = Character();
  _isMissed = bool(character);
  if (_isMissed) Log::Error("Bone named " + _boneName + " not found on CharacterInstance " + character->ID(), this);
  return _bone;
}

const Ref<SceneObject>& BoneFollower::Find(Ref<SceneObject>& bone, const std::string& name) {
  const Ref<ICharacterInstance> character = bone ? nullptr : Character();
  if (character) bone = character->Bone(name);
  return bone;
}

void BoneFollower::Author(Authoring& authoring) {
  if (!Handler() && !GetAbove<RigContents>()) authoring.Mistake("", "it is no part of a doll");
}

void CharacterBoneSyncBehaviour::OnStart() {
  BoneFollower::OnStart();
  _isTouchable = bool(GetBelow<Collider>());
}

void CharacterBoneSyncBehaviour::OnLateUpdate() {
  if (_isHanging) {
    // Without its y the forward direction keeps only the turn about the vertical: (0, 0.6, 0.8)
    // becomes (0, 0, 1). If it points straight up or down nothing is left to face, and the
    // rotation stays as it is.
    const Vec3 forward = OwnObject().Rotation() * Vec3(0, 0, 1), ahead = Normalized(forward * Vec3(1, 0, 1));
    if (!_keepOriginalOrientation && ahead != Vec3()) OwnObject().SetRotation(LookRotation(ahead));
    return;
  }
  const Ref<SceneObject> parent = OwnObject().Parent();
  if (!Bone() || !parent) return;
  if (_reparentUnderBone) return HangOnBone();
  Vec3 place = OwnObject().LocalPosition();
  // Measured in the parent's space, as the local position is. Only y is taken over, so x and z
  // stay as authored.
  const float height = parent->WorldPose().ToLocal(Bone()->Position()).y;
  if (_keepOriginalOrientation || std::abs(height - place.y) < (_isTouchable ? Breath : 1e-4f)) return;
  place.y = height;
  OwnObject().SetLocalPosition(place);
}

// The caller has made sure that there is a bone. The position is cleared after the change of
// parent, since it then counts from the bone.
void CharacterBoneSyncBehaviour::HangOnBone() {
  OwnObject().SetParent(*Bone(), _keepOriginalOrientation ? Keep::Local : Keep::World);
  OwnObject().SetLocalPosition({});
  _isHanging = true;
}

// CharacterHitboxBehaviour: the box by which a doll is touched sinks into the seat with it, and lies down with it. Else
// fingers would meet the air above its head, or above its legs.
class CharacterHitboxBehaviour : public BoneFollower {
  DESCRIBED;

 protected:
  void OnPhysicsStep() override {
    const Ref<CharacterHandler>& handler = Handler();
    const auto box = GetComponent<BoxCollider>();
    // Must come before the first Put: later on the box has a size that was set here, not the
    // authored one.
    if (box && _size == Vec3()) _size = box->Size();
    if (!handler || !handler->IsSeated() || !Bone()) return PutUpright();
    const Ref<ICharacterInstance> character = handler->CharacterInstance();
    const Ref<SceneObject> model = character ? character->Root() : nullptr;
    if (model) PutAlongBody(model->WorldPose());  // which may still hop there: the box does not
  }
  void OnDisabled() override { PutUpright(); }

 private:
  void PutAlongBody(const Pose& pose) {
    constexpr float Thickness = 0.15f;
    constexpr float Leaning = 0.85f;  // the height of its head above its hips, as a share of the way there
    const Vec3 hips = pose.ToLocal(Bone()->Position());
    const Vec3 spine = Find(_head, "Head_skn") ? pose.ToLocal(_head->Position()) - hips : Vec3();
    const float length = glm::length(spine);
    // With the head 0.5 away from the hips, 0.45 above them counts as sitting and 0.3 as lying. A
    // missing head gives length 0, which also keeps the division below from running.
    if (length == 0 || spine.y > Leaning * length) return Put(hips + _offset, _size);
    // As far along the spine as the top of the seated box is above the hips, less the margin that
    // the size gets back at both ends. With top (0, 0.1, 0.4) and feet (0, 0.1, -0.3) the box is
    // (0.3, 0.3, 1) around (0, 0.1, 0.05).
    const Vec3 top = hips + spine / length * (_offset.y + _size.y / 2 - Thickness);
    const Vec3 feet = Find(_foot, "Foot_L_skn") ? pose.ToLocal(_foot->Position()) : hips;
    Put((top + feet) / 2.0f, glm::abs(top - feet) + 2 * Thickness);
  }
  // Half its height up, so that the box stands on its object's origin.
  void PutUpright() { Put({0, _size.y / 2, 0}, _size); }
  void Put(Vec3 center, Vec3 size) {
    const auto box = GetComponent<BoxCollider>();
    // A zero size means that the authored one was never read, as when this is disabled before its
    // first physics step. The box then stays untouched.
    if (!box || size == Vec3()) return;
    if (glm::distance(box->Size(), size) > Breath) box->SetSize(size);
    if (glm::distance(box->Center(), center) > Breath) box->SetCenter(center);
  }
  Vec3 _offset, _size;  // the latter as authored
  Ref<SceneObject> _head, _foot;
};

TYPE(BoneFollower, "Vantor.VIX.Characters.BoneFollower") {
  type.Base<Component>();
  type.Field("CharacterHandler", &BoneFollower::_characterHandler);
  type.Field("BoneName", &BoneFollower::_boneName);
  type.Authoring(&BoneFollower::Author);
}
TYPE(CharacterBoneSyncBehaviour, "Vantor.VIX.Characters.CharacterBoneSyncBehaviour") {
  type.Base<BoneFollower>();
  type.Field("ReparentUnderBone", &CharacterBoneSyncBehaviour::_reparentUnderBone);
  type.Field("KeepOriginalOrientation", &CharacterBoneSyncBehaviour::_keepOriginalOrientation);
}
TYPE(CharacterHitboxBehaviour, "Vantor.VIX.Characters.CharacterHitboxBehaviour") {
  type.Base<BoneFollower>();
  type.Field("Offset", &CharacterHitboxBehaviour::_offset);
}
