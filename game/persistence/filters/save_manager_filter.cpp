#include <algorithm>

#include "game/persistence/filters/configuration_filter.h"
#include "game/persistence/saves/save_manager.h"
#include "game/serialization/json/typed_reads.h"
#include "object/type.h"

namespace {
enum class SavedType { Int = 0, Float = 1, Bool = 2, String = 3 };

// What the game has saved: {"Key": "Coins", "ValueType": "Int", "ExpectedValue": 5}.
bool IsValid(const ValueMap& pair) {
  constexpr const char* Expected = "ExpectedValue";
  SaveManager& saves = SaveManager::Instance();
  const std::string key = GetValue(pair, "Key", "");
  if (!saves.ContainsKey(key) && !saves.ContainsEncryptedKey(key)) return false;
  switch (GetValue(pair, "ValueType", SavedType::Int)) {
    case SavedType::Int: return saves.Load(key, 0) == GetValue(pair, Expected, 0);
    case SavedType::Float: return saves.Load(key, 0.0f) == GetValue(pair, Expected, 0.0f);
    case SavedType::Bool: return saves.Load(key, false) == GetValue(pair, Expected, false);
    case SavedType::String: break;
  }
  const Value* expected = pair.Find(Expected);
  return expected && !expected->IsNone() && saves.Load(key, "") == ConvertValue<std::string>(*expected);
}

// One of "AnyKeyValuePairs" and all of "AllKeyValuePairs"; a list that is empty does not count.
class SaveManagerFilter : public ConfigurationFilter {
 protected:
  bool AreRequirementsMet(const ValueMap& entry) const override {
    const ValueList any = GetValue<ValueList>(entry, "AnyKeyValuePairs");
    const ValueList all = GetValue<ValueList>(entry, "AllKeyValuePairs");
    const auto isValid = [](const Value& pair) { return pair.Get<ValueMap>() && IsValid(*pair.Get<ValueMap>()); };
    return (!any.empty() || !all.empty()) && (any.empty() || std::any_of(any.begin(), any.end(), isValid)) &&
           std::all_of(all.begin(), all.end(), [&](const Value& pair) { return pair.IsNone() || isValid(pair); });
  }
};
}  // namespace

TYPE(SavedType, "Vantor.Configurations.Filters.SavedType") {
  type.Member("Int", SavedType::Int);
  type.Member("Float", SavedType::Float);
  type.Member("Bool", SavedType::Bool);
  type.Member("String", SavedType::String);
}
TYPE(SaveManagerFilter, "Vantor.Configurations.Filters.SaveManagerFilter") {}
