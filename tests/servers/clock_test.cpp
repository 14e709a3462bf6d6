// The game's clock against a time server.
#include <gmock/gmock.h>

#include "device/host.h"
#include "game/persistence/saves/kept_profile_fixture.h"
#include "game/persistence/saves/save_manager.h"
#include "game/platform/clock/ntp_client.h"
#include "game/platform/clock/validated_time.h"
#include "loop/time.h"
#include "tests/servers/eventually.h"
#include "tests/servers/time_server.h"

namespace {
const DateTime ServerTime = *DateTime::FromDate(2026, 6, 6, 12);
std::string Address(const TimeServer& server) { return "127.0.0.1:" + std::to_string(server.Port()); }
}  // namespace

TEST(Clock, IsTrustedOnceTheServerHasAnsweredAndWhileTheDeviceAgrees) {
  const KeptProfile profile;
  TimeServer server;
  server.SetTime(ServerTime);
  {
    const ProfileRun game(profile.Folder);
    Host::Current().Settings.Set("time_server", Address(server));
    ValidatedTime::PrewarmInstance();
    EXPECT_FALSE(ValidatedTime::IsTrusted());
    int answers = 0;
    Object listener;
    ValidatedTime::ResponseReceived.Add(&listener, [&] { ++answers; });
    ASSERT_TRUE(Eventually([&] { return answers > 0; }));
    EXPECT_FALSE(ValidatedTime::IsTrusted()) << "not before the answer is saved";
    game.Frames(2);
    EXPECT_TRUE(ValidatedTime::IsTrusted());
    EXPECT_NEAR(ValidatedTime::UtcTime() - ServerTime, 0, 0.1);
    EXPECT_THAT(ValidatedTime::ToString(), testing::StartsWith("IsTrusted=\"True\""));
    SaveManager::Instance().Save();
  }
  server.Misbehave(TimeAnswer::None);
  for (const auto& [hours, isTrusted] : {std::pair{2, true}, {7, false}, {-7, false}}) {
    const ProfileRun game(profile.Folder);
    Network::Pretend(Network::Quality::Off);
    Host::Current().Settings.Set("time_server", Address(server));
    Host::Current().Device->StartClock(ServerTime + hours * 3600);
    ValidatedTime::PrewarmInstance();
    game.Frames(3);
    EXPECT_EQ(ValidatedTime::IsTrusted(), isTrusted) << hours;
    EXPECT_NEAR(ValidatedTime::UtcTime() - ServerTime, hours * 3600, 1);
  }
}

TEST(Clock, TakesNoOlderAnswerAndAsksAgainWhenItsTrustIsOver) {
  TimeServer server;
  server.SetTime(ServerTime);
  const GameRun game;
  Host::Current().Settings.Set("time_server", Address(server));
  ValidatedTime::PrewarmInstance();
  ASSERT_TRUE(Eventually(ValidatedTime::IsTrusted));
  int answers = 0;
  Object listener;
  ValidatedTime::ResponseReceived.Add(&listener, [&] { ++answers; });

  Network::Pretend(Network::Quality::Off);
  Time::Scale = 0;  // hours of the device, none of the game
  game.Frames(5, 3600);
  EXPECT_TRUE(ValidatedTime::IsTrusted());
  game.Frames(2, 3600);
  EXPECT_FALSE(ValidatedTime::IsTrusted());
  Time::Scale = 1;
  game.Frames(10, 1);  // a question that was still under way gives up

  server.SetTime(ServerTime - 60);
  const int asked = server.Requests();
  Network::Pretend(Network::Quality::On);
  ASSERT_TRUE(Eventually([&] { return server.Requests() > asked; }));
  game.Frames(10);
  EXPECT_EQ(answers, 0);

  server.SetTime(ServerTime + 7 * 3600);
  EXPECT_TRUE(Eventually(ValidatedTime::IsTrusted, 1));  // it looks every five minutes
}

TEST(Clock, FiveUselessAnswersAreOneTimeout) {
  for (const TimeAnswer answer : {TimeAnswer::None, TimeAnswer::Zero, TimeAnswer::Foreign}) {
    const GameRun game;
    TimeServer server;
    server.Misbehave(answer);
    NtpClient client(Address(server));
    int responses = 0, timeouts = 0, datagrams = 0;
    Network::Sent.Add(&client, [&](Traffic kind, const std::string&) { datagrams += kind == Traffic::Datagram; });
    const Handler<DateTime> onResponse(&client, [&](DateTime) { ++responses; });
    const Handler<> onTimeout(&client, [&] { ++timeouts; });
    for (int i = 0; i < 2; ++i) client.RequestInternetTime(onResponse, onTimeout, 0.05f);  // the second joins the first
    ASSERT_TRUE(Eventually([&] { return timeouts > 0; }, 1 / 60.0f));
    game.Frames(10);
    EXPECT_EQ(responses, 0);
    EXPECT_EQ(timeouts, 1);
    EXPECT_EQ(datagrams, 2 * NtpClient::AttemptCountMax);
    ASSERT_TRUE(Eventually([&] { return server.Requests() == datagrams; }));

    server.Misbehave(TimeAnswer::Right);
    client.RequestInternetTime(onResponse, onTimeout);
    ASSERT_TRUE(Eventually([&] { return responses > 0; }));
    EXPECT_EQ(timeouts, 1);
  }
}
