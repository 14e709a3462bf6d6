#include <gmock/gmock.h>

#include "data/files.h"
#include "device/recording_host.h"
#include "game/core/game_run_fixture.h"
#include "game/platform/system/distribution_service.h"
#include "tests/servers/content_server.h"
#include "tests/servers/eventually.h"

using ::testing::HasSubstr;

// The store that numbers its apps is asked for the number first, and may answer anything, or nothing.
TEST(NumberedStore, LeadsToThePageOnlyByANumberThatComesInTime) {
  GameRun game;
  const std::string folder = Files::Path(Folder::Cache) + "/store";
  Files::WriteText(folder + "/good.json", R"({ "results": [{ "trackId" : 1234567890 }] })");
  Files::WriteText(folder + "/none.json", R"({ "results": [] })");
  Files::WriteText(folder + "/long.json", R"({ "trackId": )" + std::string(400'000, '1') + " }");
  ContentServer server(folder);
  std::vector<std::string>& calls = RecordingHost::Current().Calls;
  AppleDistributionService store;
  const auto open = [&](const char* file) {
    calls.clear();
    Host::Current().Settings.Set("apple_lookup", server.Url() + file);
    store.OpenProductPage("org.doll", {});
  };

  open("good.json");
  EXPECT_TRUE(Eventually([&] { return !calls.empty(); }));
  EXPECT_THAT(calls.back(), HasSubstr("/id1234567890?bundleId=org.doll"));
  GameRun::Frames(60);
  open("long.json");
  EXPECT_TRUE(Eventually([&] { return !calls.empty(); }));
  GameRun::Frames(60);

  const size_t requests = server.Requests().size();
  server.Misbehave({.IsSilent = true});
  open("good.json");
  EXPECT_TRUE(Eventually([&] { return server.Requests().size() == requests + 1; }));
  GameRun::Frames(11 * 60);  // the family has given up
  server.Misbehave({});
  open("none.json");
  EXPECT_TRUE(Eventually([&] { return server.Requests().size() == requests + 2; })) << "it may be asked again";
  GameRun::Frames(60);
  EXPECT_TRUE(calls.empty());
}
