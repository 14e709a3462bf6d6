/*
 * Tests the frame loop, routines and requests together, through sessions stepped by hand with
 * RunFrame, so that the number of frames is exact. Actor owns the routines, and they append to its
 * Said; the text therefore shows both what ran and in which order. Each test makes its own Session
 * first, because phases, routines and requests belong to it.
 */
#include <gtest/gtest.h>

#include <thread>

#include "loop/frame_loop.h"
#include "loop/request.h"
#include "loop/routine.h"
#include "loop/session.h"
#include "loop/tasks.h"
#include "loop/time.h"
#include "object/log.h"

namespace {
constexpr float Step = 1 / 60.0f;

class Actor : public Object {  // stands for a component
 public:
  // Routines::Start refuses an owner that answers false: the gate test expects an empty handle
  // then, and nothing said.
  bool MayRunRoutines() const { return IsActive; }
  RunningRoutine Run(Routine routine, RoutineGate gate = {}) {
    return Routines::Start(std::move(routine), this, std::move(gate));
  }
  Routine Say(std::string text, int times) {
    // Says the text before each wait, so the first comes inside the start, and the routine ends
    // one frame after the last: with times 2, it speaks at the start and in frame 1, and ends in
    // frame 2.
    for (int i = 0; i < times; ++i) {
      Said += text;
      co_await NextFrame();
    }
  }
  Routine Wait(RoutineWait wait) {
    co_await std::move(wait);
    Said += '!';
  }
  Routine Nested() {
    co_await Say("a", 2);
    Said += 'b';
  }
  Routine AwaitRunning(RunningRoutine other) {
    co_await other;
    Said += "after";
  }
  Routine Await(Request<int> request) {
    int result = co_await request;
    Said += std::to_string(result);
  }
  void StartStopSelf() {
    auto routine = StopSelfLater();
    _self = Run(std::move(routine));
  }
  Routine StopSelfLater() {
    // The start runs the routine up to here before Run has returned, so _self is set only once
    // this wait is over.
    co_await NextFrame();
    _self.Stop();
    // A routine that stops itself still runs on to its next wait: x is said, y is not.
    Said += 'x';
    co_await NextFrame();
    Said += 'y';
  }
  Routine Fail() {
    co_await NextFrame();
    throw FormatError("broken");
  }
  std::string Said;
  bool IsActive = true;

 private:
  RunningRoutine _self;
};
}  // namespace

TEST(FrameLoop, RunsItsPhasesInOrderAndReadsEachListWhenThePhaseBegins) {
  Session session;
  std::string order;
  struct Mine {};
  for (LoopPhase& phase : FrameLoop::Phases()) {
    // The letter is the phase's place in the list: a for Events, c for Physics, d for Update, l
    // for EndOfFrame.
    char letter = char('a' + (&phase - FrameLoop::Phases().data()));
    phase.Entries.push_back({typeid(Mine), [&order, letter] { order += letter; }});
  }
  auto& update = FrameLoop::Find(typeid(Phases::Update))->Entries;
  // This entry adds another to the list that is being run. Frame 1 has already copied the list, so
  // no + appears; frame 2 finds the one added in frame 1 and says + after d, while the one it adds
  // itself would wait for a third frame.
  update.insert(update.begin(),
                {typeid(Mine), [&] {
                   FrameLoop::Find(typeid(Phases::Update))->Entries.push_back({typeid(Mine), [&] { order += '+'; }});
                 }});
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(order, "abcdefghijkl");
  order.clear();
  FrameLoop::RunFrame(Step * 3);
  // Three steps fell due, so Physics ran three times in a row and the other phases once.
  EXPECT_EQ(order, "abcccd+efghijkl");
}

// What a finger holds moves in each step: none may be missing, and none double.
TEST(FrameLoop, AnUnevenClockStillGivesEachFrameItsSteps) {
  Session session;
  int steps = 0;
  FrameLoop::Find(typeid(Phases::Physics))->Entries.push_back({typeid(int), [&] { ++steps; }});
  const auto run = [&](float seconds) {
    FrameLoop::RunFrame(seconds);
    return std::exchange(steps, 0);
  };
  // Leaves 0.6 of a step due, so that the frames below don't start from an even zero.
  run(0.01f);
  // How early the clock reads; a frame is off by the difference of two neighbours. The largest is
  // 2 ms, from 1 to -1, or 0.12 of a step, still within what StepsOf rounds away.
  const float early[] = {0, 1, -1, 0.4f, -0.7f, 1, 1, -1, -0.2f, -1};  // milliseconds
  for (int expected : {1, 2})
    for (int i = 0; i < 100; ++i)
      ASSERT_EQ(run(float(expected) * Step + (early[i % 10] - early[(i + 1) % 10]) / 1000), expected) << i;
  int slowly = 0;
  // Frames of 1 ms are 0.06 of a step and must not be rounded to nothing: 1000 of them make 60
  // steps.
  for (int i = 0; i < 1000; ++i) slowly += run(0.001f);
  EXPECT_NEAR(slowly, 60, 1);
}

TEST(FrameLoop, AnEntryThatFailsLeavesTheOthersRunning) {
  Session session;
  // The error is expected, so it need not be printed; the setting outlasts the session and is put
  // back at the end.
  Log::Print = Log::Printing::Nothing;
  bool ran = false;
  auto& update = FrameLoop::Find(typeid(Phases::Update))->Entries;
  update.push_back({typeid(int), [] { throw InvalidOperationError("no"); }});
  update.push_back({typeid(int), [&] { ran = true; }});
  FrameLoop::RunFrame(Step);
  EXPECT_TRUE(ran);
  Log::Print = Log::Printing::All;
}

TEST(Routine, EachWaitEndsInItsFrame) {
  struct Case {
    const char* Name;
    std::function<RoutineWait()> Make;
    int Frames;  // of a tenth of a second, until it has gone on
  } cases[] = {{"next frame", NextFrame, 1},
               {"seconds", [] { return Seconds(0.3f); }, 3},
               {"no seconds", [] { return Seconds(0); }, 1},
               {"real seconds", [] { return RealSeconds(0.2f); }, 2},
               {"end of frame", EndOfFrame, 1},
               {"until", [] { return Until([] { return Time::Frame() >= 4; }); }, 4},
               {"until now", [] { return Until([] { return true; }); }, 0}};
  for (const Case& tried : cases) {
    Session session;
    Actor actor;
    actor.Run(actor.Wait(tried.Make()));
    int frames = 0;
    // The limit of 10 turns a wait that never ends into a failed comparison instead of a hang.
    for (; frames < 10 && actor.Said.empty(); ++frames) FrameLoop::RunFrame(0.1f);
    EXPECT_EQ(frames, tried.Frames) << tried.Name;
  }
}

TEST(Routine, RunsToItsFirstWaitInsideTheStartAndOthersInOrder) {
  Session session;
  Actor actor;
  actor.Run(actor.Say("1", 2));
  auto second = actor.Run(actor.Say("2", 2));
  EXPECT_EQ(actor.Said, "12");
  actor.Run(actor.AwaitRunning(second));
  FrameLoop::RunFrame(Step);
  FrameLoop::RunFrame(Step);
  // Frame 1 adds the second 1 and 2. In frame 2 both loops end, and the waiter goes on in that
  // same frame.
  EXPECT_EQ(actor.Said, "1212after");
}

TEST(Routine, StopReleasesWhoeverWaits) {
  Session session;
  Actor actor, other;
  auto endless = other.Run(other.Say("", 1000));
  actor.Run(actor.AwaitRunning(endless));
  actor.Run(actor.Nested());
  FrameLoop::RunFrame(Step);
  endless.Stop();
  EXPECT_FALSE(endless);
  // Stop itself lets the waiter go on, without a frame in between: aa from Nested, then after.
  EXPECT_EQ(actor.Said, "aaafter");
  FrameLoop::RunFrame(Step);
  // The inner Say ends in this frame and Nested goes on at once with b.
  EXPECT_EQ(actor.Said, "aaafterb");
  actor.Said.clear();
  actor.StartStopSelf();
  for (int i = 0; i < 3; ++i) FrameLoop::RunFrame(Step);
  EXPECT_EQ(actor.Said, "x");
}

TEST(Routine, EndsWithItsOwnerAndNotBeforeItsGateSaysSo) {
  Session session;
  auto owner = std::make_unique<Actor>();
  Actor actor;
  actor.Run(actor.AwaitRunning(owner->Run(owner->Nested())));
  // Stopped before the owner is destroyed, which releases the actor's routine that waits for it.
  Routines::StopAll(*owner);
  owner.reset();
  EXPECT_EQ(actor.Said, "after");

  actor.Said.clear();
  GateAnswer answer = GateAnswer::Hold;
  auto gated = actor.Run(actor.Nested(), [&] { return answer; });
  FrameLoop::RunFrame(Step);
  // A gate that holds keeps back even the part before the first wait, which would otherwise run
  // inside the start.
  EXPECT_EQ(actor.Said, "");
  answer = GateAnswer::Go;
  FrameLoop::RunFrame(Step);
  answer = GateAnswer::Hold;
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(actor.Said, "a");
  answer = GateAnswer::End;
  FrameLoop::RunFrame(Step);
  EXPECT_FALSE(gated);
  actor.IsActive = false;
  EXPECT_FALSE(actor.Run(actor.Say("no", 1)));
  EXPECT_EQ(actor.Said, "a");
}

TEST(Routine, AnErrorEndsItAndIsLogged) {
  Session session;
  Log::Print = Log::Printing::Nothing;
  Actor actor;
  int logged = 0;
  // The line must carry the error's text and name the routine's owner, and come just once.
  Log::Written.Add(&actor, [&](const LogLine& line) { logged += line.Text == "broken" && line.About == Ref(actor); });
  actor.Run(actor.AwaitRunning(actor.Run(actor.Fail())));
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(actor.Said, "after");
  EXPECT_EQ(logged, 1);
  Log::Print = Log::Printing::All;
}

TEST(Request, CompletesInALaterFrameInTheOrderOfMaking) {
  Session session;
  Object listener;
  std::string heard;
  Promise<int> first, second;
  auto hear = [&](char letter) { return Handler<Request<>>(&listener, [&heard, letter] { heard += letter; }); };
  // Listeners are added and answers given in reverse, yet 1 is heard before 2, since the order is
  // that of making. The group follows in the same frame.
  second.Get().Completed().Add(hear('2'));
  first.Get().Completed().Add(hear('1'));
  Request<> both = Requests::WhenAll({second.Get(), first.Get()});
  both.Completed().Add(hear('*'));
  Request<int> kept = first.Get();
  second.Succeed(2);
  first.Succeed(1);
  // An answer alone doesn't show: the state changes in the Completions phase, or by Wait.
  EXPECT_FALSE(kept.IsDone());
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(heard, "12*");
  EXPECT_EQ(kept.Result(), 1);
  EXPECT_TRUE(kept.As<int>().IsValid());
  EXPECT_FALSE(kept.As<float>().IsValid());
  kept.Completed().Add(hear('l'));  // late: told in the next frame
  FrameLoop::RunFrame(Step);
  FrameLoop::RunFrame(Step);
  EXPECT_EQ(heard, "12*l");
}

TEST(Request, ReleasedOrGivenUpLetsItsWaitersGoOn) {
  Session session;
  Actor actor;
  Promise<int> promise;
  bool cancelled = false, completed = false;
  promise.WhenReleased([&] { cancelled = true; });
  Request<int> request = promise.Get();
  request.Completed().Add(&actor, [&] { completed = true; });
  actor.Run(actor.Await(request));
  request.Release();
  // A second release does nothing.
  request.Release();
  EXPECT_TRUE(cancelled && !request.IsValid());
  FrameLoop::RunFrame(Step);
  // The waiter goes on with a default result, 0, though no answer has come.
  EXPECT_EQ(actor.Said, "0");
  promise.Succeed(7);
  FrameLoop::RunFrame(Step);
  EXPECT_FALSE(completed);
  EXPECT_EQ(request.Result(), 0);

  // A promise that goes unanswered must not leave a request that looks successful.
  Request<int> abandoned = Promise<int>().Get();
  actor.Run(actor.Await(Request<int>()));
  // Awaiting an empty request goes on inside the start, with 0 again.
  EXPECT_EQ(actor.Said, "00");
  EXPECT_FALSE(abandoned.IsValid() && abandoned.State() == RequestState::Succeeded);
}

TEST(Request, BackgroundWorkIsReadyOneFrameLaterInSteppedRuns) {
  Session session;
  Actor actor;
  auto work = RunInBackground([] {
    // Longer than the stepped frame takes to run, so the frame has to wait for the work to finish.
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return 5;
  });
  actor.Run(actor.Await(work));
  auto failing = RunInBackground([]() -> int { throw FormatError("bad"); });
  auto waited = RunInBackground([] { return 3; });
  // Wait makes the result readable at once, without a frame.
  waited.Wait();
  EXPECT_EQ(waited.Result(), 3);
  bool posted = false;
  Post([&] { posted = true; });
  FrameLoop::RunFrame(Step);
  EXPECT_TRUE(posted);
  EXPECT_EQ(actor.Said, "5");
  EXPECT_EQ(failing.State(), RequestState::Failed);
  EXPECT_EQ(ErrorText(failing.Error()), "bad");
}
