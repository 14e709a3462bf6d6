#include <gtest/gtest.h>

#include "game/core/game_run.h"
#include "game/core/time/component_states.h"
#include "game/core/time/delay_call.h"
#include "game/core/time/frame_loop_hooks.h"
#include "game/core/time/pause_manager.h"
#include "game/core/time/state_frame_loop.h"
#include "game/core/time/timer.h"
#include "game/core/time/update_runner.h"
#include "game/core/time/utilities_timer.h"
#include "object/log.h"

namespace {
std::string s_trace;

class Tracer : public Component {
 public:
  Routine Count(int times) {
    for (int i = 0; i < times; ++i) {
      s_trace += char('0' + i);
      co_await NextFrame();
    }
  }

 private:
  void OnUpdate() override { s_trace += 'c'; }
};

// Leaves after some steps.
class SlowState : public State {
 public:
  using State::State;
  void Exit() override { _left = 3; }
  std::string_view Update() override {
    if (_left > 0 && --_left == 0) Exited(this);
    return Name();
  }

 private:
  int _left = 0;
};

std::shared_ptr<State> Traced(std::string name) {
  auto state = std::make_shared<State>(name);
  state->Entered.Add(state.get(), [name] { s_trace += "+" + name; });
  state->Exited.Add(state.get(), [name] { s_trace += "-" + name; });
  return state;
}
}  // namespace

TEST(FrameOrder, TimersAndMachinesThenComponentsThenAppendedEntries) {
  GameRun game;
  s_trace.clear();
  StateMachine machine;
  auto state = std::make_shared<State>("Idle");
  state->Updated.Add(state.get(), [] { s_trace += 'm'; });
  machine.Add(state);
  machine.SetState("idle");
  machine.SetAutoUpdateEnabled(true);
  AutoTimer timer(&machine, 100);
  timer.Updated.Add(&timer, [] { s_trace += 't'; });
  timer.Start();
  SceneObject::Create("Tracer").AddComponent<Tracer>();
  FrameLoopHooks::AddSubsystem<Phases::Update>(typeid(Tracer), [] { s_trace += 'e'; });
  FrameLoopHooks::AddSubsystem<Phases::Update>(typeid(Tracer), [] { s_trace += 'f'; });
  game.Frames(2);
  EXPECT_EQ(s_trace, "tmceftmcef");
  FrameLoopHooks::RemoveSubsystem<Phases::Update>(typeid(Tracer));
  s_trace.clear();
  game.Frames(1);
  EXPECT_EQ(s_trace, "tmcf");
  EXPECT_THROW(FrameLoopHooks::InsertSubsystem<Phases::Update>(typeid(Tracer), 99, [] {}), RangeError);
}

TEST(DelayCall, RunsLaterOnceAndNeverForTheDead) {
  GameRun game;
  s_trace.clear();
  Object owner;
  auto dying = std::make_unique<Object>();
  DelayCall::ByOneFrame(dying.get(), [] { s_trace += 'x'; });
  DelayCall::ByOneFrame(&owner, [] { throw FormatError("broken"); });
  DelayCall::ByOneFrame(&owner, [&] {
    s_trace += 'a';
    DelayCall::ByOneFrame(&owner, [] { s_trace += 'b'; });
  });
  dying.reset();
  game.Frames(1);
  EXPECT_EQ(s_trace, "") << "not in the first pass after the call";
  game.Frames(1);
  EXPECT_EQ(s_trace, "a") << "a failing callback does not take the rest of its batch along";
  game.Frames(1);
  EXPECT_EQ(s_trace, "ab");

  s_trace.clear();
  EXPECT_EQ(DelayCall::BySeconds(0.5f, &owner, [] { s_trace += '1'; }), 1);
  const int cancelled = DelayCall::BySeconds(
      0.25f, &owner, [] { s_trace += '2'; }, "Hints");
  DelayCall::BySeconds(0.25f, &owner, [&] {
    s_trace += '3';
    DelayCall::BySeconds(0, &owner, [] { s_trace += '4'; });  // a place behind: still in this pass
  });
  EXPECT_TRUE(DelayCall::CancelWithTag("Hints"));
  EXPECT_FALSE(DelayCall::CancelWithTag(""));
  EXPECT_FALSE(DelayCall::CancelWithID(cancelled));
  game.Frames(1, 0.25f);
  EXPECT_EQ(s_trace, "3");
  game.Frames(1, 0.25f);
  EXPECT_EQ(s_trace, "314");
}

TEST(StateMachine, SwitchesInOrderAndKeepsTheLatestWish) {
  s_trace.clear();
  StateMachine machine;
  machine.SetName("Door");
  machine.Add(Traced("A"));
  machine.Add(Traced("B"));
  const auto c = Traced("C");
  c->Entered.Add(c.get(), [&] { machine.SetState("A"); });  // from inside a switch
  machine.Add(c);
  try {
    machine.Add(Traced("a"));
    FAIL();
  } catch (const ArgumentError& error) {
    EXPECT_STREQ(error.what(),
                 "Could not add state $a. A state with the same name already exists in the Door StateMachine. (state)");
  }
  machine.SetState("A");
  machine.SetState("B");
  machine.SetState("C");
  EXPECT_EQ(s_trace, "+A-A+B-B+C-C+A");
  machine.SetState("None");
  EXPECT_FALSE(machine.GetState());
  machine.Update();
}

TEST(StateMachine, WaitsForAStateThatLeavesLate) {
  GameRun game;
  s_trace.clear();
  StateMachine machine;
  machine.Add(std::make_shared<SlowState>("Slow"));
  const auto next = std::make_shared<SlowState>("Next");
  next->Entered.Add(next.get(), [] {});
  machine.Add(next);
  machine.Add(Traced("Last"));
  machine.SetState("Slow");
  machine.SetAutoUpdateEnabled(true);
  machine.SetState("Next");
  game.Frames(2);
  EXPECT_EQ(machine.GetState()->Name(), "Slow");
  game.Frames(1);
  EXPECT_EQ(machine.GetState()->Name(), "Next");
  machine.SetState("Last");
  machine.SetState("Last");  // forced
  EXPECT_EQ(machine.GetState()->Name(), "Last");
  game.Frames(3);
  EXPECT_EQ(machine.GetState()->Name(), "Last");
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
  EXPECT_EQ(steps, 1);

  auto dying = std::make_unique<StateMachine>();
  const auto last = std::make_shared<State>("A");
  last->Updated.Add(last.get(), [&] { dying.reset(); });
  dying->Add(last);
  dying->SetState("A");
  dying->SetAutoUpdateEnabled(true);
  game.Frames(2);
  EXPECT_FALSE(dying);
  EXPECT_TRUE(StateFrameLoop::StateMachines().empty());
}

TEST(Timers, CountDownReportAndMayDieInTheirOwnCallbacks) {
  GameRun game;
  Vantor::Timing::Timer timer(1);
  int updates = 0, completions = 0;
  timer.Updated.Add(&timer, [&] { ++updates; });
  timer.Completed.Add(&timer, [&] { ++completions; });
  timer.Start();
  for (int i = 0; i < 3; ++i) timer.ManagedUpdate(0.4f);
  EXPECT_EQ(updates, 2);
  EXPECT_EQ(completions, 1);
  EXPECT_NEAR(timer.TimeRemaining(), -0.2f, 1e-5f);
  EXPECT_EQ(timer.CompletionRatio(), 1);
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
  StartStoppableRoutine(tracer, tracer.Count(9), false);
  bool wasPaused = true;
  PauseManager::Paused.Add(&tracer, [&] { wasPaused = PauseManager::Instance().IsPaused(); });
  PauseManager::Instance().Pause();
  EXPECT_FALSE(wasPaused);
  for (int i = 0; i < 2; ++i) {
    game.Frames(1);
    timer.Update();
  }
  EXPECT_EQ(s_trace, "0012");
  EXPECT_EQ(timer.TimeLeft(), 10);
  PauseManager::Instance().Resume();
  game.Frames(2);
  EXPECT_EQ(s_trace, "00121324");
  held.Stop();
  game.Frames(2);
  EXPECT_EQ(s_trace, "0012132456");
  EXPECT_FALSE(held);
}

TEST(ComponentStates, MoveOnInTheFrameInWhichOneIsDone) {
  GameRun game;
  namespace States = Vantor::Patterns::States;
  SceneObject& object = SceneObject::Create("Old");
  auto &a = object.AddComponent<States::State>(), &b = object.AddComponent<States::State>();
  a.StateId = "a";
  a.NextStateID = "b";
  b.StateId = "b";
  object.SetActive(false);
  auto& context = object.AddComponent<States::Context>();
  context.States = {a, nullptr, b};
  object.SetActive(true);
  context.SetCurrentState("a");
  a.IsDone = true;
  States::Context::IsPaused = true;
  game.Frames(1);
  EXPECT_TRUE(a.IsRunning);
  States::Context::IsPaused = false;
  game.Frames(1);
  EXPECT_TRUE(b.IsRunning && !a.IsRunning);
  EXPECT_EQ(context.PreviousStateId(), "a");
}
