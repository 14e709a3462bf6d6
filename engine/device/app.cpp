#include "device/app.h"

#include <algorithm>
#include <atomic>
#include <csignal>
#include <vector>

#include "data/files.h"
#include "data/preferences.h"
#include "device/host.h"
#include "input/input.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/guard.h"

namespace App {
Event<bool> Paused, FocusChanged;
Event<> Quitting, Keeping, LowMemory;
}  // namespace App

namespace {
struct {
  bool IsPaused = false, HasFocus = true, IsQuitting = false;
  bool IsLowOnMemory = false;
  double NextLookAtMemory = 1;
  std::vector<App::Report> Reports;
  App::EventSource Source;
} s_app;

std::atomic<bool> s_signalled = false, s_isCalled = false;

template <class... Args>
void Raise(const Event<Args...>& event, Args... args) {
  Guarded({}, [&] { event(args...); });
}

// From here on the system may end the program at any moment.
void KeepEverything() {
  Raise(App::Keeping);
  Preferences::Save();
  Files::Finish();
}

void SetFocus(bool hasFocus) {
  if (s_app.HasFocus == hasFocus) return;
  s_app.HasFocus = hasFocus;
  Raise(App::FocusChanged, hasFocus);
}

void SetPaused(bool isPaused) {
  if (s_app.IsPaused == isPaused) return;
  s_app.IsPaused = isPaused;
  if (isPaused) Input::CancelTouches();
  Raise(App::Paused, isPaused);
  if (isPaused) KeepEverything();
}

void HandleReport(App::Report report) {
  using enum App::Report;
  switch (report) {
    case Left:
      SetFocus(false);
      SetPaused(true);
      return;
    case CameBack:
      SetPaused(false);
      SetFocus(true);
      return;
    case LostFocus: return SetFocus(false);
    case GainedFocus:
      if (!s_app.IsPaused) SetFocus(true);  // otherwise it comes with CameBack, after Paused(false)
      return;
    case WantsToQuit:
      if (std::exchange(s_app.IsQuitting, true)) return;
      Raise(App::Quitting);
      KeepEverything();
      return;
    case IsLowOnMemory: return Raise(App::LowMemory);
  }
}

// Told once when little is left, and again only after there was plenty.
void LookAtMemory() {
  constexpr double Little = 0.05, Plenty = 0.1, Pause = 1;
  if (Time::RealTime() < s_app.NextLookAtMemory) return;
  s_app.NextLookAtMemory = Time::RealTime() + Pause;
  const Device& device = *Host::Current().Device;
  const double part = double(device.AvailableMemory()) / double(device.Memory());
  if (part >= Little && part <= Plenty) return;
  if (!std::exchange(s_app.IsLowOnMemory, part < Little) && part < Little) App::Tell(App::Report::IsLowOnMemory);
}

void AnswerCall() {
  if (s_isCalled.exchange(false) && s_app.Source.BringToFront) s_app.Source.BringToFront();
}

void TellTheGame() {
  if (s_app.Source.Gather) s_app.Source.Gather(false);
  if (s_signalled.exchange(false)) App::Tell(App::Report::WantsToQuit);
  AnswerCall();
  LookAtMemory();
  for (App::Report report : std::exchange(s_app.Reports, {})) HandleReport(report);
}

// No frame may run meanwhile: the one that brings the game back has to carry all the time that was lost.
void SleepWhilePaused() {
  const auto wakes = [](App::Report report) {
    return report == App::Report::CameBack || report == App::Report::WantsToQuit;
  };
  while (s_app.IsPaused && s_app.Source.Gather && !s_signalled) {
    if (std::any_of(s_app.Reports.begin(), s_app.Reports.end(), wakes)) return;
    for (App::Report report : std::exchange(s_app.Reports, {})) HandleReport(report);
    AnswerCall();
    s_app.Source.Gather(true);
  }
}

void Forget() {
  App::Paused = App::FocusChanged = {};
  App::Quitting = App::Keeping = App::LowMemory = {};
  s_app = {.Source = std::move(s_app.Source)};
}

struct AppEvents {};
const EngineEntry s_appEntry(typeid(Phases::Events), EngineOrder::DeviceEvents, typeid(AppEvents), &TellTheGame);
const EnginePart s_appPart(PartOrder::App, nullptr, &Forget);
}  // namespace

namespace App {
bool IsPaused() { return s_app.IsPaused; }
bool HasFocus() { return s_app.HasFocus; }
bool IsQuitting() { return s_app.IsQuitting; }

void Quit() { Tell(Report::WantsToQuit); }

void SendToBack() {
  if (s_app.Source.SendToBack) s_app.Source.SendToBack();
}

void Tell(Report report) { s_app.Reports.push_back(report); }
void SetEventSource(EventSource source) { s_app.Source = std::move(source); }

void CatchSignals() {
  const auto quit = [](int) { s_signalled = true; };
  for (int signal : {SIGTERM, SIGINT}) std::signal(signal, quit);
  if (std::signal(SIGHUP, quit) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);  // it shall outlive its terminal
  std::signal(SIGUSR1, [](int) { s_isCalled = true; });
  std::signal(SIGPIPE, [](int) {});  // the write fails; programs that the game starts get their own way back
}

void CallToFront(int process) {
  if (process > 0) kill(process, SIGUSR1);
}

void QuitNow() { HandleReport(Report::WantsToQuit); }

void Run() {
  while (!IsQuitting()) {
    SleepWhilePaused();
    FrameLoop::RunMeasuredFrame();
  }
}
}  // namespace App
