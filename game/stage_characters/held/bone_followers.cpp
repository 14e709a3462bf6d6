// What follows a bone of a doll without hanging on it.
#include "authored/authoring.h"
#include "game/characters/character_instance.h"
#include "game/stage_characters/character_handler.h"
#include "object/log.h"
#include "object/type.h"
#include "physics/collider.h"

class BoneFollower : public Component {
  DESCRIBED;

 protected:
  static constexpr float Breath = 0.02f;  // not worth the while
  Ref<CharacterHandler> Handler() const { return GetAbove<CharacterHandler>(); }
  const Ref<SceneObject>& Bone() {
    if (_isMissed || Find(_bone, _boneName)) return _bone;
    const Ref<ICharacterInstance> character = Character();
    _isMissed = bool(character);
    if (_isMissed) Log::Error("Bone named " + _boneName + " not found on CharacterInstance " + character->ID(), this);
    return _bone;
  }
  const Ref<SceneObject>& Find(Ref<SceneObject>& bone, const std::string& name) const {
    const Ref<ICharacterInstance> character = bone ? nullptr : Character();
    if (character) bone = character->Bone(name);
    return bone;
  }

 private:
  Ref<ICharacterInstance> Character() const {
    const Ref<CharacterHandler> handler = Handler();
    return handler ? handler->CharacterInstance() : nullptr;
  }
  void Author(Authoring& authoring) {
    if (!Handler()) authoring.Mistake("", "it is no part of a doll");
  }

  std::string _boneName = "Hips_skn";
  Ref<SceneObject> _bone;
  bool _isMissed = false;
};

// CharacterBoneSyncBehaviour: keeps its object as high above the doll's feet as a bone is. What is held out to a seated
// doll then meets its face, not the air above it.
//
//   "Reach": { "components": { "CharacterBoneSyncBehaviour": { "BoneName": "Hips_skn" } } }
class CharacterBoneSyncBehaviour : public BoneFollower {
 protected:
  void OnLateUpdate() override {
    const Ref<SceneObject> parent = OwnObject().Parent();
    if (!Bone() || !parent) return;
    Vec3 place = OwnObject().LocalPosition();
    const float height = parent->WorldPose().ToLocal(Bone()->Position()).y;
    if (std::abs(height - place.y) < Breath) return;
    place.y = height;
    OwnObject().SetLocalPosition(place);
  }
};

// CharacterHitboxBehaviour: the box by which a doll is touched sinks into the seat with it, and lies down with it. Else
// fingers would meet the air above its head, or above its legs.
class CharacterHitboxBehaviour : public BoneFollower {
  DESCRIBED;

 protected:
  void OnPhysicsStep() override {
    const Ref<CharacterHandler> handler = Handler();
    const auto box = GetComponent<BoxCollider>();
    if (box && _size == Vec3()) _size = box->Size();
    if (handler && handler->IsSeated() && Bone()) {
      PutAlongBody();
    } else {
      PutUpright();
    }
  }
  void OnDisabled() override { PutUpright(); }

 private:
  void PutAlongBody() {
    constexpr float Thickness = 0.15f;
    constexpr float Leaning = 0.85f;  // the height of its head above its hips, as a share of the way there
    const Pose pose = OwnObject().WorldPose();
    const Vec3 hips = pose.ToLocal(Bone()->Position());
    const Vec3 spine = Find(_head, "Head_skn") ? pose.ToLocal(_head->Position()) - hips : Vec3();
    const float length = glm::length(spine);
    if (length == 0 || spine.y > Leaning * length) return Put(hips + _offset, _size);
    const Vec3 top = hips + spine / length * (_offset.y + _size.y / 2 - Thickness);
    const Vec3 feet = Find(_foot, "Foot_L_skn") ? pose.ToLocal(_foot->Position()) : hips;
    Put((top + feet) / 2.0f, glm::abs(top - feet) + 2 * Thickness);
  }
  void PutUpright() { Put({0, _size.y / 2, 0}, _size); }
  void Put(Vec3 center, Vec3 size) {
    const auto box = GetComponent<BoxCollider>();
    if (!box || size == Vec3()) return;
    if (glm::distance(box->Size(), size) > Breath) box->SetSize(size);
    if (glm::distance(box->Center(), center) > Breath) box->SetCenter(center);
  }
  Vec3 _offset, _size;  // the latter as authored
  Ref<SceneObject> _head, _foot;
};

TYPE(BoneFollower, "Vantor.VIX.Characters.BoneFollower") {
  type.Base<Component>();
  type.Field("BoneName", &BoneFollower::_boneName);
  type.Authoring(&BoneFollower::Author);
}
TYPE(CharacterBoneSyncBehaviour, "Vantor.VIX.Characters.CharacterBoneSyncBehaviour") { type.Base<BoneFollower>(); }
TYPE(CharacterHitboxBehaviour, "Vantor.VIX.Characters.CharacterHitboxBehaviour") {
  type.Base<BoneFollower>();
  type.Field("Offset", &CharacterHitboxBehaviour::_offset);
}
