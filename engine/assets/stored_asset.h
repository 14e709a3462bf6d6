#pragma once
// What the program knows about the assets of one container, loaded or not.
#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "assets/asset.h"
#include "assets/container.h"

class TypeInfo;
struct AssetReading;
struct StoredBundle;

struct StoredAsset {
  const PackedAsset* Packed;  // in its container's index
  const TypeInfo* Type;       // null: this program has no such type
  StoredBundle* Home;

  Ref<Asset> Loaded;
  std::weak_ptr<AssetReading> Reading;  // while somebody waits for it
};

struct StoredBundle {
  static std::shared_ptr<StoredBundle> Make(ContainerIndex index);

  ContainerIndex Index;
  std::deque<StoredAsset> Assets;
  std::shared_ptr<AssetContainer> File;  // null: not opened yet
  bool IsListed = false;                 // in the catalogue
  std::string Pack, Provider;            // that it is delivered in, and that opens it; mostly empty
};
