#pragma once
// Texts whose escapes name UTF-16 units.
#include <cstdint>
#include <string>

// The unit as it is; halves of a pair are joined by JoinSurrogates once the text is complete.
void AppendUtf16Unit(std::string& text, uint16_t unit);
std::string JoinSurrogates(std::string text);  // a half that stands alone becomes U+FFFD
