#pragma once
// PotionAlchemyUtilities: which potion comes of certain tags, and in which colour.
//
//   if (const auto color = PotionAlchemyUtilities::TryGetOutputColor(tags))
//     PotionAlchemyUtilities::TintParticleSystem(*puff, *color);
#include <optional>
#include <span>

#include "game/alchemy/ingredients/ingredient.h"
#include "game/scene/tags/tag.h"
#include "render/particles/particles.h"

namespace PotionAlchemyUtilities {
constexpr const char* BubblyIdentifier = "Bubbly";

bool IsTagBubbly(const Tag& tag);
bool IsBubbly(const SceneObject& bottle);

// A bubbly potion is of the same ingredient as its plain form. Empty: these make no potion.
Ref<IIngredient> TryGetOutputIngredient(std::span<const Tag> inputTags);
std::optional<ParticleColor> TryGetOutputColor(std::span<const Tag> inputTags);

// It stays as transparent as it is.
void TintParticleSystem(ParticleSystem& particles, ParticleColor color);
}  // namespace PotionAlchemyUtilities
