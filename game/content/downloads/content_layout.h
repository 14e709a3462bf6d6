#pragma once
// Where content lies, by two tables that the server may change: what is wanted leads to a key, the key to a path.
//
//   DLCStructure   { "Parcels": { "Film": "PARCEL_FILM" } }
//   DLCPaths       { "PARCEL_FILM": "parcel_film.bundle" }
//
//   FileManager::Load();
//   FileManager::GetPath("Parcels.Film")                     // "parcel_film.bundle"; "" if a table has no entry
#include <map>
#include <vector>

#include "game/persistence/configurations/dynamic_configuration.h"

class ContentTable : public FilterableConfiguration {
 public:
  std::string Find(const std::string& key) const;  // "" if it is missing
  bool ContainsKey(const std::string& key) const { return ConfigurationContent.contains(key); }
  std::vector<std::string> Keys() const;  // in ascending order

 protected:
  std::map<std::string, std::string> ConfigurationContent;
};

class PathsConfiguration : public ContentTable {
 public:
  std::string Key() const override { return "DLCPaths"; }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
};

class StructureConfiguration : public ContentTable {
 public:
  std::string Key() const override { return "DLCStructure"; }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override;
};

namespace FileManager {
void Load();
std::vector<std::string> GetContentKeys();  // that lead to a path key
std::string GetPath(const std::string& contentKey);
}  // namespace FileManager
