/*
 * Asks the registered service whether a loading screen is active; without a service, none is.
 */
#include "game/ui/flow/loading_screens_service.h"

#include "game/core/services/core_services.h"

bool IsLoadingScreenActive() {
  const auto screens = CoreServices::Get<ILoadingScreensService>();
  return screens && screens->IsLoadingScreenActive();
}
