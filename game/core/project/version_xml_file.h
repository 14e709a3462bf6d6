#pragma once
// What a module says of itself, for the build, which makes "Metadata/ProjectMetadata" of all of them:
//
//   <module name="com.vantor.ratings" sdk_version="" version="1.0.0" />
#include <string>
#include <string_view>

#include "data/xml.h"

class VersionXmlFile {
 public:
  static VersionXmlFile Load(const std::string& path);  // throws FileNotFoundError
  explicit VersionXmlFile(std::string_view text);       // throws FormatError, also if it tells of no module

  // "" for what it does not say; what it does not say cannot be set.
  std::string Name() const { return _moduleNode.attribute("name").value(); }
  std::string SdkVersion() const { return _moduleNode.attribute("sdk_version").value(); }
  std::string Version() const { return _moduleNode.attribute("version").value(); }
  void SetName(const std::string& name) { _moduleNode.attribute("name") = name.c_str(); }
  void SetSdkVersion(const std::string& version) { _moduleNode.attribute("sdk_version") = version.c_str(); }
  void SetVersion(const std::string& version) { _moduleNode.attribute("version") = version.c_str(); }

 private:
  pugi::xml_document _document;
  pugi::xml_node _moduleNode;
};
