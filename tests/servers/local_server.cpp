/*
 * Runs an httplib server on its own thread and spoils its answers as the current trouble says.
 * Handle notes the request, copies the trouble and either answers at once or passes the body to
 * Deliver, which sends it in parts. Waiting handlers sleep on one condition variable that both
 * Misbehave and Stop wake. Lock guards the trouble, its number, the requests and the end.
 */
#include "tests/servers/local_server.h"

#include <httplib.h>

#include <algorithm>
#include <chrono>
#include <limits>

#include "object/error.h"

namespace {
std::unique_ptr<httplib::Server> MakeServer(const Certificate& certificate) {
  if (certificate.File.empty()) return std::make_unique<httplib::Server>();
  return std::make_unique<httplib::SSLServer>(certificate.File.c_str(), certificate.KeyFile.c_str());
}

// Parameters left out get the values of an untroubled server, so a bare /trouble ends the trouble.
Trouble ReadTrouble(const httplib::Request& request) {
  const auto number = [&](const char* name, double otherwise) {
    return request.has_param(name) ? std::stod(request.get_param_value(name)) : otherwise;
  };
  return {.Delay = number("delay", 0),
          .IsSilent = number("silent", 0) > 0,
          .Status = int(number("status", 0)),
          .Size = int64_t(number("size", 0)),
          .CutAt = int64_t(number("cut", -1)),
          .HoldAt = int64_t(number("hold", -1)),
          .BytesPerSecond = int64_t(number("rate", 0))};
}
}  // namespace

LocalServer::LocalServer(const Certificate& certificate)
    : _server(MakeServer(certificate)), _isSecure(!certificate.File.empty()) {}

LocalServer::~LocalServer() { Stop(); }

// Requests call the virtual Answer, so the derived object has to be complete by now. The port is
// bound before the thread starts, so Url is right once this returns.
void LocalServer::Start() {
  const auto handle = [this](const httplib::Request& request, httplib::Response& response) {
    Handle(request, response);
  };
  _server->Get(".*", handle).Post(".*", handle).Put(".*", handle);
  _server->set_keep_alive_timeout(30);   // for the first word of a client on a busy machine
  _server->set_keep_alive_max_count(1);  // or the end of a server would wait for the next request
  _port = _server->bind_to_any_port("127.0.0.1");
  _thread = std::thread([this] { _server->listen_after_bind(); });
  while (!_server->is_running()) std::this_thread::yield();
}

// Does nothing the second time, so a derived destructor may call it before the one here does.
// Handlers are woken before the join, which would otherwise wait for their delays.
void LocalServer::Stop() {
  if (!_thread.joinable()) return;
  {
    const std::lock_guard lock(Lock);
    _isEnding = true;
  }
  _ending.notify_all();
  _server->stop();
  _thread.join();
}

std::string LocalServer::Url() const {
  return (_isSecure ? "https://127.0.0.1:" : "http://127.0.0.1:") + std::to_string(_port) + "/";
}

void LocalServer::Misbehave(const Trouble& trouble) {
  {
    const std::lock_guard lock(Lock);
    _trouble = trouble;
    // The number tells troubles apart even if the same one is set again, so that also releases
    // those who stay out.
    ++_troubles;
  }
  _ending.notify_all();
}

std::vector<std::string> LocalServer::Requests() const {
  const std::lock_guard lock(Lock);
  return _requests;
}

// A new trouble wakes this too, but the condition looks only at the end, so a delay runs its full
// time.
bool LocalServer::Wait(double seconds) {
  std::unique_lock lock(Lock);
  return !_ending.wait_for(lock, std::chrono::duration<double>(seconds), [this] { return _isEnding; });
}

bool LocalServer::StayOut(int number) {
  std::unique_lock lock(Lock);
  _ending.wait(lock, [this, number] { return _isEnding || _troubles != number; });
  return !_isEnding;
}

void LocalServer::Handle(const httplib::Request& request, httplib::Response& response) {
  if (request.path == "/trouble") {
    TakeOwnTroubles(request);
    return Misbehave(ReadTrouble(request));
  }
  Trouble trouble;
  int number;
  {
    const std::lock_guard lock(Lock);
    _requests.push_back(request.method + " " + request.target);
    // Taken under the same lock as the trouble; otherwise a change in between would leave StayOut
    // waiting for the wrong one to end. The lock is released before any wait, which takes it
    // again.
    number = _troubles;
    if (IsTroubled(request)) trouble = _trouble;
  }
  if (trouble.IsSilent) {
    StayOut(number);
    response.set_content("nothing", "text/plain");
    // The text only gives the body a length, so that stopping before its first byte breaks the
    // answer off.
    return Deliver(response, {.CutAt = 0}, number);
  }
  if (trouble.Delay > 0 && !Wait(trouble.Delay)) return;
  if (trouble.Status) {
    response.status = trouble.Status;
    response.set_content("<html/>", "text/html");
  } else if (trouble.Size) {
    response.set_content(std::string(size_t(trouble.Size), '{'), "application/json");
  } else {
    try {
      Answer(request, response);
    } catch (const FormatError& error) {
      response.status = 400;
      response.set_content(error.what(), "text/plain");
    }
  }
  if (trouble.CutAt >= 0 || trouble.HoldAt >= 0 || trouble.BytesPerSecond > 0) Deliver(response, trouble, number);
}

void LocalServer::Deliver(httplib::Response& response, const Trouble& trouble, int number) {
  const std::string type = response.get_header_value("Content-Type");
  // The call below sets the type again, and headers can hold a name twice.
  response.headers.erase("Content-Type");
  constexpr size_t Never = std::numeric_limits<size_t>::max();
  const size_t end = trouble.CutAt >= 0 ? size_t(trouble.CutAt) : Never;
  const size_t halt = trouble.HoldAt >= 0 ? size_t(trouble.HoldAt) : Never;
  const std::string body = std::move(response.body);
  response.body.clear();
  // Runs after this method has returned, hence the copies of body and trouble. Returning false
  // breaks the connection off.
  response.set_content_provider(body.size(), type, [=, this](size_t offset, size_t length, httplib::DataSink& sink) {
    constexpr double Pause = 0.05;
    // At 40 bytes a second a part is 40 * 0.05 + 1 = 3 bytes, so ten go as 3, 3, 3 and 1. The
    // added one keeps slow rates from giving 0, which would end the answer.
    const size_t most = trouble.BytesPerSecond > 0 ? size_t(double(trouble.BytesPerSecond) * Pause) + 1 : length;
    if (offset >= halt && !StayOut(number)) return false;
    // Cut at 4 of 10, the first part is 4 bytes and the next 0, which ends it. The inner minimum
    // keeps the unsigned difference from wrapping. Past the halt the trouble is over, so the halt
    // no longer limits.
    const size_t part = std::min({length, most, end - std::min(end, offset), offset < halt ? halt - offset : length});
    if (part == 0) return false;
    sink.write(body.data() + offset, part);
    return trouble.BytesPerSecond <= 0 || Wait(Pause);
  });
}
