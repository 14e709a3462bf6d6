#pragma once
// The lines "name = value" of a file outside the repository; those that begin with # are comments.
#include <string>
#include <vector>

struct SettingsLine {
  std::string Place, Name, Value;  // Place: "file:3"
};
std::vector<SettingsLine> ReadSettingsFile(const std::string& path);  // throws FormatError naming the line
