#include "game/characters/assembly/character_asset_loader.h"

#include "assets/assets.h"
#include "game/characters/assembly/character_builder.h"
#include "game/characters/character.h"
#include "game/characters/customization_set.h"
#include "object/guard.h"

CharacterAssetLoader::CharacterAssetLoader() = default;
CharacterAssetLoader::~CharacterAssetLoader() { Release(); }

Ref<ICharacterInstance> CharacterAssetLoader::CharacterInstance() const {
  if (!_builder || (_isReady && !_builder->Root())) return {};
  return *_builder;
}

void CharacterAssetLoader::LoadCharacter(const Character& character, const OutfitSource& outfit) {
  if (!character.BodyReference.HasKey()) throw ArgumentError("BodyReference");
  _id = character.ID;
  _body = Assets::Load<CharacterBodyAsset>(*character.BodyReference.Text());
  _head = Assets::Load<CharacterHeadAsset>(character.HeadReference.Text().value_or(""));
  FindOutfit(outfit);
  for (const Request<>& load : {Request<>(_body), Request<>(_head), Request<>(_authoredOutfit)})
    load.Completed().Add(this, &CharacterAssetLoader::BuildWhenComplete);
  if (_outfit) _outfit->Loaded.Add(this, &CharacterAssetLoader::BuildWhenComplete);
}

void CharacterAssetLoader::FindOutfit(const OutfitSource& outfit) {
  _outfit = outfit.Set;
  if (_outfit || outfit.Address.empty()) return;
  if (Guid::Parse(outfit.Address)) {
    _authoredOutfit = Assets::Load<CustomizationSetAsset>(outfit.Address);
  } else {
    Guarded(*this, [&] { _ownOutfit = CustomizationSet::LoadData(outfit.Address); });
    _outfit = _ownOutfit;
    if (_outfit) _outfit->Load();
  }
}

void CharacterAssetLoader::BuildWhenComplete() {
  if (_builder || _isReady || (_outfit && _outfit->IsLoading())) return;
  if (!_body.IsDone() || !_head.IsDone() || !_authoredOutfit.IsDone()) return;
  if (!_body.Result()) {
    Log::Error("There is no body for " + _id);
    return Finish();
  }
  _builder = std::make_unique<CharacterBuilder>(_id);
  _builder->CharacterBuilt.Add(this, &CharacterAssetLoader::Finish);
  _builder->SetBody(_body.Result());
  if (_head.Result()) _builder->SetHead(_head.Result());
  if (_outfit) _builder->SetCustomizations(_outfit->Customizations());
  if (_authoredOutfit.Result()) _builder->SetCustomizations(_authoredOutfit.Result()->Customizations);
  _builder->Build();
}

// The built doll has all that it needs.
void CharacterAssetLoader::Finish() {
  Release();
  _isReady = true;
  const Ref<CharacterAssetLoader> self(*this);  // a listener may dispose of it
  Ready(self);
  if (self) CharacterReady(self);
}

void CharacterAssetLoader::Release() {
  _body.Release(), _head.Release(), _authoredOutfit.Release();
  if (_outfit) _outfit->Loaded.Remove(this, &CharacterAssetLoader::BuildWhenComplete);
  _outfit = nullptr;
  _ownOutfit = nullptr;
}
