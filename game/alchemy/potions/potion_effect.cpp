#include "game/alchemy/potions/potion_effect.h"

#include "assets/template.h"
#include "game/scene/triggers/reactable_events.h"
#include "object/type.h"

TYPE(OneShotType, "Vantor.VIX.Potions.OneShotType") {
  type.Member("Yuck", OneShotType::Yuck);
  type.Member("HoldOrb", OneShotType::HoldOrb);
  type.Member("SoCute", OneShotType::SoCute);
  type.Member("Surprised", OneShotType::Surprised);
  type.Member("Cheering", OneShotType::Cheering);
  type.Member("Shivering", OneShotType::Shivering);
  type.Member("Laughing", OneShotType::Laughing);
  type.Member("IdleBreak", OneShotType::IdleBreak);
  type.Member("Spicy", OneShotType::Spicy);
  type.Member("Levitate", OneShotType::Levitate);
  type.Member("Talking", OneShotType::Talking);
  type.Member("Yummy", OneShotType::Yummy);
}
TYPE(PotionEffect::Vfx, "Vantor.VIX.Potions.PotionEffect.Vfx") {
  type.Field("VfxReference", &PotionEffect::Vfx::VfxReference);
  type.Field("ParentBone", &PotionEffect::Vfx::ParentBone);
  type.Field("IsBoundToCharacterState", &PotionEffect::Vfx::IsBoundToCharacterState);
}
TYPE(PotionEffect, "Vantor.VIX.Potions.PotionEffect") {
  type.Field("MinDuration", &PotionEffect::_minDuration).NonNegative();
  type.Field("OneShotAnimation", &PotionEffect::_oneShotAnimation);
  type.Field("Reaction", &PotionEffect::_reaction);
  type.Field("Vfx", &PotionEffect::_vfx);
  type.Field("CustomEffect", &PotionEffect::_customEffect);
}
