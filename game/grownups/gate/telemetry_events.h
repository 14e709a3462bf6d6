#pragma once
// How a gate ended, for reports of whoever has a gate of their own.
#include <string>

#include "game/grownups/gate/age_gate_builder.h"

namespace TelemetryEvents {
// `contextName`: the event's name, unless it is about an "AgeGate". `telemetryLocation` stands before the name of a
// second, more detailed event.
void LogResult(const std::string& contextName, const std::string& location, AgeGateChallengeType type,
               AgeGateChallengeResult result, int failedAttempts, const std::string& telemetryLocation);
}  // namespace TelemetryEvents
