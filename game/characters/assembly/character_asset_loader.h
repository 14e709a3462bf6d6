#pragma once
// CharacterAssetLoader: carries one doll from its description to the built doll, and owns it.
#include <memory>

#include "assets/asset_ref.h"
#include "game/characters/characters_service.h"
#include "loop/request.h"

class CharacterBodyAsset;
class CharacterBuilder;
class CharacterHeadAsset;
class CustomizationSetAsset;
struct Character;

class CharacterAssetLoader : public Object, public ICharacterHandle {
 public:
  CharacterAssetLoader();
  CharacterAssetLoader(const CharacterAssetLoader&) = delete;
  ~CharacterAssetLoader() override;

  Event<Ref<CharacterAssetLoader>> Ready;  // once, before CharacterReady
  Ref<ICharacterInstance> CharacterInstance() const override;
  // An ArgumentError without a body. What fails to load is left out.
  void LoadCharacter(const Character& character, const OutfitSource& outfit);

 private:
  void FindOutfit(const OutfitSource& outfit);
  void BuildWhenComplete();
  void Finish();
  void Release();

  std::string _id;
  Request<Handle<CharacterBodyAsset>> _body;
  Request<Handle<CharacterHeadAsset>> _head;
  Request<Handle<CustomizationSetAsset>> _authoredOutfit;
  Ref<CustomizationSet> _outfit;
  std::unique_ptr<CustomizationSet> _ownOutfit;  // read from a file
  std::unique_ptr<CharacterBuilder> _builder;
  bool _isReady = false;
};
