/*
 * Builds dolls by id and owns them through their loaders. Each build makes a loader of its own,
 * which is also the handle that the caller gets, so building one id twice gives two dolls. A doll
 * lives until its loader is taken off the list, by handle, by instance or with all the others.
 */
#include "game/characters/characters_service.h"

#include <algorithm>
#include <map>

#include "data/text.h"
#include "game/characters/assembly/character_asset_loader.h"
#include "game/characters/character.h"
#include "game/characters/character_instance.h"
#include "game/core/services/core_services.h"
#include "game/core/startup/initializer.h"
#include "object/type.h"

namespace {
class CharactersService : public Object, public ICharactersService {
 public:
  explicit CharactersService(const std::vector<Handle<CharacterAsset>>& descriptors) {
    for (const Handle<CharacterAsset>& descriptor : descriptors)
      if (descriptor && !_descriptors.emplace(Upper(descriptor->ID), descriptor).second)
        throw ArgumentError("descriptors", "Two characters are named " + descriptor->ID);
  }

  Ref<ICharacterHandle> BuildCharacter(const std::string& id, const OutfitSource& outfit) override {
    const auto descriptor = _descriptors.find(Upper(id));
    if (descriptor == _descriptors.end()) throw ArgumentError("id", "No CharacterAsset with ID " + id + " exists");
    auto loader = std::make_unique<CharacterAssetLoader>();
    // Signed up before the loading starts, so that Ready cannot be missed. The loader joins the
    // list last: if LoadCharacter throws, the list is unchanged.
    loader->Ready.Add(this, &CharactersService::OnReady);
    loader->LoadCharacter(*descriptor->second, outfit);
    return *_loaders.emplace_back(std::move(loader));
  }

  void DisposeAll() override { _loaders.clear(); }
  void DisposeCharacter(Ref<ICharacterInstance> character) override {
    if (!character) throw NullArgumentError("character");
    // A loader without a doll yet cannot match, since an empty character was refused above.
    Dispose([&](const CharacterAssetLoader& loader) { return loader.CharacterInstance() == character; });
  }
  void DisposeCharacter(Ref<ICharacterHandle> character) override {
    if (!character) throw NullArgumentError("character");
    Dispose([&](const CharacterAssetLoader& loader) { return character.Get() == &loader; });
  }

 private:
  template <class F>
  void Dispose(F isIt) {
    const auto found = std::ranges::find_if(_loaders, [&](const auto& loader) { return isIt(*loader); });
    if (found == _loaders.end()) return;
    // Moved out first, so the loader is destroyed at the end of the function, when the list is
    // whole again.
    const auto disposed = std::move(*found);
    _loaders.erase(found);
  }

  void OnReady(Ref<CharacterAssetLoader> loader) {
    // A loader can be ready without a body; then CharacterLoaded is not raised.
    if (const Ref<ICharacterInstance> character = loader->CharacterInstance()) CharacterLoaded(*this, character);
  }

  std::map<std::string, Handle<CharacterAsset>> _descriptors;  // by their ids in capitals
  std::vector<std::unique_ptr<CharacterAssetLoader>> _loaders;
};
}  // namespace

void RegisterCharacters(const std::vector<Handle<CharacterAsset>>& characters) {
  CoreServices::Own<ICharactersService>(std::make_unique<CharactersService>(characters));
}

class CharactersServiceInitializer : public ScriptableInitializer {
  DESCRIBED;

 public:
  void Initialize() override {
    RegisterCharacters(_characterAssets);
    OnSuccess();
  }

 private:
  std::vector<Handle<CharacterAsset>> _characterAssets;
};

TYPE(CharactersServiceInitializer, "Vantor.Characters.CharactersServiceInitializer") {
  type.Base<ScriptableInitializer>();
  type.Field("CharacterAssets", &CharactersServiceInitializer::_characterAssets);
}
