#include "game/core/project/version_xml_file.h"

#include "data/files.h"
#include "object/error.h"

VersionXmlFile VersionXmlFile::Load(const std::string& path) {
  const std::optional<std::string> text = Files::ReadText(path);
  if (!text) throw FileNotFoundError(path);
  return VersionXmlFile(*text);
}

VersionXmlFile::VersionXmlFile(std::string_view text)
    : _document(LoadXml(text)), _moduleNode(_document.child("module")) {
  if (!_moduleNode) throw FormatError("XML: there is no element \"module\"");
}
