/*
 * Measures what loading many configurations from signed cached copies costs, and what a frame
 * costs once everything has settled. The first benchmark writes sixty signed payloads into the
 * cache, times only the loading and then checks that the cached content was really used. The
 * second creates the singletons that work in the background, lets them come to rest and times
 * single frames.
 */
#include <chrono>

#include "assets/asset_fixture.h"
#include "data/crypto.h"
#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/persistence/configurations/dynamic_configuration.h"
#include "game/persistence/data_server/data_server_client.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/clock/validated_time.h"
#include "game/platform/network/internet_reachability.h"
#include "tools/bench/bench.h"

namespace {
constexpr int Count = 60;

// Key() is File, so File must be set before Load(). Filtered shows which content was applied: 1
// comes from the filter in the cached copy, 0 from the packaged file.
class BenchConfiguration : public FilterableConfiguration {
 public:
  std::string File;
  int Filtered = 0;
  std::string Key() const override { return File; }

 protected:
  void LoadFromJsonFile(const JsonFile& json) override { Filtered = json.GetIntValue("Key50"); }
};

// 4 KB, with a filter that holds.
std::string Content() {
  // The outer brace stays open for the loop to add keys, and the return closes it. The loop gets
  // well past Key50 before it reaches 4096 bytes, so the plain Key50 is an object and only the
  // filter's override makes it 1.
  std::string json = R"({"Filters":{"RegionFilter":[{"Countries":["*"],"Overrides":{"Key50":1}}]})";
  for (int i = 0; json.size() < 4096; ++i)
    json += ",\"Key" + std::to_string(i) + "\":{\"Name\":\"A name\",\"Values\":[1,2.5,true]}";
  return json + "}";
}
}  // namespace

// Checked, parsed, filtered and applied.
BENCH("60 configurations of 4 KB from the copies of an earlier run") {
  AssetFixture packaged;
  for (int i = 0; i < Count; ++i) packaged.AddData("Configs/Key" + std::to_string(i), R"({"Key50": 0})");
  packaged.Use();
  const RsaKey server = RsaKey::Generate();
  const std::string json = Content();
  // The layout of a reply: the JSON, a zero byte, then the signature of the JSON in Base64.
  const std::string payload = json + '\0' + ToBase64(server.Sign(Digest::Sha256, AsBytes(json)));
  double milliseconds = 1e9;
  // The fastest of ten rounds counts, which keeps disturbances by other work on the machine out of
  // the result.
  for (int round = 0; round < (bench.IsOnce() ? 1 : 10); ++round) {
    GameRun game;
    Host::Current().Settings.Set("configuration_key", server.PublicXml());
    std::vector<Handle<BenchConfiguration>> configurations;
    for (int i = 0; i < Count; ++i) {
      configurations.push_back(DynamicConfiguration::Create<BenchConfiguration>());
      configurations.back()->File = "Key" + std::to_string(i);
      Files::WriteText(*DataServerClient::Cache().GetFilePath(configurations.back()->File), payload);
    }
    // Creating the configurations and writing their copies is done by now, so neither is timed.
    const auto start = std::chrono::steady_clock::now();
    for (const auto& configuration : configurations) configuration->Load();
    const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
    milliseconds = std::min(milliseconds, taken.count());
    // Had the loads fallen back to the packaged files, the time would be that of other work.
    if (configurations.back()->Filtered != 1) throw InvalidOperationError("The copies were not taken");
  }
  bench.Amount(15, "ms", milliseconds);
}

// All that saving, settings, the clock and the network do in a frame, and the empty frame around it.
BENCH("a frame with nothing pending") {
  GameRun game;
  SaveManager::PrewarmInstance();
  DataServerClient::IsOffline = true;
  DataServerClient::PrewarmInstance();
  VantorInternetReachability::PrewarmInstance();
  ValidatedTime::PrewarmInstance();
  // Lets the work of starting up run out, so that it is not measured as part of an idle frame.
  game.Frames(60);
  bench.Microseconds(10, [&] { game.Frames(1); });
}
