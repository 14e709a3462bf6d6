#pragma once
// Texts among the preferences whose names and values nobody can read there: the refuge of secure values while the
// signed save file cannot be opened. Another device finds none of them.
#include <optional>
#include <string>
#include <string_view>

namespace EncryptedPlayerPreferences {
std::optional<std::string> GetValue(std::string_view key);  // throws FormatError when it is damaged
void SetValue(std::string_view key, std::string_view value);
void RemoveKey(std::string_view key);
}  // namespace EncryptedPlayerPreferences
