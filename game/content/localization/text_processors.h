#pragma once
// How a text is rewritten before it is shown.
#include <string>

#include "game/content/localization/locale.h"

// Japanese, Korean, Thai and Chinese texts may mark by U+2420 where a line may end; it becomes invisible.
std::string WithWordBreaks(std::string text, const Locale& locale);

// Devanagari in the letters of the old Hindi font (Remington keys, moved by 0xD000), and back. Labels don't need it:
// they show Unicode.
namespace HindiProcessor {
std::string Process(const std::string& text);
std::string Revert(const std::string& text);
}  // namespace HindiProcessor
