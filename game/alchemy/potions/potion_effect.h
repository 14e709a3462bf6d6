#pragma once
// PotionEffect: what a potion does to the doll that drinks it. Authored with the potion's ingredient; the doll's
// CharacterPotionEffectState plays it, and knows no potion by name.
//
//   "Effect": {
//     "MinDuration": 5, "OneShotAnimation": "Surprised", "Reaction": "dolls/reactions/Bravo",
//     "Vfx": { "VfxReference": "effects/potions/vermilion", "ParentBone": "Head_skn" }
//   }
#include <string>

#include "assets/asset_ref.h"
#include "object/described.h"

class ScriptableReactableEvent;
class Template;

// What the doll does; its animator has the same numbers.
enum class OneShotType {
  Yuck,
  HoldOrb,
  SoCute,
  Surprised,
  Cheering,
  Shivering,
  Laughing,
  IdleBreak,
  Spicy,
  Levitate,
  Talking,
  Yummy
};

class PotionEffect {
  DESCRIBED;

 public:
  struct Vfx {
    AssetRef<Template> VfxReference;
    std::string ParentBone;               // empty: the doll's root
    bool IsBoundToCharacterState = true;  // it goes when the effect is over; else with the next potion
  };

  float MinDuration() const { return _minDuration; }  // seconds
  OneShotType OneShot() const { return _oneShotAnimation; }
  const Handle<ScriptableReactableEvent>& Reaction() const { return _reaction; }  // of those around; may be none
  const AssetRef<Template>& VfxReference() const { return _vfx.VfxReference; }
  const std::string& BoneName() const { return _vfx.ParentBone; }
  bool IsVfxStateBound() const { return _vfx.IsBoundToCharacterState; }
  const Handle<Template>& CustomEffect() const { return _customEffect; }  // lives on the doll and ends itself; or none

 private:
  float _minDuration = 0;
  OneShotType _oneShotAnimation = OneShotType::Yuck;
  Handle<ScriptableReactableEvent> _reaction;
  Vfx _vfx;
  Handle<Template> _customEffect;
};
