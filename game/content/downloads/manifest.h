#pragma once
// Manifest: a list of files with their hashes. "Manifest.json" is the server's; "Local.json" says which of them this
// device has asked for.
//
//   { "Bundles/Linux/film.bundle": {
//       "date": "2026-05-01", "exists": "True", "hash": "9e107d9d372bb6826bd81d3542a419d6" } }
#include <map>
#include <string>
#include <string_view>

struct ManifestData {
  std::string Hash, Date;    // MD5 in small letters; the server's own way to write a date
  bool Downloading = false;  // it was asked for, and has not come
  bool Exists = false;       // it stands there, perhaps in an older version
};

struct Manifest {
  std::map<std::string, ManifestData, std::less<>> Files;

  // Any thread. What is no JSON object lists nothing; entries that cannot be right, or that name what no server may
  // touch, are left out alone.
  static Manifest FromJson(std::string_view json);
  std::string ToJson() const;

  const ManifestData* Find(std::string_view path) const;  // null: it is not listed
  std::string GetHash(std::string_view path) const;       // "" if it is not
};
