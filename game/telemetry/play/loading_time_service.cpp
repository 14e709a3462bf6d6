/*
 * Notes the time when a loading screen starts to show and, once it is hidden, keeps the difference
 * cut to whole seconds: 3.9 becomes 3.
 */
#include "game/telemetry/play/loading_time_service.h"

#include "game/core/services/core_services.h"
#include "game/ui/flow/loading_screens_service.h"
#include "loop/time.h"

LoadingTimeService::LoadingTimeService() {
  const auto screens = CoreServices::Get<ILoadingScreensService>();
  if (!screens) return;
  screens->LoadingScreenShowStarted.Add(this, [this] { _shownSince = Time::Now(); });
  screens->LoadingScreenHidden.Add(this, [this] { DisplayedDuration = int32_t(Time::Now() - _shownSince); });
}
