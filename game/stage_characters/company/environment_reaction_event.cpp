#include "game/stage_characters/company/environment_reaction_event.h"

#include <algorithm>
#include <optional>

#include "object/random.h"
#include "object/type.h"

using CharacterReactions::ReactionType;

TYPE(ReactionType, "Vantor.VIX.Characters.Reactions.CharacterReactions.ReactionType") {
  type.Member("Approving", ReactionType::Approving);
  type.Member("Hungry", ReactionType::Hungry);
  type.Member("SoCute", ReactionType::SoCute);
  type.Member("Surprised", ReactionType::Surprised);
  type.Member("Cheering", ReactionType::Cheering);
  type.Member("Shivering", ReactionType::Shivering);
  type.Member("Laughing", ReactionType::Laughing);
}
TYPE(EnvironmentReactionEvent, "Vantor.VIX.Characters.ReactableEvents.EnvironmentReactionEvent") {
  type.Base<ScriptableReactableEvent>();
  type.Field("CharacterAnimation", &EnvironmentReactionEvent::_characterAnimation);
  type.Field("CharacterState", &EnvironmentReactionEvent::_characterState);
  type.Field("Radius", &EnvironmentReactionEvent::_radius).NonNegative();
  type.Field("ReactionTypePool", &EnvironmentReactionEvent::_reactionTypePool);
}

namespace {
std::vector<ReactionType> s_currentReactionTypePool;
std::optional<ReactionType> s_currentDefaultReaction;
}  // namespace

void CharacterReactions::SetReactionPool(const std::vector<ReactionType>& pool) {
  s_currentReactionTypePool = pool;
  s_currentDefaultReaction = pool.empty() ? std::nullopt : std::optional(pool.front());
}

bool CharacterReactions::IsReactionAvailable() { return s_currentDefaultReaction.has_value(); }

ReactionType CharacterReactions::Get() {
  std::vector<ReactionType>& pool = s_currentReactionTypePool;
  if (pool.empty()) return s_currentDefaultReaction.value_or(ReactionType::Approving);
  const auto drawn = pool.begin() + Random::Range(0, int(pool.size()));
  const ReactionType reaction = *drawn;
  pool.erase(drawn);
  return reaction;
}

void CharacterReactions::Release(ReactionType taken) {
  if (std::ranges::count(s_currentReactionTypePool, taken) == 0) s_currentReactionTypePool.push_back(taken);
}

void EnvironmentReactionEvent::SendEvent(Vec3 position, const std::vector<Ref<SceneObject>>& exceptions) {
  CharacterReactions::SetReactionPool(_reactionTypePool);
  EventPosition = position;
  ReactableEvents::SendEvent(*this, _radius, exceptions);
}
