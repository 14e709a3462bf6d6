#pragma once
// Reads authored data as the asset compiler has packed it: assets are named by their number among those held.
#include "assets/asset_format.h"
#include "authored/object_builder.h"

class PackedReader : public ObjectBuilder {
 public:
  PackedReader(const std::string& path, const HeldAssets& held) : ObjectBuilder(path), _held(held) {}

 protected:
  Object* FindAsset(const Node& number, const ReferenceKind& wanted) override;
  std::string AssetKey(const Node& key, const AssetReferenceKind& wanted) override { return std::string(key.Text()); }

 private:
  const HeldAssets& _held;
};

// A number of PackedReader as it stands in the data.
std::string HeldNumber(size_t number);
