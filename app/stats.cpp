#include "app/stats.h"

#include <sys/resource.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <sstream>

#include "data/files.h"
#include "data/json.h"
#include "loop/frame_loop.h"
#include "object/guard.h"
#include "render/counters.h"
#include "render/pass_times.h"
#include "render/quality.h"
#include "render/screen.h"

namespace {
double SecondsSinceProcessStart() {
  timespec now;
  clock_gettime(CLOCK_BOOTTIME, &now);
  std::ifstream file("/proc/self/stat");
  std::string text((std::istreambuf_iterator<char>(file)), {});
  std::istringstream fields(text.substr(text.rfind(')') + 2));  // the name before it may hold anything
  std::string field;
  constexpr int StartTime = 20;  // counted from the state, which follows the name
  for (int i = 0; i < StartTime; ++i) fields >> field;
  constexpr double TicksPerSecond = 100;
  return double(now.tv_sec) + double(now.tv_nsec) * 1e-9 - std::atof(field.c_str()) / TicksPerSecond;
}

double Megabytes(const std::string& key) {
  std::ifstream file("/proc/self/status");
  for (std::string line; std::getline(file, line);)
    if (line.starts_with(key)) return std::atof(line.c_str() + key.size()) / 1024;
  return 0;
}

Value Summary(std::vector<double> times, bool hasHundredth = false) {
  if (times.empty()) return {};
  std::sort(times.begin(), times.end());
  auto at = [&](double part) { return Value(times[size_t(part * double(times.size() - 1))]); };
  ValueMap summary{{"median", at(0.5)}, {"p95", at(0.95)}};
  if (hasHundredth) summary.Set("p99", at(0.99));
  summary.Set("max", at(1));
  return Value(std::move(summary));
}

Value Summaries(const std::map<std::string, std::vector<double>>& times) {
  ValueMap all;
  for (const auto& [name, each] : times) all.Set(name, Summary(each));
  return Value(all);
}

std::string PhaseName(std::type_index phase) {
  using namespace Phases;
  static const std::map<std::type_index, const char*> s_names = {{typeid(Events), "Events"},
                                                                 {typeid(Completions), "Completions"},
                                                                 {typeid(Physics), "Physics"},
                                                                 {typeid(Update), "Update"},
                                                                 {typeid(Routines), "Routines"},
                                                                 {typeid(Animation), "Animation"},
                                                                 {typeid(LateUpdate), "LateUpdate"},
                                                                 {typeid(PostLateUpdate), "PostLateUpdate"},
                                                                 {typeid(Destruction), "Destruction"},
                                                                 {typeid(Canvas), "Canvas"},
                                                                 {typeid(Render), "Render"}};
  auto known = s_names.find(phase);
  return known == s_names.end() ? phase.name() : known->second;
}
}  // namespace

Stats::Stats(std::string file) : _file(std::move(file)) {
  if (_file.empty()) return;
  PassTimes::AsksDevice = true;
  FrameLoop::Find(typeid(Phases::EndOfFrame))->Entries.push_back({typeid(Stats), [this] { TakeFrame(); }});
  Network::Sent.Add(this, [this](Traffic kind, const std::string&) { ++_sent[kind]; });
}

void Stats::FirstSceneStands() { _startSeconds = SecondsSinceProcessStart(); }

// Of all threads: what a frame costs, however busy the machine is otherwise.
static double ProcessorMilliseconds() {
  timespec spent;
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &spent);
  return double(spent.tv_sec) * 1e3 + double(spent.tv_nsec) * 1e-6;
}

void Stats::TakeFrame() {
  rusage used;
  getrusage(RUSAGE_SELF, &used);
  const Waits before = std::exchange(_waits, {used.ru_minflt, used.ru_nivcsw});
  _frameWaits = {_waits.FreshPages - before.FreshPages, _waits.PushedAside - before.PushedAside};
  const double spent = ProcessorMilliseconds();
  if (_spent > 0) _milliseconds["Processor"].push_back(spent - _spent);
  _spent = spent;
  double all = 0;
  for (const LoopPhase& phase : FrameLoop::Phases()) {
    if (phase.Identity == typeid(Phases::EndOfFrame)) continue;  // still running
    _milliseconds[PhaseName(phase.Identity)].push_back(phase.Milliseconds);
    all += phase.Milliseconds;
  }
  _milliseconds["All"].push_back(all);
  const int drawnBefore = _drawnFrames;
  TakePasses();
  TakeChange();
  TakePlay(all, _drawnFrames != drawnBefore);
}

void Stats::TakePlay(double milliseconds, bool isDrawn) {
  constexpr double settled = 4, late = 30, telling = 2;
  _seconds += milliseconds / 1e3;
  _quiet = _isChanging ? 0 : _quiet + milliseconds / 1e3;
  if (_quiet < settled) return;
  _play.push_back(milliseconds);
  if (milliseconds <= late) return;
  ValueMap parts;
  const auto tell = [&](const std::map<std::string, std::vector<double>>& all) {
    for (const auto& [name, each] : all)
      if (name != "All" && each.back() >= telling) parts.Set(name, Value(each.back()));
  };
  tell(_milliseconds);
  if (isDrawn) tell(_passes);
  _late.push_back(Value(ValueMap{{"seconds", Value(_seconds)},
                                 {"milliseconds", Value(milliseconds)},
                                 {"scale", Value(double(Quality::RenderScale().x))},
                                 {"fresh_pages", Value(double(_frameWaits.FreshPages))},
                                 {"pushed_aside", Value(double(_frameWaits.PushedAside))},
                                 {"parts", Value(std::move(parts))}}));
}

void Stats::TakeChange() {
  const auto now = std::chrono::steady_clock::now();
  const double seconds = std::chrono::duration<double>(now - std::exchange(_lastFrame, now)).count();
  if (Screen::IsChangingRooms && !_isChanging) _changes.emplace_back();
  if (std::exchange(_isChanging, Screen::IsChangingRooms) && !_isChanging) _changes.back().Memory = Megabytes("VmRSS:");
  if (!_isChanging) return;
  Change& change = _changes.back();
  change.Seconds += seconds;
  if (!std::exchange(_wasCovered, Screen::IsCovered) && !Screen::IsCovered) return;  // the curtain moves
  change.ClosedSeconds += seconds;
  change.LongestFrame = std::max(change.LongestFrame, seconds * 1e3);
}

void Stats::TakePasses() {
  if (std::exchange(_drawnFrames, PassTimes::Frames) == PassTimes::Frames) return;
  for (const auto& [name, pass] : {std::pair("Shadows", Pass::Shadows), std::pair("Things", Pass::Things),
                                   std::pair("Smoothing", Pass::Smoothing), std::pair("Effects", Pass::Effects)}) {
    _passes[name].push_back(PassTimes::Here[size_t(pass)]);
    _devicePasses[name].push_back(PassTimes::OnDevice[size_t(pass)]);
  }
  _drawnShares.push_back(Screen::DrawnShare());
}

Stats::~Stats() {
  if (_file.empty()) return;
  Guarded({}, [this] {
    ValueList changes;
    for (const Change& change : _changes)
      changes.push_back(Value(ValueMap{{"seconds", Value(change.Seconds)},
                                       {"closed_seconds", Value(change.ClosedSeconds)},
                                       {"longest_frame", Value(change.LongestFrame)},
                                       {"memory_mb", Value(change.Memory)}}));
    ValueMap stats = {{"start_seconds", Value(_startSeconds)},
                      {"frames", Value(int64_t(_milliseconds["All"].size()))},
                      {"milliseconds", Summaries(_milliseconds)},
                      {"drawing_milliseconds", Summaries(_passes)},
                      {"device_milliseconds", Summaries(_devicePasses)},
                      {"memory_mb", Value(Megabytes("VmRSS:"))},
                      {"peak_memory_mb", Value(Megabytes("VmHWM:"))},
                      {"requests", Value(_sent[Traffic::Request])},
                      {"drawn_share", Summary(_drawnShares)},
                      {"changes", Value(std::move(changes))},
                      {"play", Summary(_play, true)},
                      {"late", Value(_late)},
                      {"datagrams", Value(_sent[Traffic::Datagram])},
                      {"look_ups", Value(_sent[Traffic::LookUp])}};
    for (const auto& [name, counter] :
         {std::pair("draws", "Draw Calls Count"), std::pair("triangles", "Triangles Count"),
          std::pair("vertices", "Vertices Count"), std::pair("shadow_vertices", "Shadow Vertices Count"),
          std::pair("shadow_draws", "Shadow Casters Count"), std::pair("pixels", "Pixels Count"),
          std::pair("smoothed_pixels", "Smoothed Pixels Count")})
      if (auto count = Counters::LastFrame(counter)) stats.Set(name, Value(*count));
    Files::WriteText(_file, WriteJson(Value(stats), 2) + "\n");
  });
}
