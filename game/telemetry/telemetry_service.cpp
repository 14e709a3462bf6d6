/*
 * Holds what all telemetry services share: the first properties, and a queue for events that come
 * before the client runs. LogInitEvents empties that queue, closes it for good, and from then on
 * also passes on what saving reports.
 */
#include "game/telemetry/telemetry_service.h"

#include "device/host.h"
#include "game/persistence/saves/save_manager.h"
#include "game/persistence/saves/save_manager_telemetry.h"

namespace {
constexpr size_t QueueLength = 20;  // one more may come in

void LogSavingEvents() {
  // The event is moved out and removed before it is logged, so one that is queued during the
  // logging is still reached, and none is logged twice.
  for (auto& waiting = SaveManagerTelemetry::QueuedEvents(); !waiting.empty();) {
    const SaveManagerTelemetry::TelemetryEvent event = std::move(waiting.front());
    waiting.pop_front();
    VantorTelemetry::LogEvent(event.Name, event.Parameters, event.IsWhitelistIgnored);
  }
}
}  // namespace

void TelemetryService::Initialize() {
  SetUserProperty("PLATFORM", "Google");
  SetUserProperty("APP_VERSION", Host::Current().Device->AppVersion());

  // 1 in the first run, 0 from the second on.
  if (SaveManager::IsInstanceNull()) return;
  SaveManager& saves = SaveManager::Instance();
  if (saves.IsFirstLaunch()) saves.Save("FirstLaunch", saves.ContainsKey("FirstLaunch") ? 0 : 1);
}

void TelemetryService::QueueEvent(const std::string& eventName, const TelemetryParameters& parameters) {
  if (_queuedEvents && _queuedEvents->size() <= QueueLength) _queuedEvents->push({eventName, false, parameters});
}

void TelemetryService::LogInitEvents() {
  SaveManagerTelemetry::EventQueued.Add(this, &LogSavingEvents);
  // The queue is closed before anything is logged. A second call finds no queue and goes on with
  // an empty one.
  std::queue<TelemetryEvent> waiting =
      std::exchange(_queuedEvents, std::nullopt).value_or(std::queue<TelemetryEvent>());
  // Whether the service wants an event is asked only now; those it refuses are dropped.
  for (; !waiting.empty(); waiting.pop())
    if (const TelemetryEvent& event = waiting.front(); IsEnabled() && CanLogEvent(event.EventName))
      LogEvent(event.EventName, event.Parameters);
  // Fetches what saving had queued before the handler was added.
  LogSavingEvents();
}
