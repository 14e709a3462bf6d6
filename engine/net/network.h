#pragma once
// The network itself: whether there is one, who is where, datagrams.
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "loop/request.h"
#include "object/bytes.h"
#include "object/event.h"

enum class NetworkStatus { None = 0, Carrier = 1, Local = 2 };
enum class Traffic { Request, Datagram, LookUp };

namespace Network {
NetworkStatus Status();  // read live

// Once after Watch, also when nothing has changed since the start; then once for each change.
void Watch();
extern Event<bool> Reported;

Request<std::vector<std::string>> LookUp(const std::string& host);  // addresses in order; empty if there are none
// Milliseconds until the host answers a greeting, or refuses it; none after 5 s.
Request<std::optional<double>> Ping(const std::string& host);

// For tests and play scripts.
extern Event<Traffic, const std::string&> Sent;  // all that leaves the game, with its address or host
enum class Quality { AsItIs, Off, On, Slow };
void Pretend(Quality quality);
bool IsCutOff();  // pretends to be off: requests fail
bool IsSlow();
}  // namespace Network

// Datagrams to and from one peer. Never blocks: ask it once a frame.
class UdpSocket {
 public:
  UdpSocket(const std::string& address, uint16_t port);  // an address as LookUp gives it
  ~UdpSocket();
  UdpSocket(const UdpSocket&) = delete;

  bool Send(ByteView datagram);
  std::optional<Bytes> Receive();  // none: nothing yet; throws IoError, for example when the peer refuses

 private:
  int _socket;
  std::string _address;
};
