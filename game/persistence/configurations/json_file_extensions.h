#pragma once
#include <string>
#include <string_view>

#include "assets/asset.h"
#include "object/value.h"

class JsonFile;

// Whether two contents are the same. The order of keys does not count, nor does ":hash" at any depth.
bool IsEqualByValue(const Value& a, const Value& b);
bool IsEqualByValue(const ValueMap& a, const ValueMap& b);

// Whether a block belongs to configurations as such, and not to what one of them tells: its version, its filters.
bool IsOfEveryConfiguration(std::string_view key);

Handle<JsonFile> Clone(const JsonFile& json);  // with its own values

// With line breaks, for people to read; on disk soon. An empty path or no values write nothing.
void WriteFile(const JsonFile& json, const std::string& path);
