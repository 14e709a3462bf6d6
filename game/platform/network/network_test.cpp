#include <gmock/gmock.h>

#include "data/preferences.h"
#include "device/host.h"
#include "game/core/game_run_fixture.h"
#include "game/platform/clock/ntp_datagram.h"
#include "game/platform/clock/validated_time.h"
#include "game/platform/network/internet_reachability.h"
#include "net/network.h"
#include "object/random.h"

using ::testing::ElementsAre;

TEST(Reachability, ChangesAreToldOnceWithAndWithoutServers) {
  for (const bool hasServers : {false, true}) {
    const GameRun game;
    if (hasServers) Host::Current().Settings.Set("configuration_server", "https://example.org");
    VantorInternetReachability& internet = VantorInternetReachability::Instance();
    std::vector<bool> told;
    internet.ReachabilityChanged.Add(&internet, [&](bool isReachable) { told.push_back(isReachable); });
    const auto pretend = [&](Network::Quality quality) {
      Network::Pretend(quality);
      game.Frames(3);
    };
    pretend(Network::Quality::On);
    pretend(Network::Quality::Slow);
    pretend(Network::Quality::Off);
    EXPECT_FALSE(internet.IsInternetReachable());
    pretend(Network::Quality::On);
    EXPECT_TRUE(internet.IsInternetReachable());
    EXPECT_THAT(told, ElementsAre(true, false, true));

    internet.SetNetworkReachability(0);
    game.Frames(3);
    EXPECT_FALSE(internet.IsInternetReachable());
    EXPECT_EQ(told.size(), 4u);
  }
}

TEST(Reachability, FailsAtRandomOnlyWhenTold) {
  const GameRun game;
  const VantorInternetReachability& internet = VantorInternetReachability::Instance();
  const Random::State before = Random::GetState();
  EXPECT_TRUE(internet.IsInternetReachable());
  EXPECT_EQ(Random::GetState(), before) << "the game's luck has changed";
  VantorInternetReachability::Instance().SetFailRate(1);
  EXPECT_FALSE(internet.IsInternetReachable());
}

TEST(NtpDatagram, TellsTimesOfBothEras) {
  const auto at = [](uint64_t seconds) { return NtpDatagram(seconds << 32 | 1u << 31).Time(NtpDatagram::Transmit); };
  EXPECT_EQ(at(3'989'728'800).Format("yyyy-MM-dd HH:mm:ss"), "2026-06-06 10:00:00");
  EXPECT_EQ(at(3'989'728'800).Ticks % DateTime::TicksPerSecond, DateTime::TicksPerSecond / 2);
  EXPECT_EQ(at(0).Format("yyyy-MM-dd HH:mm:ss"), "2036-02-07 06:28:16");
  EXPECT_THROW(NtpDatagram(Bytes(47)), ArgumentError);
}

TEST(NtpDatagram, OnlyAServerThatKnowsTheTimeAnswers) {
  const struct {
    uint8_t Head, Stratum, Time;
    bool IsAnswer;
  } cases[] = {{0x24, 1, 1, true},  {0x24, 15, 1, true}, {0x24, 0, 1, false}, {0x24, 16, 1, false},
               {0x23, 1, 1, false}, {0x25, 1, 1, false}, {0x24, 1, 0, false}};
  for (const auto& [head, stratum, time, isAnswer] : cases) {
    Bytes bytes(NtpDatagram::Size);
    bytes[0] = head, bytes[1] = stratum, bytes[NtpDatagram::Transmit] = time;
    EXPECT_EQ(NtpDatagram(bytes).Answer().has_value(), isAnswer) << int(head) << " " << int(stratum);
  }
}

TEST(ValidatedTime, WithoutAServerFollowsTheDevice) {
  const GameRun game;
  ValidatedTime::PrewarmInstance();
  Host::Current().Device->MoveClock(3600);
  EXPECT_EQ(ValidatedTime::UtcTime(), DateTime::Now());
  EXPECT_FALSE(ValidatedTime::IsTrusted());
  game.Frames(3);
  EXPECT_TRUE(Preferences::Find("Vantor.Ntp.ValidatedTime.SecondsSinceServerResponse").IsNone()) << "open to editing";
}
