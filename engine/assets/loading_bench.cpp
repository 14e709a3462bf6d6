// Loading and compiling at full size. These take too long to be repeated a hundred times: the fastest of a few counts.
#include <unistd.h>
#include <zlib.h>

#include <chrono>
#include <fstream>
#include <random>
#include <thread>

#include "assets/asset_fixture.h"
#include "assets/template.h"
#include "render/packed_assets.h"
#include "render/screen.h"
#include "scene/scenes.h"
#include "tools/bench/bench.h"

namespace {
namespace fs = std::filesystem;

template <class F>
double Milliseconds(F&& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

template <class F>
double Least(const Bench& bench, F&& measure) {
  double least = measure();
  for (int round = 1; round < (bench.IsOnce() ? 1 : 5); ++round) least = std::min(least, measure());
  return least;
}

std::string BesideProgram(const char* name) { return fs::canonical("/proc/self/exe").parent_path() / name; }

// Eleven pictures of 5.6 MB with the grain of felt, and a prop of ten objects that shows each.
struct Props : AssetFixture {
  static constexpr int Count = 11;

  Props() {
    const Session session;
    std::minstd_rand random(1);
    Picture picture{1024, 1024, 4, Bytes(1024 * 1024 * 4)};
    for (size_t i = 0; i < picture.Pixels.size(); ++i)
      picture.Pixels[i] = i % 4 == 3 ? 255 : uint8_t(i / 4 % 1024 / 8 + i % 4 * 30 + random() % 4);
    Packed = PackTexture(std::move(picture), {});
    std::string parts;
    for (int i = 1; i < 10; ++i)
      parts += (i > 1 ? ", \"" : "\"") + std::to_string(i) +
               R"(": { "components": { "SpriteRenderer": { "Picture": "#0" } } })";
    for (int i = 0; i < Count; ++i) {
      const std::string number = std::to_string(i);
      AddPacked<Texture>("felt" + number, Packed);
      Add<Sprite>("sprite" + number, R"({ "Texture": "#0" })", {{"felt" + number, "Vantor.Engine.Texture"}});
      Add<Template>("prop" + number, R"({ "children": {)" + parts + "} }",
                    {{"sprite" + number, "Vantor.Engine.Sprite"}});
    }
    Add<Template>("crate", R"({ "children": { "Lid": {}, "Left": {}, "Right": {}, "Back": {}, "Front": {} } })");
    Use();
  }
  Bytes Packed;
};

const Props& TheProps() {
  static const Props s_props;
  Files::UsePackaged(s_props.Folder);
  return s_props;
}

double OwnMilliseconds() {  // that this thread has run, whatever else the machine does
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// At sixty a second. Answers the work of the longest, in milliseconds.
double FramesUntil(const Request<>& done) {
  double longest = 0;
  while (!done.IsDone()) {
    const auto next = std::chrono::steady_clock::now() + std::chrono::microseconds(16667);
    const double start = OwnMilliseconds();
    FrameLoop::RunFrame(1 / 60.0f);
    longest = std::max(longest, OwnMilliseconds() - start);
    if (!done.IsDone()) std::this_thread::sleep_until(next);
  }
  return longest;
}

struct Undrawn {
  Undrawn() { Screen::IsDrawn = false; }
  ~Undrawn() { Screen::IsDrawn = true; }
};

double ResidentBytes() {
  double pages = 0;
  std::ifstream("/proc/self/statm") >> pages >> pages;
  return pages * double(sysconf(_SC_PAGESIZE));
}
}  // namespace

BENCH("60 MB of textures with 300 instances") {
  TheProps();
  bench.Amount(700, "ms", Least(bench, [] {
                 const Session session({.Stepped = false});
                 return Milliseconds([] {
                   std::vector<Request<>> made;
                   for (int i = 0; i < 300; ++i)
                     made.push_back(Assets::Instantiate("prop" + std::to_string(i % Props::Count)));
                   FramesUntil(Assets::WhenAll(made));
                 });
               }));
}

BENCH("a worker's time against plain zlib's") {
  const Props& props = TheProps();
  const Bytes stored = ContainerWriter::Deflate(props.Packed);
  const Session session;
  const Undrawn undrawn;
  bench.Ratio(
      1 / 0.8,
      [] {
        Assets::Load<Texture>("felt0").Wait();
        FrameLoop::RunFrame(0);
      },
      [&] {
        Bytes inflated(props.Packed.size());
        uLongf size = inflated.size();
        KeepResult(uncompress(inflated.data(), &size, stored.data(), stored.size()));
      });
}

// One item is one instance here; the rest of the frame tells their requests.
BENCH("the longest frame of 3,000 instances, given 4 ms") {
  TheProps();
  bench.Amount(4.5, "ms", Least(bench, [] {
                 const Session session({.Stepped = false});
                 const Undrawn undrawn;
                 Assets::SetBackgroundPriority(BackgroundPriority::BelowNormal);
                 std::vector<Request<>> made(3000);
                 for (Request<>& one : made) one = Assets::Instantiate("crate");
                 return FramesUntil(Assets::WhenAll(made));
               }));
}

BENCH("memory after 100 room changes") {
  Files::UsePackaged(BesideProgram("data"));
  const Session session;
  Screen::SetSize({320, 180});
  const auto change = [](int count) {
    for (int i = 0; i < count; ++i) {
      Scenes::LoadNow(i % 2 ? "KitSample" : "Workbench", SceneMode::Replace);
      AssetFixture::Frame(2);
      Assets::ReleaseUnused(Assets::FreedMemory::Returned);
      AssetFixture::Frame(1);
    }
  };
  // Until the heap has gaps for all that both rooms need; then it stays so for hundreds.
  change(bench.IsOnce() ? 2 : 100);
  const double before = ResidentBytes(), assets = double(Assets::Report().size());
  change(bench.IsOnce() ? 2 : 100);
  bench.Amount(2, "% more", (ResidentBytes() / before - 1) * 100);
  bench.Amount(0, "assets", std::abs(double(Assets::Report().size()) - assets));
}

// On a copy of the project's assets; a brief run takes a few of them.
BENCH("compiling all assets, one prop, nothing") {
  const AssetFixture scratch;
  const std::string project = fs::path(BesideProgram("")).parent_path().parent_path().parent_path();
  const std::string folder = bench.IsOnce() ? "/assets/shaders" : "/assets";
  fs::create_directories(scratch.Folder + folder);
  fs::copy(project + folder, scratch.Folder + folder, fs::copy_options::recursive);
  for (const char* code : {"/engine", "/game", "/tools"}) fs::create_symlink(project + code, scratch.Folder + code);
  const auto compile = [&] {
    const std::string command = "cd '" + scratch.Folder + "' && '" + BesideProgram("asset_compiler") + "' . data >log";
    return Milliseconds([&] {
             if (std::system(command.c_str()) != 0) throw Error("The asset compiler has failed");
           }) /
           1000;
  };
  bench.Amount(90, "s all", compile());
  const std::string mug = scratch.Folder + "/assets/props/mug/mug.glb";
  bench.Amount(3, "s a prop", Least(bench, [&] {
                 Bytes model = Files::Read(mug).value_or(Bytes());
                 if (const size_t at = AsText(model).find("\"generator\":\""); at != std::string_view::npos) {
                   ++model[at + 13];
                   Files::Write(mug, model);
                 }
                 return compile();
               }));
  bench.Amount(1, "s nothing", Least(bench, compile));
}
