#pragma once
// The 16 bytes that name an asset or a placed object for ever.
//
// One value has two spellings: assets are written as 32 digits, placed objects as 36 characters with hyphens.
#include <array>
#include <compare>
#include <cstdint>
#include <cstring>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

class Guid {
 public:
  Guid() = default;  // empty: all zero
  // The first three groups of the text are little-endian here.
  explicit Guid(const std::array<uint8_t, 16>& bytes) : _bytes(bytes) {}

  static Guid Make();  // random, also in runs with a fixed seed: saves keep it
  // Any letter case, with or without hyphens, also in braces.
  static std::optional<Guid> Parse(std::string_view text);

  explicit operator bool() const { return *this != Guid(); }
  std::string Digits() const;  // "0123456789abcdef0123456789abcdef"
  std::string Text() const;    // "01234567-89ab-cdef-0123-456789abcdef"
  const std::array<uint8_t, 16>& Bytes() const { return _bytes; }
  uint32_t Hash32() const;  // saved beside the text by some records

  bool operator==(const Guid& other) const { return std::memcmp(&_bytes, &other._bytes, sizeof _bytes) == 0; }
  std::strong_ordering operator<=>(const Guid& other) const {
    return std::memcmp(&_bytes, &other._bytes, sizeof _bytes) <=> 0;
  }

 private:
  std::array<uint8_t, 16> _bytes{};
};

template <>
struct std::hash<Guid> {
  size_t operator()(const Guid& guid) const {
    uint64_t halves[2];
    std::memcpy(halves, guid.Bytes().data(), sizeof halves);
    return halves[0] ^ (halves[1] * 0x9E3779B97F4A7C15u);
  }
};
