/*
 * Measures what logging costs when the player has many properties: 50 with fixed values and 50
 * whose values a function gives. The wrapper is loaded and configured first, then the events are
 * logged in rounds, and the fastest round is reported.
 */
#include <chrono>

#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/telemetry/amplitude/amplitude_configuration.h"
#include "game/telemetry/amplitude/amplitude_wrapper.h"
#include "game/telemetry/vantor_telemetry.h"
#include "tools/bench/bench.h"

BENCH("1,000 events beside 100 properties of the player") {
  GameRun game;
  Host::Use(MakeDesktopHost(BuildSettings()));
  AmplitudeWrapper::Load();
  const Handle<JsonFile> json = MakeAsset<JsonFile>();
  // "EnterRoom" has to be on the whitelist, since it is the event that the rounds log.
  json->ParseFromString(R"({"Enabled": true, "TelemetryEnabled": true, "TelemetryWhitelist": ["EnterRoom"]})");
  AmplitudeConfiguration& configuration = AmplitudeWrapper::Configuration();
  configuration.Reload(json);
  // Called by hand, so no answer from a server is needed.
  configuration.ServerResponseReceived(&configuration);
  for (int i = 0; i < 50; ++i) {
    VantorTelemetry::SetUserProperty("fixed_" + std::to_string(i), "a value of some length");
    VantorTelemetry::SetUserProperty("live_" + std::to_string(i), [i] { return std::to_string(i); });
  }
  // Few enough that the client's file has room for all of them.
  double fastest = 1e9;
  // The fastest round counts, since other work on the machine can only make a round slower.
  for (int round = 0; round < (bench.IsOnce() ? 1 : 10); ++round) {
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 1000; ++i)
      VantorTelemetry::LogEvent("EnterRoom", {{"room", "kitchen"}, {"number", std::to_string(i)}});
    const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
    fastest = std::min(fastest, time.count());
  }
  bench.Amount(30, "ms", fastest);
}
