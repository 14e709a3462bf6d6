#pragma once
// Asks a time server for the time: up to five attempts, one after the other, alternating between its addresses.
//
//   NtpClient client("time.example.org");
//   client.RequestInternetTime({this, &Clock::OnTime});
#include <memory>
#include <string>
#include <vector>

#include "game/core/time/utilities_timer.h"
#include "loop/request.h"
#include "net/network.h"
#include "object/date_time.h"

class NtpClient : public Object {
 public:
  static constexpr int AttemptCountMax = 5;

  explicit NtpClient(const std::string& server);  // a host, with a port if that is not 123

  // One of the two is called, once, in a later frame. While it is still asking, who comes to it shares the answer.
  void RequestInternetTime(Handler<DateTime> onResponse, Handler<> onTimeout = {}, float timeout = 1);

 private:
  void Step();
  void Attempt();
  void OnAddressesFound();
  void Send();
  void Receive();
  void FailAttempt();
  void End(std::optional<DateTime> time);

  std::string _host;
  uint16_t _port = 123;
  std::vector<Handler<DateTime>> _responseReceived;
  std::vector<Handler<>> _timeoutElapsed;
  Request<std::vector<std::string>> _lookUp;
  std::vector<std::string> _addresses;
  std::unique_ptr<UdpSocket> _socket;  // while it waits for an answer
  uint64_t _mark = 0;                  // of the question
  int _failedAttempts = 0;
  bool _isActive = false;
  Vantor::Utilities::Timer _timer;
};
