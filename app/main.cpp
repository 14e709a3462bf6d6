#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>
#include <thread>

#include "app/lives.h"
#include "app/options.h"
#include "app/profile_lock.h"
#include "app/stats.h"
#include "assets/assets.h"
#include "data/files.h"
#include "data/picture.h"
#include "device/app.h"
#include "device/host.h"
#include "device/recording_host.h"
#include "device/window.h"
#include "game/core/startup/app_initializer.h"
#include "input/input.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "net/network.h"
#include "object/log.h"
#include "render/kept_picture.h"
#include "render/quality.h"
#include "render/screen.h"
#include "scene/scenes.h"
#include "text/font.h"

namespace {
constexpr int Held = 0, Failed = 1, WrongScript = 2;

// Assets, icon and the build's settings lie beside the program, or where `cmake --install` puts them.
std::string Shipped(const char* name) {
  const std::filesystem::path folder = std::filesystem::canonical("/proc/self/exe").parent_path();
  const std::filesystem::path beside = folder / name;
  return (exists(beside) ? beside : folder.parent_path() / "share/games/doll-house" / name).string();
}

std::vector<ScriptLine> ReadScripts(const Options& options) {
  std::vector<ScriptLine> lines;
  for (const std::string& path : options.Scripts)
    for (ScriptLine& line : ReadScript(path)) lines.push_back(std::move(line));
  return lines;
}

// What a script has set in earlier lives still counts.
void TakeEarlierSettings(BuildSettings& settings, const Options& options, const Life& life) {
  if (life.FirstLine == 0) return;
  const std::vector<ScriptLine> lines = ReadScripts(options);
  for (size_t i = 0; i < std::min(life.FirstLine, lines.size()); ++i)
    if (Words line(lines[i]); line.Take("set")) settings.SetPair(line.Next("name=value").Shown);
}

// Played by script, the game meets a device that answers as the script says, the same on every machine.
void UseHost(const Options& options, const Life& life) {
  const bool isPlayed = options.IsHeadless || !options.Scripts.empty();
  BuildSettings settings;
  if (!isPlayed) settings.Load(Shipped("build.settings"));
  for (const auto& [name, value] : options.Settings) settings.Set(name, value);
  TakeEarlierSettings(settings, options, life);
  Host::Use(isPlayed ? std::make_unique<RecordingHost>(settings) : MakeDesktopHost(settings));
  Quality::Samples = std::atoi(settings.Get("samples", "0").c_str());
  if (settings.Get("network") == "on") Network::Pretend(Network::Quality::On);
  Device& device = *Host::Current().Device;
  if (life.Clock.Ticks) device.StartClock(life.Clock);
  if (!options.Locale.empty()) device.Locale.Fix(options.Locale);
  for (const auto& [name, value] : options.Device) device.Fix(name, value);
}

// Frames that last as long as they do. A window keeps the pace by itself, since it is what shows them.
void RunTimedFrame(int rate) {
  if (Quality::TargetFrameRate > 0) Quality::TargetFrameRate = rate;  // none while the game loads
  FrameLoop::RunMeasuredFrame();
  if (Window::Current()) return;
  using Clock = std::chrono::steady_clock;
  static Clock::time_point s_next;
  s_next = std::max(s_next + std::chrono::nanoseconds(std::chrono::seconds(1)) / rate, Clock::now());
  std::this_thread::sleep_until(s_next);
}

int PlayScripts(const Options& options, size_t first, Stats& stats) {
  std::vector<ScriptLine> lines = ReadScripts(options);
  PlayOptions play{.OutFolder = options.OutFolder, .FrameTime = 1.0f / float(options.Rate)};
  if (!options.IsStepped()) play.RunFrame = [rate = int(options.Rate)] { RunTimedFrame(rate); };
  Player player(std::move(lines), std::move(play));
  InitializationSceneLoader::OpenFirstScene();
  stats.FirstSceneStands();
  try {
    player.Play(first);
  } catch (const NextLife& next) {
    if (next.IsKilled) EndLife(options, next);  // here and now, with nothing saved
    App::Quit();
    FrameLoop::RunFrame(0);
    throw;
  }
  return Held;
}

int Play(const Options& options) {
  if (!options.IsVerbose) Log::Print = Log::Printing::Warnings;
  if (!options.Profile.empty() || !options.IsHeadless)
    Files::UseProfile(options.Profile.empty() ? Files::PlayersProfile() : options.Profile);
  Files::UsePackaged(Shipped("data"));
  Font::Folders.clear();  // only what is packed: the same on every machine
  App::CatchSignals();
  const ProfileLock lock(Files::Profile());
  if (!lock.IsHeld()) {
    if (options.IsHeadless) throw Error("another game is playing in " + Files::Profile());
    std::fputs("The doll house is open already.\n", stdout);
    return Held;
  }
  constexpr auto Leave = [] { App::Tell(App::Report::Left); };  // a script comes back to the game that it has left
  std::optional<Window> window;
  if (!options.IsHeadless) {
    const std::optional<Bytes> icon = Files::Read(Shipped("icon.png"));
    window.emplace(WindowOptions{.Title = "Doll House",
                                 .Size = options.Size,
                                 .Icon = icon ? DecodePicture(*icon) : std::nullopt,
                                 .Background = {0.57f, 0.47f, 0.61f},  // of the evening sky that comes
                                 .Leave = options.Scripts.empty() ? nullptr : +Leave});
    window->TakeInput = &Input::Feed;
  }
  Session session(
      {.Stepped = options.IsStepped(), .Seed = options.IsStepped() ? std::optional(options.Seed) : std::nullopt});
  if (options.IsHeadless) {
    Screen::SetSize(options.Size.value_or(Int2(1280, 720)));
    Screen::IsDrawn = false;  // only when a picture is asked for
    App::SetEventSource({.SendToBack = Leave});
  }
  if (options.Shuffle) Assets::SetTiming({.Paced = false, .Shuffle = options.Shuffle});
  const Life life = ReadLife(options);
  UseHost(options, life);
  KeptPicture::CheckedEvery = std::atoi(Host::Current().Settings.Get("checked_pictures", "0").c_str());
  // Now and then two frames in a row, as they follow in play.
  const auto drawSome = [] { Screen::IsDrawn = Time::Frame() % 47 < 2; };
  if (KeptPicture::CheckedEvery > 0 && options.IsHeadless)
    FrameLoop::Find(typeid(Phases::EndOfFrame))->Entries.push_back({typeid(KeptPicture), drawSome});
  Stats stats(options.StatsFile);
  if (!options.Scripts.empty()) return PlayScripts(options, life.FirstLine, stats);
  InitializationSceneLoader::OpenFirstScene();
  stats.FirstSceneStands();
  App::Run();
  return Held;
}

int Run(int count, char** arguments) {
  Options options;
  try {
    options = Options::Read(count, arguments);
    if (options.WantsHelp) {
      std::fputs(Options::Help(), stdout);
      return Held;
    }
    if (!options.Scripts.empty() && options.LifeFile.empty()) return PlayAllLives(options, count, arguments, &Run);
    return Play(options);
  } catch (const NextLife& next) {
    EndLife(options, next);
  } catch (const PlayFailure& failure) {
    std::fprintf(stderr, "%s\n", failure.what());
    return Failed;
  } catch (const Error& error) {
    std::fprintf(stderr, "dollhouse: %s\n", error.what());
    return WrongScript;
  }
}
}  // namespace

int main(int count, char** arguments) {
  mallopt(M_ARENA_MAX, 1);               // else what one thread has freed is of no use to the others
  mallopt(M_TRIM_THRESHOLD, 256 << 20);  // the software renderer frees and takes its buffers anew in each frame
  mallopt(M_MMAP_THRESHOLD, 2 << 20);    // else each decoded sound gets fresh pages, which cost more than decoding it
  mallopt(M_TOP_PAD, 4 << 20);           // the system can give some of it in huge pages; more would lie idle
  // The software renderer would draw on all cores, and this thread, which has the most to do, would wait for its own.
  if (const unsigned cores = std::thread::hardware_concurrency(); cores > 5)
    setenv("LP_NUM_THREADS", std::to_string(std::min(cores - 2, 6u)).c_str(), false);
  return Run(count, arguments);
}
