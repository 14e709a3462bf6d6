#pragma once
// Signed configurations that the server has sent, kept between runs, each by app version, country and region:
// DataServerClient/1.0.0/Flow/CA/Quebec/Flow.json. What is read here may have been changed by anybody: verify it.
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class DataServerClientLocale;

class DataServerClientCache {
 public:
  static constexpr const char* CacheFileExtension = ".json";

  DataServerClientCache(std::string path, const DataServerClientLocale& locale);  // the locale must outlive it

  // None for a key, country or region that is no name for a file: it is served without a copy on disk.
  std::optional<std::string> GetFilePath(std::string_view key) const;
  std::optional<std::string> GetDebugFilePath(std::string_view key) const;  // ".debug.json": what staff may look into

  // What this version keeps of a key, in whatever country and region the game was.
  std::vector<std::string> GetAllFilePaths(std::string_view key) const;
  std::vector<std::string> GetUsedCountryCodes(std::string_view key) const;

  std::string Read(const std::string& key);  // empty if there is none
  void Write(const std::string& key, const std::string& content);
  void Delete(std::string_view key);
  void Delete();  // all

 private:
  std::string FolderOf(std::string_view key) const;              // "" for a key that is no name for a file
  std::vector<std::string> FilesOf(std::string_view key) const;  // "CA/Quebec/Flow.json"
  void DeleteOlderFile(std::string_view key) const;              // of the first versions: DataServerClient/Flow
  std::optional<std::string> PathWithExtension(std::string_view key, std::string_view extension) const;

  const std::string _path;
  const DataServerClientLocale& _locale;
  std::map<std::string, std::string> _cachedConfigurations;  // read or written in this run
};
