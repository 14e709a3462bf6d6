/*
 * Keeps the integer counters in a map that is filled once from the table of keys and gains no key
 * afterwards. The constructor reads what was saved and reports all counters in one go; from then
 * on a change goes through SetIntValue, which updates the map, saves and reports. Strings bypass
 * the map and go straight to the save and the report.
 */
#include "game/telemetry/play/counters.h"

#include <algorithm>
#include <limits>

#include "game/persistence/saves/save_manager.h"
#include "game/telemetry/vantor_telemetry.h"
#include "object/log.h"

namespace {
// The start of the name alone decides what begins at 0: the constructor does not read these keys
// back, although SetIntValue saves them like the others.
constexpr std::string_view SessionPrefix = "SESSION_";

// A key put together from a prefix, such as TOTAL_PLAYTIME_IN_ and KITCHEN, must stand here in
// full as well, or its increments are dropped with a warning.
constexpr const char* AllIntKeys[] = {
    // Minutes
    "TOTAL_PLAYTIME_DOLLHOUSE", "TOTAL_PLAYTIME_IN_DRESSUP", "TOTAL_PLAYTIME_IN_CLOTHINGMAKER",
    "TOTAL_PLAYTIME_IN_GLOAMERY", "TOTAL_PLAYTIME_IN_CORRIDOR_DORMROOM", "TOTAL_PLAYTIME_IN_CORRIDOR_MAINFLOOR",
    "TOTAL_PLAYTIME_IN_HOWLINAROOM", "TOTAL_PLAYTIME_IN_VELVETINEROOM", "TOTAL_PLAYTIME_IN_BOLTESSAROOM",
    "TOTAL_PLAYTIME_IN_KITCHEN", "TOTAL_PLAYTIME_MAINMENU",
    // Dolls out of the tray
    "TOTAL_NB_CHARACTER_PLACED", "TOTAL_NB_CHARACTER_PLACED_GLACIA", "TOTAL_NB_CHARACTER_PLACED_FANGOR",
    "TOTAL_NB_CHARACTER_PLACED_HOWLINA", "TOTAL_NB_CHARACTER_PLACED_OSIRIA", "TOTAL_NB_CHARACTER_PLACED_STONAR",
    "TOTAL_NB_CHARACTER_PLACED_VELVETINE", "TOTAL_NB_CHARACTER_PLACED_BOLTESSA", "TOTAL_NB_CHARACTER_PLACED_TIDELLE",
    // Clothes
    "TOTAL_NB_CLOTHING_MADE", "TOTAL_NB_COSTUME_CHANGED", "TOTAL_NB_COSTUME_CHANGED_GLACIA",
    "TOTAL_NB_COSTUME_CHANGED_FANGOR", "TOTAL_NB_COSTUME_CHANGED_HOWLINA", "TOTAL_NB_COSTUME_CHANGED_OSIRIA",
    "TOTAL_NB_COSTUME_CHANGED_STONAR", "TOTAL_NB_COSTUME_CHANGED_VELVETINE", "TOTAL_NB_COSTUME_CHANGED_BOLTESSA",
    "TOTAL_NB_COSTUME_CHANGED_TIDELLE",
    // Recipes
    "TOTAL_NB_RECIPE_OF_THE_DAY_COMPLETED", "TOTAL_NB_COMBINATIONS_COMPLETED", "TOTAL_NB_FOOD_COMBINATIONS_COMPLETED",
    "TOTAL_NB_FIREPLACE_COMBINATIONS_COMPLETED",
    // For the first time
    "TOTAL_NB_UNIQUE_CLOTHING_EQUIPPED_FEMALE", "TOTAL_NB_UNIQUE_CLOTHING_EQUIPPED_MALE",
    "TOTAL_NB_UNIQUE_CLOTHING_MAKER_TEMPLATE", "TOTAL_NB_UNIQUE_CLOTHING_MAKER_PATTERNS",
    "TOTAL_NB_UNIQUE_CLOTHING_MAKER_COLORS", "TOTAL_NB_UNIQUE_CLOTHING_MAKER_STICKERS",
    // Since the program was started; times in seconds
    "SESSION_NB_CHARACTER_PLACED", "SESSION_NB_UNIQUE_COMBINATIONS_COMPLETED", "SESSION_PLAYTIME_IN_DRESSUP",
    "SESSION_PLAYTIME_IN_CLOTHINGMAKER", "SESSION_PLAYTIME_IN_DOLLHOUSE", "SESSION_PLAYTIME_IN_GLOAMERY",
    "SESSION_PLAYTIME_IN_CORRIDOR_DORMROOM", "SESSION_PLAYTIME_IN_CORRIDOR_MAINFLOOR",
    "SESSION_PLAYTIME_IN_HOWLINAROOM", "SESSION_PLAYTIME_IN_VELVETINEROOM", "SESSION_PLAYTIME_IN_BOLTESSAROOM",
    "SESSION_PLAYTIME_IN_KITCHEN", "SESSION_PLAYTIME_MAINMENU", "SESSION_PLAYTIME_SECONDS"};

std::string SavedAs(std::string_view key) { return "CUP_" + std::string(key); }
}  // namespace

CustomUserPropertyService::CustomUserPropertyService() {
  SaveManager& saves = SaveManager::Instance();
  TelemetryParameters properties;
  std::string damaged;
  for (const std::string_view key : AllIntKeys) {
    const bool isKept = !key.starts_with(SessionPrefix) && saves.ContainsKey(SavedAs(key));
    // A negative number marks a damaged counter, and the fallback of -1 falls into the same group.
    // A session key, or one that was never saved, takes 0 without a warning.
    const int32_t kept = isKept ? saves.Load(SavedAs(key), -1) : 0;
    if (kept < 0) damaged += " " + std::string(key);
    const int32_t value = std::max(kept, 0);
    _intValues.emplace(key, value);
    properties.emplace(key, std::to_string(value));
  }
  if (!damaged.empty()) Log::Warning("Damaged counters begin at 0 again:" + damaged);
  VantorTelemetry::SetUserProperties(properties);
}

int32_t CustomUserPropertyService::GetIntValue(std::string_view key) const {
  if (const auto found = _intValues.find(key); found != _intValues.end()) return found->second;
  Log::Warning(std::string(key) + " is not designated as an int CUP value, returning 0.");
  return 0;
}

void CustomUserPropertyService::IncrementIntValue(std::string_view key, int32_t increment) {
  const auto found = _intValues.find(key);
  // Adding in 64 bits keeps the sum from overflowing before it is capped: 2147483640 plus 10
  // becomes 2147483647 instead of a negative number. An unknown key gets 0 here and is turned away
  // in SetIntValue.
  const int64_t sum = found == _intValues.end() ? 0 : int64_t(found->second) + increment;
  SetIntValue(key, int32_t(std::min<int64_t>(sum, std::numeric_limits<int32_t>::max())));
}

// The constructor goes through the integer table only, so a string is not reported again at the
// next start.
void CustomUserPropertyService::SetStringValue(const std::string& key, const std::string& value) {
  SaveManager::Instance().Save(SavedAs(key), value);
  VantorTelemetry::SetUserProperty(key, value);
}

void CustomUserPropertyService::SetIntValue(std::string_view key, int32_t value) {
  const auto found = _intValues.find(key);
  if (found == _intValues.end())
    return Log::Warning(std::string(key) + " is not designated as an int CUP value, doing nothing.");
  found->second = value;
  SaveManager::Instance().Save(SavedAs(key), value);
  VantorTelemetry::SetUserProperty(found->first, std::to_string(value));
}
