#pragma once
// Keeps closing punctuation from the beginnings of Chinese lines: the character before it comes along.
#include <span>
#include <string>
#include <vector>

#include "canvas/label.h"

namespace TextLineBreakFormatter {
// Code points in UTF-8, one each.
using Letters = std::vector<std::string>;

void FormatText(Ref<Label> label);

// One pass: parts `content` anew, whose lines stand as given. True when nothing had to change.
bool GenerateText(std::span<const TextLine> lines, Letters& content);
int FindNextMostValidIndex(int index, const Letters& content);

// Into the log, for whoever wonders why a line breaks where it does.
void PrintTextGenerator(const Label& label);
void PrintTextGenerationSettings(const Label& label);
}  // namespace TextLineBreakFormatter
