#include "game/alchemy/ingredients/ingredient.h"

#include <algorithm>

#include "object/type.h"

TYPE(IngredientDataAsset, "Vantor.VIX.Ingredients.IngredientDataAsset") { type.Base<Asset>(); }
TYPE(IngredientAsset, "Vantor.VIX.Ingredients.IngredientAsset") {
  type.Base<Asset>();
  type.Field("ID", &IngredientAsset::_id);
  type.Field("DefaultColor", &IngredientAsset::_defaultColor);
  type.Field("ColorOverrides", &IngredientAsset::_colorOverrides);
  type.Field("IngredientTags", &IngredientAsset::_ingredientTags);
  type.Field("IngredientDatas", &IngredientAsset::_ingredientDatas);
}
TYPE(ChunkIngredientData::TaggedChunk, "Vantor.VIX.Ingredients.ChunkIngredientData.TaggedChunk") {
  type.Field("Tag", &ChunkIngredientData::TaggedChunk::Tag);
  type.Field("AssetReference", &ChunkIngredientData::TaggedChunk::AssetReference);
}
TYPE(ChunkIngredientData, "Vantor.VIX.Ingredients.ChunkIngredientData") {
  type.Base<IngredientDataAsset>();
  type.Field("ChunkAssetReference", &ChunkIngredientData::_chunkAssetReference);
  type.Field("ChunkAssetReferencesByTag", &ChunkIngredientData::_chunkAssetReferencesByTag);
}
TYPE(WholeIngredientData, "Vantor.VIX.Ingredients.WholeIngredientData") {
  type.Base<IngredientDataAsset>();
  type.Field("WholeAssetReference", &WholeIngredientData::_wholeAssetReference);
}

Color IngredientAsset::GetColor(const std::string& purpose) const {
  const Color* own = _colorOverrides.Find(purpose);
  return own ? *own : _defaultColor;
}

AssetRef<Template> ChunkIngredientData::GetChunkAsset(const Tag& place) const {
  const auto own = std::ranges::find(_chunkAssetReferencesByTag, place, &TaggedChunk::Tag);
  return own == _chunkAssetReferencesByTag.end() ? _chunkAssetReference : own->AssetReference;
}
