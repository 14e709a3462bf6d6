#include "game/serialization/json/utf16.h"

namespace {
void Append(std::string& text, uint32_t code) {
  if (code < 0x80) {
    text += char(code);
  } else if (code < 0x800) {
    text += char(0xC0 | code >> 6);
    text += char(0x80 | (code & 63));
  } else {
    if (code < 0x10000) {
      text += char(0xE0 | code >> 12);
    } else {
      text += char(0xF0 | code >> 18);
      text += char(0x80 | (code >> 12 & 63));
    }
    text += char(0x80 | (code >> 6 & 63));
    text += char(0x80 | (code & 63));
  }
}

// The surrogate written as three bytes at `i`, or 0.
uint32_t SurrogateAt(const std::string& text, size_t i) {
  if (i + 2 >= text.size() || uint8_t(text[i]) != 0xED || uint8_t(text[i + 1]) < 0xA0) return 0;
  return 0xD000 | uint32_t(text[i + 1] & 63) << 6 | uint32_t(text[i + 2] & 63);
}
}  // namespace

void AppendUtf16Unit(std::string& text, uint16_t unit) { Append(text, unit); }

std::string JoinSurrogates(std::string text) {
  if (text.find('\xED') == text.npos) return text;
  std::string joined;
  for (size_t i = 0; i < text.size();) {
    const uint32_t high = SurrogateAt(text, i), low = high ? SurrogateAt(text, i + 3) : 0;
    if (high && high < 0xDC00 && low >= 0xDC00) {
      Append(joined, 0x10000 + ((high - 0xD800) << 10) + (low - 0xDC00));
      i += 6;
    } else if (high) {
      Append(joined, 0xFFFD);
      i += 3;
    } else {
      joined += text[i++];
    }
  }
  return joined;
}
