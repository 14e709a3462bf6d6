#include "animation/tween.h"

#include <gtest/gtest.h>

#include "loop/frame_loop.h"
#include "loop/session.h"
#include "loop/time.h"
#include "object/log.h"
#include "scene/component.h"

namespace {
constexpr float Frame = 1 / 60.0f;

struct Tweening : testing::Test {
  void Run(float seconds, float frame = Frame) {
    for (int left = int(std::lround(seconds / frame)); left > 0; --left) FrameLoop::RunFrame(frame);
  }
  Handler<> Note(char what) {
    return {&Ear, [this, what] { Heard += what; }};
  }
  Session Whole;
  SceneObject& Parent = SceneObject::Create("Parent");
  SceneObject& Toy = SceneObject::Create("Toy", Parent);
  Object Ear;
  std::string Heard;
};

std::string Text(Vec3 v) {
  char text[64];
  std::snprintf(text, sizeof text, "%.2f %.2f %.2f", v.x + 0.0001f, v.y + 0.0001f, v.z + 0.0001f);
  return text;
}

// What a tween leaves behind must not depend on the length of the frames.
struct Case {
  const char* Name;
  std::function<Tween(SceneObject&)> Make;
  float Seconds;        // it ends then, and not a moment earlier
  const char* Halfway;  // position and angles after half of that
  const char* End;
};

const Case Cases[] = {
    {"move",
     [](SceneObject& toy) {
       return Tweens::MoveLocal(toy, {4, 0, 0}, 1);
     },
     1, "3.00 0.00 0.00 | 0.00 0.00 0.00", "4.00 0.00 0.00 | 0.00 0.00 0.00"},
    {"one axis, by offset",
     [](SceneObject& toy) {
       toy.SetLocalPosition({1, 1, 1});
       return Tweens::MoveLocal(toy, {9, 2, 9}, 1, Axes::Y).ByOffset().With(Ease::Linear);
     },
     1, "1.00 2.00 1.00 | 0.00 0.00 0.00", "1.00 3.00 1.00 | 0.00 0.00 0.00"},
    {"delayed, there and back",
     [](SceneObject& toy) {
       return Tweens::Move(toy, {4, 0, 0}, 1).With(Ease::Linear).After(2).Repeat(2, Passes::ThereAndBack);
     },
     4, "0.00 0.00 0.00 | 0.00 0.00 0.00", "0.00 0.00 0.00 | 0.00 0.00 0.00"},
    {"the short way",
     [](SceneObject& toy) {
       toy.SetLocalAngles({0, 350, 0});
       return Tweens::TurnLocal(toy, {0, 30, 0}, 1).With(Ease::Linear);
     },
     1, "0.00 0.00 0.00 | 0.00 10.00 0.00", "0.00 0.00 0.00 | 0.00 30.00 0.00"},
    {"a lever, once round and home from where its angles read differently",
     [](SceneObject& toy) {
       return Sequence()
           .Append(Tweens::TurnLocal(toy, {-480, 0, 0}, 1, TurnMode::Full).With(Ease::Linear))
           .Append(Tweens::TurnLocal(toy, {0, 0, 0}, 1, TurnMode::Full).With(Ease::Linear));
     },
     2, "0.00 0.00 0.00 | 300.00 180.00 180.00", "0.00 0.00 0.00 | 0.00 0.00 0.00"},
    {"added about the world's axes",
     [](SceneObject& toy) {
       toy.Parent()->SetAngles({0, 0, 90});
       toy.SetAngles({0, 0, 90});
       return Tweens::TurnLocal(toy, {0, 360 + 90, 0}, 1, TurnMode::AddWorld).With(Ease::Linear);
     },
     1, "0.00 0.00 0.00 | 0.00 225.00 90.00", "0.00 0.00 0.00 | 0.00 90.00 90.00"},
    {"added about its own axes",
     [](SceneObject& toy) {
       toy.SetAngles({0, 90, 0});
       return Tweens::Turn(toy, {0, 0, 60}, 1, TurnMode::AddLocal).With(Ease::Linear);
     },
     1, "0.00 0.00 0.00 | 0.00 90.00 30.00", "0.00 0.00 0.00 | 0.00 90.00 60.00"},
    {"a punch ends where it began",
     [](SceneObject& toy) {
       toy.SetPosition({5, 0, 0});
       return Tweens::PunchPosition(toy, {8, 0, 0}, 1, 3, 0.5f);
     },
     1, "3.00 0.00 0.00 | 0.00 0.00 0.00", "5.00 0.00 0.00 | 0.00 0.00 0.00"},
    {"a sequence: each starts where the one before left it",
     [](SceneObject& toy) {
       return Sequence()
           .Append(Tweens::MoveLocal(toy, {2, 0, 0}, 1).With(Ease::Linear))
           .Wait(0.5f)
           .Append(Tweens::MoveLocal(toy, {1, 0, 0}, 0.5f).ByOffset())
           .Join(Tweens::MoveLocal(toy, {0, 6, 0}, 1, Axes::Y).With(Ease::Linear).After(0.5f))
           .Insert(3.5f, Tweens::MoveLocal(toy, {0, 0, 7.4f}, 0, Axes::Z).InWholeNumbers())
           .Append(Tweens::MoveLocal(toy, {0, 1, 0}, 0.5f, Axes::Y).ByOffset());
     },
     4, "3.00 0.00 0.00 | 0.00 0.00 0.00", "3.00 7.00 7.00 | 0.00 0.00 0.00"},
    {"a hop and a squish, out and back together",
     [](SceneObject& toy) {
       Sequence hop;
       hop.Insert(0.5f, Tweens::MoveLocal(toy, {0, 2, 0}, 1, Axes::Y).ByOffset().With(Ease::Linear));
       hop.Append(Tweens::MoveLocal(toy, {0, 4, 0}, 0.5f, Axes::Y).ByOffset().With(Ease::Linear));
       hop.Repeat(3, Passes::ThereAndBack);
       return hop;
     },
     6, "0.00 1.00 0.00 | 0.00 0.00 0.00", "0.00 6.00 0.00 | 0.00 0.00 0.00"},
    {"an ease over a whole sequence that begins anew",
     [](SceneObject& toy) {
       Sequence pulse;
       pulse.Append(Tweens::MoveLocal(toy, {4, 0, 0}, 1).With(Ease::Linear));
       pulse.Append(Tweens::MoveLocal(toy, {0, 0, 0}, 1).With(Ease::Linear));
       pulse.With(Ease::InQuad).Repeat(2).After(1);
       return pulse;
     },
     5, "3.50 0.00 0.00 | 0.00 0.00 0.00", "0.00 0.00 0.00 | 0.00 0.00 0.00"},
};
}  // namespace

TEST_F(Tweening, EndsAlikeInSmallStepsAndInOne) {
  for (const Case& one : Cases) {
    SCOPED_TRACE(one.Name);
    for (const float frame : {1 / 64.0f, one.Seconds / 2, one.Seconds}) {
      SceneObject& toy = SceneObject::Create("Toy", SceneObject::Create("Parent"));
      const auto where = [&] { return Text(toy.LocalPosition()) + " | " + Text(toy.Angles()); };
      Heard.clear();
      Tween tween = one.Make(toy).Then(Note('.'));
      if (frame < one.Seconds) {
        Run(one.Seconds / 2, frame);
        EXPECT_EQ(where(), one.Halfway);
        Run(one.Seconds / 2 - frame, frame);
        EXPECT_TRUE(tween.IsPlaying());
        EXPECT_EQ(Heard, "");
      }
      FrameLoop::RunFrame(frame);
      EXPECT_FALSE(tween.IsPlaying());
      EXPECT_EQ(Heard, ".");
      EXPECT_EQ(where(), one.End);
    }
  }
}

// A hand that shows a drag and then a tap.
TEST_F(Tweening, AHintLastsAsLongAsItsSteps) {
  const Vec3 start(0.4f, 1.7f, 0), tap(-0.1f, 0.2f, 0);
  for (const float frame : {Frame, 1 / 20.0f}) {
    Toy.SetLocalPose({start, {}, Vec3(0)});
    const Tween hint = Sequence()
                           .Append(Tweens::Scale(Toy, Vec3(1), 1).With(Ease::OutBack))
                           .Wait(3)
                           .Append(Tweens::Move(Toy, {3, 1, 0}, 2).With(Ease::InOutSine))
                           .Append(Tweens::Scale(Toy, Vec3(0), 1).With(Ease::Linear))
                           .Wait(3)
                           .Append(Tweens::Move(Toy, start, 0).InWholeNumbers())
                           .Append(Tweens::Scale(Toy, Vec3(1), 1).With(Ease::OutBack))
                           .Wait(0.35f)
                           .Append(Tweens::Move(Toy, start + tap, 0.15f))
                           .Append(Tweens::Move(Toy, start - tap, 0.15f))
                           .Wait(0.35f)
                           .Append(Tweens::Scale(Toy, Vec3(0), 1).With(Ease::Linear));
    Run(11, frame);
    EXPECT_EQ(Toy.Position(), Vec3(0, 2, 0));
    Run(2 - frame, frame);
    EXPECT_TRUE(hint.IsPlaying());
    FrameLoop::RunFrame(frame + 1e-5f);
    EXPECT_FALSE(hint.IsPlaying());
    EXPECT_EQ(Toy.Position(), start - tap);
  }
}

TEST_F(Tweening, TheClockStartsWithTheNextFrame) {
  class Maker : public Component {
   public:
    std::function<void()> Make;
    void OnUpdate() override {
      if (Make) std::exchange(Make, nullptr)();
    }
  };
  std::vector<float> seen;
  auto& maker = Toy.AddComponent<Maker>();
  maker.Make = [&] {
    Tweens::Value(5.0f, 6.0f, 1.0f, {&Ear, [&](float value) { seen.push_back(value); }}).With(Ease::Linear);
    Tweens::Value(0.0f, 1.0f, 0.0f, {&Ear, [&](float) { Heard += 'v'; }}).Then(Note('e'));
    EXPECT_EQ(Heard, "");
  };
  FrameLoop::RunFrame(0.5f);
  EXPECT_EQ(seen, std::vector<float>({5}));  // shown at once, so that nothing flashes up
  EXPECT_EQ(Heard, "ve");
  FrameLoop::RunFrame(0.5f);
  FrameLoop::RunFrame(0.5f);
  EXPECT_EQ(seen, std::vector<float>({5, 5.5f, 6}));
}

TEST_F(Tweening, FinishStopAndRewind) {
  const auto make = [&] {
    return Sequence()
        .Append(Tweens::MoveLocal(Toy, {1, 0, 0}, 1).ByOffset().Then(Note('a')))
        .Call(Note('b'))
        .Append(Tweens::MoveLocal(Toy, {1, 0, 0}, 1).ByOffset())
        .Then(Note('c'));
  };
  Tween tween = make();
  tween.Finish();
  EXPECT_EQ(Heard, "abc");
  EXPECT_EQ(Toy.LocalPosition(), Vec3(2, 0, 0));
  tween.Rewind(), tween.Finish(), tween.Stop();  // it has ended
  EXPECT_EQ(tween.Fraction(), 1);

  tween = make();
  Run(1.5f);
  EXPECT_NEAR(tween.Fraction(), 0.75f, 0.01f);
  EXPECT_EQ(std::exchange(Heard, {}), "abcab");
  tween.Rewind();
  EXPECT_EQ(Toy.LocalPosition(), Vec3(2, 0, 0));
  EXPECT_FALSE(tween.IsPlaying());
  Tweens::PauseAll(), Tweens::ResumeAll();
  Run(1);
  EXPECT_EQ(Toy.LocalPosition(), Vec3(2, 0, 0)) << "a pause of the game sets nothing in motion";
  tween.Resume();
  tween.Finish(false);
  EXPECT_EQ(Toy.LocalPosition(), Vec3(4, 0, 0));

  tween = make();
  Run(0.5f);
  tween.Stop();
  Run(1);
  EXPECT_NEAR(Toy.LocalPosition().x, 4.75f, 0.02f);
  EXPECT_EQ(Heard, "");

  tween = Tweens::MoveLocal(Toy, {0, 0, 0}, 1).Repeat(-1);
  tween.Finish();
  EXPECT_TRUE(tween.IsPlaying()) << "it has no end";
}

TEST_F(Tweening, PausingIsASweep) {
  Tween moving = Tweens::MoveLocal(Toy, {1, 0, 0}, 1);
  Run(0.5f);
  const Vec3 before = Toy.LocalPosition();
  Tweens::PauseAll();
  Tweens::Value(0.0f, 1.0f, 0.5f, {&Ear, [](float) {}}).Then(Note('n'));
  Run(1);
  EXPECT_EQ(Heard, "n");
  EXPECT_EQ(Toy.LocalPosition(), before);
  EXPECT_TRUE(moving.IsPlaying()) << "else a second one would begin beside it";
  Tweens::ResumeAll();
  Run(0.6f);
  EXPECT_EQ(Toy.LocalPosition(), Vec3(1, 0, 0));
}

TEST_F(Tweening, OneOfThreeInputsDies) {
  Sequence intro;
  Ref<SceneObject> inputs[3];
  for (Ref<SceneObject>& input : inputs) {
    input = SceneObject::Create("Input");
    intro.Join(Tweens::Move(input, {1, 2, 3}, 1).With(Ease::Flash).Then(Note('.')));
  }
  intro.Then(Note('!'));
  Run(0.5f);
  DestroyNow(inputs[1]);
  Tweens::StopAll(inputs[0]);  // reaches no members
  Run(0.6f);
  EXPECT_EQ(Heard, "..!");
  EXPECT_EQ(inputs[2]->Position(), Vec3(1, 2, 3));
}

TEST_F(Tweening, StopAllFindsObjectAndTarget) {
  SceneObject& lamp = SceneObject::Create("Lamp");
  Tween tweens[] = {Tweens::Move(Toy, {}, 1), Tweens::Value(0.0f, 1.0f, 1, {&Ear, [](float) {}}).For(Toy),
                    Tweens::Move(lamp, {}, 1).For(Toy), Tweens::Move(lamp, {}, 1)};
  Tweens::StopAll({});
  EXPECT_TRUE(tweens[0].IsPlaying());
  Tweens::StopAll(Toy);
  std::string playing;
  for (const Tween& tween : tweens) playing += tween.IsPlaying() ? 'y' : 'n';
  EXPECT_EQ(playing, "nnny");
}

// Whatever a callback does to its own tween, its target or its owner: nothing dead is reached and the rest goes on.
TEST_F(Tweening, AnythingInsideAnyCallback) {
  for (int trick = 0; trick < 6; ++trick) {
    for (int place = 0; place < 5; ++place) {
      SCOPED_TRACE(std::to_string(trick) + " in " + std::to_string(place));
      Heard.clear();
      SceneObject& toy = SceneObject::Create("Toy");
      auto owner = std::make_unique<Object>();
      Tween tween;
      bool isDone = false;
      const auto act = [&](int here) {
        return Handler<>(owner.get(), [&, here] {
          if (here != place || std::exchange(isDone, true)) return;
          if (trick == 0) tween.Stop();
          if (trick == 1) tween.Finish();
          if (trick == 2) DestroyNow(toy);
          if (trick == 3) owner.reset();
          if (trick == 4) tween.Rewind();
          if (trick == 5) Sequence().Append(tween).Append(Tweens::Move(toy, {}, 1)).Finish();
        });
      };
      const Handler<> set = act(0);
      tween = Sequence()
                  .Append(Tweens::Value(0.0f, 1.0f, 0.1f, {owner.get(), [&](float) { set(); }}).Then(act(1)))
                  .Call(act(2))
                  .Append(Tweens::MoveLocal(toy, {1, 0, 0}, 0.1f))
                  .EachStep(act(3))
                  .Then(act(4));
      Tweens::Value(0.0f, 1.0f, 0.3f, {&Ear, [](float) {}}).Then(Note('.'));
      Run(0.5f);
      EXPECT_TRUE(isDone);
      EXPECT_EQ(Heard, ".");
      EXPECT_FALSE(tween.IsPlaying());
    }
  }
}
