#include "net/network.h"

#include <arpa/inet.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sched.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <fstream>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "net/http.h"
#include "object/error.h"

using testing::ElementsAre;

namespace {
void Frame() { FrameLoop::RunFrame(1 / 60.0f); }

constexpr int NotAllowed = 77;

// A socket of this machine, with a port of its own unless one is named.
struct Peer {
  int Socket;
  uint16_t Port;
  explicit Peer(int kind, uint16_t port = 0) : Socket(socket(AF_INET, kind, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(port);
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    bind(Socket, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(Socket, reinterpret_cast<sockaddr*>(&address), &size);
    Port = ntohs(address.sin_port);
  }
  ~Peer() { close(Socket); }
};

// Gives the process a network and mounts of its own, which it may change as it likes. Ends it where that is not
// allowed.
void LeaveTheNetwork() {
  const std::string user = "0 " + std::to_string(getuid()) + " 1";
  if (unshare(CLONE_NEWUSER | CLONE_NEWNET | CLONE_NEWNS) != 0) _exit(NotAllowed);
  std::ofstream("/proc/self/uid_map") << user;  // or the programs that it runs would lose its rights
}

void Command(const char* command) {
  if (std::system(command)) _exit(NotAllowed);
}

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

// The other process of the next test: it asks a name server that never answers.
TEST(NetworkHang, DISABLED_AsksASilentNameServer) {
  const std::string settings = testing::TempDir() + "resolv.conf." + std::to_string(getpid());
  std::ofstream(settings) << "nameserver 127.0.0.1\noptions timeout:30 attempts:5\n";
  LeaveTheNetwork();
  Command(("mount --bind " + settings + " /etc/resolv.conf && rm " + settings).c_str());
  Command("ip link set lo up");
  const Peer silent(SOCK_DGRAM, 53);

  Session session;
  const auto name = Network::LookUp("silent.example");
  const auto greeting = Network::Ping("silent.example");
  const auto page = HttpRequest::Make("GET", "https://silent.example/");
  page->Send();
  const auto work = RunInBackground([] { return 1; });
  for (int i = 0; i < 10; ++i) Frame();
  EXPECT_EQ(work.Result(), 1);
  EXPECT_FALSE(name.IsDone());
  EXPECT_FALSE(greeting.IsDone());
  EXPECT_EQ(page->Outcome(), HttpOutcome::Running);
}

TEST(Network, NobodyWaitsForANameServer) {
  const char* arguments[] = {"test", "--gtest_filter=NetworkHang.*", "--gtest_also_run_disabled_tests",
                             "--gtest_brief=1", nullptr};
  const auto start = std::chrono::steady_clock::now();
  pid_t child;
  ASSERT_EQ(posix_spawn(&child, "/proc/self/exe", nullptr, nullptr, const_cast<char**>(arguments), environ), 0);
  int status = 0;
  waitpid(child, &status, 0);
  if (WEXITSTATUS(status) == NotAllowed) GTEST_SKIP() << "this machine allows no network of one's own";
  EXPECT_EQ(status, 0);
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::minutes(1)) << "a look-up takes more than two";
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

TEST(Network, HearsOfRoutesThatComeAndGo) {
  const pid_t child = fork();
  if (child == 0) {
    LeaveTheNetwork();
    s_reports.clear();
    Session session;
    Object owner;
    Network::Reported.Add(&owner, [](bool isReachable) { s_reports.push_back(isReachable); });
    Network::Watch();
    Frame(), Frame();
    for (auto change : {"ip link set lo up", "ip route add default dev lo", "ip route del default"}) {
      Command(change);
      Frame(), Frame();
    }
    _exit(s_reports == std::vector<bool>{false, true, false} ? 0 : 1);
  }
  int status = 0;
  waitpid(child, &status, 0);
  if (WEXITSTATUS(status) == NotAllowed) GTEST_SKIP() << "this machine allows no network of one's own";
  EXPECT_EQ(WEXITSTATUS(status), 0);
}
