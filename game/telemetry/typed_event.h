#pragma once
// Typed events: a class for one event of the game, with a setter for each of its parameters.
//
//   class EnterRoomEvent : public Vantor::Telemetry::Event {
//    public:
//     std::string EventName() const override { return "EnterRoom"; }
//     void SetRoomName(const std::string& name) { AddProperty("room_name", name); }
//   };
//
// The event service keeps one of each class while it is being filled (event_service.h).
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/core/time/timer.h"
#include "game/telemetry/vantor_telemetry.h"

namespace Vantor::Telemetry {
class Event : public Object {
 public:
  ::Event<> DelayComplete;

  virtual std::string EventName() const = 0;
  const TelemetryEvent& GetTelemetryEvent() const { return _event; }
  void Create();  // InvalidOperationError for a class without a name
  void AddProperty(const std::string& name, std::string value) { _event.Parameters[name] = std::move(value); }
  void DelayBy(float seconds);

 private:
  TelemetryEvent _event;
  std::vector<std::unique_ptr<AutoTimer>> _timers;
};
}  // namespace Vantor::Telemetry
