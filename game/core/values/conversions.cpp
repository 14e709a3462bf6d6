#include "game/core/values/conversions.h"

#include "data/xml.h"
#include "object/error.h"

namespace {
constexpr double SecondsPerDay = 86400;
constexpr double DaysPerMonth = 30.436875f, DaysPerYear = 365.2425f;  // rounded to floats, as ages were always counted
}  // namespace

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
