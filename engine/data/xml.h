#pragma once
// XML through pugixml itself, loaded our way.
#include <pugixml.hpp>
#include <string>
#include <string_view>

pugi::xml_document LoadXml(std::string_view text);  // keeps texts of blanks; throws FormatError
std::string InnerText(pugi::xml_node element);      // all texts below it, joined
