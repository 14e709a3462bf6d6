#pragma once
// What a server's headers say of a file's bytes.
#include <cstdint>
#include <optional>
#include <string>

// Many servers make a tag of time and length, or a weak one: those say nothing, and give "".
std::string HashOfTag(const std::string& tag);
std::optional<int64_t> ParseContentLength(const std::string& length);
