#pragma once
// The program as the device sees it: in front, in the background, ending.
//
//   App::Paused.Add(this, &Clock::OnPaused);
//
// All events come in a frame's first step. Leaving gives FocusChanged(false), Paused(true); coming back gives
// Paused(false), FocusChanged(true) in one frame, which also carries all the time that was lost: in between no frames
// run. Whatever handlers of Paused and Quitting leave in preferences and files is on disk when they have returned.
#include <functional>

#include "object/event.h"

namespace App {
extern Event<bool> Paused, FocusChanged;
extern Event<> Quitting;   // once, before the last frame ends
extern Event<> Keeping;    // after all who were told of leaving or quitting: write down what they have changed
extern Event<> LowMemory;  // once, until there is plenty again

bool IsPaused();
bool HasFocus();
bool IsQuitting();

void Quit();
void SendToBack();  // as if the child had pressed the home button

// ---- For the program's main loop, the window and play scripts ----

enum class Report { Left, CameBack, LostFocus, GainedFocus, WantsToQuit, IsLowOnMemory };
void Tell(Report report);  // is told to the game in the next frame

// Where reports and input come from: gathers what has happened, with `wait` until something does. One at a time.
struct EventSource {
  std::function<void(bool wait)> Gather;
  std::function<void()> SendToBack, BringToFront;
};
void SetEventSource(EventSource source);

void CatchSignals();            // the system's wishes to end become WantsToQuit
void CallToFront(int process);  // another game that has caught its signals
void Run();                     // measured frames until the game has quit
void QuitNow();                 // for whoever can return no more: quits and keeps everything inside the call
}  // namespace App
