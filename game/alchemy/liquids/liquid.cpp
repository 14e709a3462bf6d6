#include "game/alchemy/liquids/liquid.h"

#include "game/alchemy/ingredients/ingredient.h"
#include "game/core/services/core_services.h"

::Color Liquid::Color() const { return Ingredient ? Ingredient->GetColor(ColorKey) : ::Color{1, 0, 1, 1}; }

Liquid Liquid::CreateFromIngredient(Ref<IIngredient> ingredient, std::string colorKey, std::string vfxGuid) {
  return {ingredient, std::move(colorKey), std::move(vfxGuid)};
}

Liquid Liquid::CreateFromIngredientId(const std::string& id, std::string colorKey, std::string vfxGuid) {
  const auto ingredients = CoreServices::Get<IIngredientsService>();
  if (!ingredients) return {};
  return CreateFromIngredient(ingredients->GetIngredient(id), std::move(colorKey), std::move(vfxGuid));
}

void LiquidLayer::SetFillAmount(float amount) { FillAmount = glm::clamp(amount, 0.0f, 1.0f); }
