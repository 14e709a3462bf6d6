#include "game/core/values/conversions.h"

#include "data/xml.h"
#include "object/error.h"

namespace {
constexpr double SecondsPerDay = 86400;
constexpr double DaysPerMonth = 30.436875f, DaysPerYear = 365.2425f;  // rounded to floats, as ages were always counted
constexpr int64_t UnixEpoch = 719'162 * DateTime::TicksPerDay, EndOfTime = 3'652'059 * DateTime::TicksPerDay;

DateTime AfterEpoch(int64_t count, int64_t ticksEach, const char* name) {
  if (count < -UnixEpoch / ticksEach || count >= (EndOfTime - UnixEpoch) / ticksEach) throw RangeError(name);
  return {UnixEpoch + count * ticksEach};
}
}  // namespace

DateTime FromUnixTimeInSeconds(int64_t seconds) { return AfterEpoch(seconds, DateTime::TicksPerSecond, "seconds"); }
DateTime FromUnixTimeInMilliseconds(int64_t milliseconds) {
  return AfterEpoch(milliseconds, DateTime::TicksPerSecond / 1000, "milliseconds");
}
int64_t ToUnixTime(DateTime moment) { return (moment.Ticks - UnixEpoch) / DateTime::TicksPerSecond; }

int GetTotalMonths(double seconds) { return int(seconds / SecondsPerDay / DaysPerMonth); }
int GetTotalYears(double seconds) { return int(seconds / SecondsPerDay / DaysPerYear); }

Url Combine(Url start, std::initializer_list<std::string_view> relativePaths) {
  for (const std::string_view path : relativePaths) {
    std::optional<Url> next = start.Resolve(path);
    if (!next) throw FormatError("No address: " + std::string(path));
    start = std::move(*next);
  }
  return start;
}

XmlElement ToXmlElement(const pugi::xml_node& element) {
  if (element.type() != pugi::node_element) throw ArgumentError("self", "Only an element can be converted");
  XmlElement converted{element.name(), {}, {}, {}};
  for (const pugi::xml_attribute& attribute : element.attributes())
    converted.Attributes.emplace_back(attribute.name(), attribute.value());
  for (const pugi::xml_node& child : element.children()) {
    if (child.type() == pugi::node_element) converted.Children.push_back(ToXmlElement(child));
    if (child.type() == pugi::node_pcdata) converted.Text = child.value();
  }
  return converted;
}
