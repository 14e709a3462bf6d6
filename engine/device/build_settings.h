#pragma once
// Addresses, keys and fixed texts that belong to a build and not to the source: a file made outside the repository, and
// what the command line says (--set name=value). Their values are never logged.
//
//   # comment
//   configuration_server = https://config.example.org/
#include <map>
#include <string>
#include <string_view>

class BuildSettings {
 public:
  void Load(const std::string& path);  // later values replace earlier ones; throws FormatError naming the line
  void Set(std::string name, std::string value);
  void SetPair(std::string_view pair);  // "name=value"

  std::string Get(std::string_view name, std::string otherwise = {}) const;

 private:
  std::map<std::string, std::string, std::less<>> _values;
};
