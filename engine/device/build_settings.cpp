#include "device/build_settings.h"

#include "data/files.h"
#include "device/settings_file.h"
#include "object/error.h"

namespace {
std::string_view Trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(" \t\r"), last = text.find_last_not_of(" \t\r");
  return first == text.npos ? std::string_view() : text.substr(first, last - first + 1);
}
}  // namespace

std::vector<SettingsLine> ReadSettingsFile(const std::string& path) {
  const auto text = Files::ReadText(path);
  if (!text) throw FileNotFoundError("No settings file " + path);
  std::vector<SettingsLine> lines;
  int number = 0;
  for (size_t start = 0; start < text->size();) {
    const size_t end = std::min(text->find('\n', start), text->size());
    const std::string_view line = Trimmed(std::string_view(*text).substr(start, end - start));
    start = end + 1;
    ++number;
    if (line.empty() || line.front() == '#') continue;
    const std::string place = path + ":" + std::to_string(number);
    const size_t sign = line.find('=');
    if (sign == line.npos || sign == 0) throw FormatError(place + ": expected name = value");
    lines.push_back({place, std::string(Trimmed(line.substr(0, sign))), std::string(Trimmed(line.substr(sign + 1)))});
  }
  return lines;
}

void BuildSettings::Load(const std::string& path) {
  for (const SettingsLine& line : ReadSettingsFile(path)) Set(line.Name, line.Value);
}

void BuildSettings::Set(std::string name, std::string value) { _values[std::move(name)] = std::move(value); }

void BuildSettings::SetPair(std::string_view pair) {
  const size_t sign = pair.find('=');
  const std::string_view name = Trimmed(pair.substr(0, sign));
  if (sign == pair.npos || name.empty()) throw ArgumentError("pair", "Expected name=value");
  Set(std::string(name), std::string(Trimmed(pair.substr(sign + 1))));
}

std::string BuildSettings::Get(std::string_view name, std::string otherwise) const {
  const auto found = _values.find(name);
  return found == _values.end() ? std::move(otherwise) : found->second;
}
