#pragma once
// PotionTags: by which the cook book knows the magical ingredients. They stand in PotionIngredientData alone, never on
// things: else a mushroom let go over an artichoke would make a potion in the air.
#include "game/scene/tags/tag.h"

TAG_SET(PotionTags, ArtichokePotionIngredient, CrystalPotionIngredient, FeatherPotionIngredient,
        LavenderPotionIngredient, MandrakeRootPotionIngredient, MushroomPotionIngredient, CauldronChunk);
