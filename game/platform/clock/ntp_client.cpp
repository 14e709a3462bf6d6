/*
 * Asks a time server over UDP without blocking, driven by Step once per update while a request
 * runs. An attempt looks up the addresses if there are none yet, sends a question and then polls
 * for the reply until the timer runs out. A failed attempt leads to the next one through
 * FailAttempt, and End closes the request, whether with a time or without. Callers that come in
 * the meantime are added to the handlers of the running request.
 */
#include "game/platform/clock/ntp_client.h"

#include <cstring>

#include "data/text.h"
#include "game/core/time/update_runner.h"
#include "game/platform/clock/ntp_datagram.h"
#include "net/url.h"
#include "object/guid.h"
#include "object/log.h"

namespace {
// The attempt fails when its time is over.
void Warn(const std::string& step) {
  Log::Warning("NtpClientRequest." + step + ": Caught SocketException. Cannot connect to server.");
}
}  // namespace

NtpClient::NtpClient(const std::string& server) {
  // The scheme is put in front only to let the URL parser split host and port: "host:1234" sets
  // _port to 1234, while "host" keeps the default.
  const auto address = Url::Parse("ntp://" + server);
  if (!address) throw ArgumentError("server", "Not a host: " + server);
  _host = address->Host;
  if (const auto port = ParseNumber(address->Port)) _port = uint16_t(*port);
  _timer.OnDone = [this] { FailAttempt(); };
}

void NtpClient::RequestInternetTime(Handler<DateTime> onResponse, Handler<> onTimeout, float timeout) {
  std::erase(_responseReceived, onResponse);  // who asks again is told once
  std::erase(_timeoutElapsed, onTimeout);
  _responseReceived.push_back(std::move(onResponse));
  _timeoutElapsed.push_back(std::move(onTimeout));
  // A request that joins a running one adds its handlers only; its own timeout is not used.
  if (std::exchange(_isActive, true)) return;
  _failedAttempts = 0;
  _addresses.clear();  // those of a pool change
  _timer.SetStartTime(timeout);
  UpdateRunner::UpdateCallback.Add(this, &NtpClient::Step);
  Attempt();
}

void NtpClient::Step() {
  // Receives before the timer moves on, so an answer that is already there counts even in the
  // frame in which the time runs out.
  if (_socket) Receive();
  _timer.Update();
}

void NtpClient::Attempt() {
  // Started before the lookup, so that a slow lookup uses up attempts too instead of holding the
  // request open.
  _timer.Start();
  if (!_addresses.empty()) return Send();
  if (!_lookUp.IsDone()) return;  // a slow one from the last attempt
  _lookUp = Network::LookUp(_host);
  _lookUp.Completed().Add(this, &NtpClient::OnAddressesFound);
}

void NtpClient::OnAddressesFound() {
  _addresses = _lookUp.Result();
  // The lookup can outlast the request that began it. If another request is active by then, the
  // addresses serve that one.
  if (!_isActive) return;
  // The server gets the full time, not what the lookup left of it.
  _timer.Start();
  if (_addresses.empty()) return Warn("GetHostEntryAsync");
  Send();
}

void NtpClient::Send() {
  const Guid random = Guid::Make();
  // Eight random bytes mark the question; Receive accepts only a reply that returns them.
  std::memcpy(&_mark, random.Bytes().data(), sizeof _mark);
  const NtpDatagram question(_mark);
  try {
    // The count of failures picks the address: with three addresses the five attempts use 0, 1, 2,
    // 0, 1.
    _socket = std::make_unique<UdpSocket>(_addresses[size_t(_failedAttempts) % _addresses.size()], _port);
    for (int copy = 0; copy < 2; ++copy) _socket->Send(question.Bytes());  // datagrams get lost
  } catch (const IoError&) {
    Warn("SendRequest");
  }
}

// Empties the queue of the socket, passing over datagrams of another size or mark. The first one
// with the right mark decides: without a usable time it fails the attempt at once, before the
// timer does.
void NtpClient::Receive() {
  std::optional<DateTime> time;
  bool hasFailed = false;
  try {
    while (const std::optional<Bytes> received = _socket->Receive()) {
      if (received->size() != NtpDatagram::Size) continue;
      const NtpDatagram reply(*received);
      if (reply.Read(NtpDatagram::Originate) != _mark) continue;  // somebody else's
      time = reply.Answer();
      hasFailed = !time;
      break;
    }
  } catch (const IoError&) {
    hasFailed = true;
  }
  // Acted on only after the loop, because End and FailAttempt destroy the socket that the loop
  // reads from.
  if (time)
    End(time);
  else if (hasFailed)
    FailAttempt();
}

void NtpClient::FailAttempt() {
  _socket.reset();
  // Failures one to four start another attempt, the fifth ends the request.
  if (++_failedAttempts < AttemptCountMax)
    Attempt();
  else
    End({});
}

// All state is reset before the first handler is called, so a handler that asks again starts a
// fresh request. Both lists are emptied, though only one of them is called.
void NtpClient::End(std::optional<DateTime> time) {
  UpdateRunner::UpdateCallback.Remove(this, &NtpClient::Step);
  _timer.Stop();
  _socket.reset();
  _isActive = false;
  const auto responseReceived = std::exchange(_responseReceived, {});  // a handler may ask again
  const auto timeoutElapsed = std::exchange(_timeoutElapsed, {});
  if (time)
    for (const Handler<DateTime>& handler : responseReceived) handler(*time);
  else
    for (const Handler<>& handler : timeoutElapsed) handler();
}
