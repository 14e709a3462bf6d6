#include "data/guid.h"

#include <algorithm>
#include <random>

#include "data/crypto.h"

namespace {
// Where the n-th byte of the text stands in the byte form.
constexpr int Place[16] = {3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15};

int DigitValue(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

bool IsHyphenPlace(size_t index) { return index == 8 || index == 13 || index == 18 || index == 23; }
}  // namespace

Guid Guid::Make() {
  std::random_device device;
  std::array<uint8_t, 16> bytes;
  for (size_t i = 0; i < bytes.size(); i += 4) {
    const uint32_t word = device();
    std::memcpy(&bytes[i], &word, 4);
  }
  bytes[7] = (bytes[7] & 0x0F) | 0x40;  // the customary marks of a random one
  bytes[8] = (bytes[8] & 0x3F) | 0x80;
  return Guid(bytes);
}

Guid Guid::FromPath(std::string_view path) {
  const ::Bytes digest = Hash(Digest::Sha256, AsBytes(path));
  std::array<uint8_t, 16> bytes;
  std::copy_n(digest.begin(), bytes.size(), bytes.begin());
  return Guid(bytes);
}

std::optional<Guid> Guid::Parse(std::string_view text) {
  if (text.size() == 38 && text.front() == '{' && text.back() == '}') text = text.substr(1, 36);
  const bool hasHyphens = text.size() == 36;
  if (!hasHyphens && text.size() != 32) return {};
  std::array<uint8_t, 16> bytes{};
  int digits = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    if (hasHyphens && IsHyphenPlace(i)) {
      if (text[i] != '-') return {};
      continue;
    }
    const int value = DigitValue(text[i]);
    if (value < 0) return {};
    uint8_t& byte = bytes[Place[digits++ / 2]];
    byte = uint8_t(byte << 4 | value);
  }
  return Guid(bytes);
}

std::string Guid::Digits() const {
  std::string text;
  text.reserve(32);
  for (int place : Place) {
    text += "0123456789abcdef"[_bytes[place] >> 4];
    text += "0123456789abcdef"[_bytes[place] & 15];
  }
  return text;
}

std::string Guid::Text() const {
  std::string text = Digits();
  for (size_t place : {8, 13, 18, 23}) text.insert(place, 1, '-');
  return text;
}

uint32_t Guid::Hash32() const {
  uint32_t words[4];
  std::memcpy(words, _bytes.data(), sizeof words);
  return words[0] ^ words[1] ^ words[2] ^ words[3];
}
