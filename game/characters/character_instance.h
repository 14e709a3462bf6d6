#pragma once
// ICharacterInstance: a doll that has been put together, dressed. It belongs to the ICharactersService that built it.
//
//   Ref<SceneObject> head = doll->Bone("Head_skn");
//   doll->Root()->SetParent(room, Keep::Local), doll->Root()->SetActive(true);
#include <string>
#include <string_view>
#include <vector>

#include "game/visuals/meshes/skinned_mesh_utility.h"

class Animator;
class Renderer;

class ICharacterInstance {
 public:
  virtual ~ICharacterInstance() = default;
  virtual const std::string& ID() const = 0;                           // "Velvetine"
  virtual Ref<SceneObject> Root() const = 0;                           // switched off until its user has placed it
  virtual Ref<Animator> GetAnimator() const = 0;                       // of the body
  virtual const std::vector<Ref<Animator>>& SubAnimators() const = 0;  // of what has bones of its own: a tail, a rig
  virtual void AddSubAnimator(Ref<Animator> animator) = 0;
  virtual const BoneMap& BonesMap() const = 0;                      // every object of the body, and such other bones
  virtual const std::vector<Ref<Renderer>>& Renderers() const = 0;  // the body's first

  Ref<SceneObject> Bone(std::string_view name) const {  // empty if there is none
    const auto found = BonesMap().find(name);
    return found == BonesMap().end() ? Ref<SceneObject>() : found->second;
  }
  std::vector<Ref<Animator>> Animators() const {  // the body's first
    std::vector<Ref<Animator>> all{GetAnimator()};
    all.insert(all.end(), SubAnimators().begin(), SubAnimators().end());
    return all;
  }
};
