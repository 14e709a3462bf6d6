/*
 * Turns what happened while saving into maps of texts and keeps them in one queue until somebody
 * takes them. Both LogException forms only build the parameters; LogEvent adds type and topic,
 * appends the event and then calls EventQueued. A session reset empties the queue together with
 * the list of listeners.
 */
#include "game/persistence/saves/save_manager_telemetry.h"

#include "data/crypto.h"
#include "game/persistence/saves/signed_save_file.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"

TYPE(SavingTelemetryEventType, "Vantor.Saving.SavingTelemetryEventType") {
  using enum SavingTelemetryEventType;
  // LogEvent reports these names, not the numbers, so a changed name changes the reported text.
  type.Member("MismatchedHash", MismatchedHash);
  type.Member("MismatchedLegacyHash", MismatchedLegacyHash);
  type.Member("HashWriteException", HashWriteException);
  type.Member("SaveFileWriteException", SaveFileWriteException);
  type.Member("HashReadException", HashReadException);
  type.Member("SaveFileReadException", SaveFileReadException);
  type.Member("ModuleUpdateSuccess", ModuleUpdateSuccess);
  type.Member("ModuleUpdateFailure", ModuleUpdateFailure);
  type.Member("LegacyLoadingFailure", LegacyLoadingFailure);
}

namespace SaveManagerTelemetry {
Event<> EventQueued;

namespace {
std::deque<TelemetryEvent> s_events;
const SessionReset s_saveManagerTelemetryReset([] {
  s_events.clear();
  EventQueued.Clear();
});
}  // namespace

std::deque<TelemetryEvent>& QueuedEvents() { return s_events; }

void LogEvent(std::string_view logType, SavingTelemetryEventType eventType,
              std::map<std::string, std::string> parameters) {
  // Set after the caller's parameters, so these two replace entries of the same name.
  parameters["eventType"] = Types::Of<SavingTelemetryEventType>().MemberName(int64_t(eventType));
  parameters["TYPE"] = logType;
  s_events.push_back({.Parameters = std::move(parameters)});
  // Comes after the push, so that a listener already finds the event in the queue.
  EventQueued();
}

void LogException(std::string_view logType, SavingTelemetryEventType eventType, const std::exception& error) {
  LogEvent(logType, eventType, {{"EXCEPTION", TypeText(typeid(error)) + ": " + error.what()}});
}

void LogException(std::string_view logType, const InvalidSignatureException& error) {
  // The expected signature is the one the file carries; "null" stands for a file without one.
  LogEvent(logType, SavingTelemetryEventType::MismatchedHash,
           {{"expectedSignature", error.ExpectedSignature ? ToBase64(*error.ExpectedSignature) : "null"},
            {"signature", ToBase64(error.Signature)},
            {"signedData", error.SignedData}});
}
}  // namespace SaveManagerTelemetry
