#pragma once
// ICharacterCustomizationService: what each doll is wearing today, from one run of the game to the next.
//
//   if (Ref<CustomizationSet> outfit = outfits->GetCurrentCustomizationSet("Velvetine")) outfit->Add(top, pyjamas);
//   outfits->SaveAndReleaseCurrentCustomizationSet("Velvetine");
//
// Ids are compared letter by letter.
#include <optional>
#include <string>
#include <vector>

#include "assets/asset_ref.h"

class CustomizationSet;
class CustomizationSetAsset;

class ICharacterCustomizationService {
 public:
  virtual ~ICharacterCustomizationService() = default;
  // The same one for everybody until it is released. Empty if the doll has no outfit file.
  virtual Ref<CustomizationSet> GetCurrentCustomizationSet(const std::string& characterId) = 0;
  virtual std::string GetCurrentCustomizationSetPath(const std::string& characterId) const = 0;  // in the RecordStore
  // The outfit that comes back when a piece is taken off: pyjamas.
  virtual std::optional<std::string> GetFallbackCustomizationSetGuid(const std::string& characterId) const = 0;
  virtual void SaveAndReleaseCurrentCustomizationSet(const std::string& characterId) = 0;  // with the next commit
  virtual void ReleaseCurrentCustomizationSet(const std::string& characterId) = 0;

  // Where ICharactersService finds what the doll wears now: its file, or its default outfit while there is none.
  virtual std::string GetCurrentOutfit(const std::string& characterId) = 0;
};

// Which outfits there are for a doll from the beginning.
class CustomizationsDescriptorAsset : public Asset {
 public:
  std::string CharacterID;
  AssetRef<CustomizationSetAsset> DefaultOutfit;   // of its first day
  AssetRef<CustomizationSetAsset> FallbackOutfit;  // its pyjamas: what goes on where a piece comes off
};

// From now on these hold, in place of all earlier ones. `updating`: who wears an older outfit gets what is new in its
// default one; all of them are loaded for that.
void RegisterOutfits(std::vector<Handle<CustomizationsDescriptorAsset>> outfits, bool updating);
