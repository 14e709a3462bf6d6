#include "data/xml.h"

#include "object/error.h"

pugi::xml_document LoadXml(std::string_view text) {
  pugi::xml_document document;
  const pugi::xml_parse_result result =
      document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_ws_pcdata, pugi::encoding_utf8);
  if (!result)
    throw FormatError("XML: " + std::string(result.description()) + " (at byte " + std::to_string(result.offset) + ")");
  return document;
}

std::string InnerText(pugi::xml_node element) {
  std::string text;
  for (pugi::xml_node child : element.children()) {
    if (child.type() == pugi::node_pcdata || child.type() == pugi::node_cdata)
      text += child.value();
    else
      text += InnerText(child);
  }
  return text;
}
