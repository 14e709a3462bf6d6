#include "game/alchemy/potions/potion_alchemy.h"

#include <algorithm>

#include "game/alchemy/potions/potion_data.h"
#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combination.h"
#include "game/core/services/core_services.h"
#include "game/scene/tags/scene_object_tags.h"

bool PotionAlchemyUtilities::IsTagBubbly(const Tag& tag) {
  return tag.Value().find(BubblyIdentifier) != std::string::npos;
}

bool PotionAlchemyUtilities::IsBubbly(const SceneObject& bottle) {
  const auto tags = bottle.GetComponent<SceneObjectTags>();
  return tags && std::ranges::any_of(tags->Tags(), IsTagBubbly);
}

Ref<IIngredient> PotionAlchemyUtilities::TryGetOutputIngredient(std::span<const Tag> inputTags) {
  const auto alchemy = CoreServices::Get<IAlchemyService>();
  const Combination* recipe = alchemy ? alchemy->TryGetCombination(inputTags) : nullptr;
  if (!recipe || !recipe->Output || recipe->Output->empty()) return {};
  std::string id = recipe->Output->front().Value();
  for (size_t at; (at = id.find(BubblyIdentifier)) != std::string::npos;)
    id.erase(at, std::string_view(BubblyIdentifier).size());
  return IngredientNamed(id);
}

std::optional<ParticleColor> PotionAlchemyUtilities::TryGetOutputColor(std::span<const Tag> inputTags) {
  const Ref<IIngredient> potion = TryGetOutputIngredient(inputTags);
  const auto data = potion ? potion->GetData<PotionIngredientData>() : nullptr;
  return data ? std::optional(data->Color()) : std::nullopt;
}

void PotionAlchemyUtilities::TintParticleSystem(ParticleSystem& particles, ParticleColor color) {
  const float alpha = particles.StartColor.At(0, 0).A;
  color.A.A = color.B.A = alpha;
  color.First.Alphas = color.Second.Alphas = {{0, alpha}};
  particles.StartColor = std::move(color);
}
