/*
 * Runs transitions frame by frame on one subject and writes each event as a letter: S for Started,
 * X for Stopped, C for Completed. The string then shows order and number at once. The first tests
 * and the turn drive a transition directly; the others put scalings into an element and a panel
 * and watch the events those tell.
 */
#include "game/ui/transitions/transition.h"

#include <gtest/gtest.h>

#include "canvas/canvas_rect.h"
#include "game/core/game_run_fixture.h"
#include "game/core/set_field_fixture.h"
#include "game/ui/elements/ui_element.h"
#include "game/ui/panels/state_panel.h"
#include "game/ui/transitions/rotate_transition_asset.h"

namespace {
struct TransitionTest : testing::Test, GameRun {
  // Gives the subject a canvas rectangle, so moves work on its anchored position.
  TransitionTest() { CanvasRect::Of(Subject).SetAnchoredPosition({10, 20}); }

  // With fields as data states them.
  template <class T>
  Handle<T> Make(Vec3 target, const std::function<void(T&)>& set = {}) {
    Handle<T> made = MakeAsset<T>();
    SetField(*made, "Target", target);
    // Runs before the duration and subject are set, so those two cannot be changed from here.
    if (set) set(*made);
    made->SetDuration(0.5f);
    made->SetSubject(Subject);
    made->Started.Add(this->Owner.get(), [this] { Told += 'S'; });
    made->Stopped.Add(this->Owner.get(), [this] { Told += 'X'; });
    made->Completed.Add(this->Owner.get(), [this] { Told += 'C'; });
    return made;
  }
  Vec2 Place() const { return CanvasRect::Of(Subject).AnchoredPosition(); }

  std::unique_ptr<Object> Owner = std::make_unique<Object>();
  SceneObject& Subject = SceneObject::Create("Subject");
  std::string Told;
};
}  // namespace

// InOutBack swings past both ends of its range, so the checks in each frame fail if the progress
// is not clamped. The start is y = 20, and the ends are y = 120 and y = 100.
TEST_F(TransitionTest, AMoveEndsWhereItIsToldAndNeverBeyond) {
  for (const bool isRelative : {true, false}) {
    CanvasRect::Of(Subject).SetAnchoredPosition({10, 20});
    const auto move = Make<MoveTransitionAsset>({0, 100, 0}, [&](MoveTransitionAsset& made) {
      SetField(made, "IsRelative", isRelative);
      SetField(made, "EaseType", Ease::InOutBack);
    });
    const Vec2 end = isRelative ? Vec2(10, 120) : Vec2(0, 100);
    move->StartTransition();
    for (int i = 0; i < 35; ++i) {
      Frames(1);
      EXPECT_GE(Place().y, 20);
      EXPECT_LE(Place().y, end.y);
    }
    EXPECT_EQ(Place(), end);
  }
  // A move that runs out by itself tells Completed once, unlike one completed while it runs.
  EXPECT_EQ(Told, "SCSC");
}

TEST_F(TransitionTest, APulseEndsAsItBegan) {
  Subject.SetLocalScale({2, 2, 2});
  const auto pulse = Make<PulseTransitionAsset>({3, 3, 3}, [&](PulseTransitionAsset& made) {
    SetField(made, "PulseCount", 2);
    SetField(made, "PulseInterval", 0.5f);
  });
  // No scale has been kept yet, so stopping tells Stopped and leaves the size at 2.
  pulse->StopTransition();  // it has never run
  EXPECT_EQ(Subject.LocalScale(), Vec3(2));
  pulse->StartTransition();
  // Two beats of 1.5 seconds take 3 seconds: 88 frames are too few for that, and 183 are enough.
  Frames(88);
  EXPECT_EQ(Told, "XS");
  Frames(95);
  EXPECT_EQ(Told, "XSC");
  EXPECT_EQ(Subject.LocalScale(), Vec3(2));
  SetField(*pulse, "PulseCount", -1);
  pulse->StartTransition();
  Frames(500);
  EXPECT_EQ(Told, "XSCS");
  // An endless pulse is not brought to its end by Finish, so no C comes before the X, and the kept
  // scale is put back.
  pulse->StopTransition();
  Frames(10);
  EXPECT_EQ(Told, "XSCSX");
  EXPECT_EQ(Subject.LocalScale(), Vec3(2));
}

TEST_F(TransitionTest, AScaleStopsHalfwayOrJumpsToItsEnd) {
  const auto scale = Make<ScaleTransitionAsset>(
      {3, 3, 3}, [&](ScaleTransitionAsset& made) { SetField(made, "EaseType", Ease::Linear); });
  scale->StartTransition();
  // With a linear ease, half the time is half the way from 1 to 3, hence a scale near 2.
  Frames(16);
  scale->StopTransition();
  Frames(20);
  EXPECT_NEAR(Subject.LocalScale().x, 2, 0.1f);
  scale->StartTransition();
  Frames(3);
  // Still running, so Completed is told from the tween's end handler and again by the call itself:
  // the CC below.
  scale->CompleteTransition();
  EXPECT_EQ(Subject.LocalScale(), Vec3(3));
  EXPECT_EQ(Told, "SXSCC");
}

TEST_F(TransitionTest, AnElementShowsAndHidesOnceItHasWoken) {
  const auto show = Make<ScaleTransitionAsset>({1, 1, 1});
  const auto hide = Make<ScaleTransitionAsset>({0, 0, 0});
  Subject.SetActive(false);
  UIElementBehaviour& element = Subject.AddComponent<UIElementBehaviour>();
  SetField(element, "ShowTransition", Handle<TransitionAsset>(show));
  SetField(element, "HideTransition", Handle<TransitionAsset>(hide));
  std::string told;
  element.Shown.Add(&element, [&] { told += "shown "; });
  element.Hidden.Add(&element, [&] { told += "hidden "; });
  // Asked for while the object is inactive; the first "hidden" is expected once it has been
  // switched on.
  element.Hide();
  Subject.SetActive(true);
  Frames(40);
  EXPECT_EQ(Subject.LocalScale(), Vec3(0));
  element.Show();
  Frames(5);
  element.Show();  // a child presses twice
  element.Hide();
  Frames(40);
  // Hide comes before the showing has run out, so "shown" is not expected at all.
  EXPECT_EQ(told, "hidden hidden ");
  EXPECT_EQ(Subject.LocalScale(), Vec3(0));
}

TEST_F(TransitionTest, ATurnStopsAtItsEnd) {
  const auto turn = Make<RotateTransitionAsset>({0, 0, 90});
  turn->StartTransition();
  Frames(35);
  // The turn's end handler is StopTransition, hence X and not C.
  EXPECT_EQ(Told, "SX");
  EXPECT_NEAR(Subject.LocalAngles().z, 90, 0.01f);
}

TEST_F(TransitionTest, AStatePanelCompletesOneStateBeforeTheNext) {
  // Switched off while the component is added, so its transitions are set before it becomes
  // active.
  Subject.SetActive(false);
  StatePanel& panel = Subject.AddComponent<StatePanel>();
  SetField(panel, "Transitions",
           std::vector<StatePanel::Transition>{{"Shown", Make<ScaleTransitionAsset>({2, 2, 2}), {}},
                                               {"Hidden", Make<ScaleTransitionAsset>({0, 0, 0}), {}}});
  Subject.SetActive(true);
  std::string told;
  panel.TransitionStarted.Add(&panel, [&](Ref<StatePanel>, const std::string& state) { told += state + " "; });
  panel.Shown.Add(&panel, [&] { told += Subject.LocalScale().x == 2 ? "+" : "?"; });
  panel.Hidden.Add(&panel, [&] { told += "-"; });
  panel.Show();
  Frames(5);
  panel.Hide();
  Frames(40);
  // Hide must first bring Shown to its end. The two plus signs match a running scale that tells
  // Completed twice, and a "?" would mean Shown came before the scale was 2.
  EXPECT_EQ(told, "Shown ++Hidden -");
}
