// What follows a bone of a doll without hanging on it.
#include "game/characters/character_instance.h"
#include "game/stage_characters/character_handler.h"
#include "object/type.h"
#include "physics/collider.h"

class BoneFollower : public Component {
  DESCRIBED;

 protected:
  static constexpr float Breath = 0.02f;  // not worth the while
  Ref<CharacterHandler> Handler() const { return GetAbove<CharacterHandler>(); }
  const Ref<SceneObject>& Bone() {
    const Ref<CharacterHandler> handler = _bone ? nullptr : Handler();
    const Ref<ICharacterInstance> character = handler ? handler->CharacterInstance() : nullptr;
    if (character) _bone = character->Bone(_boneName);
    return _bone;
  }

 private:
  std::string _boneName = "Hips_skn";
  Ref<SceneObject> _bone;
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

// CharacterHitboxBehaviour: the box by which a doll is touched sinks into the seat with it. Else fingers would meet the
// air above its head.
class CharacterHitboxBehaviour : public BoneFollower {
  DESCRIBED;

 protected:
  void OnPhysicsStep() override {
    const Ref<CharacterHandler> handler = Handler();
    if (handler && handler->CurrentAnchor() && Bone()) {
      Put(OwnObject().WorldPose().ToLocal(Bone()->Position()) + _offset);
    } else {
      PutUpright();
    }
  }
  void OnDisabled() override { PutUpright(); }

 private:
  void PutUpright() {
    if (const auto box = GetComponent<BoxCollider>()) Put({0, box->Size().y / 2, 0});
  }
  void Put(Vec3 center) {
    const auto box = GetComponent<BoxCollider>();
    if (box && glm::distance(box->Center(), center) > Breath) box->SetCenter(center);
  }
  Vec3 _offset;
};

TYPE(BoneFollower, "Vantor.VIX.Characters.BoneFollower") {
  type.Base<Component>();
  type.Field("BoneName", &BoneFollower::_boneName);
}
TYPE(CharacterBoneSyncBehaviour, "Vantor.VIX.Characters.CharacterBoneSyncBehaviour") { type.Base<BoneFollower>(); }
TYPE(CharacterHitboxBehaviour, "Vantor.VIX.Characters.CharacterHitboxBehaviour") {
  type.Base<BoneFollower>();
  type.Field("Offset", &CharacterHitboxBehaviour::_offset);
}
