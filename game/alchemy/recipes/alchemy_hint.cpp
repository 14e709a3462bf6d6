#include "game/alchemy/recipes/alchemy_hint.h"

#include "game/alchemy/recipes/alchemy_service.h"
#include "game/alchemy/recipes/combinable_behaviour.h"
#include "game/core/services/core_services.h"
#include "object/type.h"

TYPE(AlchemyHint, "Vantor.VIX.Alchemy.AlchemyHint") {
  type.Base<UIHint>();
  type.Field("CombinableBehaviour", &AlchemyHint::_combinableBehaviour);
}

bool AlchemyHint::IsCompatible(const SceneObject& held) {
  const auto other = held.GetComponent<CombinableBehaviour>();
  const auto alchemy = CoreServices::Get<IAlchemyService>();
  if (!other || !alchemy || !_combinableBehaviour || !_combinableBehaviour->IsOffered()) return false;
  _combinedTags = _combinableBehaviour->Tags();
  _combinedTags.insert(_combinedTags.end(), other->Tags().begin(), other->Tags().end());
  return alchemy->TryGetCombination(_combinedTags);
}
