/*
 * Keeps at most one pending event of each class, found by its runtime type, and sends it at once
 * or after a delay. Sending takes the event out of the map first, so the next Get creates a fresh
 * one.
 */
#include "game/telemetry/event_service.h"

#include "game/core/services/free_later.h"

namespace Vantor::Telemetry {
void Event::Create() {
  _event.EventName = EventName();
  // Keep calls this before it stores the event, so a class without a name throws and leaves the
  // map unchanged.
  if (_event.EventName.empty()) throw InvalidOperationError("EventName cannot be null or empty");
}

void Event::DelayBy(float seconds) {
  // Each call gets a timer of its own. With several running, the first to finish sends the event.
  AutoTimer& timer = *_timers.emplace_back(std::make_unique<AutoTimer>(this, seconds));
  timer.Completed.Add(this, [this] { DelayComplete(); });
  timer.Start();
}
}  // namespace Vantor::Telemetry

Vantor::Telemetry::Event* EventService::Find(std::type_index type) const {
  const auto found = _events.find(type);
  return found == _events.end() ? nullptr : found->second.get();
}

Vantor::Telemetry::Event& EventService::Keep(std::unique_ptr<Vantor::Telemetry::Event> event) {
  event->Create();
  // Bound before the move below; the object itself stays where it is, so the reference remains
  // valid.
  Vantor::Telemetry::Event& kept = *event;
  _events[typeid(kept)] = std::move(event);
  return kept;
}

void EventService::LogEvent(std::type_index type) {
  auto pending = _events.extract(type);
  if (!pending) return;
  VantorTelemetry::LogEvent(pending.mapped()->GetTelemetryEvent());
  FreeLater(std::move(pending.mapped()));  // its own timer may be what called
}

void EventService::LogEventWithDelay(std::type_index type, float seconds) {
  Vantor::Telemetry::Event* pending = Find(type);
  if (!pending) return;
  pending->DelayComplete.Add(this, [this, type, event = Ref(*pending)] {
    if (Find(type) == event.Get()) LogEvent(type);  // another of its class is not meant
  });
  pending->DelayBy(seconds);
}
