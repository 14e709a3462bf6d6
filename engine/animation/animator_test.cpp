/*
 * Tests the animator through a doll with one arm, whose x position tells which clip is shown and
 * how far it has run. Controllers are read from text, and behaviours of the type Witness write
 * their callbacks as short marks into one string, so a test can compare the order of what was
 * told. Many tests share the controller Meals; they move time on with Advance or with whole
 * frames. The fixture begins with an empty string, and Heard returns what has gathered and empties
 * it.
 */
#include "animation/animator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "animation/clip_tracks.h"
#include "animation/controller_fixture.h"
#include "animation/state_behaviour.h"
#include "loop/frame_loop.h"
#include "loop/session.h"
#include "object/log.h"
#include "object/type.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
std::string s_heard;

// The marks: + entered as the current state, > entered as the next one of a transition, - left, {
// and } machine entered and left. The marks . m and k stand for OnUpdated, OnMoved and OnIK and
// are written only with TellsUpdates. Trick runs after the mark, inside the same callback.
struct Witness : StateBehaviour {
  std::string Name;
  std::function<void(Animator&)> Trick;
  void Tell(Animator& animator, const char* what) {
    s_heard += Name + what + " ";
    if (Trick) Trick(animator);
  }
  void OnEntered(Animator& animator, const StateInfo& state, int layer) override {
    const bool isCurrent = animator.CurrentState(layer).Is(state.Path);
    EXPECT_NE(isCurrent, animator.NextState(layer).Is(state.Path));
    Tell(animator, isCurrent ? "+" : ">");
  }
  void OnExited(Animator& animator, const StateInfo& state, int layer) override { Tell(animator, "-"); }
  void OnUpdated(Animator& animator, const StateInfo& state, int layer) override {
    if (TellsUpdates) Tell(animator, ".");
  }
  void OnMachineEntered(Animator& animator, NameHash) override { Tell(animator, "{"); }
  void OnMachineExited(Animator& animator, NameHash) override { Tell(animator, "}"); }
  void OnMoved(Animator& animator, const StateInfo& state, int layer) override {
    if (TellsUpdates) Tell(animator, "m");
  }
  void OnIK(Animator& animator, const StateInfo& state, int layer) override {
    if (TellsUpdates) Tell(animator, "k");
  }
  bool TellsUpdates = false;
};

struct Bell : Component {
  void Ring(const std::string& tone) { s_heard += tone + " "; }
};

struct Animating : testing::Test {
  Animating() {
    s_heard.clear();
    for (int i = 0; i < 5; ++i) AddClip("clip" + std::to_string(i), float(i), WrapMode::Loop);
    AddClip("once", 10, WrapMode::Once);
  }
  // Moves the arm from `place` to one more within a second.
  void AddClip(const std::string& name, float place, WrapMode wrap) {
    // With place 2 the arm's x runs from 2 to 3 in one second, so the whole part names the clip
    // and the fraction its time.
    const KeyTrack track{{"Arm", ClipTarget::Position}, false, {0, 1}, {{place, 0, 0, 0}, {place + 1, 0, 0, 0}}};
    Reader.Clips[name] = AnimationClip::Make(name, 1, wrap, {track});
  }
  Handle<Controller> Read(const char* text) {
    const Handle<AuthoredController> controller = Reader.Read(text);
    for (const auto& mistake : controller->Mistakes) {
      std::string line;
      for (const std::string& key : mistake.Place) line += key + ".";
      Wrong.push_back(line + " " + mistake.What);
    }
    return controller;
  }
  Animator& Play(const char* text) {
    Player.SetController(Read(text));
    EXPECT_THAT(Wrong, ElementsAre());
    return Player;
  }
  std::string Heard() { return std::exchange(s_heard, {}); }
  float Arm() const { return Hand.LocalPosition().x; }

  Session Whole;
  ControllerFixture Reader;
  std::vector<std::string> Wrong;
  SceneObject& Doll = SceneObject::Create("Doll");
  SceneObject& Hand = SceneObject::Create("Arm", Doll);
  Animator& Player = Doll.AddComponent<Animator>();
};

// Eat fades from Idle into Meal in 0.2 seconds, where the entry leads to Drink if Kind is 1 and to
// Bite otherwise. Bite gives way after one loop, Chew leaves after two, and Meal then leads back
// to Idle. Drag leads to Hang from anywhere and may break off a fade. Hands has weight 0 and shows
// nothing, yet its Grab is told like other states.
constexpr const char* Meals = R"({
  "bools": { "Hungry": false }, "ints": { "Kind": 0 }, "triggers": [ "Eat", "Drag", "Stop" ],
  "layers": [
    { "name": "Base", "start": "Idle",
      "states": {
        "Idle": { "clip": "clip0", "behaviours": [ { "type": "Witness", "Name": "Idle" } ] },
        "Meal": {
          "start": "Bite", "entry": [ { "to": "Drink", "when": [ "Kind == 1" ] } ],
          "behaviours": [ { "type": "Witness", "Name": "Meal" } ],
          "states": {
            "Bite": { "clip": "clip1", "behaviours": [ { "type": "Witness", "Name": "Bite" } ] },
            "Chew": { "clip": "clip2", "behaviours": [ { "type": "Witness", "Name": "Chew" } ] },
            "Drink": { "clip": "clip3", "behaviours": [ { "type": "Witness", "Name": "Drink" } ] } },
          "transitions": [ { "from": "Bite", "to": "Chew", "at": 1 }, { "from": "Chew", "to": "exit", "at": 2, "fade": 0.2 },
                           { "from": "Drink", "to": "exit", "when": [ "Stop" ] } ] },
        "Hang": { "clip": "clip4", "behaviours": [ { "type": "Witness", "Name": "Hang" } ] } },
      "transitions": [ { "from": "*", "to": "Hang", "when": [ "Drag" ], "fade": 0.1, "interrupts": true },
                       { "from": "Idle", "to": "Meal", "when": [ "Eat" ], "fade": 0.2 }, { "from": "Meal", "to": "Idle" } ] },
    { "name": "Hands", "weight": 0, "start": "Rest",
      "states": { "Rest": {}, "Grab": { "behaviours": [ { "type": "Witness", "Name": "Grab" } ] } },
      "transitions": [ { "from": "Rest", "to": "Grab", "when": [ "Eat" ] } ] } ] })";
}  // namespace

TYPE(Witness, "Test.Animation.Witness") {
  type.Field("Name", &Witness::Name);
  type.Field("TellsUpdates", &Witness::TellsUpdates);
}

TYPE(Bell, "Test.Animation.Bell") {
  type.Base<Component>();
  type.Method("Ring", &Bell::Ring);
}

// The times behind the marks: Bite and Grab begin at 0, Idle ends at 0.2, Chew follows at 1, Idle
// comes back at 3 and Chew ends at 3.2. Sixtieths of a second, twentieths and a single step of 5
// have to give the same order. Going inactive and active again sends the animator back to its
// start for each round.
TEST_F(Animating, TellsTheSameInAnyFrames) {
  Play(Meals);
  for (const float frame : {1 / 60.0f, 1 / 20.0f, 5.0f}) {
    Doll.SetActive(false);
    Doll.SetActive(true);
    s_heard.clear();
    Player.Advance(0);
    EXPECT_EQ(Heard(), "Idle+ ");
    Player.SetTrigger("Eat");
    for (float run = 0; run < 4.99f; run += frame) Player.Advance(frame);
    EXPECT_EQ(Heard(), "Meal{ Bite> Grab+ Idle- Bite- Chew+ Idle> Chew- Meal} ") << frame;
    EXPECT_TRUE(Player.CurrentState(0).Is("Base.Idle"));
  }
}

TEST_F(Animating, ShowsTheWantedPoseAfterOneLongStep) {
  Play(Meals);
  Player.SetTrigger("Eat");
  Player.SetInt("Kind", 1);  // after the trigger: it acts only in the next step
  EXPECT_EQ(Player.GetInt("Kind"), 1);
  // Drink runs a whole loop of clip3 in this second, so the arm is back at 3. Stop then leads to
  // Idle without a fade, and clip0 stands at 0.25 after a quarter.
  Player.Advance(1);
  EXPECT_TRUE(Player.CurrentState(0).Is("Drink"));
  EXPECT_FLOAT_EQ(Arm(), 3);
  Player.SetTrigger("Stop");
  Player.Advance(0.25f);
  EXPECT_FLOAT_EQ(Arm(), 0.25f);
}

TEST_F(Animating, Triggers) {
  Play(Meals);
  Player.Advance(0);
  // 0.3 seconds outlast the fade of 0.2, so Bite counts as current if the trigger was used, and is
  // still short of its end at 1.
  const auto isEating = [&] {
    Player.Advance(0.3f);
    return Player.CurrentState(0).Is("Bite");
  };
  Player.SetTrigger("Eat");
  Player.ResetTrigger("Eat");
  EXPECT_FALSE(isEating()) << "set and taken back within one call";
  Doll.SetActive(false);
  Player.SetTrigger("Eat");
  Doll.SetActive(true);
  EXPECT_FALSE(isEating()) << "dropped while inactive";
  Player.SetEnabled(false);
  Player.SetTrigger("Eat");
  Player.SetEnabled(true);
  EXPECT_TRUE(isEating()) << "kept while switched off";
  EXPECT_TRUE(Player.CurrentState(1).Is("Grab")) << "both layers used it";
  EXPECT_FALSE(Player.GetBool("Eat"));
  // OnDeactivatedWhileOff is what clears the trigger here, since the component is already off when
  // its object goes inactive.
  Player.SetEnabled(false);
  Player.SetTrigger("Eat");
  Doll.SetActive(false);
  Doll.SetActive(true);
  Player.SetEnabled(true);
  EXPECT_FALSE(isEating()) << "switched off, and then put away: it begins anew";
}

// A bite that is broken off still ends, and the picture does not jump.
TEST_F(Animating, AnInterruptionTellsAllEnds) {
  Play(Meals);
  Player.SetTrigger("Eat");
  // Half way through the fade the arm stands between 0.1 and 1.1, at 0.6. The fade to Hang starts
  // from that standing picture: after 0.05 of its 0.1 seconds the arm is at (0.6 + 4.05) / 2 =
  // 2.325. Bite is told its end only when this fade is over.
  Player.Advance(0.1f);
  EXPECT_EQ(Heard(), "Idle+ Meal{ Bite> Grab+ ");
  const float before = Arm();
  Player.SetTrigger("Drag");
  Player.Advance(0);
  EXPECT_EQ(Heard(), "Idle- Hang> ");
  EXPECT_FLOAT_EQ(Arm(), before);
  Player.Advance(0.05f);
  EXPECT_NEAR(Arm(), (before + 4.05f) / 2, 0.01f);
  Player.Advance(0.1f);
  EXPECT_EQ(Heard(), "Bite- Meal} ");
}

TEST_F(Animating, FromAllOfAMachineMeansWhatStandsInIt) {
  Play(R"({ "bools": { "Dances": true }, "triggers": [ "Spin" ], "layers": [ { "name": "Base", "start": "Dance",
    "states": { "Rest": {}, "Dance": { "start": "Step",
        "states": { "Step": {}, "Bow": {}, "Turn": { "start": "Left", "states": { "Left": {}, "Right": {} },
            "transitions": [ { "from": "Left", "to": "Right", "at": 1 }, { "from": "Right", "to": "exit", "at": 1 } ] } },
        "transitions": [ { "from": "*", "to": "exit", "when": [ "!Dances" ] }, { "from": "Step", "to": "Turn", "when": [ "Spin" ] },
                         { "from": "*", "to": "Bow", "at": 1 } ] } },
    "transitions": [ { "from": "Dance", "to": "Rest" } ] } ] })");
  const auto after = [&](float seconds) {
    Player.Advance(seconds);
    for (const char* name : {"Rest", "Step", "Bow", "Left", "Right"})
      if (Player.CurrentState(0).Is(name)) return std::string(name);
    return std::string();
  };
  // A state without a clip counts a second as a loop here: Step is over at 1, so 0.5 and 0.6
  // together reach Bow with 0.1 on it.
  EXPECT_EQ(after(0.5f), "Step");
  EXPECT_EQ(after(0.6f), "Bow");
  EXPECT_EQ(after(5), "Bow");
  EXPECT_GT(Player.CurrentState(0).Time, 5) << "it does not lead from the bow to the bow";
  Player.Play("Step");
  Player.SetTrigger("Spin");
  EXPECT_EQ(after(0.5f), "Left");
  Player.SetBool("Dances", false);
  // Left has run 0.5 + 0.6 and goes over to Right at 1. The way out for !Dances starts at Turn as
  // a whole, so it waits until Right has also run its second.
  EXPECT_EQ(after(0.6f), "Right") << "who turns ends that first";
  EXPECT_EQ(after(1), "Rest");
  Player.SetBool("Dances", true);
  EXPECT_EQ(after(2), "Rest") << "nothing outside is meant";
}

TEST_F(Animating, PlayEntersAnewAndSavedTimesComeBack) {
  Play(Meals);
  Player.Play("Chew", -1, 0.25f);
  Player.Play("Base.Meal.Drink", 0, 7.5f);  // the last one wins
  // Play only leaves a request, and before the first step there is no state to show.
  EXPECT_FALSE(Player.CurrentState(0));
  Player.Advance(0);
  EXPECT_EQ(Heard(), "Meal{ Drink+ ");
  EXPECT_FLOAT_EQ(Arm(), 3.5f);
  const StateInfo saved = Player.CurrentState(0);
  EXPECT_EQ(saved.Time, 7.5);
  Player.Advance(3);
  Player.Play(NameHash(-582665706), 0, float(saved.Time));  // as every build saves that path
  Player.Advance(0);
  EXPECT_EQ(Heard(), "Drink- Drink+ ");
  EXPECT_EQ(Player.CurrentState(0).Time, 7.5);
  Player.CrossFade("Idle", 1);
  Player.Advance(0.5f);
  EXPECT_TRUE(Player.NextState(0).Is("Idle"));
  EXPECT_NEAR(Arm(), 1.75f, 0.01f);  // half of 0.5 and half of 3
}

TEST_F(Animating, HeldDisabledAndInactive) {
  Play(Meals);
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Arm(), 0.25f);
  Player.StartPlayback();
  Hand.SetLocalPosition({9, 0, 0});
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Arm(), 0.25f) << "held, and still written";
  Player.StopPlayback();
  Player.SetEnabled(false);
  // This quarter is lost on the disabled animator, so the next frame leads to 0.5 and not to 0.75.
  FrameLoop::RunFrame(0.25f);
  Player.SetEnabled(true);
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Arm(), 0.5f);
  Player.KeepStateWhenInactive = true;
  Doll.SetActive(false);
  Doll.SetActive(true);
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Arm(), 0.75f);
  Player.KeepStateWhenInactive = false;
  Heard();
  Doll.SetActive(false);
  Doll.SetActive(true);
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Arm(), 0.25f);
  EXPECT_EQ(Heard(), "Idle+ ");
}

// What is switched on late in a frame is drawn in its first pose, not in its rest pose.
TEST_F(Animating, NoRestPoseFlashesUp) {
  // The waker acts in the late update, after the animation phase. ShowNewcomers then advances by
  // 0, so the arm is at 4 and not at 4.25.
  struct Waker : Component {
    Ref<SceneObject> Sleeper;
    void OnLateUpdate() override { Sleeper->SetActive(true); }
  };
  Play(Meals);
  Doll.SetActive(false);
  Player.Play("Hang");
  SceneObject::Create("Waker").AddComponent<Waker>().Sleeper = Doll;
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Arm(), 4);
}

// The override shares the graph, so the state's time runs on through 0.25, 0.5 and 0.75 while the
// clip changes from "clip0" to "once" and then to "clip3". The second Apply needs no
// SetController: the next step notices the new plan.
TEST_F(Animating, AnOverrideGoesOnWhereItWas) {
  Play(Meals);
  FrameLoop::RunFrame(0.25f);
  const Ref<Witness> witness = Player.Behaviours<Witness>()[0];
  const auto own = OverrideController::Make(Player.GetController());
  std::vector<ClipOverride> clips = own->Overrides();
  EXPECT_EQ(clips[0].Base->Name(), "clip0");
  clips[0].Override = Reader.Clips["once"];
  own->Apply(clips);
  Player.SetController(own);
  EXPECT_EQ(Player.Behaviours<Witness>()[0], witness);
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Arm(), 10.5f);
  own->Apply(std::vector<ClipOverride>{{clips[0].Base, Reader.Clips["clip3"]}});
  FrameLoop::RunFrame(0.25f);
  EXPECT_FLOAT_EQ(Arm(), 3.75f);
  EXPECT_EQ(Heard(), "Idle+ ");
}

// Whatever lies between, overrides name the clips that the states name.
TEST_F(Animating, OverridesOfOverrides) {
  // The outer override lists "clip0" as its base, and not "once", which the inner one puts in its
  // place; its own choice of "clip3" then goes before "once".
  const auto character = OverrideController::Make(Read(Meals));
  character->Apply(std::vector<ClipOverride>{{Reader.Clips["clip0"], Reader.Clips["once"]}});
  const auto own = OverrideController::Make(character);
  Player.SetController(own);
  Player.Advance(0);
  EXPECT_FLOAT_EQ(Arm(), 10);
  EXPECT_EQ(own->Overrides()[0].Base, Reader.Clips["clip0"]);
  EXPECT_FALSE(own->Overrides()[0].Override);
  own->Apply(std::vector<ClipOverride>{{Reader.Clips["clip0"], Reader.Clips["clip3"]}});
  Player.Advance(0);
  EXPECT_FLOAT_EQ(Arm(), 3);
}

TEST_F(Animating, AnOverrideWithMoreBonesArrivesInABrokenOffTransition) {
  Play(Meals);
  Player.SetTrigger("Eat");
  Player.Advance(0.1f);
  Player.SetTrigger("Drag");
  Player.Advance(0.01f);
  const auto own = OverrideController::Make(Player.GetController());
  const KeyTrack leg{{"Leg", ClipTarget::Position}, false, {0}, {Vec4(1)}};
  own->Apply(std::vector<ClipOverride>{{Reader.Clips["clip0"], AnimationClip::Make("leg", 1, WrapMode::Once, {leg})}});
  Player.SetController(own);
  Player.Advance(0.01f);
  Player.Advance(0.23f);
  EXPECT_FLOAT_EQ(Arm(), 4.25f);
}

// The game's next step waits for it.
TEST_F(Animating, TheEventAtAClipsEndComesBeforeItsStateIsLeft) {
  Doll.AddComponent<Bell>();
  for (int i = 1; i <= 60; ++i) {
    const float length = 0.1f + 0.037f * float(i);
    // "shut" sits at the clip's start and "open" at its end. Forwards they come as shut, open; the
    // negative speed begins at the end and gives open, shut.
    Reader.Add(AnimationClip::Make("lid", length, WrapMode::Once, {}, {{0, "Ring", "shut"}, {length, "Ring", "open"}}));
    Play(R"({ "layers": [ { "name": "Base", "start": "Open",
      "states": { "Open": { "clip": "lid", "speed": 1.3 }, "Shut": { "clip": "lid", "speed": -0.7 }, "Done": {} },
      "transitions": [ { "from": "Open", "to": "Shut", "at": 1 }, { "from": "Shut", "to": "Done", "at": 1 } ] } ] })");
    // Odd rounds take 30 steps of 0.21, 6.3 seconds in all; even ones fit into the first step of
    // 6. The longest clip, 2.32 seconds, needs 2.32 / 1.3 + 2.32 / 0.7, about 5.1.
    for (int frame = 0; frame < 30; ++frame) Player.Advance(i % 2 ? 0.21f : 6);
    EXPECT_EQ(Heard(), "shut open open shut ") << length;
  }
}

TEST_F(Animating, ALongStepTakesEightTransitions) {
  Play(R"({ "layers": [ { "name": "Base", "start": "A",
    "states": { "A": { "behaviours": [ { "type": "Witness", "Name": "A" } ] }, "B": {} },
    "transitions": [ { "from": "A", "to": "B", "at": 1, "fade": 0.1 }, { "from": "B", "to": "A", "at": 1, "fade": 0.1 } ] } ] })");
  // A hundred seconds would have room for many more. Each A- is a finished way to B and each A>
  // the beginning of a way back, so four pairs make eight transitions.
  Player.Advance(100);
  EXPECT_EQ(Heard(), "A+ A- A> A- A> A- A> A- A> ");
}

TEST_F(Animating, WhatIsUnknownIsWarnedOfOnce) {
  Reader.Clips["clip0"]->AddEvent({0.5f, "Ring", "unheard"});
  Play(Meals);
  int warnings = 0;
  Log::Written.Add(&Doll, [&](const LogLine& line) { warnings += line.Kind == LogKind::Warning; });
  for (int i = 0; i < 3; ++i) {
    Player.SetInt("Age", 5);
    EXPECT_EQ(Player.GetInt("Age"), 0);
    Player.Play("Fly");
    Player.Advance(1);
  }
  // One each for the parameter Age, the state Fly and the event Ring, which no component here
  // answers. Setting and getting Age share their warning.
  EXPECT_EQ(warnings, 3);
  for (const float nothing : {-1.0f, NAN}) {
    Player.Play("Hang", 0, nothing);
    Player.Advance(nothing);
    EXPECT_EQ(Player.CurrentState(0).Time, 0);
  }
}

TEST_F(Animating, LayersBlendsAndRest) {
  KeyTrack side{{"Arm", ClipTarget::Scale}, false, {0, 1}, {Vec4(1), Vec4(3)}};
  Reader.Clips["grow"] = AnimationClip::Make("grow", 1, WrapMode::Once, {side});
  SceneObject& hair = SceneObject::Create("Hair", Doll);
  hair.SetLocalPosition({0, 5, 0});
  Play(R"({ "floats": { "Side": 0, "Speed": 1 }, "rest": [ "Hair" ], "layers": [
    { "name": "Base", "start": "Sit", "states": {
        "Sit": { "blend": "Side", "clips": { "-1": "clip0", "0.5": "clip2" }, "speedParameter": "Speed" } } },
    { "name": "Over", "weight": 0.5, "mask": [ "Arm" ], "start": "A", "states": { "A": { "clip": "clip4", "speed": 0 } } },
    { "name": "None", "mask": [ "Leg" ], "start": "A", "states": { "A": { "clip": "once" } } },
    { "name": "Add", "additive": true, "start": "A", "states": { "A": { "clip": "grow" } } } ] })");
  // -0.25 lies half way between -1 and 0.5, so Sit shows the mean of "clip0" and "clip2", which is
  // 1 plus the time. After 100 frames of 0.005 that is 1.5, and Over lays 4 on it at weight 0.5,
  // which makes 2.75.
  Player.SetFloat("Side", -0.25f);  // half way
  for (int i = 0; i < 100; ++i) {
    FrameLoop::RunFrame(0.005f);
    // Each frame puts Hair back to its rest at 5 before this adds 1, so it ends at 6 and not at
    // 105.
    hair.SetLocalPosition(hair.LocalPosition() + Vec3(0, 1, 0));  // late code
  }
  EXPECT_NEAR(Arm(), (1.5f + 4) / 2, 0.01f);
  EXPECT_NEAR(Hand.LocalScale().x, 2, 0.01f);
  EXPECT_EQ(hair.LocalPosition().y, 6) << "nothing adds up";
  // Backwards for 0.25 from 0.5 leaves 0.25, hence 1.25 now that Over has no weight.
  Player.SetFloat("Speed", -1);
  Player.SetLayerWeight(Player.FindLayer("Over"), 0);
  Player.SetLayerWeight(0, 0);
  Player.SetLayerWeight(Player.FindLayer("Under"), 1);  // there is none
  FrameLoop::RunFrame(0.25f);
  EXPECT_NEAR(Arm(), 1.25f, 0.01f);
  EXPECT_EQ(Player.LayerWeight(0), 1);
  EXPECT_EQ(Player.LayerWeight(Player.FindLayer("Under")), 0);

  Hand.SetParent(SceneObject::Create("Shelf"), Keep::Local);
  Hand.SetLocalPosition({7, 7, 7});
  FrameLoop::RunFrame(0.25f);
  EXPECT_EQ(Hand.LocalPosition(), Vec3(7, 7, 7)) << "it belongs to others now";
}

// Callbacks may do to their animator whatever they like.
TEST_F(Animating, AnythingInsideAnyCallback) {
  const std::function<void(Animator&)> tricks[] = {[](Animator& animator) { DestroyNow(animator.OwnObject()); },
                                                   [](Animator& animator) { animator.Advance(0.5f); },
                                                   [&](Animator& animator) { animator.SetController(nullptr); },
                                                   [&](Animator& animator) { animator.SetController(Read(Meals)); },
                                                   [](Animator& animator) { animator.OwnObject().SetActive(false); },
                                                   [](Animator& animator) { throw Error("a broken toy"); }};
  for (const auto& trick : tricks) {
    // Each round does the trick in just one callback, the one numbered by place, on a fresh doll.
    // TellsUpdates adds the OnUpdated, OnMoved and OnIK calls to the count, which must get past
    // place to prove that the trick was done.
    for (int place = 0; place < 16; ++place) {
      Animator& animator = SceneObject::Create("Doll").AddComponent<Animator>();
      const Ref<SceneObject> doll = animator.OwnObject();
      animator.SetController(Read(Meals));
      int calls = 0;
      for (const Ref<Witness>& witness : animator.Behaviours<Witness>()) {
        witness->TellsUpdates = true;
        witness->Trick = [&](Animator& own) {
          if (calls++ == place) trick(own);
        };
      }
      animator.SetTrigger("Eat");
      for (int i = 0; i < 5; ++i) FrameLoop::RunFrame(0.1f);
      EXPECT_GT(calls, place);
      DestroyNow(doll);
    }
  }
}

TEST_F(Animating, MistakesAreToldWithTheirPlace) {
  // One reading finds all ten mistakes, since it goes on after each. A float cannot stand alone as
  // a condition, a trigger can be neither compared nor negated, and a comparison needs a number.
  Read(R"({ "floats": { "Side": 0 }, "triggers": [ "Go", "Go" ], "layers": [
    { "name": "Base", "start": "Walk", "states": {
        "Idle": { "clip": "clip0", "speedParameter": "Pace" }, "A.B": { "blend": "Side", "clips": { "left": "clip1" } } },
      "transitions": [ { "from": "Idle", "to": "Run", "when": [ "Side", "Go < 1", "!Go", "Side < x" ] } ] } ] })");
  EXPECT_THAT(Wrong,
              ElementsAre(HasSubstr("triggers. \"Go\" is a parameter already"),
                          HasSubstr("layers.0.states.Idle.speedParameter. there is no parameter \"Pace\""),
                          HasSubstr("layers.0.states.A.B. \"A.B\" cannot be a name"),
                          HasSubstr("layers.0.states.A.B.clips.left. the clips of a blend stand at numbers"),
                          HasSubstr("layers.0.start. there is no state \"Walk\""),
                          HasSubstr("layers.0.transitions.0.to. there is no state \"Run\""),
                          HasSubstr("when.0. the parameter \"Side\" is of another kind"), HasSubstr("when.1. the par"),
                          HasSubstr("when.2. the par"), HasSubstr("when.3. \"Side < x\" compares with no number")));
  Player.SetBool("Unheard", true);
  Player.Advance(1);  // does no harm
}
