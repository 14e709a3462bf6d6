#pragma once
// A web server on this machine, for tests of what the game does online.
//
//   ContentServer server(folder);
//   server.Misbehave({.CutAt = 1000});
//   auto request = HttpRequest::Make("GET", server.Url() + "a.png");
//   EXPECT_THAT(server.Requests(), ElementsAre("GET /a.png"));
//
// A program of its own is told by a request:
// /trouble?delay=1&status=500&cut=10&hold=10&rate=1000&silent=1&size=9000000, all of it optional; a play script says:
// trouble configuration_server "status=500".
#include <condition_variable>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace httplib {
struct Request;
struct Response;
class Server;
}  // namespace httplib

struct Trouble {
  double Delay = 0;            // seconds before the answer
  bool IsSilent = false;       // never answers, and hangs up when the trouble is over
  int Status = 0;              // answers with this instead
  int64_t Size = 0;            // answers with so many bytes of anything instead
  int64_t CutAt = -1;          // breaks off after that many bytes of the body
  int64_t HoldAt = -1;         // gives no more than that many bytes of the body until the trouble is over
  int64_t BytesPerSecond = 0;  // 0: as fast as it goes
};

struct Certificate {
  std::string File, KeyFile;  // PEM
};

class LocalServer {
 public:
  explicit LocalServer(const Certificate& certificate = {});  // with one, it speaks https
  virtual ~LocalServer();

  std::string Url() const;                    // with a "/" at the end
  void Misbehave(const Trouble& trouble);     // from now on
  std::vector<std::string> Requests() const;  // "GET /a?b=c", in order

 protected:
  // A FormatError refuses the request.
  virtual void Answer(const httplib::Request& request, httplib::Response& response) = 0;
  virtual void TakeOwnTroubles(const httplib::Request& request) {}  // further words of /trouble
  virtual bool IsTroubled(const httplib::Request& request) const { return true; }
  void Start();             // at the end of the constructor of whoever answers
  void Stop();              // at the begin of its destructor
  mutable std::mutex Lock;  // guards what Answer shares with the test

 private:
  void Handle(const httplib::Request& request, httplib::Response& response);
  void Deliver(httplib::Response& response, const Trouble& trouble, int number);
  bool Wait(double seconds);  // false when the server ends meanwhile, here and below
  bool StayOut(int number);   // until the trouble is another one than this

  std::unique_ptr<httplib::Server> _server;
  bool _isSecure;
  int _port = 0;
  Trouble _trouble;
  int _troubles = 0;  // so far
  std::vector<std::string> _requests;
  std::condition_variable _ending;
  bool _isEnding = false;
  std::thread _thread;
};
