#pragma once
// EventService: typed events that are filled over a while, one of each class at a time.
//
//   Ref<EventService> events = CoreServices::Get<EventService>();
//   events->Get<EnterRoomEvent>().SetRoomName("kitchen");            // made on first use
//   events->LogEvent<EnterRoomEvent>();                              // and forgotten: the next Get starts anew
#include <map>
#include <memory>
#include <typeindex>

#include "game/telemetry/typed_event.h"

class EventService : public Object {
 public:
  template <class T>
  T& Get() {
    Vantor::Telemetry::Event* pending = Find(typeid(T));
    return static_cast<T&>(pending ? *pending : Keep(std::make_unique<T>()));
  }
  template <class T>
  T& Create() {  // the same: one that is pending stays
    return Get<T>();
  }
  // Without a pending event of the class nothing happens.
  template <class T>
  void LogEvent() {
    LogEvent(typeid(T));
  }
  template <class T>
  void LogEventWithDelay(float seconds) {  // what is set meanwhile counts
    LogEventWithDelay(typeid(T), seconds);
  }

 private:
  Vantor::Telemetry::Event* Find(std::type_index type) const;
  Vantor::Telemetry::Event& Keep(std::unique_ptr<Vantor::Telemetry::Event> event);
  void LogEvent(std::type_index type);
  void LogEventWithDelay(std::type_index type, float seconds);

  std::map<std::type_index, std::unique_ptr<Vantor::Telemetry::Event>> _events;
};
