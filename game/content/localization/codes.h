#pragma once
// The standards' codes for languages, regions and scripts. Each has a number, its place in its list from 1; 0 is none.
#include <string_view>
#include <vector>

enum class CodeList {
  LanguageAlpha2,
  LanguageAlpha3B,
  LanguageAlpha3T,
  RegionAlpha2,
  RegionAlpha3,
  RegionNumeric,
  ScriptAlpha4
};

namespace Codes {
const std::vector<std::string_view>& All(CodeList list);
int Find(CodeList list, std::string_view name);  // in any letter case; 0 if there is none
std::string_view Name(CodeList list, int number);
}  // namespace Codes
