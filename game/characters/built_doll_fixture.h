#pragma once
// For tests: a doll that has been built already, and is nothing but its animator.
#include "animation/animator.h"
#include "game/characters/character_instance.h"

struct BuiltDoll : Object, ICharacterInstance {
  std::string Id = "Velvetine";
  Ref<Animator> Body;
  std::vector<Ref<Animator>> None;
  BoneMap Bones;
  std::vector<Ref<Renderer>> Parts;
  const std::string& ID() const override { return Id; }
  Ref<SceneObject> Root() const override { return Body ? Ref(Body->OwnObject()) : nullptr; }
  Ref<Animator> GetAnimator() const override { return Body; }
  const std::vector<Ref<Animator>>& SubAnimators() const override { return None; }
  void AddSubAnimator(Ref<Animator>) override {}
  const BoneMap& BonesMap() const override { return Bones; }
  const std::vector<Ref<Renderer>>& Renderers() const override { return Parts; }
};
