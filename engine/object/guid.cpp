#include "object/guid.h"

#include <algorithm>
#include <random>

namespace {
// Where the n-th byte of the text stands in the byte form.
constexpr int Place[16] = {3, 2, 1, 0, 5, 4, 7, 6, 8, 9, 10, 11, 12, 13, 14, 15};

int DigitValue(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

void WriteByte(uint8_t byte, char* digits) {
  digits[0] = "0123456789abcdef"[byte >> 4];
  digits[1] = "0123456789abcdef"[byte & 15];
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
  std::string text(32, ' ');
  for (size_t i = 0; i < 16; ++i) WriteByte(_bytes[size_t(Place[i])], &text[2 * i]);
  return text;
}

std::string Guid::Text() const {
  std::string text(36, '-');
  char* next = text.data();
  for (size_t i = 0; i < 16; ++i, next += 2) {
    if (IsHyphenPlace(size_t(next - text.data()))) ++next;
    WriteByte(_bytes[size_t(Place[i])], next);
  }
  return text;
}

uint32_t Guid::Hash32() const {
  uint32_t words[4];
  std::memcpy(words, _bytes.data(), sizeof words);
  return words[0] ^ words[1] ^ words[2] ^ words[3];
}
