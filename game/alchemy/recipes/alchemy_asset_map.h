#pragma once
// AlchemyAssetMapAsset: what a recipe's result looks like, by the tag that it bears. The build makes it of the cook
// book.
//
//   { "type": "AlchemyAssetMapAsset", "Entries": [["TomatoSliced", "props/food/tomato_sliced"], ...] }
#include "assets/asset_ref.h"
#include "assets/template.h"
#include "game/core/values/dictionaries.h"
#include "game/scene/tags/tag.h"
#include "object/described.h"

class AlchemyAssetMapAsset : public Asset {
  DESCRIBED;

 public:
  AssetRef<Template> Find(const Tag& tag) const;  // a reference of its own; empty: there is none

 private:
  EditableSerializableDictionary<Tag, AssetRef<Template>> _entries;
};
