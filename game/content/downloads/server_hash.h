#pragma once
// What a server's answer says of a file's bytes.
#include <cstdint>
#include <optional>
#include <string>

#include "object/bytes.h"

// Many servers make a tag of time and length, or a weak one: those say nothing, and give "".
std::string HashOfTag(const std::string& tag);
std::optional<int64_t> ParseContentLength(const std::string& length);
// A hotel's network answers everything with its log-in page. Kept as a film, that would stay for good.
bool IsWebPage(ByteView start);
