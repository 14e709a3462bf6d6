/*
 * Reports how an age gate ended as two telemetry events that share one set of parameters: a
 * detailed one, whose name carries the challenge and the result, and a general one named after the
 * context. A report about an Age challenge may also send how the player's age is classed. A mark
 * in the save data keeps that second group from being sent again.
 */
#include "game/grownups/gate/telemetry_events.h"

#include "game/grownups/gate/user_info.h"
#include "game/persistence/saves/save_manager.h"
#include "game/telemetry/vantor_telemetry.h"

namespace {
constexpr const char* MixedGateSent = "MixedGateTelemetrySent";

void LogMixedGateEvents() {
  const bool isUnderage = UserInfo::Instance().IsUnderage();
  VantorTelemetry::LogEvent(isUnderage ? "MixedGate.UnderAge" : "MixedGate.OverAge", {}, true);
  VantorTelemetry::LogEvent("MixedGate", {{"IsUnderage", isUnderage ? "True" : "False"}}, true);
}
}  // namespace

void TelemetryEvents::LogResult(const std::string& contextName, const std::string& location, AgeGateChallengeType type,
                                AgeGateChallengeResult result, int failedAttempts,
                                const std::string& telemetryLocation) {
  const std::string kind(Types::NameOf(type));
  const std::string ended = result == AgeGateChallengeResult::Cancelled ? "Closed" : std::string(Types::NameOf(result));
  TelemetryParameters parameters = {
      {"Age Gate Result", ended}, {"Failed Attempts", std::to_string(failedAttempts)}, {"Challenge Type", kind}};
  if (!location.empty()) parameters["Location"] = location;
  const std::string prefix = telemetryLocation.empty() ? "" : telemetryLocation + ".";
  // With "Shop" as `telemetryLocation`, a cancelled gate gives "Shop.AgeGate.", the challenge's
  // name and ".Closed"; without a location the name begins at "AgeGate.".
  VantorTelemetry::LogEvent(prefix + "AgeGate." + kind + "." + ended, parameters, true);
  const bool isAgeGate = contextName.find("AgeGate") != std::string::npos;
  // A context such as "ShopAgeGate" is counted under plain "AgeGate"; "Shop" keeps its own name.
  VantorTelemetry::LogEvent(isAgeGate ? "AgeGate" : contextName, parameters, true);

  SaveManager& saves = SaveManager::Instance();
  if (type != AgeGateChallengeType::Age || saves.ContainsKey(MixedGateSent)) return;
  saves.Save(MixedGateSent, 1);
  LogMixedGateEvents();
}
