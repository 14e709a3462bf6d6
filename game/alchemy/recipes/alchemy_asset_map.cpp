#include "game/alchemy/recipes/alchemy_asset_map.h"

#include "object/type.h"

TYPE(AlchemyAssetMapAsset, "Vantor.Alchemy.Assets.AlchemyAssetMapAsset") {
  type.Base<Asset>();
  type.Field("Entries", &AlchemyAssetMapAsset::_entries);
}

AssetRef<Template> AlchemyAssetMapAsset::Find(const Tag& tag) const {
  const AssetRef<Template>* found = _entries.Find(tag);
  return found ? AssetRef<Template>(found->Text()) : AssetRef<Template>();
}
