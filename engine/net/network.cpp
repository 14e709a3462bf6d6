#include "net/network.h"

#include <arpa/inet.h>
#include <linux/netlink.h>
#include <linux/rtnetlink.h>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstring>
#include <future>
#include <memory>
#include <thread>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "net/transfers.h"
#include "object/error.h"
#include "object/guard.h"

Event<bool> Network::Reported;
Event<Traffic, const std::string&> Network::Sent;

namespace {
using Addresses = std::unique_ptr<addrinfo, void (*)(addrinfo*)>;

Addresses Resolve(const char* host, const char* port, int flags) {
  addrinfo wanted{};
  wanted.ai_socktype = SOCK_DGRAM;
  wanted.ai_flags = flags;
  addrinfo* found = nullptr;
  getaddrinfo(host, port, &wanted, &found);
  return {found, [](addrinfo* list) {
            if (list) freeaddrinfo(list);
          }};
}

// Connecting a datagram socket sends nothing, but fails where no way leads.
bool HasRouteTo(const char* address) {
  const Addresses target = Resolve(address, "9", AI_NUMERICHOST);
  if (!target) return false;
  const int probe = socket(target->ai_family, SOCK_DGRAM | SOCK_CLOEXEC, 0);
  const bool isReachable = probe >= 0 && connect(probe, target->ai_addr, target->ai_addrlen) == 0;
  if (probe >= 0) close(probe);
  return isReachable;
}

struct {
  Network::Quality Pretended = Network::Quality::AsItIs;
  int Changes = -1;  // a socket on which the system tells of changed routes
  bool IsWatching = false, MayHaveChanged = false;
  std::optional<bool> LastReport;
} s_network;

void ReadChanges() {
  char buffer[8192];
  while (s_network.Changes >= 0 && recv(s_network.Changes, buffer, sizeof buffer, MSG_DONTWAIT) > 0)
    s_network.MayHaveChanged = true;
}

void ReportChanges() {
  if (!s_network.IsWatching) return;
  ReadChanges();
  if (!std::exchange(s_network.MayHaveChanged, false)) return;
  const bool isReachable = Network::Status() != NetworkStatus::None;
  if (s_network.LastReport == isReachable) return;
  s_network.LastReport = isReachable;
  Guarded({}, [&] { Network::Reported(isReachable); });
}

// Without an answering name server one takes half a minute. Each has a thread of its own that nobody waits for, also at
// the end of the game; it shares nothing but the future.
struct LookUpUnderWay {
  std::future<std::vector<std::string>> Addresses;
  Promise<std::vector<std::string>> Asked;
};
std::vector<LookUpUnderWay> s_lookUps;

std::vector<std::string> AddressesOf(const std::string& host) {
  std::vector<std::string> addresses;
  const Addresses found = Resolve(host.c_str(), nullptr, 0);
  for (const addrinfo* one = found.get(); one; one = one->ai_next) {
    char text[NI_MAXHOST];
    if (!getnameinfo(one->ai_addr, one->ai_addrlen, text, sizeof text, nullptr, 0, NI_NUMERICHOST))
      addresses.emplace_back(text);
  }
  return addresses;
}

void Forget() {
  s_lookUps.clear();
  if (s_network.Changes >= 0) close(s_network.Changes);
  s_network = {};
  Network::Reported = {};
  Network::Sent = {};
}

std::vector<int> s_expecting;  // sockets that have asked and wait for the answer

// Stepped runs are faster than any server: while one is asked, a frame takes as long as it claims.
void LetTimePass() {
  std::vector<pollfd> waiting;
  for (int expecting : s_expecting) waiting.push_back({expecting, POLLIN, 0});
  if (!waiting.empty()) poll(waiting.data(), waiting.size(), int(Time::RawDelta() * 1000));
  if (!s_lookUps.empty()) s_lookUps.front().Addresses.wait_for(std::chrono::duration<float>(Time::RawDelta()));
}

void EndLookUps() {
  std::erase_if(s_lookUps, [](LookUpUnderWay& lookUp) {
    if (lookUp.Addresses.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return false;
    lookUp.Asked.Succeed(lookUp.Addresses.get());
    return true;
  });
}

void EveryFrame() {
  if (Session::IsStepped()) LetTimePass();
  EndLookUps();
  ReportChanges();
}

struct NetworkEntry {};
const EngineEntry s_networkEntry(typeid(Phases::Completions), EngineOrder::NetworkStatus, typeid(NetworkEntry),
                                 &EveryFrame);
const EnginePart s_networkPart(PartOrder::Network, nullptr, &Forget);
}  // namespace

namespace Network {
NetworkStatus Status() {
  if (s_network.Pretended == Quality::Off) return NetworkStatus::None;
  if (s_network.Pretended != Quality::AsItIs) return NetworkStatus::Local;
  return HasRouteTo("192.0.2.1") || HasRouteTo("2001:db8::1") ? NetworkStatus::Local : NetworkStatus::None;
}

void Watch() {
  if (std::exchange(s_network.IsWatching, true)) return;
  s_network.MayHaveChanged = true;
  sockaddr_nl address{};
  address.nl_family = AF_NETLINK;
  address.nl_groups = RTMGRP_IPV4_ROUTE | RTMGRP_IPV6_ROUTE | RTMGRP_LINK;
  s_network.Changes = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC, NETLINK_ROUTE);
  if (s_network.Changes < 0 || bind(s_network.Changes, reinterpret_cast<sockaddr*>(&address), sizeof address))
    Log::Warning("Changes of the network go unnoticed");
}

Request<std::vector<std::string>> LookUp(const std::string& host) {
  Sent(Traffic::LookUp, host);
  std::packaged_task<std::vector<std::string>()> task([host] { return AddressesOf(host); });
  LookUpUnderWay lookUp{task.get_future(), {}};
  Request<std::vector<std::string>> request = lookUp.Asked.Get();
  s_lookUps.push_back(std::move(lookUp));
  std::thread(std::move(task)).detach();
  return request;
}

Request<std::optional<double>> Ping(const std::string& host) {
  const Promise<std::optional<double>> promise;
  Request<std::optional<double>> request = promise.Get();
  if (IsCutOff()) {
    promise.Succeed({});
    return request;
  }
  Sent(Traffic::Request, host);
  Transfers::Get().Ping(host,
                        [promise](double time) { promise.Succeed(time < 0 ? std::nullopt : std::optional(time)); });
  return request;
}

void Pretend(Quality quality) {
  s_network.Pretended = quality;
  s_network.MayHaveChanged = true;
}
bool IsCutOff() { return s_network.Pretended == Quality::Off; }
bool IsSlow() { return s_network.Pretended == Quality::Slow; }
}  // namespace Network

UdpSocket::UdpSocket(const std::string& address, uint16_t port) : _address(address) {
  const Addresses peer = Resolve(address.c_str(), std::to_string(port).c_str(), AI_NUMERICHOST | AI_NUMERICSERV);
  if (!peer) throw ArgumentError("address", "Not an address: " + address);
  _socket = socket(peer->ai_family, SOCK_DGRAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
  const int reuse = 1;
  if (_socket >= 0) setsockopt(_socket, SOL_SOCKET, SO_REUSEADDR, &reuse, sizeof reuse);
  if (_socket < 0 || connect(_socket, peer->ai_addr, peer->ai_addrlen)) {
    const std::string why = std::strerror(errno);
    if (_socket >= 0) close(_socket);
    throw IoError("No way to " + address + ": " + why);
  }
}

UdpSocket::~UdpSocket() {
  std::erase(s_expecting, _socket);
  close(_socket);
}

bool UdpSocket::Send(ByteView datagram) {
  if (Network::IsCutOff() || send(_socket, datagram.data(), datagram.size(), 0) != ssize_t(datagram.size()))
    return false;
  std::erase(s_expecting, _socket);
  s_expecting.push_back(_socket);
  Network::Sent(Traffic::Datagram, _address);
  return true;
}

std::optional<Bytes> UdpSocket::Receive() {
  constexpr size_t LargestDatagram = 65'536;
  Bytes datagram(LargestDatagram);
  const ssize_t size = recv(_socket, datagram.data(), datagram.size(), 0);
  if (size < 0) {
    if (errno == EAGAIN || errno == EWOULDBLOCK || errno == EINTR) return {};
    std::erase(s_expecting, _socket);
    throw IoError(std::string("Receiving failed: ") + std::strerror(errno));
  }
  std::erase(s_expecting, _socket);
  datagram.resize(size_t(size));
  return datagram;
}
