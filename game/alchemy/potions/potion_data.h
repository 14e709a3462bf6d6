#pragma once
// PotionIngredientData: what an ingredient means to potions: its colours, what it looks like in a bottle, and, if it is
// a potion itself, what that does to the doll that drinks it.
#include <string>

#include "game/alchemy/ingredients/ingredient.h"
#include "game/alchemy/potions/potion_effect.h"
#include "game/core/values/dictionaries.h"
#include "render/particles/particles.h"
#include "render/texture.h"

class AudioAsset;

class PotionIngredientData : public IngredientDataAsset {
  DESCRIBED;

 public:
  struct MagicalIngredientData {
    AssetRef<Template> Model;     // stands in the bottle
    ::Tag Tag;                    // by which recipes know it
    AssetRef<::Texture> Texture;  // of the bottle's bubbles
    Handle<AudioAsset> PotionCombineAudio;
  };
  struct PotionData {
    PotionEffect Effect;
  };

  const ParticleColor& Color() const { return _color; }
  const ParticleColor& GetGradient(const std::string& key) const;  // without one of its own, its colour
  const AssetRef<Template>& Model() const { return _magicalIngredientData.Model; }
  const Tag& MagicalIngredientTag() const { return _magicalIngredientData.Tag; }
  const AssetRef<::Texture>& Texture() const { return _magicalIngredientData.Texture; }
  const Handle<AudioAsset>& PotionCombineAudio() const { return _magicalIngredientData.PotionCombineAudio; }
  const PotionEffect& Effect() const { return _potionData.Effect; }

 private:
  ParticleColor _color = ParticleColor::Of({1, 1, 1, 1});
  StringDictionary<ParticleColor> _colorOverrides;
  MagicalIngredientData _magicalIngredientData;
  PotionData _potionData;
};
