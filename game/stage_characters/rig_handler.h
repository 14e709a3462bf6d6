#pragma once
// RigHandler: what a doll does with its hands and where it looks. Stands on the doll's root, if it has hands to use.
#include <vector>

#include "scene/component.h"

class Animator;
class CharacterBoneSyncBehaviour;
class ICharacterInstance;

// Stands on the root of a doll's rig and names its parts.
class RigContents : public Component {
  DESCRIBED;

 public:
  Ref<::Animator> Animator;
  // Move with the collar bones, and those of things held in both hands with the chest.
  Ref<SceneObject> LeftHandControl, RightHandControl, LeftTwoHandControl, RightTwoHandControl;
  std::vector<Ref<CharacterBoneSyncBehaviour>> HipBoneSyncs;  // are told whose rig it is
};

class RigHandler : public Component {
 public:
  virtual void Initialize() = 0;  // again: nothing
  virtual void SetupContent(ICharacterInstance& character) = 0;
  virtual void SetupContent(RigContents& rig) = 0;

  virtual bool IsHoldingAnything() const = 0;
  virtual bool IsHoldingAnimatedItem() const = 0;  // one that has a way of its own to be held
  virtual void IdleToAnimated() = 0;               // it plays with that; as long as it does, clips alone move its hands
  virtual void AnimatedToIdle() = 0;
  virtual void ToggleRigHandAnchors(bool isOn) = 0;  // shows and hides what it holds
  virtual void RestoreHandStates() = 0;
  virtual void ReleaseHands() = 0;  // the pose; things stay
  virtual void DetachAll() = 0;     // and things fall
  virtual void SetLookAtEnabled(bool isEnabled) = 0;
};
