#pragma once
// Dates as counts, durations in months, addresses from parts, XML as a plain tree.
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "net/url.h"
#include "object/date_time.h"

namespace pugi {
class xml_node;
}

// Counted from the start of 1970. A RangeError outside the years 1 to 9999.
DateTime FromUnixTimeInSeconds(int64_t seconds);
DateTime FromUnixTimeInMilliseconds(int64_t milliseconds);
int64_t ToUnixTime(DateTime moment);  // whole seconds, towards zero

int GetTotalMonths(double seconds);  // whole ones, of an average length
int GetTotalYears(double seconds);

// Each part as a browser would follow it from the address so far; FormatError for one that leads nowhere.
Url Combine(Url start, std::initializer_list<std::string_view> relativePaths);

struct XmlElement {
  std::string Tag;
  std::vector<std::pair<std::string, std::string>> Attributes;
  std::vector<XmlElement> Children;
  std::string Text;  // of its last piece of text
};
XmlElement ToXmlElement(const pugi::xml_node& element);
