/*
 * Steps the frame loop by hand and checks timers, delayed calls, state machines and pauses by
 * their traces. Callbacks append letters to one shared string, whose order shows who ran, when and
 * how often; it outlives the tests, so each one that reads it clears it first. Waits such as 2.5f
 * / 60 end between two frames of a sixtieth of a second, so that rounding cannot move them into a
 * neighbouring frame. Several tests destroy an owner or an object from inside its own callback, to
 * prove that nothing runs for it afterwards.
 */
#include <gtest/gtest.h>

#include "animation/clip_player.h"
#include "animation/clip_tracks.h"
#include "game/core/game_run_fixture.h"
#include "game/core/time/component_states.h"
#include "game/core/time/delay_call.h"
#include "game/core/time/frame_loop_hooks.h"
#include "game/core/time/pause_manager.h"
#include "game/core/time/state_frame_loop.h"
#include "game/core/time/timer.h"
#include "game/core/time/update_runner.h"
#include "game/core/time/utilities_timer.h"
#include "input/event_system.h"
#include "object/log.h"

namespace {
std::string s_trace;

class Tracer : public Component {
 public:
  // The digit is written before the wait, so starting the routine already leaves a '0' in the
  // trace. Up to ten rounds stay within single digits.
  Routine Count(int times) {
    for (int i = 0; i < times; ++i) {
      s_trace += char('0' + i);
      co_await NextFrame();
    }
  }
  // Ends its object from inside its own body. Control comes back from DestroyNow and waits once
  // more; if the routine were resumed after that, the trace would show an 'x'.
  Routine EndItself() {
    co_await NextFrame();
    DestroyNow(OwnObject());
    co_await NextFrame();
    s_trace += 'x';
  }
  Routine WaitOutThePause(bool waitForEndOfFrame) {
    co_await WaitIfPaused(waitForEndOfFrame);
    s_trace += waitForEndOfFrame ? 'e' : 'w';
  }

 private:
  void OnUpdate() override { s_trace += 'c'; }
};

struct TracedPointers : PointerModule {
  void Process() override { s_trace += 'p'; }
};

// Leaves three frames after it was asked to.
class SlowState : public State {
 public:
  using State::State;
  // The base Exit is put off until the timer completes, and until then the machine does not move
  // on. Of 2.5 frames, 1.5 are left after the first tick, 0.5 after the second, and the third
  // completes it.
  void Exit() override {
    _leaving.Completed.Add(this, &SlowState::Leave);
    _leaving.Start();
  }

 private:
  void Leave() { State::Exit(); }
  AutoTimer _leaving{this, 2.5f / 60};
};

// Has one of everything that calls back.
struct Clockwork : Tracer {
  // Timer and machine both name the component as their owner, which ties their ticks to its life.
  AutoTimer Timer{this, 100};
  StateMachine Machine{this};

  Clockwork() {
    const auto state = std::make_shared<State>("Idle");
    state->Updated.Add(state.get(), [] { s_trace += 'm'; });
    Machine.Add(state);
    Machine.SetState("Idle");
    Machine.SetAutoUpdateEnabled(true);
    Timer.Updated.Add(&Timer, [] { s_trace += 't'; });
    Timer.Start();
  }
};

// The handlers capture the name by value, since the parameter is gone by the time they run.
std::shared_ptr<State> Traced(std::string name) {
  auto state = std::make_shared<State>(name);
  state->Entered.Add(state.get(), [name] { s_trace += "+" + name; });
  state->Exited.Add(state.get(), [name] { s_trace += "-" + name; });
  return state;
}
}  // namespace

TEST(FrameOrder, TimersAndMachinesThenPointersAndComponentsThenAppendedEntries) {
  GameRun game;
  s_trace.clear();
  StateMachine machine;
  auto state = std::make_shared<State>("Idle");
  state->Updated.Add(state.get(), [] { s_trace += 'm'; });
  machine.Add(state);
  // The state was added as "Idle": names are looked up without regard to case.
  machine.SetState("idle");
  machine.SetAutoUpdateEnabled(true);
  AutoTimer timer(&machine, 100);
  timer.Updated.Add(&timer, [] { s_trace += 't'; });
  timer.Start();
  SceneObject::Create("Tracer").AddComponent<Tracer>();
  SceneObject& events = SceneObject::Create("Events");
  events.AddComponent<TracedPointers>();
  events.AddComponent<EventSystem>();
  // The components go through one frame before anything is compared, and its trace is thrown away.
  game.Frames(1);
  s_trace.clear();
  // Asked for between frames, this call sits out the first pass and runs in the second. The one
  // below still has half a frame to wait after two, so it runs in the third.
  DelayCall::ByOneFrame(&machine, [] { s_trace += '1'; });
  DelayCall::BySeconds(2.5f / 60, &machine, [] { s_trace += '2'; });
  // Two entries stand under the same type. They run in the order of adding, and the removal
  // further down takes only the first, 'e'.
  FrameLoopHooks::AddSubsystem<Phases::Update>(typeid(Tracer), &machine, [] { s_trace += 'e'; });
  FrameLoopHooks::AddSubsystem<Phases::Update>(typeid(Tracer), &machine, [] { s_trace += 'f'; });
  for (const char* frame : {"tmpcef", "tmp1cef", "tmp2cef"}) {
    game.Frames(1);
    // The exchange reads the trace of this frame and empties it for the next in one go.
    EXPECT_EQ(std::exchange(s_trace, {}), frame);
  }
  FrameLoopHooks::RemoveSubsystem<Phases::Update>(typeid(Tracer));
  game.Frames(1);
  EXPECT_EQ(s_trace, "tmpcf");
  // An index beyond the end of the phase is refused with an error, not moved to the last place.
  EXPECT_THROW(FrameLoopHooks::InsertSubsystem<Phases::Update>(typeid(Tracer), 99, &machine, [] {}), RangeError);
}

TEST(DelayCall, RunsLaterOnceAndNeverForTheDead) {
  GameRun game;
  s_trace.clear();
  Object owner;
  auto dying = std::make_unique<Object>();
  DelayCall::ByOneFrame(dying.get(), [] { s_trace += 'x'; });
  DelayCall::ByOneFrame(&owner, [] { throw FormatError("broken"); });
  // The inner call is made while a pass is running and waits only for the next one: 'a' comes in
  // the second frame, 'b' in the third.
  DelayCall::ByOneFrame(&owner, [&] {
    s_trace += 'a';
    DelayCall::ByOneFrame(&owner, [] { s_trace += 'b'; });
  });
  // The owner dies before its call is due, so the call is dropped and 'x' must never appear.
  dying.reset();
  game.Frames(1);
  EXPECT_EQ(s_trace, "") << "not in the first pass after the call";
  game.Frames(1);
  EXPECT_EQ(s_trace, "a") << "a failing callback does not take the rest of its batch along";
  game.Frames(1);
  EXPECT_EQ(s_trace, "ab");

  s_trace.clear();
  // Numbers start at 1, and the one-frame calls made above have used up none.
  EXPECT_EQ(DelayCall::BySeconds(0.5f, &owner, [] { s_trace += '1'; }), 1);
  const int cancelled = DelayCall::BySeconds(
      0.25f, &owner, [] { s_trace += '2'; }, "Hints");
  DelayCall::BySeconds(0.25f, &owner, [&] {
    s_trace += '3';
    DelayCall::BySeconds(0, &owner, [] { s_trace += '4'; });  // a place behind: still in this pass
  });
  EXPECT_TRUE(DelayCall::CancelWithTag("Hints"));
  EXPECT_FALSE(DelayCall::CancelWithTag(""));
  // The tag has already taken this call away, so its number finds nothing to cancel.
  EXPECT_FALSE(DelayCall::CancelWithID(cancelled));
  game.Frames(1, 0.25f);
  EXPECT_EQ(s_trace, "3");
  // Now half a second is over: '1' falls due and runs ahead of '4', which was asked for later.
  game.Frames(1, 0.25f);
  EXPECT_EQ(s_trace, "314");
}

TEST(DelayCall, MayCancelItsOwnTagAndComeAgain) {
  GameRun game;
  Object owner;
  int calls = 0;
  // The closure holds itself by reference, so it has to stay in scope as long as a call may still
  // come.
  const std::function<void()> hint = [&] {
    // The call that is running carries this tag itself. Cancelling it from inside must harm
    // neither the pass nor the call made next. With frames of one second the hint runs in the
    // first three, and the last two find nothing.
    DelayCall::CancelWithTag("Hints");
    if (++calls < 3) DelayCall::BySeconds(1, &owner, hint, "Hints");
  };
  DelayCall::BySeconds(1, &owner, hint, "Hints");
  game.Frames(5, 1);
  EXPECT_EQ(calls, 3);
}

TEST(Owners, TakeTimersMachinesCallsAndRoutinesAlong) {
  GameRun game;
  s_trace.clear();
  std::vector<std::string> logged;
  Object listener;
  Log::Written.Add(&listener, [&](const LogLine& line) { logged.push_back(line.Text); });
  Clockwork& toy = SceneObject::Create("Toy").AddComponent<Clockwork>();
  // The routine runs up to its first wait at once, which is where the only '0' of this test comes
  // from.
  StoppableRoutine routine = StartStoppableRoutine(toy, toy.Count(9));
  DelayCall::ByOneFrame(&toy, [] { s_trace += 'x'; });
  DelayCall::BySeconds(0, &toy, [] { s_trace += 'x'; });
  FrameLoopHooks::AddSubsystem<Phases::Update>(typeid(Clockwork), &toy, [] { s_trace += 'x'; });
  // At this point the timer, the machine, the routine, both calls and the loop entry are all still
  // pending, and none of them may write again.
  DestroyNow(toy.OwnObject());  // as when a room closes early in a frame: the memory stays for that frame
  game.Frames(2);
  EXPECT_EQ(s_trace, "0");
  EXPECT_TRUE(StateFrameLoop::StateMachines().empty());
  // The routine has gone with its object; stopping it afterwards must do no harm.
  routine.Stop();
  ASSERT_EQ(logged.size(), 4u);
  EXPECT_EQ(logged[0], "Unable to invoke delayed call '[Non-Debug Build]' as an exception was thrown");
  for (int i = 1; i < 4; ++i) EXPECT_NE(logged[i].find("Clockwork"), std::string::npos) << logged[i];

  // The same from inside.
  Tracer& first = SceneObject::Create("First").AddComponent<Tracer>();
  // A disabled component gets no updates, so no 'c' disturbs the trace, but its routines still
  // run.
  first.SetEnabled(false);
  routine = StartStoppableRoutine(first, first.EndItself());
  auto second = std::make_unique<Object>();
  // The callback destroys the owner its own call is tied to, while that call is running.
  DelayCall::BySeconds(0, second.get(), [&] { second.reset(); });
  auto timer = std::make_unique<Vantor::Utilities::Timer>();
  timer->OnDone = [&] { timer.reset(); };
  timer->OnTimerDone = [](auto&) { s_trace += 'x'; };
  timer->Start();
  // With a duration of 0 the first update completes the timer. OnDone destroys it, so OnTimerDone
  // has to be left out and writes no 'x'.
  timer->Update();
  game.Frames(3);
  EXPECT_FALSE(routine || second || timer);
  EXPECT_EQ(s_trace, "0");
  EXPECT_EQ(logged.size(), 4u);
}

TEST(FrameOrder, OneThatFailsInEveryFrameHoldsUpNobody) {
  GameRun game;
  s_trace.clear();
  Object owner;
  const auto fail = [] { throw FormatError("broken"); };
  AutoTimer broken(&owner, 100), sound(&owner, 1.5f / 60);
  broken.Updated.Add(&owner, fail);
  sound.Completed.Add(&owner, [] { s_trace += 't'; });
  broken.Start();
  sound.Start();
  // The failing handler stands ahead of the tracing one on the late event, so an 'l' in each frame
  // proves that the error stops at its own handler.
  UpdateRunner::UpdateCallback.Add(&owner, fail);
  UpdateRunner::LateUpdateCallback.Add(&owner, fail);
  UpdateRunner::LateUpdateCallback.Add(&broken, [] { s_trace += 'l'; });
  DelayCall::BySeconds(1.5f / 60, &owner, [] { s_trace += 'd'; });
  game.Frames(2);
  // The first frame gives only 'l'. In the second both waits of 1.5 frames are over: 't' comes
  // from the timers, 'd' from the delayed calls, and 'l' from the late update.
  EXPECT_EQ(s_trace, "ltdl");
}

TEST(StateMachine, SwitchesInOrderAndKeepsTheLatestWish) {
  s_trace.clear();
  StateMachine machine;
  machine.SetName("Door");
  machine.Add(Traced("A"));
  machine.Add(Traced("B"));
  const auto c = Traced("C");
  // This handler comes after the tracing one, so "+C" is written before A is asked for.
  c->Entered.Add(c.get(), [&] { machine.SetState("A"); });  // from inside a switch
  machine.Add(c);
  try {
    // Names clash without regard to case. The refused state must leave the machine working, as the
    // switches below show.
    machine.Add(Traced("a"));
    FAIL();
  } catch (const ArgumentError& error) {
    EXPECT_STREQ(error.what(),
                 "Could not add state $a. A state with the same name already exists in the Door StateMachine. (state)");
  }
  machine.SetState("A");
  machine.SetState("B");
  machine.SetState("C");
  // The wish made while C was being entered is kept until C is in, then carried out as an ordinary
  // switch, which adds "-C+A".
  EXPECT_EQ(s_trace, "+A-A+B-B+C-C+A");
  machine.SetState("None");
  EXPECT_FALSE(machine.GetState());
  // Without a state, a step has nothing to do and must pass quietly.
  machine.Update();
}

TEST(StateMachine, WaitsForAStateThatLeavesLateAndLosesNoWish) {
  GameRun game;
  s_trace.clear();
  StateMachine machine;
  const auto passing = std::make_shared<SlowState>("Passing");
  machine.Add(std::make_shared<SlowState>("Slow"));
  machine.Add(passing);
  machine.Add(Traced("A"));
  machine.Add(Traced("B"));
  machine.SetAutoUpdateEnabled(true);
  const auto after = [&](int frames) {
    game.Frames(frames);
    return machine.GetState() ? machine.GetState()->Name() : "none";
  };

  machine.SetState("Slow");
  machine.SetState("A");
  // Slow is left in the third frame only, and the machine reports it as the current state until
  // then.
  EXPECT_EQ(after(2), "Slow");
  EXPECT_EQ(after(1), "A");

  machine.SetState("Slow");
  machine.SetState("A");
  machine.SetState("Passing");  // the later wish counts
  passing->Entered.Add(&machine, [&] { machine.SetState("B"); });
  EXPECT_EQ(after(3), "Passing");
  EXPECT_EQ(after(3), "B") << "asked for while it was entered";

  machine.SetState("Slow");
  machine.SetState("A");
  // Going from B to Slow has just written "-B", which is not part of what is checked here.
  s_trace.clear();
  // Slow is still leaving and A is already the wish. Asking for A once more enters it at once
  // instead of waiting for the timer.
  machine.SetState("A");  // forced
  // Four frames outlast Slow's 2.5, so its timer completes while A is current, and that must not
  // cause a second switch.
  EXPECT_EQ(after(4), "A") << "the late report is ignored";
  machine.SetState("A");
  EXPECT_EQ(s_trace, "+A-A+A") << "it is left before it is entered again";
}

TEST(StateMachine, StopsSteppingAfterAnErrorAndSurvivesItsOwnEnd) {
  GameRun game;
  auto broken = std::make_unique<StateMachine>();
  const auto state = std::make_shared<State>("A");
  int steps = 0;
  state->Updated.Add(state.get(), [&] {
    ++steps;
    throw FormatError("broken");
  });
  broken->Add(state);
  broken->SetState("A");
  broken->SetAutoUpdateEnabled(true);
  game.Frames(3);
  // Three frames, one step: after the error the machine is not stepped again.
  EXPECT_EQ(steps, 1);

  auto dying = std::make_unique<StateMachine>();
  const auto last = std::make_shared<State>("A");
  // The test holds the state too, so the state outlives the machine that its handler destroys in
  // the middle of a step.
  last->Updated.Add(last.get(), [&] { dying.reset(); });
  dying->Add(last);
  dying->SetState("A");
  dying->SetAutoUpdateEnabled(true);
  game.Frames(2);
  EXPECT_FALSE(dying);
  // The first machine still exists, so an empty list also shows that its error has taken it out of
  // the loop.
  EXPECT_TRUE(StateFrameLoop::StateMachines().empty());
}

TEST(Timers, CountDownReportAndMayDieInTheirOwnCallbacks) {
  GameRun game;
  Vantor::Timing::Timer timer(1);
  int updates = 0, completions = 0;
  timer.Updated.Add(&timer, [&] { ++updates; });
  timer.Completed.Add(&timer, [&] { ++completions; });
  timer.Start();
  // Three ticks of 0.4 leave 0.6, 0.2 and -0.2 of one second. The first two raise Updated; the
  // third raises Completed instead.
  for (int i = 0; i < 3; ++i) timer.ManagedUpdate(0.4f);
  EXPECT_EQ(updates, 2);
  EXPECT_EQ(completions, 1);
  EXPECT_NEAR(timer.TimeRemaining(), -0.2f, 1e-5f);
  EXPECT_EQ(timer.CompletionRatio(), 1);
  // A completed timer is no longer started, so Resume begins it anew from the full duration.
  timer.Resume();
  EXPECT_TRUE(timer.IsStarted());
  EXPECT_EQ(timer.TimeRemaining(), 1);

  auto owner = std::make_unique<Object>();
  auto automatic = std::make_unique<AutoTimer>(owner.get(), 0.01f), orphan = std::make_unique<AutoTimer>(owner.get());
  automatic->Completed.Add(automatic.get(), [&] { automatic.reset(); });
  automatic->Start();
  game.Frames(1);
  EXPECT_FALSE(automatic);
  orphan->Completed.Add(orphan.get(), [&] { ++completions; });
  orphan->Start();
  // The orphan has a duration of 0 and would complete at its next tick, but a tick that finds no
  // owner disposes of the timer instead of counting.
  owner.reset();
  game.Frames(2);
  EXPECT_EQ(completions, 1);
}

TEST(Pause, HoldsWhatTakesPartAndResumesItWhereItStood) {
  GameRun game;
  s_trace.clear();
  Tracer& tracer = SceneObject::Create("Tracer").AddComponent<Tracer>();
  tracer.SetEnabled(false);
  Vantor::Utilities::Timer timer(10);
  timer.IsHandlingPauseManager = true;
  timer.Start();
  StoppableRoutine held = StartStoppableRoutine(tracer, tracer.Count(9));
  // The last argument keeps this routine out of the pause, while the one above is held by it. Both
  // have written their '0' by now.
  StartStoppableRoutine(tracer, tracer.Count(9), false);
  bool wasPaused = true;
  PauseManager::Paused.Add(&tracer, [&] { wasPaused = PauseManager::Instance().IsPaused(); });
  PauseManager::Instance().Pause();
  // Paused is raised before the manager calls itself paused, so a handler still reads false.
  EXPECT_FALSE(wasPaused);
  for (int i = 0; i < 2; ++i) {
    game.Frames(1);
    timer.Update();
  }
  EXPECT_EQ(s_trace, "0012");
  EXPECT_EQ(timer.TimeLeft(), 10);
  PauseManager::Instance().Resume();
  game.Frames(2);
  // The held routine goes on with '1', where it stood, while the free one is already at '3'. They
  // take turns in the order of starting: "13", then "24".
  EXPECT_EQ(s_trace, "00121324");
  held.Stop();
  game.Frames(2);
  EXPECT_EQ(s_trace, "0012132456");
  EXPECT_FALSE(held);
}

TEST(Pause, HoldsClipsThatPlayTimersThatFollowItAndWhoWaitsForIt) {
  GameRun game;
  s_trace.clear();
  SceneObject& swing = SceneObject::Create("Swing");
  SceneObject& seat = SceneObject::Create("Seat", swing);
  ClipPlayer &player = swing.AddComponent<ClipPlayer>(), &held = seat.AddComponent<ClipPlayer>();
  // The seat moves from 0 to 10 in ten seconds, so its x equals the seconds played.
  const KeyTrack track{{"Seat", ClipTarget::Position}, false, {0, 10}, {Vec4(0), Vec4(10, 0, 0, 0)}};
  player.Clips = {AnimationClip::Make("Swing", 10, WrapMode::Loop, {track}, {})};
  player.Play("Swing");
  held.SetEnabled(false);
  AutoTimer following(&player, 10), other(&player, 10);
  following.SetHandlingPauseManager(true);
  following.Start();
  other.Start();
  Tracer& waiter = swing.AddComponent<Tracer>();
  waiter.SetEnabled(false);

  game.Frames(1, 0.25f);
  PauseManager::Instance().Pause();
  waiter.StartRoutine(waiter.WaitOutThePause(true));
  waiter.StartRoutine(waiter.WaitOutThePause(false));
  // A whole second passes during the pause. The timer that follows it ends at 0.25 + 0.25 = 0.5,
  // the other at 0.25 + 1 + 0.25 = 1.5. Quarters are exact in a float, so equality can be asked
  // for.
  game.Frames(4, 0.25f);
  EXPECT_FLOAT_EQ(seat.LocalPosition().x, 0.25f);
  EXPECT_EQ(s_trace, "");
  PauseManager::Instance().Resume();
  game.Frames(1, 0.25f);
  EXPECT_FLOAT_EQ(seat.LocalPosition().x, 0.5f);
  EXPECT_EQ(following.TimeElapsed(), 0.5f);
  EXPECT_EQ(other.TimeElapsed(), 1.5f);
  // The routine that waits for the end of the frame was started first but writes last.
  EXPECT_EQ(s_trace, "we");
  // This player was off before the pause, and resuming must not switch it on.
  EXPECT_FALSE(held.IsEnabled());
}

TEST(ComponentStates, MoveOnInTheFrameInWhichOneIsDone) {
  GameRun game;
  namespace States = Vantor::Patterns::States;
  SceneObject& object = SceneObject::Create("Old");
  auto &a = object.AddComponent<States::State>(), &b = object.AddComponent<States::State>();
  a.StateId = "a";
  a.NextStateID = "b";
  b.StateId = "b";
  // The object sleeps while the context gets its states, so that they are in place when it wakes.
  object.SetActive(false);
  auto& context = object.AddComponent<States::Context>();
  // An empty entry between two states has to be tolerated.
  context.States = {a, nullptr, b};
  object.SetActive(true);
  context.SetCurrentState("a");
  a.IsDone = true;
  // The flag is static and holds every context, so the test must set it back before it ends.
  // Meanwhile a state that is done keeps running.
  States::Context::IsPaused = true;
  game.Frames(1);
  EXPECT_TRUE(a.IsRunning);
  States::Context::IsPaused = false;
  game.Frames(1);
  EXPECT_TRUE(b.IsRunning && !a.IsRunning);
  EXPECT_EQ(context.PreviousStateId(), "a");
}
