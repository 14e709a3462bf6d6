/*
 * Keeps signed configuration texts in a map for this run and in files for later ones. FolderOf and
 * PathWithExtension build the path of a current file from the app version, the key and whatever
 * country and region the locale gives at that moment, so the same key leads to another file once
 * the locale changes. Read looks in the map before the disk, and Write fills the map before it
 * tries the disk. A path that cannot be built comes back as none, and the callers then leave the
 * disk alone.
 */
#include "game/persistence/data_server/data_server_client_cache.h"

#include <filesystem>

#include "data/files.h"
#include "device/host.h"
#include "game/core/services/core_services.h"
#include "game/core/services/zezozeda.h"
#include "game/persistence/data_server/data_server_client_locale.h"
#include "game/platform/hardware/hardware_service.h"
#include "object/bytes.h"
#include "object/error.h"
#include "object/guard.h"

namespace {
constexpr const char *CacheTag = "DataServerClientCache", *DebugExtension = ".debug.json";
constexpr int64_t MinRequiredDiskSpace = 5;  // MB
constexpr int64_t Megabyte = 1 << 20;

bool IsFileName(std::string_view part) {
  constexpr size_t Longest = 200;  // with room for the ending
  // The view is given its length of 3 because the last character of the set is a NUL, at which a
  // view of the plain literal would end. Without the separators and the two dot names, a part
  // cannot lead out of its folder.
  return !part.empty() && part != "." && part != ".." && part.size() <= Longest &&
         part.find_first_of(std::string_view("/\\\0", 3)) == part.npos;
}
}  // namespace

DataServerClientCache::DataServerClientCache(std::string path, const DataServerClientLocale& locale)
    : _path(std::move(path)), _locale(locale) {
  if (_path.empty()) throw ArgumentError("path", "Path cannot be null/empty.");
  std::error_code error;
  std::filesystem::create_directories(_path, error);
  // A folder that cannot be made is only logged, and the cache is constructed all the same.
  if (!error) return;
  std::string message = "Could not create new directory.";
  // The division drops the fraction, so 5.9 MB free counts as 5 and is still reported as low
  // space.
  if (const int64_t megabytes = AvailableFreeSpace() / Megabyte; megabytes <= MinRequiredDiskSpace)
    message = Format("{0} Available disk space: {1} MB.", message, megabytes);
  Zezozeda::LogError(CacheTag, message);
}

std::optional<std::string> DataServerClientCache::PathWithExtension(std::string_view key,
                                                                    std::string_view extension) const {
  const std::string folder = FolderOf(key), country = _locale.CountryCode(), region = _locale.RegionCode();
  if (folder.empty() || !IsFileName(country) || !IsFileName(region)) return std::nullopt;
  // The folder bears the whole key, the file only what stands before its last dot: "Flow.v2" gives
  // ".../Flow.v2/CA/Quebec/Flow.json". A key without a dot is used whole, because substr takes
  // npos as "to the end".
  return Format("{0}/{1}/{2}/{3}{4}", folder, country, region, key.substr(0, key.rfind('.')), extension);
}

std::optional<std::string> DataServerClientCache::GetFilePath(std::string_view key) const {
  return PathWithExtension(key, CacheFileExtension);
}

std::optional<std::string> DataServerClientCache::GetDebugFilePath(std::string_view key) const {
  return PathWithExtension(key, DebugExtension);
}

std::string DataServerClientCache::FolderOf(std::string_view key) const {
  const std::string version = Host::Current().Device->AppVersion();
  return IsFileName(key) && IsFileName(version) ? Format("{0}/{1}/{2}", _path, version, key) : std::string();
}

std::vector<std::string> DataServerClientCache::FilesOf(std::string_view key) const {
  const std::string folder = FolderOf(key);
  std::vector<std::string> files = folder.empty() ? std::vector<std::string>() : Files::List(folder, true);
  // Debug files also end in ".json", so they need a test of their own. A file without a "/" lies
  // directly in the key's folder and belongs to no country.
  std::erase_if(files, [](const std::string& file) {
    return !file.ends_with(CacheFileExtension) || file.ends_with(DebugExtension) || file.find('/') == file.npos;
  });
  return files;
}

std::vector<std::string> DataServerClientCache::GetAllFilePaths(std::string_view key) const {
  std::vector<std::string> paths = FilesOf(key);
  for (std::string& path : paths) path = FolderOf(key) + "/" + path;
  return paths;
}

std::vector<std::string> DataServerClientCache::GetUsedCountryCodes(std::string_view key) const {
  std::vector<std::string> codes;
  // Only neighbours are compared, so a country appears once as long as its files follow each
  // other: CA/Ontario, CA/Quebec, US/Texas gives CA, US.
  for (const std::string& file : FilesOf(key))
    if (std::string code = file.substr(0, file.find('/')); codes.empty() || codes.back() != code)
      codes.push_back(std::move(code));
  return codes;
}

void DataServerClientCache::DeleteOlderFile(std::string_view key) const {
  const std::string path = IsFileName(key) ? Format("{0}/{1}", _path, key) : std::string();
  std::error_code none;
  // Today the same place may hold a folder, which must stay, so only a regular file is removed. An
  // empty path is no regular file either.
  if (std::filesystem::is_regular_file(path, none)) Files::DeleteAsync(path);
}

std::string DataServerClientCache::Read(const std::string& key) {
  // The map goes by key alone, without country or region.
  if (const auto known = _cachedConfigurations.find(key); known != _cachedConfigurations.end()) return known->second;
  const std::optional<std::string> path = GetFilePath(key);
  if (!path) return {};
  try {
    const std::optional<std::string> text = Files::ReadText(*path);
    // A missing file is not remembered, so the next Read looks at the disk again.
    return text ? _cachedConfigurations[key] = *text : std::string();
  } catch (const IoError& error) {
    Zezozeda::LogErrorFormat(CacheTag, "Unable to read config from disk: {0}", error.what());
    return {};
  }
}

void DataServerClientCache::Write(const std::string& key, const std::string& content) {
  // The map comes first: the content is then available in this run even if it has no path or the
  // disk is too full.
  _cachedConfigurations[key] = content;
  const std::optional<std::string> path = GetFilePath(key);
  if (!path || int64_t(content.size()) >= AvailableFreeSpace()) return;
  // This waits until the new file is sure to be attempted; after the early return above, the older
  // file stays.
  DeleteOlderFile(key);
  // The bytes are copied because the write may still be running when the caller's string is gone.
  const ByteView bytes = AsBytes(content);
  Files::WriteAsync(*path, Bytes(bytes.begin(), bytes.end()));  // if that fails, the next run asks again
}

// Aims at the file for the present version, country and region; those of other places stay.
void DataServerClientCache::Delete(std::string_view key) {
  const std::optional<std::string> path = GetFilePath(key);
  if (!path) return Zezozeda::LogErrorFormat(CacheTag, "Unable to delete config from disk. Key: {0}", key);
  DeleteOlderFile(key);
  try {
    if (Files::Exists(*path)) Files::Delete(*path);
  } catch (const IoError& error) {
    Zezozeda::LogErrorFormat(CacheTag, "Unable to delete config from disk: {0}", error.what());
  }
}

void DataServerClientCache::Delete() {
  Guarded({}, [this] { Files::Delete(_path); });
}
