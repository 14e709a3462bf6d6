#pragma once
// ICharactersService: builds dolls.
//
//   Ref<ICharacterHandle> handle = characters->BuildCharacter("Velvetine", {.Address = outfits->GetCurrentOutfit(id)});
//   handle->CharacterReady.Add(this, &Stage::OnReady);      // in a later frame
//   characters->DisposeCharacter(handle);                   // at any time, also before it is ready
#include <string>
#include <vector>

#include "assets/asset.h"
#include "object/event.h"

class CharacterAsset;
class CustomizationSet;
class ICharacterInstance;

// A doll that is being built.
class ICharacterHandle {
 public:
  virtual ~ICharacterHandle() = default;
  Event<Ref<ICharacterHandle>> CharacterReady;  // once
  // Empty while it is being loaded, and for good if there is no body to be had: the doll is ready then, and not there.
  virtual Ref<ICharacterInstance> CharacterInstance() const = 0;
};

// What the doll will wear: nothing, an outfit that the caller keeps, or where one is found.
struct OutfitSource {
  std::string Address;  // of an outfit file, or the GUID of an authored outfit
  Ref<CustomizationSet> Set;
};

class ICharactersService {
 public:
  virtual ~ICharactersService() = default;
  Event<Ref<ICharactersService>, Ref<ICharacterInstance>> CharacterLoaded;

  // Ids are compared without regard to letter case. An unknown one is an ArgumentError.
  virtual Ref<ICharacterHandle> BuildCharacter(const std::string& id, const OutfitSource& outfit = {}) = 0;
  virtual void DisposeAll() = 0;
  // The doll goes, with all its objects. One of another service is left alone.
  virtual void DisposeCharacter(Ref<ICharacterInstance> character) = 0;
  virtual void DisposeCharacter(Ref<ICharacterHandle> character) = 0;
};

// From now on there are these dolls, in place of all earlier ones.
void RegisterCharacters(const std::vector<Handle<CharacterAsset>>& characters);
