// The game's clock against a time server.
#include <gmock/gmock.h>

#include "data/files.h"
#include "device/host.h"
#include "game/core/game_run.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/network/ntp_client.h"
#include "game/platform/network/validated_time.h"
#include "tests/servers/time_server.h"

namespace {
const DateTime ServerTime = *DateTime::FromDate(2026, 6, 6, 12);
std::string Address(const TimeServer& server) { return "127.0.0.1:" + std::to_string(server.Port()); }

template <class Done>
bool FramesUntil(Done done) {
  for (int frame = 0; frame < 600; ++frame) {
    if (done()) return true;
    GameRun::Frames(1);
  }
  return false;
}
}  // namespace

TEST(Clock, IsTrustedOnceTheServerHasAnsweredAndWhileTheDeviceAgrees) {
  const std::string profile = testing::TempDir() + "clock_test";
  std::filesystem::remove_all(profile);
  TimeServer server;
  server.SetTime(ServerTime);
  {
    Files::UseProfile(profile);
    const GameRun game;
    Host::Current().Settings.Set("time_server", Address(server));
    ValidatedTime::PrewarmInstance();
    EXPECT_FALSE(ValidatedTime::IsTrusted());
    int answers = 0;
    std::vector<bool> trust;
    Object listener;
    ValidatedTime::ResponseReceived.Add(&listener, [&] { ++answers; });
    ASSERT_TRUE(FramesUntil([&] { return answers > 0; }));
    game.Frames(2);
    EXPECT_TRUE(ValidatedTime::IsTrusted());
    EXPECT_NEAR(ValidatedTime::UtcTime() - ServerTime, 0, 0.1);
    EXPECT_THAT(ValidatedTime::ToString(), testing::StartsWith("IsTrusted=\"True\""));
    SaveManager::Instance().Save();
  }
  server.Misbehave(TimeAnswer::None);
  for (const auto& [hours, isTrusted] : {std::pair{2, true}, {7, false}, {-7, false}}) {
    Files::UseProfile(profile);
    const GameRun game;
    Network::Pretend(Network::Quality::Off);
    Host::Current().Settings.Set("time_server", Address(server));
    Host::Current().Device->StartClock(ServerTime + hours * 3600);
    ValidatedTime::PrewarmInstance();
    game.Frames(3);
    EXPECT_EQ(ValidatedTime::IsTrusted(), isTrusted) << hours;
    EXPECT_NEAR(ValidatedTime::UtcTime() - ServerTime, hours * 3600, 1);
  }
  std::filesystem::remove_all(profile);
}

TEST(Clock, FiveUselessAnswersAreOneTimeout) {
  for (const TimeAnswer answer : {TimeAnswer::None, TimeAnswer::Zero, TimeAnswer::Foreign}) {
    const GameRun game;
    TimeServer server;
    server.Misbehave(answer);
    NtpClient client(Address(server));
    int responses = 0, timeouts = 0;
    const Handler<DateTime> onResponse(&client, [&](DateTime) { ++responses; });
    const Handler<> onTimeout(&client, [&] { ++timeouts; });
    for (int i = 0; i < 2; ++i) client.RequestInternetTime(onResponse, onTimeout, 0.05f);  // the second joins the first
    ASSERT_TRUE(FramesUntil([&] { return timeouts > 0; }));
    game.Frames(10);
    EXPECT_EQ(responses, 0);
    EXPECT_EQ(timeouts, 1);
    EXPECT_EQ(server.Requests(), 2 * NtpClient::AttemptCountMax);

    server.Misbehave(TimeAnswer::Right);
    client.RequestInternetTime(onResponse, onTimeout);
    ASSERT_TRUE(FramesUntil([&] { return responses > 0; }));
    EXPECT_EQ(timeouts, 1);
  }
}
