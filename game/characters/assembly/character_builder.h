#pragma once
// CharacterBuilder: makes one scene object of a body, perhaps a head, and clothes; it is the built doll.
//
//   CharacterBuilder builder("Velvetine");
//   builder.SetBody(body);
//   builder.SetCustomizations(outfit.Customizations());
//   builder.CharacterBuilt.Add(this, &Stage::OnBuilt);
//   builder.Build();
//
// Models come from files in any order, and are put together in one frame once all are there: so a doll always looks the
// same. What does not come is left out; without a body there is no Root. The doll goes with its builder.
#include <map>

#include "assets/asset_ref.h"
#include "game/characters/character_customization.h"
#include "game/characters/character_instance.h"

class CharacterBodyAsset;
class CharacterHeadAsset;
class CharacterSkinAsset;

class CharacterBuilder : public Object, public ICharacterInstance {
 public:
  explicit CharacterBuilder(std::string id) : _id(std::move(id)) {}
  CharacterBuilder(const CharacterBuilder&) = delete;
  ~CharacterBuilder() override;

  Event<Ref<CharacterBuilder>> CharacterBuilt;

  // Each throws a NullArgumentError for none.
  void SetBody(Handle<CharacterBodyAsset> body);
  void SetHead(Handle<CharacterHeadAsset> head);
  void SetSkin(Handle<CharacterSkinAsset> skin);
  void SetCustomizations(const Outfit& customizations);  // those that are there
  void SetIsMeshCombined(bool isCombined) { _isMeshCombined = isCombined; }
  void Build();  // once

  const std::string& ID() const override { return _id; }
  Ref<SceneObject> Root() const override { return _root; }
  Ref<Animator> GetAnimator() const override { return _animator; }
  const std::vector<Ref<Animator>>& SubAnimators() const override { return _subAnimators; }
  void AddSubAnimator(Ref<Animator> animator) override { _subAnimators.push_back(animator); }
  const BoneMap& BonesMap() const override { return _bones; }
  const std::vector<Ref<Renderer>>& Renderers() const override { return _renderers; }

 private:
  // Bones that a piece brings for itself, like those of a tail or a cape.
  struct CustomRig {
    Ref<SceneObject> Root, Moved;  // Moved: it with all that has to come along
  };
  using Model = Request<Handle<Template>>;

  void Assemble();
  void PutTogether();
  Ref<SceneObject> Add(const Model& model) const;
  std::vector<Ref<SceneObject>> AddParts();
  void HideBody(SkinnedMeshRenderer& body) const;
  static void HideHead(const SceneObject& body, const std::vector<Ref<SceneObject>>& parts);
  void ConnectBones(SceneObject& part, const std::string& rootName);
  void FindCustomRig(SceneObject& part, SceneObject& rootBone);
  void MoveCustomRigs();
  void DropCopiedBones(const SceneObject& part, const std::string& rootName) const;
  void CombineMeshes(Ref<SceneObject> rootBone);
  void TakeLight() const;

  std::string _id;
  Handle<CharacterBodyAsset> _body;
  Handle<CharacterHeadAsset> _head;
  Handle<CharacterSkinAsset> _skin;
  Outfit _customizations;
  bool _isMeshCombined = false;

  Model _bodyModel, _headModel;
  std::vector<Model> _pieceModels;  // as _customizations

  Ref<SceneObject> _root;
  Ref<Animator> _animator;
  BoneMap _bones;
  std::vector<Ref<Renderer>> _renderers;
  std::vector<Ref<Animator>> _subAnimators;
  std::map<std::string, std::vector<CustomRig>> _customRigs;  // by the bone that each will follow
};
