#pragma once
// JSON texts for people to read.
#include <optional>
#include <string>
#include <vector>

#include "object/type_info.h"
#include "object/value.h"

namespace JsonUtility {
// The same JSON, an entry a line or all in one. Throws a FormatError for a text that is none.
std::string Format(std::string_view json, bool prettyPrint);
// Whether it is one JSON value up to its first NUL; logs why not.
bool IsValid(std::string_view json);
// Every value that has none inside, by its path: "a.b[1].c". The text must hold an object.
std::vector<std::pair<std::string, Value>> FlattenJson(std::string_view json);
std::string Serialize(const Value& value);
std::string Serialize(const TypeInfo& type, const void* value);  // of any described type
}  // namespace JsonUtility
