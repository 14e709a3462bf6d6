#include "game/dollhouse/dollhouse.h"

#include "assets/assets.h"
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
  CoreServices::Set<ICharacterEditorService>(_characterEditor);
  if (const auto screens = CoreServices::Get<ILoadingScreensService>()) {
    screens->LoadingScreenShowStarted.Add(this, &Dollhouse::Lock);
    screens->LoadingScreenHidden.Add(this, &Dollhouse::Unlock);
  }
}

void Dollhouse::OnDestroyed() {
  Unlock();
  Assets::SetBackgroundPriority(BackgroundPriority::High);
}

void Dollhouse::Lock() {
  Assets::SetBackgroundPriority(BackgroundPriority::High);
  if (const auto input = CoreServices::Get<InputService>()) input->SetInputEnabled(false, "Dollhouse", true);
}

// What arrives while somebody plays must not hold up a finger.
void Dollhouse::Unlock() {
  Assets::SetBackgroundPriority(BackgroundPriority::BelowNormal);
  if (const auto input = CoreServices::Get<InputService>()) input->SetInputEnabled(true, "Dollhouse", true);
}

TYPE(Dollhouse, "Vantor.VIX.Dollhouse") { type.Base<Component>(); }
