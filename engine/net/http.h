#pragma once
// HTTP requests.
//
//   auto request = HttpRequest::Make("GET", "https://example.org/a.png");
//   co_await request->Send();
//   if (request->Outcome() == HttpOutcome::Success) picture = DecodePicture(request->Reply());
//
// Headers and body go out as given. There is no time-out and no retry; ten redirects are followed, never from https to
// http. Certificate and host name are always checked; plain http goes to this machine only.
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "loop/request.h"
#include "object/bytes.h"

enum class HttpOutcome {
  Running,
  Success,
  ConnectionError,  // no answer, or one that was cut short, whatever its status
  ProtocolError,    // a status from 400 on; the body has arrived all the same
  DataError         // the sink refused it or threw, or it was larger than 64 MB
};

// Takes a body piece by piece instead of letting the request keep it. Called on the main thread; the status and the
// headers can be read from the first call on.
struct IHttpSink {
  virtual ~IHttpSink() = default;
  virtual void Length(uint64_t bytes) {}   // if the server tells it
  virtual bool IsReady() { return true; }  // false: the server waits, and the request stands still
  virtual bool Data(ByteView chunk) = 0;   // false stops the request
  virtual void Complete() {}               // all of it has come
  virtual float Progress() const = 0;      // is the request's
};

// Once sent, it is kept until it has ended.
class HttpRequest : public std::enable_shared_from_this<HttpRequest> {
 public:
  static std::shared_ptr<HttpRequest> Make(std::string method, std::string url);
  ~HttpRequest();

  std::map<std::string, std::string> Headers;
  Bytes Body;
  std::shared_ptr<IHttpSink> Sink;
  std::string PinnedKey;  // "sha256//" and the Base64 digest of the only public key that the server may have

  Request<> Send();  // succeeds when the request has ended, whatever its outcome
  void Abort();      // nothing more is called; who awaits it goes on

  HttpOutcome Outcome() const { return _outcome; }
  int64_t Status() const { return _status; }           // -1 until the answer begins; 0: it ended without one
  const std::string& Error() const { return _error; }  // of a refusal the answer's first line
  float Progress() const;                              // 0 to 1; 1 at a good end
  uint64_t Received() const { return _received; }
  ByteView Reply() const { return _reply; }
  std::optional<std::string> ReplyHeader(std::string_view name) const;  // in any letter case
  const std::map<std::string, std::string>& ReplyHeaders() const { return _replyHeaders; }

 private:
  friend struct HttpRequests;
  HttpRequest(std::string method, std::string url);
  void Advance();
  bool TakeAnswer();
  bool TakeData();
  bool TellSink(const std::function<bool(IHttpSink&)>& call);
  void Refuse(std::string why);
  void End(HttpOutcome outcome, std::string error);

  std::string _method, _url;
  std::shared_ptr<struct Transfer> _transfer;
  Promise<> _promise;
  Request<> _sent;
  HttpOutcome _outcome = HttpOutcome::Running;
  int64_t _status = -1, _length = -1;
  uint64_t _received = 0;
  std::string _error;
  Bytes _reply;
  std::map<std::string, std::string> _replyHeaders;
};

namespace Http {
// For tests: also trusts the authority whose certificate (PEM) stands in this file.
void Trust(const std::string& authority);
}  // namespace Http
