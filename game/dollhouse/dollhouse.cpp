#include "game/dollhouse/dollhouse.h"

#include "game/core/services/core_services.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/input/input_service.h"
#include "object/type.h"

// The services go with this component's memory, a frame after its end: whoever ends with the floor still finds them.
void Dollhouse::OnWake() {
  CoreServices::Set<IRegistryService>(_registry);
  CoreServices::Set<DollhouseService>(_spawning);
  CoreServices::Set<IUIService>(_ui);
  CoreServices::Set<IStageContextService>(_stageContexts);
  if (const auto screens = CoreServices::Get<ILoadingScreensService>()) {
    screens->LoadingScreenShowStarted.Add(this, &Dollhouse::Lock);
    screens->LoadingScreenHidden.Add(this, &Dollhouse::Unlock);
  }
}

void Dollhouse::OnDestroyed() { Unlock(); }

void Dollhouse::Lock() {
  if (const auto input = CoreServices::Get<InputService>()) input->SetInputEnabled(false, "Dollhouse", true);
}

void Dollhouse::Unlock() {
  if (const auto input = CoreServices::Get<InputService>()) input->SetInputEnabled(true, "Dollhouse", true);
}

TYPE(Dollhouse, "Vantor.VIX.Dollhouse") { type.Base<Component>(); }
