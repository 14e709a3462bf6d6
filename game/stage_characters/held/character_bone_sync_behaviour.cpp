// CharacterBoneSyncBehaviour: keeps its object as high above the doll's feet as a bone is. What is held out to a seated
// doll then meets its face, not the air above it.
//
//   "Reach": { "components": { "CharacterBoneSyncBehaviour": { "BoneName": "Hips_skn" } } }
#include "game/characters/character_instance.h"
#include "game/stage_characters/character_handler.h"
#include "object/type.h"

class CharacterBoneSyncBehaviour : public Component {
  DESCRIBED;

 protected:
  void OnLateUpdate() override {
    if (!_bone) _bone = FindBone();
    const Ref<SceneObject> parent = OwnObject().Parent();
    if (!_bone || !parent) return;
    constexpr float Breath = 0.02f;  // not worth the while
    Vec3 place = OwnObject().LocalPosition();
    const float height = parent->WorldPose().ToLocal(_bone->Position()).y;
    if (std::abs(height - place.y) < Breath) return;
    place.y = height;
    OwnObject().SetLocalPosition(place);
  }

 private:
  Ref<SceneObject> FindBone() const {
    const auto handler = GetAbove<CharacterHandler>();
    const Ref<ICharacterInstance> character = handler ? handler->CharacterInstance() : nullptr;
    return character ? character->Bone(_boneName) : nullptr;
  }

  std::string _boneName = "Hips_skn";
  Ref<SceneObject> _bone;
};

TYPE(CharacterBoneSyncBehaviour, "Vantor.VIX.Characters.CharacterBoneSyncBehaviour") {
  type.Base<Component>();
  type.Field("BoneName", &CharacterBoneSyncBehaviour::_boneName);
}
