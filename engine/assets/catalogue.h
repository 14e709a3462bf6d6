#pragma once
// The catalogue: which assets exist, and in which bundle each lies. The asset compiler writes it beside the bundles; a
// program whose types are described differently refuses it.
#include <map>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "assets/stored_asset.h"
#include "assets/wanted_asset.h"

struct ListedBundle {
  ContainerIndex Index;
  std::string Pack, Provider;  // see StoredBundle
};

class Catalogue {
 public:
  static Catalogue* Get();  // opened by the first call; null: there is none

  // By GUID in either spelling, or by path. Of several with that key, the first of the wanted type.
  StoredAsset* Find(std::string_view key, const WantedAsset& wanted) const;
  StoredAsset* Find(const AssetIdentity& identity) const;
  std::span<StoredAsset* const> FindEach(std::string_view key) const;
  // In the folder and below, in ordinal order of their paths.
  std::vector<StoredAsset*> FindAll(std::string_view folder, const WantedAsset& wanted) const;

  const std::vector<std::string>& Scenes() const { return _scenes; }  // paths, by build index
  // The one with these contents, whatever file they were found in; null if it is not listed.
  std::shared_ptr<StoredBundle> BundleLike(const ContainerIndex& index) const;

  static void Write(const std::string& folder, const std::vector<ListedBundle>& bundles,
                    const std::vector<std::string>& scenes);
  static constexpr const char* FileName = "catalogue";

 private:
  explicit Catalogue(const std::string& folder);

  std::vector<std::shared_ptr<StoredBundle>> _bundles;
  std::vector<StoredAsset*> _byPath, _byId;  // sorted; a file's main asset stands before others with the same key
  std::vector<std::string> _scenes;
};

// By full name: changes with the type's fields, methods and members.
std::map<std::string, std::string> TypeStamps();
