#include "game/alchemy/potions/potion_data.h"

#include "game/alchemy/potions/potion_tags.h"  // declared for data
#include "game/audio_video/sounds/audio_asset.h"
#include "object/type.h"

TYPE(PotionIngredientData::MagicalIngredientData, "Vantor.VIX.Potions.PotionIngredientData.MagicalIngredientData") {
  type.Field("Model", &PotionIngredientData::MagicalIngredientData::Model);
  type.Field("Tag", &PotionIngredientData::MagicalIngredientData::Tag);
  type.Field("Texture", &PotionIngredientData::MagicalIngredientData::Texture);
  type.Field("PotionCombineAudio", &PotionIngredientData::MagicalIngredientData::PotionCombineAudio);
}
TYPE(PotionIngredientData::PotionData, "Vantor.VIX.Potions.PotionIngredientData.PotionData") {
  type.Field("Effect", &PotionIngredientData::PotionData::Effect);
}
TYPE(PotionIngredientData, "Vantor.VIX.Potions.PotionIngredientData") {
  type.Base<IngredientDataAsset>();
  type.Field("Color", &PotionIngredientData::_color);
  type.Field("ColorOverrides", &PotionIngredientData::_colorOverrides);
  type.Field("MagicalIngredientData", &PotionIngredientData::_magicalIngredientData);
  type.Field("PotionData", &PotionIngredientData::_potionData);
}

const ParticleColor& PotionIngredientData::GetGradient(const std::string& key) const {
  const ParticleColor* own = _colorOverrides.Find(key);
  return own ? *own : _color;
}
