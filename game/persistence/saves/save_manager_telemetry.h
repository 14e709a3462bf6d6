#pragma once
// What went wrong while saving, as events that wait until telemetry has started: saving begins long before it.
//
//   SaveManagerTelemetry::EventQueued.Add(this, &TelemetryServices::TakeSavingEvents);   // and once at the start
//   for (auto& queue = SaveManagerTelemetry::QueuedEvents(); !queue.empty(); queue.pop_front())
//     VantorTelemetry::LogEvent(queue.front().Name, queue.front().Parameters, queue.front().IsWhitelistIgnored);
#include <deque>
#include <exception>
#include <map>
#include <string>
#include <string_view>

#include "object/event.h"

class InvalidSignatureException;

enum class SavingTelemetryEventType {
  MismatchedHash = 0,
  MismatchedLegacyHash = 1,
  HashWriteException = 2,
  SaveFileWriteException = 3,
  HashReadException = 4,
  SaveFileReadException = 5,
  ModuleUpdateSuccess = 6,
  ModuleUpdateFailure = 7,
  LegacyLoadingFailure = 8
};

namespace SaveManagerTelemetry {
struct TelemetryEvent {
  std::string Name = "DEBUG";
  std::map<std::string, std::string> Parameters;
  bool IsWhitelistIgnored = true;
};

extern Event<> EventQueued;
std::deque<TelemetryEvent>& QueuedEvents();  // the oldest first; who takes them removes them

// `logType` tells what it is about, as "TYPE".
void LogEvent(std::string_view logType, SavingTelemetryEventType eventType,
              std::map<std::string, std::string> parameters = {});
void LogException(std::string_view logType, SavingTelemetryEventType eventType, const std::exception& error);
void LogException(std::string_view logType, const InvalidSignatureException& error);
}  // namespace SaveManagerTelemetry
