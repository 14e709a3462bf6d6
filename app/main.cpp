#include <malloc.h>

#include <cstdio>

#include "app/lives.h"
#include "app/options.h"
#include "data/files.h"
#include "device/app.h"
#include "device/window.h"
#include "input/input.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "render/screen.h"

namespace {
constexpr int Held = 0, Failed = 1, WrongScript = 2;

int PlayScripts(const Options& options) {
  std::vector<ScriptLine> lines;
  for (const std::string& path : options.Scripts)
    for (ScriptLine& line : ReadScript(path)) lines.push_back(std::move(line));
  PlayOptions play{.OutFolder = options.OutFolder};
  if (!options.IsHeadless) play.RunFrame = &FrameLoop::RunMeasuredFrame;
  Player player(std::move(lines), std::move(play));
  size_t first = FirstLineOfLife(options);
  if (first == 0) StartHook::Run(StartHook::BeforeFirstScene);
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
  if (!options.Profile.empty()) Files::UseProfile(options.Profile);
  App::CatchSignals();
  std::optional<Window> window;
  if (!options.IsHeadless) {
    window.emplace(WindowOptions{.Title = "Doll House", .Size = options.Size.value_or(Int2(1280, 720))});
    window->TakeInput = &Input::Feed;
  }
  Session session(
      {.Stepped = options.IsHeadless, .Seed = options.IsHeadless ? std::optional(options.Seed) : std::nullopt});
  if (options.IsHeadless) {
    Screen::SetSize(options.Size.value_or(Int2(1280, 720)));
    Screen::IsDrawn = false;  // only when a picture is asked for
  }
  if (!options.Scripts.empty()) return PlayScripts(options);
  App::Run();
  return Held;
}
}  // namespace

int main(int count, char** arguments) {
  mallopt(M_TRIM_THRESHOLD, 256 << 20);  // the software renderer frees and takes its buffers anew in each frame
  Options options;
  try {
    options = Options::Read(count, arguments);
    if (options.WantsHelp) {
      std::fputs(Options::Help(), stdout);
      return Held;
    }
    if (!options.Scripts.empty() && options.LifeFile.empty()) return PlayAllLives(options, count, arguments);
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
