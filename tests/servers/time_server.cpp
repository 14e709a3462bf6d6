#include "tests/servers/time_server.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <chrono>
#include <cmath>
#include <cstring>

namespace {
constexpr size_t Originate = 24, Receive = 32, Transmit = 40;  // where the three times stand
using Datagram = std::array<uint8_t, 48>;

// Seconds since 1900 and their fraction, 32 bits each, big-endian.
void WriteTime(Datagram& datagram, size_t place, DateTime time) {
  constexpr double Counted = 4'294'967'296.0;  // the count begins anew in 2036
  const uint64_t fixed = uint64_t(std::fmod(time.ToUnix() + 2'208'988'800.0, Counted) * Counted);
  for (size_t i = 0; i < 8; ++i) datagram[place + i] = uint8_t(fixed >> (56 - 8 * i));
}

DateTime MachineTime() {
  return DateTime::FromUnix(std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count());
}
}  // namespace

TimeServer::TimeServer() : _socket(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {
  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof address;
  bind(_socket, reinterpret_cast<sockaddr*>(&address), size);
  getsockname(_socket, reinterpret_cast<sockaddr*>(&address), &size);
  _port = ntohs(address.sin_port);
  _thread = std::thread([this] { Work(); });
}

TimeServer::~TimeServer() {
  _isEnding = true;
  _thread.join();
  close(_socket);
}

void TimeServer::Work() {
  constexpr int Patience = 20;  // milliseconds until it looks whether it should end
  while (!_isEnding) {
    pollfd waiting{_socket, POLLIN, 0};
    if (poll(&waiting, 1, Patience) <= 0) continue;
    Datagram datagram{};
    sockaddr_storage sender;
    socklen_t size = sizeof sender;
    if (recvfrom(_socket, datagram.data(), datagram.size(), 0, reinterpret_cast<sockaddr*>(&sender), &size) != 48)
      continue;
    ++_requests;
    const TimeAnswer answer = _answer;
    if (answer == TimeAnswer::None) continue;
    std::memcpy(&datagram[Originate], &datagram[Transmit], 8);
    datagram[0] = 0x24;  // version 4, a server
    datagram[1] = 1;
    const DateTime time = _time ? DateTime{_time} : MachineTime();
    WriteTime(datagram, Receive, time);
    WriteTime(datagram, Transmit, time);
    if (answer == TimeAnswer::Zero) std::memset(&datagram[Transmit], 0, 8);
    if (answer == TimeAnswer::Foreign) WriteTime(datagram, Originate, time - 3600);
    sendto(_socket, datagram.data(), datagram.size(), 0, reinterpret_cast<sockaddr*>(&sender), size);
  }
}
