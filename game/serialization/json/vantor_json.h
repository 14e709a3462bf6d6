#pragma once
// The game's own JSON, as its servers, saves and configurations write it. Every number is read as a double. It forgives
// commas that are missing or too many, and whatever follows the first value.
//
//   const ValueMap table = VantorJson::HashtableFromJson(text);          // empty if that fails
//   std::string text = VantorJson::ToJson(table);                        // {"a":1, "b":[1, 2]}
//
// Any thread: each remembers where its own last decode stopped.
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "object/value.h"

namespace VantorJson {
constexpr int MaxDepth = 128;

Value JSONDecode(std::string_view json);  // none if it fails
bool LastDecodeSuccessful();
int GetLastErrorIndex();            // -1 after a success
std::string GetLastErrorSnippet();  // the text around that place

// None when a part has no form in JSON: dates, and keys that are no texts. Sorted: by character code.
std::optional<std::string> JSONEncode(const Value& json, bool humanReadable = false,
                                      bool sortKeysAlphabetically = false);
std::string JSONFormat(std::string_view json);  // the same with line breaks and indentation

ValueMap HashtableFromJson(std::string_view json);
std::string ToJson(const ValueMap& table, bool sortKeysAlphabetically = false);
std::string ToJson(const std::map<std::string, std::string>& texts);
}  // namespace VantorJson
