/*
 * Downloads a large file from a server in this program into a sink that only counts bytes, and
 * reports seconds per megabyte and the growth of used memory. Both measures leave out the server's
 * preparation: time starts with the last frame that has no status yet, memory with the first that
 * has one.
 */
#include <malloc.h>

#include <chrono>
#include <thread>

#include "data/files.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "net/http.h"
#include "tests/servers/content_server.h"
#include "tools/bench/bench.h"

namespace {
struct Counter : IHttpSink {
  uint64_t Bytes = 0;
  bool Data(ByteView chunk) override {
    Bytes += chunk.size();
    return true;
  }
  float Progress() const override { return 0; }
};
}  // namespace

BENCH("HTTP into a sink, 60 frames a second") {
  Session session({.Stepped = false});
  const std::string folder = Files::Path(Folder::Cache);
  const size_t size = bench.IsOnce() ? 5 << 20 : 100 << 20;
  Files::Write(folder + "/large", Bytes(size));
  ContentServer server(folder);
  const auto request = HttpRequest::Make("GET", server.Url() + "large");
  request->Sink = std::make_shared<Counter>();
  request->Send();
  auto start = std::chrono::steady_clock::now(), frame = start;
  // Blocks that malloc maps on their own are missing from uordblks and counted in hblkhd, so a
  // large buffer shows only in the sum.
  const auto memory = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd) / (1 << 20); };
  double atFirst = 0, most = 0;  // from the answer on: the server keeps its whole file in this program's memory
  while (request->Outcome() == HttpOutcome::Running) {
    most = std::max(most, atFirst > 0 ? memory() - atFirst : 0);
    FrameLoop::RunMeasuredFrame();
    if (request->Status() > 0 && atFirst == 0) atFirst = memory();
    if (request->Status() < 0) start = frame;  // the server still reads its file
    // The deadline advances by a fixed step, so one slow frame does not delay those after it.
    std::this_thread::sleep_until(frame += std::chrono::microseconds(16'667));
  }
  const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - start;
  bench.Amount(1 / 50.0, "s per MB", taken.count() / (double(size) / 1e6));
  bench.Amount(4, "MB more memory", most);
}
