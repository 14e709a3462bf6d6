/*
 * Keeps track of first choices in the saved game and raises the user's costume counters. IsNew
 * both asks and records, so its answer must be used at once.
 */
#include "game/telemetry/play/first_use.h"

#include "data/text.h"
#include "game/persistence/saves/save_manager.h"

using Keys = CustomUserPropertyKeys;

bool FirstUse::IsNew(const std::string& marker) {
  SaveManager& saves = SaveManager::Instance();
  // The presence of the key alone decides; the saved 1 is never read here. A second call with the
  // same marker returns false.
  if (saves.ContainsKey(marker)) return false;
  saves.Save(marker, 1);
  return true;
}

const char* FirstUse::ClothesKey(const std::string& character) {
  static const std::map<std::string, const char*> keys = {
      {"Glacia", Keys::UniqueFemale},    {"Howlina", Keys::UniqueFemale},  {"Osiria", Keys::UniqueFemale},
      {"Velvetine", Keys::UniqueFemale}, {"Boltessa", Keys::UniqueFemale}, {"Tidelle", Keys::UniqueFemale},
      {"Fangor", Keys::UniqueMale},      {"Stonar", Keys::UniqueMale}};
  const auto found = keys.find(character);
  return found == keys.end() ? nullptr : found->second;
}

// A character that ClothesKey does not know is counted all the same.
void FirstUse::CountCostume(CustomUserPropertyService& counters, const std::string& character) {
  counters.IncrementIntValue(Keys::TotalCostumes, 1);
  counters.IncrementIntValue(Keys::TotalNbCostumeChangedCharacterPrefix + Upper(character), 1);
}
