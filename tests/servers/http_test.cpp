/*
 * Sends requests to a server on this machine and checks how they end: outcome, status, bytes
 * received and the calls a sink gets. The fixture writes two small files, serves their folder and
 * runs frames until a request ends or a limit is reached. A status of -1 means no answer yet, and
 * 0 that the request ended without one. Most tests change the server's behaviour first and then
 * read both sides, the request's results and the server's list of what it was asked.
 */
#include "net/http.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>

#include "data/files.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "net/network.h"
#include "object/error.h"
#include "tests/servers/content_server.h"

using testing::ElementsAre;

namespace {
// Writes its calls into one string, so that a single comparison checks both which came and in what
// order. Refuses and Throws are the two ways to turn data down.
struct Sink : IHttpSink {
  std::string Calls, Text;
  bool Refuses = false, Throws = false;
  void Length(uint64_t bytes) override { Calls += "length " + std::to_string(bytes) + ", "; }
  bool Data(ByteView chunk) override {
    // Only the first chunk is noted, because the number of chunks depends on timing: ten bytes in
    // four chunks still give one "data, ".
    if (Text.empty()) Calls += "data, ";
    if (Throws) throw IoError("The disk is full");
    Text += AsText(chunk);
    return !Refuses;
  }
  void Complete() override { Calls += "complete, "; }
  float Progress() const override { return 0.25f; }
};

// Members are destroyed in reverse order, so the server is gone before the session ends.
struct HttpTest : testing::Test {
  Session Run;
  // The member hides the enumeration of the same name, hence the leading colons.
  std::string Folder = Files::Path(::Folder::Cache);
  std::unique_ptr<ContentServer> Server;

  HttpTest() {
    Files::WriteText(Folder + "/file", "0123456789");
    Files::WriteText(Folder + "/empty", "");
    Server = std::make_unique<ContentServer>(Folder);
  }
  // The limit counts frames of a sixtieth of a second: 20 seconds are 1200 frames, 0.2 are 12.
  // Reaching it is no failure here; the request is then still Running, which the caller has to
  // check.
  static void Finish(HttpRequest& request, double seconds = 20) {
    for (int frame = 0; request.Outcome() == HttpOutcome::Running && frame < seconds * 60; ++frame)
      FrameLoop::RunFrame(1 / 60.0f);
  }
};
}  // namespace

TEST_F(HttpTest, HowItEndsForEachWayAServerBehaves) {
  using enum HttpOutcome;
  Server->Redirect("/moved", "/file");
  Server->Redirect("/circle", "/circle");
  // Bytes counts the body that arrived, not the one announced: cut at 4, the file still gives
  // "length 10" but only 4 bytes and no "complete". A redirect that is followed shows the sink
  // nothing of its own, and one that leads in a circle ends with its 302 and no calls.
  const struct {
    const char* Path;
    Trouble Problem;
    HttpOutcome Outcome;
    int64_t Status;
    size_t Bytes;
    const char* Calls;
  } cases[] = {
      {"file", {}, Success, 200, 10, "length 10, data, complete, "},
      {"empty", {}, Success, 200, 0, "length 0, complete, "},
      {"moved", {}, Success, 200, 10, "length 10, data, complete, "},
      {"none", {}, ProtocolError, 404, 76, "length 76, data, complete, "},
      {"file", {.Status = 500}, ProtocolError, 500, 7, "length 7, data, complete, "},
      {"file", {.CutAt = 4}, ConnectionError, 200, 4, "length 10, data, "},
      {"file", {.BytesPerSecond = 40}, Success, 200, 10, "length 10, data, complete, "},
      {"circle", {}, ConnectionError, 302, 0, ""},
  };
  for (const auto& expected : cases) {
    // Replaces the trouble of the case before, so an empty one makes the server behave again.
    Server->Misbehave(expected.Problem);
    for (bool hasSink : {false, true}) {
      SCOPED_TRACE(std::string(expected.Path) + " " + std::to_string(expected.Status) + (hasSink ? " sink" : ""));
      const auto request = HttpRequest::Make("GET", Server->Url() + expected.Path);
      const auto sink = std::make_shared<Sink>();
      if (hasSink) request->Sink = sink;
      auto sent = request->Send();
      EXPECT_EQ(request->Status(), -1);
      Finish(*request);
      EXPECT_EQ(request->Outcome(), expected.Outcome) << request->Error();
      const char* refusal = expected.Status == 404 ? "HTTP/1.1 404 Not Found" : "HTTP/1.1 500 Internal Server Error";
      // The error is the bare status line exactly when the server refused, and something else in
      // the other cases.
      EXPECT_EQ(request->Error() == refusal, expected.Status >= 400) << request->Error();
      EXPECT_EQ(request->Status(), expected.Status);
      EXPECT_EQ(request->Received(), expected.Bytes);
      // What Send returns succeeds even when the connection broke: it tells that the request is
      // over, and Outcome tells how.
      EXPECT_EQ(sent.State(), RequestState::Succeeded);
      EXPECT_EQ(sink->Calls, hasSink ? expected.Calls : "");
      // The body goes either to the sink or into Reply, never both, while Received counts it in
      // both cases.
      EXPECT_EQ(request->Reply().size(), hasSink ? 0 : expected.Bytes);
      // With a sink the progress is the sink's own, here 0.25, so 1 is expected only of a success
      // without one.
      EXPECT_TRUE(request->Progress() == 1 || hasSink || expected.Outcome != Success);
    }
  }
}

TEST_F(HttpTest, NobodyThere) {
  // The address holds the port, so it is taken before the server goes; afterwards nobody listens
  // there.
  const std::string url = Server->Url();
  Server.reset();
  const auto refused = HttpRequest::Make("GET", url + "file");
  refused->Send();
  Finish(*refused);
  EXPECT_EQ(refused->Outcome(), HttpOutcome::ConnectionError);
  EXPECT_EQ(refused->Status(), 0);
  const auto elsewhere = HttpRequest::Make("GET", "ftp://127.0.0.1/");
  elsewhere->Send();
  Finish(*elsewhere);
  EXPECT_EQ(elsewhere->Outcome(), HttpOutcome::ConnectionError);
}

// The silent server keeps the request waiting, so Abort meets it before any answer. Neither the
// sink nor the listener may hear of it, then or later.
TEST_F(HttpTest, AnAbortedRequestCallsNobody) {
  Server->Misbehave({.IsSilent = true});
  const auto request = HttpRequest::Make("GET", Server->Url() + "file");
  const auto sink = std::make_shared<Sink>();
  request->Sink = sink;
  Object owner;
  bool isTold = false;
  request->Send().Completed().Add(&owner, [&] { isTold = true; });
  Finish(*request, 0.2);
  EXPECT_EQ(request->Status(), -1);
  request->Abort();
  // Ends the silence, which makes the server hang up; the frames that follow would bring a late
  // call to light.
  Server->Misbehave({});
  Finish(*request, 0.2);
  EXPECT_FALSE(isTold);
  EXPECT_EQ(sink->Calls, "");
  EXPECT_EQ(request->Status(), 0);
}

TEST_F(HttpTest, MethodsHeadersAndRanges) {
  const auto head = HttpRequest::Make("HEAD", Server->Url() + "file");
  head->Send();
  Finish(*head);
  EXPECT_EQ(head->ReplyHeader("etag"), "\"781e5e245d69b566979b86e28d23f2c7\"");
  EXPECT_EQ(head->ReplyHeader("Content-Length"), "10");
  // The answer to HEAD names the length of the body, 10, without sending it.
  EXPECT_EQ(head->Received(), 0u);

  Server->DemandCookie("key=1");
  // From offset 7 on, the ten digits leave "789", sent as 206. Without the cookie the same request
  // gets 403.
  for (const auto& [cookie, status, text] : {std::tuple{"", 403, ""}, {"a=b;key=1", 206, "789"}}) {
    const auto part = HttpRequest::Make("GET", Server->Url() + "file");
    part->Headers = {{"Range", "bytes=7-"}, {"Cookie", cookie}};
    part->Send();
    Finish(*part);
    EXPECT_EQ(part->Status(), status);
    EXPECT_EQ(status == 206 ? AsText(part->Reply()) : "", text);
  }
  // A server may answer a range with 200 and the whole file, so a caller has to look at the status
  // before appending: here 10 bytes come instead of 3.
  Server->IgnoreRanges();
  const auto whole = HttpRequest::Make("GET", Server->Url() + "file");
  whole->Headers = {{"Range", "bytes=7-"}, {"Cookie", "key=1"}};
  whole->Send();
  Finish(*whole);
  EXPECT_EQ(whole->Status(), 200);
  EXPECT_EQ(whole->Received(), 10u);
  const auto forged = HttpRequest::Make("GET", Server->Url());
  // A line break in a value would start a second header, C, so Send throws.
  forged->Headers["A"] = "b\r\nC: d";
  EXPECT_THROW(forged->Send(), ArgumentError);
}

TEST_F(HttpTest, ASinkMayRefuseAndNobodyKeepsTooMuch) {
  // Returning false and throwing end alike: a DataError, no Complete, and the exception does not
  // reach the frame loop.
  for (const auto way : {&Sink::Refuses, &Sink::Throws}) {
    const auto refused = HttpRequest::Make("GET", Server->Url() + "file");
    const auto sink = std::make_shared<Sink>();
    *sink.*way = true;
    refused->Sink = sink;
    refused->Send();
    Finish(*refused);
    EXPECT_EQ(refused->Outcome(), HttpOutcome::DataError);
    EXPECT_EQ(sink->Calls, "length 10, data, ");
    EXPECT_EQ(refused->Progress(), 0.25f);
  }

  // One byte more than 64 MiB, without a sink: a reply kept in memory is given up with a DataError
  // instead of growing on.
  Files::Write(Folder + "/large", Bytes((64 << 20) + 1));
  const auto large = HttpRequest::Make("GET", Server->Url() + "large");
  large->Send();
  Finish(*large, 60);
  EXPECT_EQ(large->Outcome(), HttpOutcome::DataError);
}

TEST_F(HttpTest, OnlyTrustedCertificatesWithTheRightName) {
  const std::string make =
      "cd " + Folder +
      " && openssl req -x509 -newkey rsa:2048 -nodes -keyout ca.key -out ca.pem -subj /CN=Tests 2>/dev/null"
      " && sign() { openssl req -newkey rsa:2048 -nodes -keyout $1.key -out $1.csr -subj /CN=$1 2>/dev/null"
      " && printf \"subjectAltName=$2\" > $1.ext && openssl x509 -req -in $1.csr -CA ca.pem -CAkey ca.key"
      " -extfile $1.ext -out $1.pem 2>/dev/null; }"
      " && sign here IP:127.0.0.1 && sign elsewhere DNS:example.org";
  ASSERT_EQ(std::system(make.c_str()), 0);
  const auto ask = [&](const char* name) {
    const ContentServer server(Folder, {Folder + "/" + name + ".pem", Folder + "/" + name + ".key"});
    const auto request = HttpRequest::Make("GET", server.Url() + "file");
    request->Send();
    Finish(*request);
    return request->Outcome();
  };
  // Has to come before Http::Trust, as the same certificate is accepted afterwards.
  EXPECT_EQ(ask("here"), HttpOutcome::ConnectionError) << "nobody vouches for this certificate";
  Http::Trust(Folder + "/ca.pem");
  EXPECT_EQ(ask("here"), HttpOutcome::Success);
  EXPECT_EQ(ask("elsewhere"), HttpOutcome::ConnectionError) << "a certificate for another name";

  ContentServer secure(Folder, {Folder + "/here.pem", Folder + "/here.key"});
  secure.Redirect("/down", Server->Url() + "file");
  // The second address goes from http to https and back to http, so the step down is refused in
  // the middle of a chain too.
  Server->Redirect("/up", secure.Url() + "down");
  for (const std::string& url : {secure.Url() + "down", Server->Url() + "up"}) {
    const auto request = HttpRequest::Make("GET", url);
    request->Send();
    Finish(*request);
    EXPECT_EQ(request->Outcome(), HttpOutcome::ConnectionError) << "from https to http";
  }
  // Both chains would have ended at /file on this server; its list shows that it was never asked
  // for.
  EXPECT_THAT(Server->Requests(), ElementsAre("GET /up"));
  Http::Trust("");
}

TEST_F(HttpTest, PretendedNetworks) {
  Network::Pretend(Network::Quality::Off);
  const auto request = HttpRequest::Make("GET", Server->Url() + "file");
  request->Send();
  Finish(*request);
  EXPECT_EQ(request->Outcome(), HttpOutcome::ConnectionError);
  EXPECT_EQ(request->Status(), 0);
  // The server is running and notes what reaches it, so an empty list means that the request never
  // left.
  EXPECT_TRUE(Server->Requests().empty());
}
