/*
 * Decides whether a doll's record can be used: it needs a character id and a stage that fits the
 * active one.
 */
#include "game/characters/character_proxy_data.h"

#include "game/core/services/core_services.h"
#include "game/scene/theatre/theatre_service.h"

bool CharacterProxyData::IsValid() const {
  return ProxyGenericData::IsValid() && CharacterId && !CharacterId->empty() && IsStageGuidValid();
}

bool CharacterProxyData::IsStageGuidValid() const {
  const Ref<ITheatreService> theatre = CoreServices::Get<ITheatreService>();
  const Ref<IStage> stage = theatre ? theatre->ActiveStage() : Ref<IStage>();
  // A guid missing on either side counts as a match; only two different ones refuse.
  return !stage || stage->Guid().empty() || !StageGuid || StageGuid->empty() || *StageGuid == stage->Guid();
}
