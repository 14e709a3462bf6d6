#pragma once
// What follows a bone of a doll. It may lie below the doll, or in a rig that is told whose it is.
//
//   "Reach": { "components": { "CharacterBoneSyncBehaviour": { "BoneName": "Hips_skn" } } }
#include <string>

#include "scene/component.h"

class Authoring;
class CharacterHandler;
class ICharacterInstance;

class BoneFollower : public Component {
  DESCRIBED;

 public:
  void SetCharacterHandler(Ref<CharacterHandler> handler) { _characterHandler = handler; }

 protected:
  static constexpr float Breath = 0.02f;  // not worth the while for what fingers meet
  void OnStart() override;
  const Ref<CharacterHandler>& Handler();
  const Ref<SceneObject>& Bone();
  const Ref<SceneObject>& Find(Ref<SceneObject>& bone, const std::string& name);

 private:
  Ref<ICharacterInstance> Character();
  void Author(Authoring& authoring);

  Ref<CharacterHandler> _characterHandler;  // none: the one that it lies below
  std::string _boneName = "Hips_skn";
  Ref<SceneObject> _bone;
  bool _isMissed = false;
};

// Keeps its object as high above the doll's feet as a bone is. What is held out to a seated doll then meets its face,
// not the air above it.
class CharacterBoneSyncBehaviour : public BoneFollower {
  DESCRIBED;

 protected:
  void OnStart() override;
  void OnLateUpdate() override;

 private:
  void HangOnBone();

  bool _reparentUnderBone = false;        // it hangs on the bone instead, and stays upright
  bool _keepOriginalOrientation = false;  // it does not stay upright, but tilts with the bone
  bool _isHanging = false, _isTouchable = false;
};
