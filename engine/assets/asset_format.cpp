#include "assets/asset_format.h"

#include <map>
#include <typeindex>

#include "assets/packed_reader.h"
#include "object/type_info.h"

namespace {
auto& Formats() {
  static std::map<std::type_index, AssetFormat::Read> formats;
  return formats;
}

// Assets with described fields, as Node::Pack wrote them.
FillAsset ReadDescribed(PackedData& data) {
  return [path = data.Path, node = std::make_shared<Node>(Node::Unpack(data.Content))](
             Asset& asset, const HeldAssets& held) { PackedReader(path, held).ReadAsset(*node, asset); };
}
}  // namespace

AssetFormat::AssetFormat(const std::type_info& type, Read read) { Formats().emplace(type, std::move(read)); }

const AssetFormat::Read& AssetFormat::Of(const TypeInfo& type) {
  static const Read s_described = &ReadDescribed;
  const auto known = Formats().find(type.Kind()->Type);
  return known == Formats().end() ? s_described : known->second;
}

bool AssetFormat::IsDescribed(const TypeInfo& type) { return !Formats().count(type.Kind()->Type); }
