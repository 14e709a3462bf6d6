#pragma once
// ICharacterCustomizationService: what each doll is wearing today, from one run of the game to the next.
//
//   if (Ref<CustomizationSet> outfit = outfits->GetCurrentCustomizationSet("Velvetine")) outfit->Add(top, pyjamas);
//   outfits->SaveAndReleaseCurrentCustomizationSet("Velvetine");
//
// Ids are compared letter by letter.
#include <optional>
#include <string>

#include "object/object.h"

class CustomizationSet;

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
