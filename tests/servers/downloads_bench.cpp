#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

#include "data/json.h"
#include "device/host.h"
#include "game/content/downloads/asset_downloader.h"
#include "game/content/downloads/asset_files.h"
#include "game/content/downloads/manifest_manager.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "tests/servers/content_server.h"
#include "tools/bench/bench.h"

namespace {
double Worked() {  // milliseconds that this thread has had of a processor
  timespec time;
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
}  // namespace

BENCH("a large download, 60 frames a second") {
  Session session({.Stepped = false});
  const std::string folder = Files::Path(Folder::Cache);
  const Bytes data(bench.IsOnce() ? 5 << 20 : 100 << 20);
  Files::Write(folder + "/large.mp4", data);
  ContentServer server(folder);
  Host::Current().Settings.Set("content_server", server.Url());
  const auto request = AssetDownloader::Instance().Download("large.mp4");
  using Clock = std::chrono::steady_clock;
  auto start = Clock::now(), frame = start;
  const auto memory = [] { return double(mallinfo2().uordblks + mallinfo2().hblkhd) / (1 << 20); };
  double atFirst = 0, most = 0,
         longest = 0;  // from the first bytes on: the server keeps its whole file in this program
  while (!request->IsComplete()) {
    const double before = Worked();
    FrameLoop::RunMeasuredFrame();
    if (atFirst > 0) longest = std::max(longest, Worked() - before);
    if (request->Progress() == 0) start = Clock::now();
    if (request->Progress() > 0 && atFirst == 0) atFirst = memory();
    if (request->Progress() > 0 && request->Progress() < 1) most = std::max(most, memory() - atFirst);
    std::this_thread::sleep_until(frame += std::chrono::microseconds(16'667));
  }
  const std::chrono::duration<double> taken = Clock::now() - start;
  bench.Amount(0, "failure", double(request->FailReason()));
  bench.Amount(3 / 100.0, "s per MB", taken.count() / (double(data.size()) / 1e6));
  bench.Amount(8, "MB more memory", most);
  bench.Amount(10, "ms of work in the longest frame", longest);
}

BENCH("a list of 100,000 files arrives") {
  Session session({.Stepped = false});
  const std::string folder = Files::Path(Folder::Cache);
  ValueMap listed;
  for (int i = 0; i < (bench.IsOnce() ? 1000 : 100'000); ++i)
    listed.Set("films/" + std::to_string(i) + ".mp4", ValueMap{{"hash", "9e107d9d372bb6826bd81d3542a419d6"}});
  Files::WriteText(folder + "/Manifest.json", WriteJson(listed));
  ContentServer server(folder);
  Host::Current().Settings.Set("content_server", server.Url());
  ManifestManager& manifests = ManifestManager::Instance();
  FrameLoop::RunMeasuredFrame();
  manifests.InitializeManifest();
  double longest = 0;
  while (!manifests.IsInitialized()) {
    const double before = Worked();
    FrameLoop::RunMeasuredFrame();
    longest = std::max(longest, Worked() - before);
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  bench.Amount(0, "files missing", double(listed.size() - manifests.ServerManifest().Files.size()));
  bench.Amount(20, "ms of work in the longest frame", longest);
}
