#include "net/http.h"

#include <algorithm>
#include <chrono>

#include "data/text.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "net/network.h"
#include "net/transfers.h"
#include "object/error.h"
#include "object/guard.h"

namespace {
constexpr uint64_t LargestReply = 64 << 20;

std::vector<std::shared_ptr<HttpRequest>> s_sent;
}  // namespace

// What the frame loop does with all of them.
struct HttpRequests {
  static bool HasNews(const HttpRequest& request) {
    const Transfer& transfer = *request._transfer;
    return transfer.HasEnded || !transfer.Waiting.empty() || (transfer.HasAnswer && request._status < 0);
  }

  // Stepped runs are faster than any server: while one is asked, a frame takes as long as it claims.
  static void LetTimePass() {
    Transfers& transfers = Transfers::Get();
    std::unique_lock lock(transfers.Lock);
    transfers.Arrived.wait_for(lock, std::chrono::duration<float>(Time::RawDelta()), [&] {
      const bool hasNews =
          std::any_of(s_sent.begin(), s_sent.end(), [](const auto& request) { return HasNews(*request); });
      return hasNews || (s_sent.empty() && transfers.PingsUnderWay == 0);
    });
  }

  static void Advance() {
    if (s_sent.empty() && !Transfers::IsPinging()) return;
    if (Session::IsStepped()) LetTimePass();
    for (const auto& request : std::vector(s_sent)) Guarded({}, [&] { request->Advance(); });
  }

  static void ForgetAll() {
    for (const auto& request : std::vector(s_sent)) request->Abort();
    Transfers::End();
  }
};

namespace {
const EngineEntry s_httpEntry(typeid(Phases::Completions), EngineOrder::Arrivals, typeid(HttpRequests),
                              &HttpRequests::Advance);
const EnginePart s_httpPart(PartOrder::HttpRequests, nullptr, &HttpRequests::ForgetAll);
}  // namespace

HttpRequest::HttpRequest(std::string method, std::string url) : _method(std::move(method)), _url(std::move(url)) {}
HttpRequest::~HttpRequest() = default;

std::shared_ptr<HttpRequest> HttpRequest::Make(std::string method, std::string url) {
  return std::shared_ptr<HttpRequest>(new HttpRequest(std::move(method), std::move(url)));
}

Request<> HttpRequest::Send() {
  if (_transfer) throw InvalidOperationError("A request is sent once");
  for (const auto& [name, value] : Headers)
    if ((name + value).find_first_of("\r\n") != std::string::npos)
      throw ArgumentError("Headers", "A line break in " + name);
  _transfer = std::make_shared<Transfer>();
  _transfer->Method = _method;
  _transfer->Url = _url;
  _transfer->Headers = Headers;
  _transfer->PinnedKey = PinnedKey;
  _transfer->Body = std::move(Body);
  s_sent.push_back(shared_from_this());
  _sent = _promise.Get();
  if (Network::IsCutOff()) {
    _transfer->Error = "The network is switched off";
    _transfer->HasEnded = true;
  } else {
    _transfer->MostBytesPerSecond = Network::IsSlow() ? 20'000 : 0;
    Transfers::Get().Begin(_transfer);
    Network::Sent(Traffic::Request, _url);
  }
  return _sent;
}

void HttpRequest::Abort() {
  if (!_transfer || _outcome != HttpOutcome::Running) return;
  const auto self = shared_from_this();
  Transfers::Get().Stop(_transfer);
  std::erase(s_sent, self);
  _outcome = HttpOutcome::ConnectionError;
  _status = std::max<int64_t>(_status, 0);
  _error = "Aborted";
  Sink = nullptr;
  _sent.Release();
}

void HttpRequest::Advance() {
  if (!TakeAnswer() || !TakeData()) return;
  {
    const std::lock_guard lock(Transfers::Get().Lock);
    if (!_transfer->HasEnded || !_transfer->Waiting.empty()) return;
    _error = _transfer->Error;
  }
  if (!_error.empty()) return End(HttpOutcome::ConnectionError, _error);
  const bool goesOn = TellSink([](IHttpSink& sink) {
    sink.Complete();
    return true;
  });
  if (!goesOn) return;
  if (_status < 400) return End(HttpOutcome::Success, {});
  End(HttpOutcome::ProtocolError, _transfer->StatusLine);
}

// False when the request has ended with it. A sink that throws has lost data, like one that refuses it.
bool HttpRequest::TellSink(const std::function<bool(IHttpSink&)>& call) {
  const auto sink = Sink;  // it may abort the request
  bool isTaken = !sink;
  if (sink) Guarded({}, [&] { isTaken = call(*sink); });
  if (!isTaken) Refuse("The data was refused");
  return _outcome == HttpOutcome::Running;
}

void HttpRequest::Refuse(std::string why) {
  if (_outcome != HttpOutcome::Running) return;
  Transfers::Get().Stop(_transfer);
  End(HttpOutcome::DataError, std::move(why));
}

// False until the status is known: no data is taken before, also none that comes in the meantime.
bool HttpRequest::TakeAnswer() {
  if (_outcome != HttpOutcome::Running) return false;  // aborted by the sink of another
  if (_status >= 0) return true;
  {
    const std::lock_guard lock(Transfers::Get().Lock);
    if (!_transfer->HasAnswer && !_transfer->HasEnded) return false;
    _status = _transfer->Status;
    _length = _transfer->Length;
    _replyHeaders = _transfer->ReplyHeaders;
  }
  return TellSink([this](IHttpSink& sink) {
    if (_length >= 0) sink.Length(uint64_t(_length));
    return true;
  });
}

// False when the request has ended with it.
bool HttpRequest::TakeData() {
  if (const auto sink = Sink; sink && !sink->IsReady()) return true;
  Bytes chunk;
  bool wasHeld;
  {
    const std::lock_guard lock(Transfers::Get().Lock);
    chunk.swap(_transfer->Waiting);
    wasHeld = std::exchange(_transfer->IsHeld, false);
  }
  if (wasHeld) Transfers::Get().Resume(_transfer);
  if (chunk.empty()) return true;
  _received += chunk.size();
  if (Sink) return TellSink([&](IHttpSink& sink) { return sink.Data(chunk); });
  if (_received > LargestReply) {
    Refuse("The reply is too large");
    return false;
  }
  _reply.insert(_reply.end(), chunk.begin(), chunk.end());
  return true;
}

void HttpRequest::End(HttpOutcome outcome, std::string error) {
  _outcome = outcome;
  _error = std::move(error);
  std::erase(s_sent, shared_from_this());
  _promise.Succeed();
}

float HttpRequest::Progress() const {
  if (Sink) return Sink->Progress();
  if (_outcome == HttpOutcome::Success) return 1;
  return _length > 0 ? std::min(1.0f, float(_received) / float(_length)) : 0;
}

std::optional<std::string> HttpRequest::ReplyHeader(std::string_view name) const {
  for (const auto& [known, value] : _replyHeaders)
    if (Compare(known, name, TextOrder::IgnoreCase) == 0) return value;
  return {};
}

void Http::Trust(const std::string& authority) { Transfers::Get().Trust(authority); }
