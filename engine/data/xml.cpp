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

// The library walks without recursion: a reply may be nested deeper than the stack is.
std::string InnerText(pugi::xml_node element) {
  struct Gatherer : pugi::xml_tree_walker {
    std::string Text;
    bool for_each(pugi::xml_node& node) override {
      if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) Text += node.value();
      return true;
    }
  } gatherer;
  element.traverse(gatherer);
  return std::move(gatherer.Text);
}
