#pragma once
// Raw bytes: owned, and seen.
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

using Bytes = std::vector<uint8_t>;
using ByteView = std::span<const uint8_t>;

inline ByteView AsBytes(std::string_view text) { return {reinterpret_cast<const uint8_t*>(text.data()), text.size()}; }
inline std::string_view AsText(ByteView data) { return {reinterpret_cast<const char*>(data.data()), data.size()}; }
