#include "net/network.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sched.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <fstream>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/error.h"

using testing::ElementsAre;

namespace {
void Frame() { FrameLoop::RunFrame(1 / 60.0f); }

// A socket of this machine with a port of its own.
struct Peer {
  int Socket;
  uint16_t Port;
  explicit Peer(int kind) : Socket(socket(AF_INET, kind, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(Socket, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(Socket, reinterpret_cast<sockaddr*>(&address), &size);
    Port = ntohs(address.sin_port);
  }
  ~Peer() { close(Socket); }
};

std::vector<bool> s_reports;
}  // namespace

TEST(Network, NamesAndGreetings) {
  Session session;
  auto here = Network::LookUp("localhost"), nowhere = Network::LookUp("no-such-host.invalid");
  auto refused = Network::Ping("127.0.0.1"), nobody = Network::Ping("no-such-host.invalid");
  for (int i = 0; i < 600 && !(here.IsDone() && nowhere.IsDone() && refused.IsDone() && nobody.IsDone()); ++i) Frame();
  EXPECT_THAT(here.Result(), testing::Contains("127.0.0.1"));
  EXPECT_TRUE(nowhere.Result().empty());
  ASSERT_TRUE(refused.Result()) << "a refusal is an answer";
  EXPECT_LT(*refused.Result(), 1000);
  EXPECT_FALSE(nobody.Result());
}

TEST(UdpSocket, TalksToItsPeerOnly) {
  Session session;
  const Peer peer(SOCK_DGRAM);
  UdpSocket socket("127.0.0.1", peer.Port);
  EXPECT_EQ(socket.Receive(), std::nullopt);
  ASSERT_TRUE(socket.Send(Bytes{1, 2, 3}));
  char buffer[10];
  sockaddr_storage sender;
  socklen_t size = sizeof sender;
  ASSERT_EQ(recvfrom(peer.Socket, buffer, 10, 0, reinterpret_cast<sockaddr*>(&sender), &size), 3);
  sendto(peer.Socket, "ab", 2, 0, reinterpret_cast<sockaddr*>(&sender), size);
  Frame();
  EXPECT_EQ(socket.Receive(), (Bytes{'a', 'b'}));

  UdpSocket closed("127.0.0.1", 1);
  closed.Send(Bytes{1});
  Frame();
  EXPECT_THROW(closed.Receive(), IoError);
  EXPECT_THROW(UdpSocket("no address", 1), ArgumentError);
}

TEST(Network, ReportsOnceAtFirstAndThenEachChange) {
  Session session;
  s_reports.clear();
  Object owner;
  Network::Reported.Add(&owner, [](bool isReachable) { s_reports.push_back(isReachable); });
  Network::Pretend(Network::Quality::On);
  Frame();
  EXPECT_TRUE(s_reports.empty());
  Network::Watch();
  Frame(), Frame();
  EXPECT_THAT(s_reports, ElementsAre(true));
  Network::Pretend(Network::Quality::Off);
  Frame(), Frame();
  Network::Pretend(Network::Quality::Slow);
  Frame(), Frame();
  EXPECT_THAT(s_reports, ElementsAre(true, false, true));
}

// In a network of its own, which a child process may change as it likes.
TEST(Network, HearsOfRoutesThatComeAndGo) {
  const pid_t child = fork();
  if (child == 0) {
    const std::string user = "0 " + std::to_string(getuid()) + " 1";
    if (unshare(CLONE_NEWUSER | CLONE_NEWNET) != 0) _exit(77);
    std::ofstream("/proc/self/uid_map") << user;  // or the program below would lose its rights
    s_reports.clear();
    Session session;
    Object owner;
    Network::Reported.Add(&owner, [](bool isReachable) { s_reports.push_back(isReachable); });
    Network::Watch();
    Frame(), Frame();
    const auto run = [](const char* command) {
      if (std::system(command)) _exit(77);
      Frame(), Frame();
    };
    run("ip link set lo up");
    run("ip route add default dev lo");
    run("ip route del default");
    _exit(s_reports == std::vector<bool>{false, true, false} ? 0 : 1);
  }
  int status = 0;
  waitpid(child, &status, 0);
  if (WEXITSTATUS(status) == 77) GTEST_SKIP() << "this machine allows no network of one's own";
  EXPECT_EQ(WEXITSTATUS(status), 0);
}
