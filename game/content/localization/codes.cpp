#include "game/content/localization/codes.h"

#include <algorithm>

namespace Codes {
namespace {
bool IsSame(std::string_view code, std::string_view name) {
  return std::equal(code.begin(), code.end(), name.begin(), name.end(),
                    [](char a, char b) { return a == (b >= 'a' && b <= 'z' ? b - 32 : b); });
}
}  // namespace

int Find(CodeList list, std::string_view name) {
  const std::vector<std::string_view>& all = All(list);
  const auto found = std::find_if(all.begin(), all.end(), [&](std::string_view code) { return IsSame(code, name); });
  return found == all.end() ? 0 : int(found - all.begin()) + 1;
}

std::string_view Name(CodeList list, int number) {
  const std::vector<std::string_view>& all = All(list);
  return number > 0 && size_t(number) <= all.size() ? all[size_t(number) - 1] : std::string_view();
}
}  // namespace Codes
