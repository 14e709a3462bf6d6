#include "game/dollhouse/dollhouse.h"

#include "game/core/services/core_services.h"
#include "object/type.h"

void Dollhouse::OnWake() {
  CoreServices::Set<IRegistryService>(_registry);
  CoreServices::Set<IStageContextService>(_stageContexts);
}

TYPE(Dollhouse, "Vantor.VIX.Dollhouse") { type.Base<Component>(); }
