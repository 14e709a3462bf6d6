// MainMenuTelemetry: where a child comes from when the map opens, where it goes, and how long it stays. On the map's
// view.
#include "game/core/services/core_services.h"
#include "game/telemetry/play/events.h"
#include "game/telemetry/play/loading_time_service.h"
#include "game/ui/flow/loading_screens_service.h"
#include "game/ui/flow/view.h"
#include "loop/time.h"
#include "object/type.h"

// Follows one stay on the map: OpenView notes time and entry point, the hidden loading screen
// brings the loading time, and CloseView adds the rest and logs.
class MainMenuTelemetry : public ViewComponent {
 public:
  void OpenView(const FlowParameters& parameters) override;
  void CloseView(const FlowParameters& parameters) override;

 private:
  void OnLoadingScreenHidden();

  float _timeViewOpened = 0;
  int32_t _loadingTime = 0;  // of the screen that has led here
};

TYPE(MainMenuTelemetry, "Vantor.VIX.Telemetry.Behaviours.MainMenuTelemetry") { type.Base<ViewComponent>(); }

void MainMenuTelemetry::OpenView(const FlowParameters& parameters) {
  _timeViewOpened = Time::Now();
  // The entry point must be set now: CloseView gets other parameters, which tell where the child
  // goes.
  if (const auto events = CoreServices::Get<EventService>())
    events->Get<CloseMainMenuEvent>().SetEntryPoint(parameters);
  // The loading screen may still be showing when the view opens, so its duration is read once it
  // has gone.
  if (const auto screens = CoreServices::Get<ILoadingScreensService>())
    screens->LoadingScreenHidden.Add(this, &MainMenuTelemetry::OnLoadingScreenHidden);
}

void MainMenuTelemetry::OnLoadingScreenHidden() {
  const auto times = CoreServices::Get<LoadingTimeService>();
  if (times) _loadingTime = times->DisplayedDuration;
  // Listens for one screen only, so that a later one can't replace the time of the screen that led
  // here.
  if (const auto screens = CoreServices::Get<ILoadingScreensService>()) screens->LoadingScreenHidden.RemoveAll(this);
}

void MainMenuTelemetry::CloseView(const FlowParameters& parameters) {
  // The view may close before the screen is hidden; without this, the callback would still come
  // afterwards.
  if (const auto screens = CoreServices::Get<ILoadingScreensService>()) screens->LoadingScreenHidden.RemoveAll(this);
  const auto events = CoreServices::Get<EventService>();
  if (!events) return;
  auto& event = events->Get<CloseMainMenuEvent>();
  event.SetDuration(Time::Now() - _timeViewOpened);
  event.SetExitPoint(parameters);
  event.SetLoadingTime(_loadingTime);
  events->LogEvent<CloseMainMenuEvent>();
}
