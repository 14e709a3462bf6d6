#pragma once
// CustomUserPropertyService: the counters of play, which outlast the program. Each is reported as a property of the
// player, at the start and after each change.
//
//   if (const auto counters = CoreServices::Get<CustomUserPropertyService>())
//     counters->IncrementIntValue(CustomUserPropertyKeys::TotalCostumes, 1);
//
// There is one for each key of the table in counters.cpp. Those of a session begin at 0 with the program.
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "object/object.h"

struct CustomUserPropertyKeys {
  static constexpr const char *TotalDollhouse = "TOTAL_PLAYTIME_DOLLHOUSE", *TotalMainMenu = "TOTAL_PLAYTIME_MAINMENU",
                              *TotalDressUp = "TOTAL_PLAYTIME_IN_DRESSUP",
                              *TotalClothingMaker = "TOTAL_PLAYTIME_IN_CLOTHINGMAKER",
                              *SessionDollhouse = "SESSION_PLAYTIME_IN_DOLLHOUSE",
                              *SessionMainMenu = "SESSION_PLAYTIME_MAINMENU",
                              *SessionDressUp = "SESSION_PLAYTIME_IN_DRESSUP",
                              *SessionClothingMaker = "SESSION_PLAYTIME_IN_CLOTHINGMAKER",
                              *SessionSeconds = "SESSION_PLAYTIME_SECONDS";
  static constexpr const char *TotalCharacters = "TOTAL_NB_CHARACTER_PLACED",
                              *SessionCharacters = "SESSION_NB_CHARACTER_PLACED",
                              *TotalCostumes = "TOTAL_NB_COSTUME_CHANGED", *TotalClothes = "TOTAL_NB_CLOTHING_MADE",
                              *UniqueFemale = "TOTAL_NB_UNIQUE_CLOTHING_EQUIPPED_FEMALE",
                              *UniqueMale = "TOTAL_NB_UNIQUE_CLOTHING_EQUIPPED_MALE",
                              *UniqueTemplates = "TOTAL_NB_UNIQUE_CLOTHING_MAKER_TEMPLATE",
                              *UniquePatterns = "TOTAL_NB_UNIQUE_CLOTHING_MAKER_PATTERNS",
                              *UniqueColors = "TOTAL_NB_UNIQUE_CLOTHING_MAKER_COLORS",
                              *UniqueStickers = "TOTAL_NB_UNIQUE_CLOTHING_MAKER_STICKERS";
  static constexpr const char *TotalCombinations = "TOTAL_NB_COMBINATIONS_COMPLETED",
                              *TotalFoodCombinations = "TOTAL_NB_FOOD_COMBINATIONS_COMPLETED",
                              *TotalFireCombinations = "TOTAL_NB_FIREPLACE_COMBINATIONS_COMPLETED",
                              *SessionUniqueCombinations = "SESSION_NB_UNIQUE_COMBINATIONS_COMPLETED",
                              *TotalMenus = "TOTAL_NB_RECIPE_OF_THE_DAY_COMPLETED";
  // A room's or a doll's name in capitals follows.
  static constexpr const char *TotalPlaytimeInRoomPrefix = "TOTAL_PLAYTIME_IN_",
                              *SessionPlaytimeInRoomPrefix = "SESSION_PLAYTIME_IN_",
                              *TotalNbCharacterPlacedCharacterPrefix = "TOTAL_NB_CHARACTER_PLACED_",
                              *TotalNbCostumeChangedCharacterPrefix = "TOTAL_NB_COSTUME_CHANGED_";
};

class CustomUserPropertyService : public Object {
 public:
  CustomUserPropertyService();

  // A key that is not in the table is logged. It counts nothing, and reads as 0.
  int32_t GetIntValue(std::string_view key) const;
  void IncrementIntValue(std::string_view key, int32_t increment);
  void SetIntValue(std::string_view key, int32_t value);
  void SetStringValue(const std::string& key, const std::string& value);  // any key

 private:
  std::map<std::string, int32_t, std::less<>> _intValues;
};
